#pragma once

#include "app/Common/Screens/Ui.h"

// Stamina and sweep tickets at the top of the campaign's map, as they grow back, each with its buy button.
class DungeonBars final : public UiNode {
public:
    DungeonBars() : UiNode("CSB/BattleField/DungeonBars.csb") {}

private:
    void initUI() override;
    void onEnter() override { update(); }
    void update();
    void showAmount(const Ui& bar, int64_t held, std::string_view capKey) const;

    bool pulses_ = false;
};

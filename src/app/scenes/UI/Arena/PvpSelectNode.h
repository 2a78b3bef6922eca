#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "rules/battles/ArenaTraits.h"

// The rooms behind the city's arena building. It reports one that the player may enter, and closes.
class PvpSelectNode final : public CLayerBase {
public:
    explicit PvpSelectNode(WeakCallback<int> onChoice) : CLayerBase{{.bDark = true}}, onChoice_(std::move(onChoice)) {}

private:
    void initUI() override;
    void onEnter() override;
    void fill(const Ui& room, Arena);
    void choose(Arena);

    WeakCallback<int> onChoice_;
    std::vector<Arena> rooms_{Arena::single, Arena::warlords};
};

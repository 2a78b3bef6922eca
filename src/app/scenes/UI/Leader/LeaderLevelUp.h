#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Celebrates the player's new level over everything else, with the leader's stats before and after. Only its button
// closes it. Replies open it, through `showUserLvUp`.
class LeaderLevelUp final : public CLayerBase {
public:
    explicit LeaderLevelUp(const Json& lvUp);  // with "old_lv" and "new_lv", and the "stamina" that came with it

private:
    void initUI() override;
    void updateUI() override;
    void showColumn(const std::string& prefix, int level);

    int oldLv_, newLv_;
    int64_t stamina_;
};

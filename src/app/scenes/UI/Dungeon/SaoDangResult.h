#pragma once

#include "app/Data/Rules/StuffInfo.h"
#include "app/scenes/UI/Dungeon/RoomPopup.h"

// What the last sweep has brought, over the room's detail. From here the player sweeps again in the same way, leaves,
// or goes back to the screen that has sent him for a thing.
class SaoDangResult final : public RoomPopup {
public:
    SaoDangResult(std::string roomId, Sweep sweep) : RoomPopup(std::move(roomId), LBAnimType::DEFAULT), sweep_(sweep) {}

private:
    void initUI() override;
    void updateUI() override;
    void swept(Sweep) override { updateUI(); }
    void confirm();

    Sweep sweep_;
    std::vector<StuffInfo> drops_;
    GridView* list_ = nullptr;
};

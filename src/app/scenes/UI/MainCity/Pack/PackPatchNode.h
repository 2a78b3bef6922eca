#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

struct Shards;

// The shards of a hero or weapon: composes them when there are enough, and until then says where to get more.
class PackPatchNode final : public CLayerBase {
public:
    PackPatchNode(StuffInfo shards, WeakCallback<> closeBag)
        : CLayerBase{{.bDark = true}}, stuff_(std::move(shards)), closeBag_(std::move(closeBag)) {}

private:
    void initUI() override;
    void onEnter() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    const Shards* held() const;  // null when none are left
    std::string stuffId() const { return stuff_.id_ + "_patch"; }
    void act();
    void slide(bool apart);
    void placePanels(bool apart);

    StuffInfo stuff_;
    WeakCallback<> closeBag_;
    bool apart_ = false, entered_ = false;
    Handle sliding_;
};

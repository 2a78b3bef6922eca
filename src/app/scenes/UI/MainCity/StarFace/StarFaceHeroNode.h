#pragma once

#include "app/Common/Screens/Ui.h"

struct StarFaceHeroModule;

// The star pieces that a room drops, owned or not. A tap opens one, to break copies of it up.
class StarFaceHeroNode final : public UiNode {
public:
    explicit StarFaceHeroNode(std::string roomId)
        : UiNode("CSB/MainCity/StarFace/StarFaceExchangeAtlasNode.csb"), roomId_(std::move(roomId)) {}

    void updateUI();

private:
    void initUI() override;

    const std::string roomId_;
    std::vector<const StarFaceHeroModule*> pieces_;  // the store keeps them for the whole session
    GridView* list_ = nullptr;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"

struct StarFaceHeroModule;

// The star pieces of a room that can be had for souls.
class StarFaceExchangeNode final : public UiNode {
public:
    explicit StarFaceExchangeNode(std::string roomId)
        : UiNode("CSB/MainCity/StarFace/StarFaceExchangeAtlasNode.csb"), roomId_(std::move(roomId)) {}

    void updateUI();

private:
    void initUI() override;
    void fill(const Ui& cell, const StarFaceHeroModule&);
    void showSouls();

    const std::string roomId_;
    std::vector<const StarFaceHeroModule*> pieces_;  // the store keeps them for the whole session
    GridView* list_ = nullptr;
};

// Asks before a star piece is bought.
class StarFaceExchangeConfirm final : public CLayerBase {
public:
    explicit StarFaceExchangeConfirm(std::string starId)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, starId_(std::move(starId)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    void confirm();

    const std::string starId_;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"

class BtnListNode;
class StarFaceNode;

// One star room with its three tabs: the boss, the star pieces, and the exchange for souls. Arrows lead to the rooms
// beside it.
class StarFaceLayer final : public CLayerBase {
public:
    explicit StarFaceLayer(std::string roomId) : roomId_(std::move(roomId)) {}

private:
    enum Tab { boss = 1, pieces, exchange };

    void initUI() override;
    void addTabs();
    void showTab(int tab);
    template <class Page>
    Page& showPage();
    void cbSlide(int steps);
    bool letsTouchBelow(const Touch&) override;

    std::string roomId_;
    int tab_ = boss;
    BtnListNode* tabs_ = nullptr;
    Weak<StarFaceNode> bossPage_;
    bool sliding_ = false;
};

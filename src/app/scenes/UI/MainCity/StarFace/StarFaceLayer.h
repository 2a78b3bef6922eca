#pragma once

#include "app/Common/Screens/CLayerBase.h"

class BtnListNode;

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
    void showPage();
    void cbSlide(int steps);

    std::string roomId_;
    int tab_ = boss;
    BtnListNode* tabs_ = nullptr;
    bool sliding_ = false;
};

#pragma once

#include <set>

#include "app/Data/Rules/StuffInfo.h"
#include "app/scenes/UI/Leader/LeaderPage.h"
#include "app/scenes/UI/Leader/Looks/MainHeroFashionAttributeTontrol.h"

class ComHeroArmature;

// What leader and city wear and for how much longer, the spare fashions, and the leader's figure in its present look.
class MainHeroFashionNode final : public LeaderPage {
public:
    explicit MainHeroFashionNode(MainHeroLayer& screen)
        : LeaderPage(screen, "CSB/MainCity/MainHero/MainHeroFashionNode.csb") {}

private:
    using Mode = MainHeroFashionAttributeTontrol::Mode;

    void initUI() override;
    void chosenAgain() override { updateUI(); }
    bool showsPicture() const override { return false; }
    void cbRequest(Request, const Json&) override;

    void updateUI();
    void showWorn(std::string_view holder, std::string_view timeLabel, const std::string& itemId);
    void showFigure();
    void openCard(const std::string& itemId, Mode);
    void checkExpiry();

    std::vector<StuffInfo> spare_;
    GridView* list_ = nullptr;
    ComHeroArmature* figure_ = nullptr;
    Weak<CLayerBase> popup_;
    std::set<std::pair<std::string, int64_t>> askedAbout_;  // fashions with their expiry times
};

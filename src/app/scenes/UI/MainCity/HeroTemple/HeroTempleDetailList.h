#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Temple/TempleModule.h"

class ComPageView;
class HeroTempleDetailListCellNode;

// The owned gods, a page for each, where they gain levels and stars. Its first visit starts the temple's guide.
class HeroTempleDetailList final : public CLayerBase {
public:
    HeroTempleDetailList(std::vector<std::string> ownedGods, int startIndex)
        : CLayerBase{{.bDark = true}}, gods_(std::move(ownedGods)), startIndex_(startIndex) {}

private:
    void initUI() override;
    void updateUI() override;
    void redrawPages();
    void startGuide();
    void fill(Node& holder, int index);
    HeroTempleDetailListCellNode* centrePage() const;

    void levelUp(const std::string& godId);
    void starUp(const std::string& godId);
    void raise(Request, const std::string& godId);
    void cbRequest(Request, const Json&) override;
    void cbUpConfirm(bool isStar);
    void openStarPath(const std::string& godId);
    void redrawAfter(CLayerBase& popup);

    std::vector<std::string> gods_;
    int startIndex_;
    ComPageView* pages_ = nullptr;
    // As they were before the last request.
    std::optional<TempleModule> before_;
    int64_t powerBefore_ = 0;
    Weak<Node> effect_;
};

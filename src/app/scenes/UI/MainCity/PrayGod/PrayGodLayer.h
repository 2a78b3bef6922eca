#pragma once

#include "app/Common/Screens/CLayerBase.h"

class DrawSequence;

// The tavern: the gold draw, the diamond draw and, from VIP level 6, the draw of the week.
class PrayGodLayer final : public CLayerBase {
public:
    enum Kind { gold = 1, coin, vip };

private:
    struct Draw {
        Kind kind = gold;
        int count = 1;
    };

    void initUI() override;
    void fillVipBox();
    void flip(Kind);
    StandardButton& addButton(const std::string& slot, const std::string& textKey, Callback<> onClick);
    void infoUpdate();
    void showPrices(Kind);
    void checkDazhe();
    void upUi();
    void updataCountdown();
    void showNextHero();

    static bool isFree(Draw);
    static int64_t priceOf(Draw);  // when it is not free
    std::string costText(Draw);
    static std::string labelKey(Draw);
    static std::string orderFor(Draw);
    void menuCallback(Draw);
    void askAboutOrders(Draw, std::string_view order, Shown price);
    void useOrders(Draw, std::string_view order);
    void sendDraw(Draw, Shown price);
    void awaitResults(Draw);
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    void termsCame();
    void doFlash();
    void setBusy(bool);
    void showResults(bool);

    Draw last_;
    std::map<std::pair<Kind, int>, int64_t> shown_;  // each draw's price in diamonds, as it was last drawn
    bool drawn_ = false;                             // and its results are to be shown when the new terms are known
    bool busy_ = false;                              // from a draw's request to the end of its results
    std::optional<bool> hasVipBox_;
    DrawSequence* sequence_ = nullptr;
};

#pragma once

#include "app/scenes/UI/HeroSys/HeroLayerNew.h"

struct ItemModule;

// The level page of the growth tab. A tap feeds the hero one experience item; a held one feeds more and more, which
// are only shown until the finger lifts and they are sent together.
class HeroLvNode final : public HeroTab {
public:
    HeroLvNode(HeroLayerNew& screen, Callback<> onChange)
        : HeroTab("CSB/HeroSysNew/HeroLvNode.csb", screen), onChange_(std::move(onChange)) {}

    void showHero(const std::string&) override { redraw(); }
    void storesChanged() override { redraw(); }

private:
    // From the start of a held press until its reply.
    struct Feeding {
        std::string ucid, item;
        int64_t maxNum = 0;
        std::string alertBuff;  // the toast at `maxNum`
        int64_t addTimes = 0;
        int scheduleTimes = 0;
    };

    void initUI() override;
    void onExit() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;

    void addItem(const Ui& place, const std::string& id);
    void redraw();
    void showItem(const Ui& place, const std::string& id);
    CardModule predicted() const;

    bool mayFeed();
    void tap(const std::string& id);
    void offerPurchase(const std::string& id);
    void longPressCallback(const std::string& id);
    void longPress();
    void longEndCallBack();
    void feed(const std::string& ucid, const std::string& item, int64_t count);

    Callback<> onChange_;
    std::optional<Feeding> feeding_;
    Handle ticks_;
    int oldLv = 0;
};

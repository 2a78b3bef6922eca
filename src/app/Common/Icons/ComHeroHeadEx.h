#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "engine/widgets/Layout.h"

struct CardModule;

// A hero's wide tile in the hero list, 560 by 175 points around the node. It shares its touches with the list;
// `onClick` hears of a tap.
//     cell.reuse<ComHeroHeadEx>().updateUI(hero, ComHeroHeadEx::Kind::owned);
class ComHeroHeadEx final : public TapControl {
public:
    enum class Kind {
        owned,        // with its fight power
        recruitable,  // with the recruit button
        notOwned,     // dimmed, with the shards gathered so far
    };

    ComHeroHeadEx() : TapControl({.wakeSeconds = 0.1, .travel = 10, .touch = TouchMode::shares}) {}

    ComHeroHeadEx& updateUI(const CardModule&, Kind);

    Callback<> onRecruit;
    Control& recruitBtn() const { return *recruitBtn_; }

private:
    void init() override;
    Rect touchArea() const override { return ui_.get("bg").box(); }
    void pressChanged() override {}
    void showShards(const CardModule&);

    Layout ui_;
    Control* recruitBtn_ = nullptr;
};

#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Heroes/KarmaOrigin.h"

struct Bond;
struct CardModule;
struct StuffInfo;

// The toast for one bond whose level has changed: what the player did, the level and the bonus, before and after. It
// takes no touches, and after two seconds calls `next` and goes.
class HeroKarmaUp final : public UiNode {
public:
    HeroKarmaUp(const Json& entry, KarmaOrigin origin, Callback<> next)
        : UiNode("CSB/HeroSysNew/HeroKarmaUp.csb"), entry_(entry), origin_(std::move(origin)), next_(std::move(next)) {}

private:
    void initUI() override;
    void showHero(const CardModule&);
    void showGear(const Bond&);
    void showLine(int line, const std::string& before, const std::string& after) const;
    void showBonus(const Bond&) const;

    Json entry_;
    KarmaOrigin origin_;
    Callback<> next_;
};

/*
 * Supplies the weapon's side of buying levels: its prices and bounds, the preview of a level, and
 * the request itself. `ladder()` is worked out afresh from the current weapon each time, and both
 * `updateUI()` and `showLevel()` build on it. After the reply, `forged()` tells the level that was
 * reached.
 */
#include "app/scenes/UI/HeroSys/Gear/Weapon/WeaponStren.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"

void WeaponStren::cbEnterAnim() {
    const auto steps = [this] {
        return GuideSteps{{.serverStep = "2_5",
                           .myStep = 5,
                           .touchNode = ui_.get("btnStrengthen"),
                           .text = getLanText("WeaponGuideTip2"),
                           .myEnd = true}};
    };
    NewbieDialog::offer(*this, steps, 0);
}

// Empty without a weapon, which callers must check. `top` is where levels end for good and
// `highest` is what can be bought now: with a cap of 100 and a player at level 40 they are 100 and
// 40.
std::optional<LevelForge::Ladder> WeaponStren::ladder() const {
    const EquipModule* piece = weapon();
    if (!piece) return {};
    return Ladder{.prices = {the<DICT>().serverBaseWeaponUpLvCostGold, piece->quality_},
                  .level = piece->lv_,
                  .top = levelCap(),
                  .highest = std::min(user().lv_, levelCap()),
                  .boundText = "weaponLvNotBigHero"};
}

void WeaponStren::updateUI() {
    const std::optional<Ladder> now = ladder();
    const bool rises = now && now->level < now->top;
    showFace(ui_, weapon());
    showButtons(anniu(2), rises ? "gwdStrengthen" : "T_sure", "Text_MainHeroDecorationNode2");
    for (const char* part : {"growth", "btnStrengthen"}) ui_.show(part, now.has_value());
    for (const char* part : {"btnOne", "oneNode", "costNode", "strenTip"}) ui_.show(part, rises);
    if (!now) return;

    showLevel(now->level);
    // The cost stands first in the condition so that its call runs even when the weapon can't
    // rise.
    const bool canRise = showOneKeyCost(*now) <= user().gold_ && now->level < now->highest;
    for (const char* button : {"btnStrengthen", "btnOne"}) showRedTip(button, canRise && leadsToStrengthening());
}

// The hint is for beginners: a hero at level 10 or above with a player no higher than 20. A weapon
// without a hero never gets it.
bool WeaponStren::leadsToStrengthening() const {
    constexpr int firstHeroLevel = 10, lastBeginnerLevel = 20;
    return hero() && hero()->lv_ >= firstHeroLevel && user().lv_ <= lastBeginnerLevel &&
           ComFunc::checkOpen(Feature::smithy, Quiet::yes);
}

void WeaponStren::showLevel(int level) {
    const std::optional<Ladder> now = ladder();
    if (!now) return;
    // A copy, so trying out levels leaves the real weapon alone.
    EquipModule preview = *weapon();
    showStep(*now, level);
    ui_.text("powerNow", preview.update({{"lv", level}}).mypower_);
    // At the top there is no next level to work out.
    ui_.text("powerNext", level < now->top ? Json(preview.update({{"lv", level + 1}}).mypower_) : Json(maxText));
}

void WeaponStren::buy(int levels) {
    // Counts on a weapon being there.
    const EquipModule& piece = *weapon();
    forge(Req::WeaponUpLv, {{"uwid", piece.uwid_}, {"num", levels}},
          KarmaOrigin{piece.used_by_, KarmaOrigin::Type::weapon, KarmaOrigin::Method::level, piece.lv_});
}

void WeaponStren::forged() {
    if (const EquipModule* piece = the<EquipData>().getAllUserEquipsByUWid(sent()["uwid"].toText()))
        showToast(getLanText("WeaponStrenTip1", piece->lv_));
}

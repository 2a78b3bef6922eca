/*
 * Gives the god weapon screens one way to look up weapons, draw their names, icons and attributes,
 * and pay for missing iron. Weapons and materials are read from the store at each call, so a
 * screen that calls again after a reply draws the new state.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "rules/leader/GodWeapons.h"

namespace GodWeaponViews {

const LGWeaponModule* worn() {
    return the<LeaderGodData>().getLeaderGInfo().lgw_deck_data();
}

const LGWeaponModule* owned(std::string_view uniqueId) {
    return the<LeaderGodData>().getLeaderGInfo().find(uniqueId);
}

std::vector<LGWeaponModule> bag() {
    using enum LeaderGodModule::Order;
    // While a guide runs, the bag comes in the order meant for it, so code that picks by position
    // sees another sequence then.
    const bool guided = NewbieDialog::getOpenStep() != NewbieDialog::noGuide;
    return the<LeaderGodData>().getLeaderGInfo().getEqTeamWithOutDeck(guided ? forGuide : bestFirst);
}

const std::string& myForm() {
    return the<UserData>().getUserInfo().shaper_;
}

std::string nameUnder(std::string_view form, const LGWeaponModule& weapon) {
    const auto look = ComFunc::getGodWeaponShowInfo(weapon.lg_id_, weapon.lv_, form);
    // A form without a look of its own for this weapon falls back on the weapon's plain name.
    return look ? look->name_ : weapon.name_;
}

void showName(const Ui& ui, std::string_view label, const LGWeaponModule& weapon) {
    // The quality is used directly as an index into StageColor.
    ui.text(label, nameUnder(myForm(), weapon), StageColor[weapon.quality_]);
}

ComStuffHead& showWeapon(const Ui& ui, const LGWeaponModule& weapon) {
    showName(ui, "name", weapon);
    return ui.keep<ComStuffHead>("icon").updateUI(weapon);
}

void showAttribute(const Ui& ui, const LGWeaponModule::Attribute& attribute) {
    ui.picture("typeIcon", attribute.mypic);
    ui.text("iconTypeAdd", attribute.mytextnum);
    ui.text("iconStage",
            getLanText("Text_GodWeaponRAttribute11") + std::to_string(attribute.mylv) + getLanText("Text_jie"));
}

void showCounters(const Ui& ui, int first, int last, Digits digits) {
    const LeaderGodData::Materials held = LeaderGodData::getUseItemNum();
    // The order is fixed by the labels: "num1" takes the first entry, "num4" the last.
    const std::pair<const char*, int64_t> counters[] = {{"coin", held.coin},
                                                        {GodWeapons::iron, held.iron},
                                                        {GodWeapons::stone, held.stone},
                                                        {GodWeapons::sureStone, held.girlstone}};
    // Both bounds count from 1 and must stay within 1 to 4, as the array is read unchecked. First
    // 2 and last 3 fill "num2" with iron and "num3" with stones.
    for (int number = first; number <= last; ++number) {
        const auto [resource, count] = counters[number - 1];
        ui.amount(formatText("num%d", number), resource,
                  digits == Digits::all ? Json(count) : Json(ComFunc::setWan(count)));
    }
}

void coverIron(RequestTarget& host, int64_t needed, Callback<Shown> then, Callback<> afterTopUp) {
    const int64_t price = GodWeapons::priceOfMissingIron(needed, LeaderGodData::getUseItemNum().iron,
                                                         the<DICT>().serverMainCfg["coin_8_item"].toInt());
    // A price of 0 means no iron is missing: `then` runs at once, before this returns, and
    // afterTopUp is dropped.
    if (price == 0) return then(Shown{0});
    pay(host, {.price = price,
               .question = getLanText("Text_GodWeaponLvUpNode8") + "%d" + getLanText("coinHelp"),
               .then = std::move(then),
               .afterTopUp = std::move(afterTopUp)});
}

}  // namespace GodWeaponViews

/*
 * Runs gear purchases from the tap to the answer. A level dialog turns a tap or a hold into a
 * number of levels and passes it to buy(), which its subclass sends through forge(). The busy flag
 * covers the animation and the request together, and an answer or a refusal clears it and redraws.
 */
#include "app/scenes/UI/HeroSys/Gear/ForgeDialog.h"

#include "app/Common/Effects/Forging.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"

void ForgeDialog::forge(Request request, Json data, std::optional<KarmaOrigin> origin) {
    // The flag goes up before the animation, so a second tap during it is dropped instead of
    // paying twice.
    if (std::exchange(busy_, true)) return;
    playForging(*this, forging_, ui_.root().pos, "putongduanzao",
                [this, request, data = std::move(data), origin = std::move(origin)](bool) {
                    if (origin) ComFunc::setKarmaOrg(*origin);
                    // If nothing could be sent, the dialog is free again at once, since no answer
                    // will come to free it.
                    busy_ = send(request, data);
                });
}

void ForgeDialog::cbRequest(Request, const Json&) {
    // Cleared before forged() and the redraw, so both already see an idle dialog.
    busy_ = false;
    markChanged();
    MusicDirector::playUIEffect("qianghuaSuccess");
    forged();
    updateUI();
}

void ForgeDialog::cbRefused(Request) {
    busy_ = false;
    updateUI();
}

GearGrowth::LevelPrices::Plan LevelForge::planOf(const Ladder& ladder) {
    return ladder.prices.plan(ladder.level, ladder.highest, user().gold_);
}

void LevelForge::showButtons(const std::string& picture, std::string_view strengthenText, std::string_view oneKeyText) {
    auto& button = ui_.button("btnStrengthen", {picture, getLanText(strengthenText)}, [this] { tapped(Levels::one); });
    button.onLongPress = [this] { beginHold(); };
    button.onLongPressEnd = [this] { endHold(); };
    ui_.button("btnOne", {picture, getLanText(oneKeyText)}, [this] { tapped(Levels::all); });
}

void LevelForge::showStep(const Ladder& ladder, int level) {
    const bool rises = level < ladder.top;
    ui_.text("lvNow", levelText(level));
    ui_.text("lvNext", rises ? levelText(level + 1) : maxText);
    ui_.amount("costNode", "gold", ladder.nextCost(level));
    ui_.show("costNode", rises);
    ui_.marks("arrow_tip", rises ? INT32_MAX : 0);
}

int64_t LevelForge::showOneKeyCost(const Ladder& ladder) {
    const int64_t total = planOf(ladder).total;
    // When no level is affordable the total is 0, so the price of the next one is shown instead:
    // with 300 gold and a next level at 500, it reads 500.
    const int64_t cost = total > 0 ? total : ladder.nextCost(ladder.level);
    ui_.amount("oneNode", "gold", cost);
    return cost;
}

void LevelForge::tapped(Levels levels) {
    const std::optional<Ladder> now = ladder();
    if (!now || isBusy()) return;
    // The order picks the message: a finished piece closes the dialog, a bound below the top
    // explains itself, and lack of gold comes last. At level 10 with `highest` 10 and `top` 20,
    // the player sees `boundText`.
    if (now->level >= now->top) return deleteMe();
    if (now->level >= now->highest) return showToast(getLanText(now->boundText));
    const int affordable = planOf(*now).count;
    if (affordable == 0) return showToast(getLanText("T_noGold"));
    buy(levels == Levels::one ? 1 : affordable);
}

void LevelForge::beginHold() {
    constexpr double tick = 0.2;
    const std::optional<Ladder> now = ladder();
    if (!now || isBusy() || now->level >= now->top) return;
    MusicDirector::playUISure();
    // The ladder and the plan are fixed when the hold begins, and each tick only previews one more
    // level. From level 3 with a count of 4, it shows 4 to 7; later ticks say what stopped it, and
    // release buys 4.
    holding_ = every(tick, [this, from = *now, plan = planOf(*now)] {
        if (held_ < plan.count) return showLevel(from.level + ++held_);
        QuickAlert::showDlg(getLanText(plan.reachesBound ? from.boundText : "T_noGold"), QuickAlert::Turn::oneAtATime);
    });
}

void LevelForge::endHold() {
    holding_.stop();
    // The count is zeroed as it is read, so the next hold starts afresh. A release before the
    // first tick buys nothing.
    if (const int levels = std::exchange(held_, 0); levels > 0 && ladder()) buy(levels);
}

// Levels counted up on one piece must not be bought for the next one.
void LevelForge::turned() {
    holding_.stop();
    held_ = 0;
}

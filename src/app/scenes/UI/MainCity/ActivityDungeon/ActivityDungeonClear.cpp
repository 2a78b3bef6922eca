/*
 * Offers to sweep the tries left in one trial and sends the request. updateUI() works out the
 * price and keeps it in `shownPrice_`, and start() sends that same figure along, so what the
 * player saw goes with what he agreed to. Any answer closes the dialog.
 */
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonClear.h"

#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonLayer.h"
#include "rules/battles/DailyTrials.h"

namespace {

int64_t priceOfOne() {
    return the<DICT>().serverMainCfg["special_clear_coin"].toInt();
}

}  // namespace

void ActivityDungeonClear::initUI() {
    loadDialog("CSB/MainCity/ActivityDungeon/ActivityDungeonClear.csb");
    ui_.text("desc1", getLanText("WAct1"));
    ui_.text("desc2", getLanText("WAct2"));
    ui_.button("btnStart", {anniu(2), getLanText("ActivityDTip3"), 32}, [this] { start(); });
    whenOutdated(*this, [this] { updateUI(); });
}

void ActivityDungeonClear::updateUI() {
    const DailyTrial& trial = DailyTrial::at(trialIndex_);
    // With nothing won yet the first difficulty lends its name, since there is no number 0.
    ui_.text("nameLb", trial.difficulty(std::max(1, bestDifficulty()))["name"]);
    ui_.text("numLb", trial.triesLeft());
    // Three tries at 20 each show 60.
    shownPrice_ = trial.triesLeft() * priceOfOne();
    ui_.amount("costNum", "coin", shownPrice_);
}

int ActivityDungeonClear::bestDifficulty() const {
    const DailyTrial& trial = DailyTrial::at(trialIndex_);
    // It goes from the hardest down, so the first match is the answer. A room counts only if the
    // player's level reaches it and its stars are complete.
    for (int number = DailyTrials::difficulties; number > 0; --number) {
        const Json room = trial.difficulty(number);
        if (room["need_lv"].toInt() <= user().lv_ &&
            trial.course().has_play[room["room_id"].toText()].toInt() == DailyTrials::allStars)
            return number;
    }
    return 0;
}

// With diamonds for one try, as many are swept as can be paid.
void ActivityDungeonClear::start() {
    const DailyTrial& trial = DailyTrial::at(trialIndex_);
    // The checks go from what money can't mend to what it can. Only the price of one try is held
    // against the purse, so a player who can't pay the shown total still gets through. While a
    // request is under way, another tap sends nothing.
    if (bestDifficulty() == 0) return showToast(getLanText("ActivityDTip2") + trial.difficulty(1)["name"].toText());
    if (priceOfOne() > user().coin_) return void(ComFunc::jumpToCharge(*this));
    if (!isSending(Req::DungeonSpecialClear))
        send(Req::DungeonSpecialClear, {{"dungeon_type", std::string(trial.world)}}, Shown{shownPrice_});
}

/*
 * Shows one campaign room and lets the player fight in it or sweep it. Normal and elite rooms
 * share the layout: updateUI() draws the common part and then one of two sweep sections, which
 * give the same two buttons different actions. A sweep is first checked here for level and stars
 * and then handed to sweepIfPaidFor(), while swept() opens the result, whose closing closes this
 * screen too.
 */
#include "app/scenes/UI/Dungeon/DungeonInfoLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Dungeon/SaoDangResult.h"
#include "engine/base/Settings.h"

namespace {

constexpr int allStars = 3, manySweeps = 5, sweepLevel = 15, eliteFactor = 2;
constexpr char fiveKey[] = "fiveClear";
constexpr char staminaIcon[] = "IMGUI/MainCityRes/City/stamine.png";

// The tutorial has no pointer on this screen for these rooms, and goes on in the team setup.
struct PassedStep {
    int serverStep;
    std::string_view title;
    int myStep;
};
// Server step and room title must both match. At server step 3, a fight in 1-2 moves the
// tutorial's own step to 4; in another room the step stays as it is.
constexpr PassedStep passedSteps[] = {{3, "1-2", 4}, {5, "1-3", 3},  {6, "1-4", 3},
                                      {8, "1-5", 3}, {10, "1-6", 3}, {15, "2-1", 3}};

ButtonLook sweepLook(std::string_view textKey) {
    return {anniu(1), getLanText(textKey), 32};
}

// Replaces the player's deck at server steps 2 and 18 only. The two cards stand at 3 and 9 both
// times; the leader stands at 5 in step 2 and at 6 in step 18.
void setTutorialDeck(int serverStep) {
    if (serverStep != 2 && serverStep != 18) return;
    Deck deck;
    deck[3] = "10_card";
    deck[serverStep == 2 ? 5 : 6] = Deck::leader;
    deck[9] = "5_card";
    the<DungeonData>().initMyDeck(deck);
}

}  // namespace

void DungeonInfoLayer::initUI() {
    loadRoom("CSB/BattleField/DungeonInfoLayer.csb");
    ui_.button("btnFight", {anniu(2), getLanText("TT_Fight"), 32}, [this] { fight(); });
    ui_.button("btnCondition", {"IMGUI/Common/helpIcon.png"},
               [this] { CommonRules::showDlg("fullStar" + row()["fight_type"].toText()); });
    ui_.button("btnTip", {"IMGUI/Common/rightCase.png"},
               [this] {
                   // The choice lives in the settings, so it outlasts this screen. The sweep
                   // section must be drawn again, since its buttons carry the number of sweeps
                   // with them.
                   the<Settings>().set(fiveKey, !the<Settings>().getBool(fiveKey));
                   showNormalSweeps();
               })
        .zoomRectEx({200, 64}, {70, 0});
    ui_.made<StandardButton>("btnTip").isSwitch = true;
    ui_.get("ticketTipLb").run(forever(seq(scaleTo(0.5, 0.8f), scaleTo(0.3, 1))));
    // A normal room shows only one of the two sweeps at a time, so both can take the same place.
    if (isNormal()) ui_.get("firstSweep").pos = ui_.get("secondSweep").pos;
    // The reply brings the saved team, and a lesson has one of its own.
    whenOutdated(*this, [this] {
        if (!NewbieDialog::inTutorial()) send(Req::DungeonInfo);
    });

    std::vector<Json::Member> owned;
    // The number beside a possible drop is how many the player owns, not how many will drop. The
    // pairs take the form of an award so that the common sorting and drawing can be used.
    for (const Json& id : row()["drop_show"].items()) owned.push_back({id.toText(), ComFunc::getNumById(id.toText())});
    ComFunc::showItem(ui_.get("dropNode"), ComFunc::NotCloneTidyAwardData(Json::object(owned), AwardOrder::bestFirst),
                      20);
}

void DungeonInfoLayer::updateUI() {
    showNameAndFights();
    showRewards();
    ui_.marks("bigStar", record().star, "IMGUI/Common/bigStar.png", "IMGUI/Common/bigStar2.png");
    ui_.show("btnCondition", record().star < allStars);
    ui_.text("staminaNum", row()["stamina"]);
    ui_.show("fiveNode", isNormal());
    ui_.show("ticketTipLb", isNormal() && ComFunc::checkOpen(Feature::ticket, Quiet::yes));
    isNormal() ? showNormalSweeps() : showEliteSweeps();
}

void DungeonInfoLayer::showRewards() {
    const Json offer = the<DICT>().serverNormalDungeonOffer[std::to_string(user().lv_)];
    const bool doubled = the<UserData>().checkDouble(isNormal() ? "normal_dungeon" : "elite_dungeon").has_value();
    for (const auto& [label, field] : {std::pair<const char*, std::string>{"heroExpNum", "card_exp"},
                                       {"leaderExpNum", "leader_exp"},
                                       {"awardNum", "gold"}}) {
        // Without a star, the room's own first rewards are shown, with no factor. After that the
        // offer for the player's level counts: 100 gold becomes 200 in an elite room and 400 when
        // doubling is on as well, while 100 experience stays at 200 there.
        const int64_t amount = record().star == 0 ? row()["first_" + field].toInt()
                                                  : offer[field].toInt() * (isNormal() ? 1 : eliteFactor) *
                                                        (doubled && field == "gold" ? 2 : 1);
        ui_.text(label, formatText("+%d", amount));
    }
}

void DungeonInfoLayer::showNormalSweeps() {
    const bool five = the<Settings>().getBool(fiveKey);
    const int times = five ? manySweeps : 1;
    const ButtonLook look = sweepLook(five ? "WDun1" : "ShaoDang");
    // One ticket is enough to switch to the ticket sweep, even when five sweeps are chosen;
    // whether the tickets suffice is left to the tap.
    const bool byTicket = ComFunc::checkOpen(Feature::ticket, Quiet::yes) && user().ticket_ > 0;
    ui_.show("yesImg", five);
    ui_.show("firstSweep", !byTicket);
    ui_.show("secondSweep", byTicket);
    ui_.text("costNum1", row()["stamina"].toInt() * times);
    ui_.text("costNum2", row()["clear_cost"]["ticket"].toInt() * times);
    ui_.button("btnSaoDang", look, [this, times] { sweepWithStamina(times); });
    ui_.button("btnSaoDangReset", look, [this, times] { sweepWithTickets(times); });
}

void DungeonInfoLayer::showEliteSweeps() {
    // While attempts are left, the first button sweeps once and the second five times. Once they
    // are spent, the first goes away and the second asks for a reset, with its price in diamonds.
    const bool spent = needsReset();
    const Quote reset = ComFunc::getNeedCoinByVip("resetDungeon", record().today_reset_times);
    ui_.show("firstSweep", !spent);
    ui_.show("fighting", !spent);
    ui_.text("costNum1", row()["clear_cost"]["stamina"]);
    ui_.picture("costImg2", spent ? "IMGUI/Common/diamond.png" : staminaIcon);
    ui_.text("costNum2", spent ? reset.price : row()["stamina"].toInt() * manySweeps);
    // Hidden only when the attempts are spent and the limit on resets is 0.
    ui_.show("Image_3", !spent || reset.limit > 0);
    ui_.button("btnSaoDang", sweepLook("ShaoDang"), [this] { sweepWithStamina(1); });
    ui_.button("btnSaoDangReset", sweepLook(spent ? "DungeonInfoTip5" : "WDun1"),
               [this, spent] { spent ? askReset() : sweepWithStamina(manySweeps); });
}

void DungeonInfoLayer::fight() {
    // These checks come before the tutorial is moved on, so a fight that can't start leaves its
    // step alone.
    if (isSending(Req::DungeonClear) || !bagHasRoom() || !hasStamina()) return;
    for (const PassedStep& step : passedSteps)
        if (step.serverStep == NewbieDialog::getServerStep() && step.title == row()["title"].toText())
            NewbieDialog::setMyStep(step.myStep);
    fightFunc();
    deleteMe();
}

void DungeonInfoLayer::sweepWithStamina(int times) {
    // The level counts for normal rooms only; elite rooms ask for their feature instead. Both then
    // need all three stars.
    if (isNormal() && user().lv_ < sweepLevel) return showToast(getLanText("DungeonInfoTip1"));
    if (!isNormal() && !ComFunc::checkOpen(Feature::elite)) return;
    if (record().star < allStars) return showToast(getLanText("DungeonInfoTip9"));
    sweepIfPaidFor({.times = times});
}

void DungeonInfoLayer::sweepWithTickets(int times) {
    // Tickets ask for less than stamina does: a single star is enough, and the player's level
    // isn't looked at.
    if (record().star == 0) return showToast(getLanText("DungeonInfoTip8"));
    sweepIfPaidFor({.times = times, .withTickets = true});
}

void DungeonInfoLayer::swept(Sweep sweep) {
    auto& result = open<SaoDangResult>(*this, roomId(), sweep);
    // This screen stays hidden under the result and reports a change however the result was
    // closed.
    result.onClose = [this](Changed) { deleteMe(Changed::yes); };
    hideWhile(result);
}

void DungeonInfoLayer::tellOpener() {
    // The jump is cleared first, so that the opener no longer finds it when it is told.
    the<JumpFunc>().resetJumpDungeon();
    RoomPopup::tellOpener();
}

void DungeonInfoLayer::cbEnterAnim() {
    NewbieDialog::showNewbieDelay(*this, 0.3, [this] {
        NewbieDialog::showNewbieT(*this, {1, 3, ui_.get("btnFight"), getLanText("DungeonSceneTip7")});
        // The server step is read when the delay is over, so the deck fits the step that holds at
        // that moment.
        setTutorialDeck(NewbieDialog::getServerStep());
    });
    NewbieDialog::showOpenNewbieDelay(*this, 0.2, [this] {
        NewbieDialog::showOpenNewbie(*this, {"3_7", 3, ui_.get("btnSaoDangReset"), getLanText("DungeonInfoTip3")});
    });
}

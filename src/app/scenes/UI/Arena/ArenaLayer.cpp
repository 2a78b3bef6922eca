/*
 * Drives an arena's main screen from the record the server keeps: taps send requests, and
 * `cbRequest` sorts the replies. The shop's reply opens the shop, a player's card goes to the
 * subclass's `cbCard`, and any other reply that gets there marks the record as present and redraws
 * the screen. A tap on a rival runs through `tryChallenge`, which ends in a purchase, a paid end
 * to the cooldown or the subclass's `challenge`. A timer redraws the countdown between replies.
 */
#include "app/scenes/UI/Arena/ArenaLayer.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/Arena/ArenaLists.h"
#include "app/scenes/UI/Arena/ArenaViews.h"
#include "app/scenes/UI/MainCity/Shop/ShopLayer.h"

namespace {

constexpr int offered = 3;
constexpr Point redTipPlace{36, 36};
constexpr float roomForTheCooldown = 17;  // by which the count of challenges moves up

const char* shopPicture(Arena arena) {
    if (arena == Arena::single) return "IMGUI/MainCityRes/PvpRes/pvpShop.png";
    if (arena == Arena::warlords) return "IMGUI/MainCityRes/PvpRes/Warlords/warlordsAward.png";
    return "IMGUI/MainCityRes/PvpRes/Fuzion/gongjiguan.png";
}

}  // namespace

// The city fetches the three-team arena's record before it opens the screen.
ArenaLayer::ArenaLayer(Arena arena, std::string_view layout)
    : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
      arena_(arena),
      traits_(ArenaTraits::of(arena)),
      layout_(layout),
      hasRecord_(arena == Arena::fuzion && store().getBaseInfo().known) {}

// The layout has to be loaded first, since the buttons and texts are put on its nodes.
void ArenaLayer::initUI() {
    loadCsbFile(layout_);
    addButtons();
    every(0.2, [this] { showChallenges(); });
    if (!hasRecord_) send(traits_.info);
    // Else it would sell challenges while the new day's free ones wait.
    whenOutdated(*this, [this] { send(traits_.info); });
}

void ArenaLayer::addButtons() {
    addCloseButton(ui_.get("closeBtnNode"));
    ui_.button("btnRules", {"IMGUI/Common/helpIcon.png"}, [this] {
        arena_ == Arena::warlords ? CommonRules::showDlg(traits_.rules) : CommonRules::showDlgScroll(traits_.rules);
    });
    ui_.button("btnRank", {"IMGUI/MainCityRes/PvpRes/rankBtn.png"},
               whenReady([this] { open<PvpRankLayer>(*this, arena_); }));
    ui_.button("btnRecord", {"IMGUI/MainCityRes/PvpRes/recordBtn.png"}, whenReady([this] {
                   open<PvpRecordLayer>(*this, arena_).onClose = [this](Changed) { updateRedTip(); };
               }));
    ui_.button("btnShop", {shopPicture(arena_)}, whenReady([this] { send(Req::ShopShopInfo); }));
    ui_.button("btnBuy", {"IMGUI/MainCityRes/PvpRes/buyTimes.png"}, whenReady([this] { cbBuyTimes(); }));
    showChallenges();
}

// The checks run at the tap, not when the button is made, so a callback wrapped once follows the
// present state. A tap that comes too early is dropped, not kept for later.
Callback<> ArenaLayer::whenReady(Callback<> action) {
    return [this, action] {
        for (const Request request : {traits_.info, traits_.refresh, traits_.setDefence, traits_.resetCooldown,
                                      traits_.buy, traits_.start, Req::MainUserDeckMessage, Req::ShopShopInfo})
            if (isSending(request)) return;
        if (hasRecord_) return action();
        send(traits_.info);  // the first was refused
    };
}

void ArenaLayer::onEnter() {
    updateUI();
}

// Draws nothing without a record, so `showDefence` can count on one when it is called from here.
void ArenaLayer::updateUI() {
    if (!hasRecord_) return;
    // The order of `rankAward` picks the node: its first entry goes to "award1", its second to
    // "award2".
    for (int place = 0; const std::string& stuff : traits_.rankAward)
        ui_.amount(formatText("award%d", ++place), stuff, store().getAward()[stuff].toInt());
    ui_.text("myRankNum", store().getBaseInfo().user_rank);
    ui_.text("fightPower", store().getBaseInfo().strength);
    showDefence();
    showChallenges();
    // Runs from 0 to 3, the champion's cell and then the three offered ones.
    for (int place = 0; place <= offered; ++place) showOpponent(place);
    updateRedTip();
}

// Zero or less means that the wait is over. With `next_fight_time` 1000, a server time of 940
// gives 60 and one of 1010 gives -10. Without a record there is no wait.
int64_t ArenaLayer::secondsToWait() const {
    return hasRecord_ ? store().getBaseInfo().next_fight_time - the<ServerClock>().getTimeStamp() : 0;
}

// On a timer, so it also follows what the screens above this one spend.
void ArenaLayer::showChallenges() {
    if (const ArenaRecord& record = store().getBaseInfo(); hasRecord_) {
        ui_.text("timesLeft", store().challengesLeft());
        // With `free_cnt` 5 the button stays hidden at 4 fights and appears at the fifth.
        ui_.show("btnBuy", record.fight_cnt >= record.free_cnt);
    }
    const bool waits = !canFight();
    ui_.get("today").pos.y = waits ? roomForTheCooldown : 0;
    ui_.text("time", waits ? ComFunc::getMinSec(secondsToWait()).text() : "");
    ui_.text("timeText", waits ? getLanText("Text_PvpLayer2") : "");
    ui_.button("btnChange", {anniu(waits ? 5 : 1), getLanText(waits ? "Text_PvpLayer3" : "Text_PvpLayer4")},
               whenReady([this] {
                   // Asked again at the tap, as the wait may have ended since the button was
                   // drawn. During the wait the same button sells its end, but only to a player
                   // with a challenge left to use.
                   if (canFight()) return void(send(traits_.refresh));
                   store().challengesLeft() > 0 ? cbResetCd() : showToast(getLanText("AcheronTip2"));
               }));
}

// The list counts from 0, so place 1 reads entry 0 and place 3 reads entry 2.
Json ArenaLayer::opponentAt(int place) const {
    return place == 0 ? store().getOpponentFirst() : store().getOpponentList()[size_t(place - 1)];
}

void ArenaLayer::showOpponent(int place) {
    const Ui cell = ui_.part(formatText("opponent%d", place));
    const Json opponent = opponentAt(place);
    cell.root().visible = !opponent.empty();
    // The cell is already hidden here; whatever it showed before stays in it unseen.
    if (opponent.empty()) return;

    const int64_t rank = opponent[traits_.rank].toInt();
    showRank(cell, rank, ArenaViews::rankArt);
    cell.text("name", opponent["name"]);
    cell.text("power", opponent[traits_.offerPower].toInt());

    // The champion, and the player himself when the offer holds his own rank, can only be looked
    // at.
    const bool rival = place > 0 && rank != store().getBaseInfo().user_rank;
    const Callback<> look = whenReady([this, place] { askForCard(place, Purpose::look); });
    const Callback<> act = rival ? whenReady([this, place] { tryChallenge(place); }) : look;
    const char* action = !rival                 ? "Text_PrayGodLayer3"
                         : isUnfought(opponent) ? "ArenaResume"
                                                : "Text_GodWeaponPlaceFloor1";
    cell.button("btn", {anniu(rival ? 3 : 2), getLanText(action)}, act);
    auto& head = cell.keep<ComLeaderHead>("head");
    head.updateUI(arena_ == Arena::fuzion ? PlayerHead::of(opponent) : ArenaViews::headOf(opponent));
    // In the single arena a tap on the head shows even a rival's card; in the others it does the
    // same as the button.
    head.onClick = [tap = arena_ == Arena::single ? look : act] {
        MusicDirector::playUISure();
        tap();
    };
}

void ArenaLayer::updateRedTip() {
    UIRedTipEx::extend(ui_.get("btnRecord"), redTipPlace, store().getRedTip());
    UIRedTipEx::extend(ui_.get("btnShop"), redTipPlace, the<ShopData>().checkShopRedTip(traits_.shop));
}

// An empty `unfought` means no such opponent. Without that check a player whose uid reads as empty
// would match it.
bool ArenaLayer::isUnfought(const Json& opponent) const {
    const std::string& unfought = store().getBaseInfo().unfought;
    return !unfought.empty() && opponent["uid"].toText() == unfought;
}

// A challenge already paid for skips both the count and the cooldown. For others the count comes
// first: with none left and a wait running, the player is offered challenges.
void ArenaLayer::tryChallenge(int place) {
    if (isUnfought(opponentAt(place))) return challenge(place);
    if (store().challengesLeft() <= 0) return cbBuyTimes();  // the end of the wait alone would be paid for nothing
    if (!canFight()) return cbResetCd();
    challenge(place);
}

// The place and purpose wait here for `cbRequest`. One pair is enough, because `whenReady` lets no
// second card be asked for while the first is on its way.
void ArenaLayer::askForCard(int place, Purpose purpose) {
    askedPlace_ = place;
    askedFor_ = purpose;
    send(Req::MainUserDeckMessage, ArenaViews::cardRequest(arena_, opponentAt(place)));
}

// A second save is dropped while the first awaits its reply.
void ArenaLayer::saveDefence(const Json& deck) {
    if (!isSending(traits_.setDefence)) send(traits_.setDefence, {{"defend_deck", deck}});
}

void ArenaLayer::cbResetCd() {
    pay(*this, {.price = the<DICT>().serverMainCfg[traits_.resetPrice].toInt(),
                .question = getLanText("Text_PvpLayer7"),
                .request = traits_.resetCooldown});
}

// Gives a kind of purchase where the cooldown gives a price from the server's configuration.
void ArenaLayer::cbBuyTimes() {
    pay(*this, {.kind = traits_.purchaseKind, .question = getLanText("Text_PvpLayer11"), .request = traits_.buy});
}

void ArenaLayer::openShop() {
    auto& shop = open<ShopLayer>(*this, traits_.shop);
    shop.onClose = [this](Changed) { updateRedTip(); };
    hideWhile(shop);
}

void ArenaLayer::cbRequest(Request request, const Json& reply) {
    if (request == Req::ShopShopInfo) return openShop();
    if (request == Req::MainUserDeckMessage) {
        // A card with the player's own rank is his own, so it gets place 0 whatever was tapped,
        // and no fight is offered on it.
        const bool himself = reply[traits_.rank].toInt() == store().getBaseInfo().user_rank;
        return cbCard(reply, himself ? 0 : askedPlace_, askedFor_);
    }
    hasRecord_ = true;
    if (request == traits_.resetCooldown) showToast(getLanText("Text_PvpLayer6"));
    if (request == traits_.buy) showToast(getLanText("Text_PvpLayer5"));
    // The editor stays open until the save is answered, and may be gone by then, hence the check.
    if (request == traits_.setDefence && editor_) editor_->deleteMe();
    updateUI();
}

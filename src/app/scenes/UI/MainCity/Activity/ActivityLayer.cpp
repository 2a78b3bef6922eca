/*
 * Stands between the tabs, the pages and the server. It asks for the list and then reports a look
 * at one entry; a tap on a tab reports a look too, and the page changes only when the answer is
 * in. Pages send through ask(), which also locks the tabs while a draw is under way. What a draw
 * has won waits in result_ until the page has played its run.
 */
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

CLayerBase* FromCity::activities(Node& city, const std::string& key) {
    return &open<ActivityLayer>(city, key);
}

ActivityLayer::ActivityLayer(const std::string& pending)
    : HubLayer(the<ActivityData>(), "CSB/MainCity/Activity/ActivityLayer.csb", pending), pending_(pending) {}

void ActivityLayer::initUI() {
    HubLayer::initUI();
    list_->onTap = [this](int row) { rowTapped(row); };
    // The tutorial shows one page, and leaves the others for later.
    constexpr int tutorialRow = 2, lastLockedStep = 17;
    // Uses what the store has already, without waiting for the list. Row 2 exists only from three
    // rows on; the list is locked even if it is shorter.
    if (user().first_newbie_ && user().newbie_step_ <= lastLockedStep) {
        refreshTabs();
        if (list_->rows() > tutorialRow) list_->select(tutorialRow);
        enableTableView(false);
    }
    send(Req::ActiveGetActiveInfo);
}

void ActivityLayer::lookAt(const std::string& id) {
    send(Req::ActiveHaveALook, {{"award_type", id}});
}

// Only starts the look; looked() changes the page. Until then the token in tapped_ keeps the list
// locked, and tappedId_ tells the answer which entry was meant.
void ActivityLayer::rowTapped(int row) {
    const std::string id = list_->nameOf(row);
    if (isSending(Req::ActiveHaveALook) || !store_.getAllActivityInfoById(id)) return;
    tappedId_ = id;
    tapped_ = list_->touchLock.hold();
    lookAt(id);
}

void ActivityLayer::looked() {
    // The token moves into the timer, so the list stays locked for another 0.2 seconds and is
    // freed along with the callback.
    after(0.2, [rests = std::exchange(tapped_, {})] {});
    const std::string id = std::exchange(tappedId_, {});
    // Looked up again, because the entry may have gone from the store since the tap.
    store_.getAllActivityInfoById(id) ? showActivity(id) : updateActivity();
}

void ActivityLayer::cbRequest(Request request, const Json&) {
    const ActivityData& data = the<ActivityData>();
    holdTabs();
    switch (request) {
    case Req::ActiveGetActiveInfo:
        if (data.getAllActivityInfo().empty()) return updateActivity();
        return lookAt(pending_.empty() ? data.getActivityFirstKey() : pending_);
    case Req::ActiveHaveALook: return looked();
    case Req::ActiveSmashEgg:
        // Smashing all the eggs at once has no run to wait for, so the awards are shown directly.
        if (sent()["pos"] == allEggs) return showWon(data.eggAward);
        return startRun(&ActivityPage::smashEggAnim, [this, won = data.eggAward] { showWon(won); });
    case Req::ActiveRollLuckyWheel:
        return startRun(&ActivityPage::rotateAnim, [this, won = data.luckyAward] { showWon(won); });
    case Req::Active_RollLuckyGrid:
        return startRun(&ActivityPage::runRollAction, [this, won = data.rollLuckyAwardInfo] {
            updateActivity();
            // The delay hangs on the running scene and not on the hub, so the awards still appear
            // if the hub closes within the 0.7 seconds.
            the<Director>().running().content().after(0.7, [won] { AwardShowInstance::showWard(won); });
        });
    default: updateActivity();
    }
    if (request == Req::ActiveBuyGrowthFund) showToast(getLanText("ActivityTip1"));
}

void ActivityLayer::cbRefused(Request request) {
    holdTabs();
    const bool isLook = request == Req::ActiveHaveALook || request == Req::ActiveGetActiveInfo;
    if (!isLook) {
        // The page has put its buttons to rest for this request, and needs to hear of the refusal
        // to wake them.
        if (page_) page_->requestRefused(request);
        return;
    }
    tapped_ = {};
    if (std::exchange(tappedId_, {}).empty()) updateActivity();  // what the store has is better than nothing
}

// A result that still waits is shown first, so that the new one doesn't overwrite it. The new one
// must be stored before the run begins, since a run may call back at once, as the wheel does when
// there are no ids to go to. endRun() empties result_, so the page's callback and the page's
// leaving can't both show it.
void ActivityLayer::startRun(void (ActivityPage::*run)(Callback<>), Callback<> result) {
    endRun();
    result_ = std::move(result);
    if (!page_) return endRun();
    ((*page_).*run)(whileAlive([this] { endRun(); }));
}

void ActivityLayer::showWon(const Json& awards) {
    if (awards.empty()) return updateActivity();
    AwardShowInstance::packShowWard(awards, AwardShowInstance::Force::list, whileAlive([this] { updateActivity(); }));
}

// Whoever leaves in the middle of a run still sees what he has won.
void ActivityLayer::tellOpener() {
    endRun();
    HubLayer::tellOpener();
}

// True only if the request has gone out, which is when a page may rest its buttons. While one of
// the same kind is on its way, a second is not sent.
bool ActivityLayer::ask(Request request, const Json& fields, Shown shown) {
    const bool asked = !isSending(request) && send(request, fields, shown);
    holdTabs();
    return asked;
}

// While a draw is under way: the page plays its run.
void ActivityLayer::holdTabs() {
    const bool draws =
        isSending(Req::ActiveSmashEgg) || isSending(Req::ActiveRollLuckyWheel) || isSending(Req::Active_RollLuckyGrid);
    // Called after each attempt to send and after each answer or refusal, so the lock follows the
    // requests. Dropping the token frees the tabs.
    drawing_ = draws ? list_->touchLock.hold() : nullptr;
}

void ActivityLayer::requestToGetAward(const Claim& claim) {
    ask(Req::ActiveGetAward,
        {{"award_type", claim.award_type}, {"award_id", claim.award_id}, {"item_id", claim.item_id}}, claim.shown);
}

bool ActivityLayer::requestRollLuckyGrid(Grid how, Shown shown) {
    return ask(how == Grid::roll ? Req::Active_RollLuckyGrid : Req::Active_RefreshLuckyGrid, {}, shown);
}

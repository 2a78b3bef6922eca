/*
 * Turns taps on the pass's map and on the buttons around it into tips, dialogs or requests, and
 * turns the replies into changes of the map. The replies land in cbRequest(), which refreshes the
 * buttons and then reads KillGeneralData, not the reply itself. An opened box passes through a
 * chain: tapBox() sends, openBox() plays the animation and shows the content, showBigBox() follows
 * when that closes, and findBoxCb() at last lets the map move on. A sweep joins the same chain at
 * showBigBox() if it brought gold boxes.
 */
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralLayer.h"

#include "app/Common/Awards/KillGeneralBoxInfo.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Data/Shops/ShopData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Arena/PlayerCards.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralBoxes.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralChooseLayer.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralMap.h"
#include "app/scenes/UI/MainCity/Shop/ShopLayer.h"

namespace {

constexpr char shopType[] = "general_shop";
// One key for both the limit and the price of a reset, so the two are looked up under the same
// rule.
constexpr char resetKind[] = "reset_general_kill";
const std::string pictures = "IMGUI/MainCityRes/KillGeneralRes/";

const KillGeneralData& store() {
    return the<KillGeneralData>();
}

}  // namespace

void KillGeneralLayer::init() {
    name = "pass";
    size = designSize;
    map_ = &add<KillGeneralMap>([this](int tag) { cbKillGeneralMap(tag); });
    ui_ = Ui::load(*this, "CSB/MainCity/KillGeneral/KillGeneralLayer.csb");
    ui_.button("btnBack", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [] { leaveScene(); });
    ui_.button("btnHelp", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("killGeneral"); });
    ui_.button("btnReset", {pictures + "kgReset.png"}, [this] { askReset(); });
    // The shop is not opened here but in cbRequest(), once its goods have been answered.
    ui_.button("btnKGShop", {pictures + "KGShop.png"}, [this] { send(Req::ShopShopInfo); });
    whenOutdated(*this, [this] { send(Req::DungeonKillGeneralInfo); });
}

void KillGeneralLayer::onEnter() {
    updateUI();
    // building(1) is looked up when the delay is over, not before, because updateBuilds() replaces
    // the buttons and an earlier reference could be to a removed one.
    NewbieDialog::showOpenNewbieDelay(*this, 0.2, [this] {
        NewbieDialog::showOpenNewbie(
            *this, {.serverStep = "6_9", .myStep = 3, .touchNode = map_->building(1), .deltaPt = {0, 30}});
    });
}

void KillGeneralLayer::updateUI() {
    ui_.button("btnClear", {pictures + "kgClear.png"}, [this] { sweep(); }).setDark(!store().canSweep());
    ui_.text("KGTokenNum", user().generalToken_);
    UIRedTipEx::extend(ui_.get("btnKGShop"), {40, 44}, the<ShopData>().checkShopRedTip(shopType));
    // The button goes as soon as the resets used reach what the player's VIP level allows: with 2
    // allowed it shows at 0 and 1 and is hidden at 2.
    ui_.show("btnReset",
             store().getHasReset() < GeneralsPass::resetsAllowed(ComFunc::getNeedCoinByVip(resetKind).limit));
}

// The order of the branches matters. The shop's reply has nothing to do with the course and is
// dealt with first; a new course then comes before all that reads awards or box states. What gets
// past the last test is the reply to a sweep.
void KillGeneralLayer::cbRequest(Request request, const Json&) {
    updateUI();
    if (request == Req::ShopShopInfo) {
        auto& shop = open<ShopLayer>(*this, shopType);
        shop.onClose = [this](Changed) {
            ui_.show("tokenNode");
            updateUI();
        };
        return ui_.show("tokenNode", false);
    }
    if (store().getRefreshFiveAm()) return showNewCourse();
    if (request == Req::DungeonKillGeneralInfo) return map_->showAnew();
    // The box's number is read back from the request that was sent.
    if (request == Req::DungeonOpenKillGeneralBox) return openBox(int(sent()["box_id"].toInt()));
    map_->updateBuilds();
    if (request == Req::DungeonResetKillGeneral) return showToast(getLanText("DungeonInfoTip4"));
    // Read before the dialog opens and kept by the callback, so a record merged in the meantime
    // can't change the number shown.
    const int64_t goldBoxes = store().getGoldBoxCount();
    open<KillGeneralClear>(*this, store().getAwardShow()[0]).onClose = [this, goldBoxes](Changed) {
        if (goldBoxes > 0) showBigBox(goldBoxes);
    };
}

// Whatever was asked for belonged to the old one.
void KillGeneralLayer::showNewCourse() {
    // updateBuilds() does its work in a callback of the loader, so this is done here at once and
    // not left to initBuilds().
    the<KillGeneralData>().setRefreshFiveAm();
    map_->updateBuilds();
    showToast(getLanText("KillGTipNewDay"));
}

// ---- The map

void KillGeneralLayer::cbKillGeneralMap(int tag) {
    MusicDirector::playUISure();
    // Tags above boxTags are boxes: 1003 is box 3, while 7 is barrier 7.
    tag > KillGeneralMap::boxTags ? tapBox(tag - KillGeneralMap::boxTags) : tapBarrier(tag);
}

// Only the next barrier can be fought. With 5 as the next, a tap on 6 or on 4 gets a tip of its
// own, and 5 itself waits until an openable box has been emptied. allBeaten is no barrier's number
// and must be ruled out before the comparisons.
void KillGeneralLayer::tapBarrier(int barrier) {
    const int next = store().getBarrierId();
    if (next == GeneralsPass::allBeaten) return showToast(getLanText("KillGTip5"));
    if (barrier > next) return showToast(getLanText("KillGTip6"));
    if (barrier < next) return showToast(getLanText("isKillAll"));
    if (store().openableBox() > 0) return showToast(getLanText("KillGTip7"));
    open<KillGeneralInfo>(
        *this, store().getEnemyInfo(), [this] { chooseTeam(); }, KillGeneralInfo::Form::genernal);
}

// The number is remembered as the team screen opens. If a merged record names another barrier, the
// screen closes, since its team was meant for one that is no longer next.
void KillGeneralLayer::chooseTeam() {
    const int barrier = store().getBarrierId();
    auto& team = open<KillGeneralChooseLayer>(*this, barrier);
    team.onClose = [this](Changed) {
        if (store().getRefreshFiveAm()) showNewCourse();
        updateUI();
    };
    afterMerge(team, {Req::DungeonKillGeneralInfo}, [&team, barrier] {
        if (store().getBarrierId() != barrier) team.deleteMe();
    });
}

// A box without data does nothing. A taken one gives a tip, an earned one is asked for, and one in
// another state just shows what it holds.
void KillGeneralLayer::tapBox(int id) {
    const KillGeneralData::Box* box = store().getBoxData(id);
    if (!box) return;
    if (box->can_get == KillGeneralData::Box::taken) return showToast(getLanText("HaveGet"));
    if (box->can_get == KillGeneralData::Box::earned)
        return void(send(Req::DungeonOpenKillGeneralBox, {{"box_id", id}}));
    open<KillGeneralBoxInfo>(*this, box->award);
}

// ---- Boxes

// Nothing can be touched until its content shows.
void KillGeneralLayer::openBox(int box) {
    // The callbacks hold copies of the token, so the lock lasts through the animation and the half
    // second after it. The award is copied at the start too, as the store may hold another by
    // then.
    const Lock::Token noTouch = the<Director>().running().inputLock.hold();
    map_->openBox(box, [this, noTouch, award = store().getAwardShow()[0]] {
        after(0.5, [this, noTouch, award] {
            open<KillGeneralBox>(*this, award).onClose = [this](Changed) { showBigBox(0); };
        });
    });
}

// The count is 0 after a single opened box and positive after a sweep.
void KillGeneralLayer::showBigBox(int64_t boxCount) {
    open<KillGeneralBoxLayer>(*this, boxCount).onClose = [this](Changed) { findBoxCb(); };
}

void KillGeneralLayer::findBoxCb() {
    // The flag and the arrow come first, then the next group drops in.
    map_->bringUpToDate();
    map_->dropBuildBox();
    updateUI();
}

// ---- Sweep and reset

void KillGeneralLayer::sweep() {
    if (!GeneralsPass::maySweep(user().lv_, user().viplv_))
        return showToast(getLanText("KillGClearTip2", GeneralsPass::sweepLv, GeneralsPass::sweepVip));
    if (!store().canSweep()) return showToast(getLanText("KillGNoSweep"));
    send(Req::DungeonClearKillGeneral);
}

void KillGeneralLayer::askReset() {
    // The price depends on the resets already used; at 0 the question is the one without a cost.
    const int64_t price = GeneralsPass::resetPrice(store().getHasReset(), ComFunc::getNeedCoinByVip(resetKind).price);
    pay(*this, {.price = price,
                .question = getLanText(price > 0 ? "KillGTip10" : "KillGTip4"),
                .request = Req::DungeonResetKillGeneral});
}

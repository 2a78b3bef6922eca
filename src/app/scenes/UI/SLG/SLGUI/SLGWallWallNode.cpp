/*
 * Runs the wall's tab: it shows the level, the damage, the day's resources and the city's moves,
 * and sends the requests to raise, repair, hurry and collect. updateUI reads the city's record
 * once and hands it to the show methods, while the click handlers read it again, as it may have
 * changed since the drawing. Replies come to cbRequest, which draws the page anew. showState sets
 * isReady_, by which myUpdate chooses between a full redraw and a partial one.
 */
#include "app/Common/Prompts/GetWayNode.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/SLGScene.h"
#include "app/scenes/UI/SLG/SLGUI/CoolDownPrompt.h"
#include "app/scenes/UI/SLG/SLGUI/SLGWallUpNode.h"
#include "app/scenes/UI/SLG/SLGUI/WallPages.h"
#include "engine/figure/Figure.h"
#include "rules/StuffId.h"

namespace {

// The value of can_collect once the gift is taken. With 0 the gift is still drawn, but collect
// refuses it just the same.
constexpr int64_t collected = 2;
constexpr Color damaged{255, 90, 70};

using MapActions::WithCity;

SLGData& map() {
    return the<SLGData>();
}

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

// Without a city of his own the record is an empty Json, so readers get their defaults, such as a
// whole wall for wall_hp.
Json city() {
    const MapPlace* own = map().getMyCityData();
    return own ? own->record : Json();
}

Json wallRow(int64_t lv) {
    return the<DICT>().wallConfig[std::to_string(lv)];
}

// "87.5%"
std::string percentOf(int64_t hp) {
    // Health is kept in hundredths of a percent: 8750 becomes 87.5.
    return Json(double(hp) / 100).toText() + '%';
}

}  // namespace

void SLGWallWallNode::initUI() {
    ui_.button("ruleNode", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.6f}, [] {
        // Looked up at the click, so the rules name the protection of the level the wall has by
        // then.
        const int64_t protection = wallRow(city()["lv"].toInt())["wall_protect"].toInt();
        const std::string rules = Language::getLanTable("CommonRulesTip2")["wallUpXX"].toText();
        CommonRules::showDlg("wallUp", {}, formatText(rules, protection));
    });
    ui_.onTap("city", [this] { tellWall(); });
    ui_.get("gift").add<Figure>("Img/UiSpine/redbag/redbag.ExportJson").play("redbag");
    ui_.onTap("collect", [this] { collect(); });
}

void SLGWallWallNode::updateUI() {
    const Json own = city();
    const int64_t lv = own["lv"].toInt();
    ui_.text("textLv", "Lv." + std::to_string(lv));
    ui_.text("dayHaveTip", getLanText("SLGThrTop8") + wallRow(lv)["wall_day_produce"].orElse("--").toText());
    const int64_t hp = own["wall_hp"].toInt(MapRules::wholeWall);
    ui_.text("textPer", percentOf(hp), hp < MapRules::wholeWall ? damaged : Color::white);
    ui_.bar("loadingBar", hp, MapRules::wholeWall);
    showGift(own);
    showState(own);
    showActions(own);
}

void SLGWallWallNode::myUpdate() {
    // While the wall is damaged or waits, the whole page is redrawn each time, which moves the
    // countdown and notices when the wait ends. Once it is ready, just the parts that still depend
    // on the clock follow.
    if (!isReady_) return updateUI();
    showGift(city());  // midnight brings the next
    showActions(city());
}

void SLGWallWallNode::showGift(const Json& own) {
    const bool isCollected = own["can_collect"].toInt() == collected;
    ui_.show("isHave", isCollected);
    ui_.show("gift", !isCollected);
    UIRedTipEx::extend(ui_.get("collect"), {84, 84}, map().getSLGCollectResRed());
}

// A damaged wall is refilled, a ready one raised. One that waits is hurried, if it could rise then; else its button
// says what is missing.
void SLGWallWallNode::showState(const Json& own) {
    // A level without a row in the config lies beyond the top.
    const Json next = wallRow(own["lv"].toInt() + 1);
    const bool isAtTop = !next.exists();
    // At the top there is nothing to wait for, so the wait is 0 and an undamaged wall there counts
    // as ready too.
    const int64_t wait = isAtTop ? 0 : map().wallUpEnd() - now();
    const bool couldRise = next["wall_limit"].toInt() <= user().lv_ && SLGWallUpNode::canPay(next);
    const bool isDamaged = own["wall_hp"].toInt(MapRules::wholeWall) < MapRules::wholeWall;
    isReady_ = !isDamaged && wait <= 0;
    // A damaged wall shows the city's place and no countdown, since repair comes before any
    // raising.
    ui_.text("timeDown", wait > 0 && !isDamaged ? getLanText("SLGWait") + ComFunc::getHourMinSec(wait).text()
                                                : formatText("x=%d,y=%d", map().getMySPos().x, map().getMySPos().y));
    ui_.show("lvMax", isAtTop && !isDamaged);
    ui_.show("upAddNode", isDamaged || !isAtTop);
    const auto button = [this](const char* text, Callback<> onClick) {
        ui_.button("upAddNode", {anniu(2), getLanText(text)}, std::move(onClick));
    };
    // Damage is tested first, so a wall at its top still gets the repair button. An undamaged one
    // at its top gets none, and upAddNode is hidden.
    if (isDamaged)
        button("SLGJQTip7", [this] { doFillWall(); });
    else if (wait > 0 && couldRise)
        button("CorwAddSpeed", [this] {
            offerToEndWaiting(*this, map().wallUpEnd(), map().settings().instant_end_wall_up_cd_cost,
                              [this](Shown shown) { map().sendRequest(*this, Req::SlgCancelWallUpCd, {}, shown); });
        });
    else if (!isAtTop)
        button("Text_HTDetaillistcellNode3", [this] { levelUp(); });
    UIRedTipEx::extend(ui_.get("upAddNode"), {80, 26}, !isDamaged && wait <= 0 && map().getSLGWallRed());
}

void SLGWallWallNode::showActions(const Json& own) {
    for (const WithCity action : {WithCity::moveAnywhere, WithCity::chooseSite, WithCity::raiseShield})
        showAction(action, own);
}

void SLGWallWallNode::showAction(WithCity action, const Json& own) {
    // The parts of the layout are named after the enum's numbers, so a change to the values of
    // WithCity has to be matched there.
    const Ui row = ui_.part("action" + std::to_string(int(action)));
    const int64_t peaceEnd = own["war_avoid_end"].toInt();
    // The shield still counts as running in its last second, when peaceEnd equals now. The peace
    // has no bearing on the two moves, which can't be running.
    const bool isRunning = action == WithCity::raiseShield && peaceEnd >= now(), isFree = MapActions::isFree(action);
    const std::string item = MapActions::itemFor(action);
    row.text("tip", isRunning ? getLanText("SLGShieldHolds") + ComFunc::getHourMinSec(peaceEnd - now()).text()
                    : isFree  ? getLanText("SLGFree")
                              : "");
    row.show("cost", !isRunning && !isFree);
    row.picture("item", ImgGet::getStuffImg(item));
    const char* text = action == WithCity::moveAnywhere ? "SLGFourTop5"
                       : action == WithCity::chooseSite ? "SLGFourTop6"
                                                        : "SLGShield";
    // The handler keeps isRunning and isFree as they were drawn, but counts the items at the
    // click. It holds no pointer to the page, which act closes.
    row.button("btnNode", {anniu(isRunning ? 6 : 2), getLanText(text), 30}, [action, item, isFree, isRunning] {
        if (isRunning) return showToast(getLanText("SLGNightTop3"));
        if (isFree || ComFunc::getNumById(item) > 0) return act(action);
        if (action != WithCity::raiseShield && map().getCardStateNum() > 0) return showToast(getLanText("SLGSixTop4"));
        GetWayNode::jumpForSLG(item);
    });
}

// The scene is fetched before the wall closes. As act is static and uses nothing but scene and
// action after closeWall, it doesn't depend on the page still being there.
void SLGWallWallNode::act(WithCity action) {
    SLGScene* scene = SLGScene::current();
    if (!scene) return;
    scene->closeWall();
    if (action == WithCity::moveAnywhere) scene->moveAnywhere();
    if (action == WithCity::chooseSite) scene->chooseSite();
    if (action == WithCity::raiseShield) scene->raiseShield();
}

void SLGWallWallNode::levelUp() {
    // Asked again here because the wall may have been damaged since the button was drawn.
    if (city()["wall_hp"].toInt(MapRules::wholeWall) < MapRules::wholeWall) return showToast(getLanText("SLGSixTop2"));
    const Json next = wallRow(city()["lv"].toInt() + 1);
    if (next["wall_limit"].toInt() > user().lv_)
        return showToast(getLanText("TimeComeTip2", next["wall_limit"].toInt()));
    // The callback uses this page, and another tab may have replaced it by the time the player
    // agrees, hence whileAlive.
    open<SLGWallUpNode>(*this, wallRow(city()["lv"].toInt()), next,
                        whileAlive([this] { map().sendRequest(*this, Req::SlgWallLvUp, Json::object()); }));
}

void SLGWallWallNode::doFillWall() {
    // A function and not a value, because the time is needed afresh: once for the dialog's text
    // and again when the player agrees, as the wall may be whole by then. In that case he pays
    // nothing.
    const auto recovery = [] {
        return MapRules::wallRecovery(map().settings(), city()["wall_hp"].toInt(MapRules::wholeWall),
                                      city()["wall_ruined"].toInt() == 1);
    };
    // Read once, so the price he is charged is the one he was shown.
    const int64_t price = map().settings().fill_wall_hp_cost;
    if (recovery() <= 0) return;
    open<TipNode>(*this, TipNode::okCancel(getLanText("SLGThrTop7", ComFunc::getHourMinSec(recovery()).text(), price),
                                           [this, recovery, price] {
                                               if (recovery() <= 0) return showToast(getLanText("SLGEleveTip9"));
                                               pay(*this, {.price = price, .then = [this](Shown shown) {
                                                               map().sendRequest(*this, Req::SlgRestoreWallHp, {},
                                                                                 shown);
                                                           }});
                                           }));
}

// Refuses in two steps: first if there is nothing to collect or it has been taken, then if the
// wall is damaged. A state of 1 with a whole wall goes through to the request.
void SLGWallWallNode::collect() {
    const Json own = city();
    if (const int64_t state = own["can_collect"].toInt(); state == 0 || state == collected)
        return showToast(getLanText("SLGCollected"));
    if (own["wall_hp"].toInt(MapRules::wholeWall) < MapRules::wholeWall)
        return showToast(getLanText("SLGSixTop3", 100));
    map().sendRequest(*this, Req::SlgcollectResources, Json::object());
}

void SLGWallWallNode::tellWall() {
    const Json wall = wallRow(city()["lv"].toInt());
    open<TipNode>(*this, TipNode::Params{.mytype = TipNode::typeOne,
                                         .myContent = getLanText("SLGSevenTop7", wall["wall_protect"].toInt(),
                                                                 wall["wall_day_produce"].toInt()),
                                         .tipName = getLanText("SLGSevenTop6", wall["wall_lv"].toInt()),
                                         .btnTextOne = getLanText("T_sure")});
}

// Repairs and collecting get no message, but each reply leads to updateUI. That also sets isReady_
// anew, so after a rise the countdown starts to move again.
void SLGWallWallNode::cbRequest(Request request, const Json&) {
    if (request == Req::SlgWallLvUp) showToast(getLanText("SLGWallRisen"));
    if (request == Req::SlgCancelWallUpCd) showToast(getLanText("SLGNightTop8"));
    updateUI();
}

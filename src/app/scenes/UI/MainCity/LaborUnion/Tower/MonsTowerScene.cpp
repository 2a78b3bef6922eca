/*
 * Runs the tower's scene: rooms to fight in, boxes to open, and buttons for dialogs and purchases.
 * The tower's state comes from MonsTowerData and is drawn by two paths: update() runs on a timer
 * for challenges, coins, the open state and boxes, while updateData() draws floor and rooms after
 * a reply. Taps other than the back button's go through menuCallback, which holds an action back
 * until old data has been asked for anew; cbRequest then redraws and lets it run.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerScene.h"

#include "app/Common/Labels/NumIcon.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerBtns.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerDialogs.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerFight.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerScoreLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerSpoilLayer.h"

namespace {

constexpr double tick = 0.2;
constexpr int64_t freshFor = 10;  // seconds
constexpr float boxPitch = 160, roomHeight = 436;
constexpr char folder[] = "IMGUI/MainCityRes/LaborUnionRes/MonsTowerRes/";

MonsTowerData& store() {
    return the<MonsTowerData>();
}

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

// Without a member record for the player the answer is no.
bool isMaster() {
    const GuildMember* me = the<LaborUnionData>().getMyself();
    return me && me->position == int(GuildPost::master);
}

std::string openHours() {
    const auto hourOf = [](int64_t moment) { return ComFunc::getDateWithZone(moment).hour; };
    const MonsTowerData::Tower& tower = store().getTowerMons();
    return formatText(getLanText("MonsTowerTip29"), hourOf(tower.start_time), hourOf(tower.end_time));
}

}  // namespace

Owned<Scene> FromHall::monsterTower() {
    return make<MonsTowerScene>();
}

void MonsTowerScene::init() {
    BaseScene::init();
    ui_ = Ui::load(content(), "CSB/MainCity/LaborUnion/MonsTowerScene.csb");
    for (int room = 1; room <= int(TowerRules::rooms); ++room) {
        rooms_.push_back(&ui_.keep<MonsTowerRoomBtn>(formatText("room%d", room), room));
        rooms_.back()->onClick = [this, room] { menuCallback([this, room] { goFight(room); }); };
    }
    // Runs up to and including slots, as slot 0 is the free box, which openBox sends with a type
    // of its own.
    for (int slot = 0; slot <= MonsTowerData::slots; ++slot) {
        auto* box = boxes_.emplace_back(&ui_.get("boxes").add<MonsTowerBoxBtn>(slot));
        box->pos = {boxPitch * float(slot), 0};
        // The state is read at the tap, before menuCallback may wait for a reply, so tapBox acts
        // on the box as the player saw it.
        box->onClick = [this, slot, box] { menuCallback([this, slot, state = box->state()] { tapBox(slot, state); }); };
    }
    ui_.text("openHours", openHours());
    initBtns();
    // Comes after initBtns, which creates the coins_ that update() writes to.
    update();
    every(tick, [this] { update(); });
}

void MonsTowerScene::initBtns() {
    const auto picture = [](std::string_view name) { return std::string(folder) + std::string(name); };
    ui_.button("btnBack", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [this] { goBack(); });
    leavesBy("btnBack");
    ui_.button("btnHelp", {"IMGUI/Common/helpIcon.png"},
               [this] { menuCallback([] { CommonRules::showDlg("monsTower"); }); });
    ui_.button("btnScore", {picture("monsTowerScore.png")},
               [this] { menuCallback([this] { send(Req::GuildMonTowerTop); }); });
    ui_.button("btnSpoils", {picture("monsTowerSpoils.png")},
               [this] { menuCallback([this] { send(Req::GuildSpoilInfo); }); });
    ui_.button("btnSet", {picture("monsTowerSet.png")}, [this] {
        menuCallback([this] {
            open<MonsTowerSetLayer>(*this, Callback<int>([this](int floor) {
                send(Req::GuildSetTommorrowFloor, {{"floor", floor}});
            }));
        });
    });
    ui_.show("btnSet", isMaster());
    ui_.button("btnPlus", {"IMGUI/HeroSys/HeroPratice/potentPlus.png"},
               [this] { menuCallback([this] { cbBuyTimes(); }); });
    coins_ = &ui_.keep<NumIcon>("coins", NumIcon::Params{.num = user().coin_});
}

void MonsTowerScene::fit(Size visibleSize) {
    BaseScene::fit(visibleSize);
    // A negative content position means that so much is cut off at top and bottom. At -40 the two
    // bars move 40 inwards and the rooms shrink to 1 - 80 / 436, about 0.82; at 0 or above nothing
    // is moved or scaled.
    const float cutOff = std::max(0.f, -content().pos.y);
    ui_.get("top").pos.y = -cutOff;
    ui_.get("bottom").pos.y = cutOff;
    ui_.get("rooms").setScale(1 - 2 * cutOff / roomHeight);
}

void MonsTowerScene::goBack() {
    leaveScene();
}

void MonsTowerScene::onEnter() {
    BaseScene::onEnter();
    // drawnAt_ is 0 until the first drawing, so coming back to the scene doesn't draw it again.
    if (drawnAt_ == 0) updateData();
    MusicDirector::playMusic(MusicDirector::getMainCityMuisc());
}

void MonsTowerScene::update() {
    MonsTowerData::Tower& tower = store().getTowerInfo();
    coins_->setString(user().coin_);
    // Called before left_cnt is read, so that a change it makes to the tower shows in the same
    // tick.
    const int64_t wait = ComFunc::updateChallengeTime(tower);
    ui_.text("challenges", getLanText("MonsTowerTip1") + std::to_string(tower.left_cnt));
    ui_.text("nextChallenge", formatText(getLanText("MonsTowerTip2"), ComFunc::getHourMinSec(wait).text()));
    const char* state = store().isTowerOpen() ? "open" : "close";
    ui_.picture("openState", formatText("IMGUI/MainCityRes/LaborUnionRes/Loong/%sIcon.png", state));
    for (MonsTowerBoxBtn* box : boxes_) box->updateUI();
}

void MonsTowerScene::updateData() {
    const MonsTowerData::Tower& tower = store().getTowerMons();
    // A floor of 0 is shown as 1.
    ui_.text("floor", formatText(getLanText("MonsTowerTip3"), std::max(tower.floor, 1)));
    // total_progress is a fraction: 0.256 fills 25.6 percent of the bar.
    ui_.get<ProgressBar>("floorBar").setPercent(100 * tower.total_progress);
    ui_.text("floorPercent", formatText("%.2f%%", 100 * tower.total_progress));
    for (MonsTowerRoomBtn* room : rooms_) room->updateUI();
    drawnAt_ = now();
}

// One action can wait at a time, and a later tap replaces it. Data drawn exactly 10 seconds ago
// still counts as fresh; after 11 the tower is asked first and cbRequest runs the action. waiting_
// is emptied before the action starts, so the action may set a new one and isn't run twice.
void MonsTowerScene::menuCallback(std::function<void()> action) {
    waiting_ = std::move(action);
    if (now() - drawnAt_ > freshFor)
        send(Req::GuildMonsTowerInfo);
    else
        std::exchange(waiting_, nullptr)();
}

// A cleared floor goes before closed hours: if both hold, the player sees the toast for the
// cleared floor. For a tower that is merely closed the toast gives the hours.
bool MonsTowerScene::mayClimb() {
    const bool isCleared = store().getTowerMons().total_progress >= 1;
    if (isCleared || !store().isTowerOpen()) showToast(isCleared ? getLanText("MonsTowerTip37") : openHours());
    return !isCleared && store().isTowerOpen();
}

// The refusals come in this order: the room's own limit, the tower cleared or closed, this room
// cleared, no challenges left. Full boxes don't forbid the fight, they bring up a question first.
void MonsTowerScene::goFight(int number) {
    const MonsTowerData::Room* room = store().getTowerMonsDataById(number);
    if (!room) return;
    if (!store().mayEnter(number)) return showToast(room->limit);
    if (!mayClimb()) return;
    if (room->progress >= 1) return showToast(getLanText("MonsTowerTip36"));
    if (store().getTowerMons().left_cnt <= 0) return showToast(getLanText("AcheronTip2"));
    if (!store().checkTowerBoxFull()) return openTeamSetup(number);
    // Carries the number and not the room pointer, as the room is looked up again once the player
    // has answered.
    open<TipNode>(*this, TipNode::okCancel(getLanText("MonsTowerTip33"), [this, number] { openTeamSetup(number); }));
}

void MonsTowerScene::openTeamSetup(int number) {
    // However the setup closes, the tower is asked for again, and the reply redraws rooms and
    // floor through cbRequest.
    if (const MonsTowerData::Room* room = store().getTowerMonsDataById(number))
        open<MonsTowerFightChooseLayer>(*this, *room).onClose = [this](Changed) { send(Req::GuildMonsTowerInfo); };
}

void MonsTowerScene::cbBuyTimes() {
    // mayClimb has given its own reason by now; an empty monster_info stops the purchase without a
    // word.
    if (!mayClimb() || store().getTowerMons().monster_info.empty()) return;
    if (!store().hasRoomLeft()) return showToast(getLanText("TowerOfficersLeft"));
    if (ComFunc::getNeedCoinByVip("monsTower").left() <= 0)
        return ComFunc::tellVipWithMore("buy_mon_tower_times", "MonsTowerTip38");
    pay(*this, {.kind = "monsTower",
                .question = getLanText("Text_PvpLayer11"),
                .plainPrompt = true,
                .request = Req::GuildBuyMonTowerCnt});
}

void MonsTowerScene::tapBox(int slot, TowerBoxState state) {
    using enum TowerBoxState;
    if (state == empty) return;
    if (state == openable) return openBox(slot, {});
    if (state == recharging)
        return showToast(formatText(getLanText("MonsTowerTip30"), int64_t(store().getTowerMons().recover_period)));
    using Wish = MonsTowerOpenLayer::Wish;
    // Reached by the states not handled above. The layer hands back a wish: unlock sends its own
    // request, anything else opens the box on the terms shown. The cast to void gives both
    // branches of the ternary the same type.
    open<MonsTowerOpenLayer>(*this, slot, Callback<Wish, Shown>([this, slot](Wish wish, Shown shown) {
        wish == Wish::unlock ? void(send(Req::GuildUnlockMonBox, {{"idx", slot}})) : openBox(slot, shown);
    }));
}

// A second tap while a box is being opened is dropped. speed_up is 1 only if the player was shown
// a price above 0.
void MonsTowerScene::openBox(int slot, Shown shown) {
    if (isSending(Req::GuildOpenMonBox)) return;
    send(Req::GuildOpenMonBox,
         {{"idx", slot}, {"box_type", slot == 0 ? "free" : "normal"}, {"speed_up", int(shown.coins > 0)}}, shown);
}

void MonsTowerScene::cbRequest(Request request, const Json&) {
    switch (request) {
    case Req::GuildMonsTowerInfo:
        // Redrawing comes first: it renews drawnAt_, and the waiting action then works on the new
        // data.
        updateData();
        if (const auto action = std::exchange(waiting_, nullptr)) action();
        break;
    case Req::GuildBuyMonTowerCnt: showToast(getLanText("Text_PvpLayer5")); break;
    case Req::GuildSetTommorrowFloor: showToast(getLanText("MonsTowerTip35")); break;
    case Req::GuildMonTowerTop: open<MonsTowerScoreLayer>(*this); break;
    case Req::GuildSpoilInfo: open<MonsTowerSpoilLayer>(*this); break;
    // Replies about boxes get no step here, since the timer redraws the boxes every 0.2 seconds.
    default: break;
    }
}

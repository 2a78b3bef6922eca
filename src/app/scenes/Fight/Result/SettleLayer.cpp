/*
 * Shows what the reply in data_ says about a won campaign room and offers three ways on. "Again"
 * and "next" make their own checks and meet in startRoom; its answer reaches cbRequest, which
 * points DungeonData at the new room, frees the old battle's resources and starts the fight in the
 * same scene. "Confirm" pops the scene instead, and the guides for newcomers point at that button.
 */
#include "app/scenes/Fight/Result/SettleLayer.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Screens/ResDirector.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Openers.h"
#include "app/Openers/Shops.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/StarGetFunc.h"
#include "app/scenes/Fight/Result/BattleExits.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/Fight/Result/Fireworks.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

// The fifth fight of the day in a lastElite room is the last that may be started again. A newcomer
// whose server step is below 17 sees neither "again" nor "next".
constexpr int bossFightsADay = 5, firstFreeStep = 17;

Json rowOf(const std::string& roomId) {
    return the<DICT>().serverRoomCfg[roomId];
}

void toCity() {
    MusicDirector::playUISure();
    exitFightToCity();
}

}  // namespace

void openSettleWin(FightLayer& battle, const Json& reply) {
    // The stars are not part of the reply; they are taken from StarGetFunc at the moment the
    // window opens.
    open<SettleLayer>(battle, reply, StarGetFunc::getStar());
}

void SettleLayer::initUI() {
    loadWhole("CSB/BattleField/SettleWin.csb");
    initWinBtns();
    initGetAward();
    ui_.text("Text_1", data_["leader_exp"]);
    ui_.text("Text_2", data_["gold"]);
    ui_.text("Text_3", data_["card_exp"]);
    ui_.text("roomTitle", rowOf(wonRoom())["title"], StageColor[6]);
    addStatisticsButton(ui_, *this);
    showYanhua(contentNode());
    // One salvo lasts at most half a second, so its last rocket is up before the next salvo
    // begins.
    every(1, [this] { showYanhua(contentNode()); });
    initStar();
    offerTutorial();
    // The guide waits for the check of the dungeon's resources. By then this window may have
    // closed, hence whileAlive around the callback.
    checkDownloadSplitRes(whileAlive([this] { startOpenGuide(); }), SplitDownload::dungeon);
}

void SettleLayer::initWinBtns() {
    ui_.button("btnAgain", {anniu(1), getLanText("SettleLayerTip1")}, [this] { fightAgain(); });
    ui_.button("btnNext", {anniu(2), getLanText("SettleLayerTip4")}, [this] { goNextDungeon(); });
    ui_.button("btnConfirm", {anniu(2), getLanText("T_sure")}, [this] {
        // bExit lets only the first tap leave, and it also makes letsTouchBelow refuse further
        // touches.
        if (!std::exchange(bExit, true)) exitFight();
    });
    leavesBy(ui_.get("btnConfirm"));
    ignoreLateTaps(ui_, {"btnAgain", "btnNext", "btnConfirm"});
    // A row without a dungeon_type is read as type 1.
    const bool normal = rowOf(wonRoom())["dungeon_type"].toInt(1) == int(RoomKind::normal);
    const bool guided = user().newbie_ && NewbieDialog::getServerStep() < firstFreeStep;
    ui_.show("btnAgain", !guided);
    ui_.show("btnNext", normal && !guided);
    // Outside normal rooms there is no "next", and "confirm" moves into the gap. In a normal room
    // it keeps its place, even when a guided newcomer sees it alone.
    if (!normal) ui_.get("btnConfirm").pos = ui_.get("btnNext").pos;
}

void SettleLayer::initGetAward() {
    awards_ = ComFunc::NotCloneTidyAwardData(data_["extra"], AwardOrder::bestFirst);
    // Just one of three lines shows: "noItem" for an empty list, otherwise the label for a first
    // win or the one for a repeated win.
    const bool first = data_["is_first"].toBool(), any = !awards_.empty();
    ui_.show("awardHeading", any);
    ui_.show("firstAwardLabel", any && first);
    ui_.show("awardLabel", any && !first);
    ui_.show("noItem", !any);
    ui_.grid<ComStuffHead>("awards", {120, 130}, awards_, [](ComStuffHead& icon, const StuffInfo& award) {
        // The icon as a whole shrinks to 0.7. The number's scale of 1 / 0.7 cancels that, and the
        // name ends at 1.25 * 0.7 = 0.875.
        icon.updateUI(award).showName().setNameScale(1.25f).showNum().setNumScale(1 / 0.7f).addLongCall();
        icon.setScale(0.7f);
    });
}

void SettleLayer::initStar() {
    ui_.put<ComArmature>("lightNode", ArmatureFile::common("FB001"), ComArmature::Stays).playAnim("rotateLight");
    auto& stars = ui_.put<ComArmature>("starNode", ArmatureFile::common("FB001"), ComArmature::Stays);
    stars.pos = {0, -155};
    stars.playAnim(formatText("star%d", stars_));
}

void SettleLayer::fightAgain() {
    const Json room = rowOf(wonRoom());
    if (user().stamina_ < room["stamina"].toInt()) return showToast(getLanText("Text_Fight5"));
    // A newcomer's tap ends here without a word, though a lack of stamina has been reported
    // before.
    if (user().newbie_) return;
    const RoomRecord* record = the<DungeonData>().getRoomRecord(wonRoom());
    // Four fights today still allow another, five do not. A room without a record has no count to
    // compare and passes.
    if (room["dungeon_type"].toInt() == int(RoomKind::lastElite) && record && record->today_times >= bossFightsADay)
        return showToast(getLanText("Text_Fight7"));
    startRoom(wonRoom());
}

void SettleLayer::goNextDungeon() {
    if (user().newbie_) return;
    const std::string next = the<DungeonData>().getNextRoom(wonRoom());
    // This must come before the lookups below, which need a real room. Level is then asked before
    // stamina, so nobody is offered stamina for a room still closed to him.
    if (next.empty()) return showToast(getLanText("Text_Fight4"));
    const int64_t needLv = rowOf(next)["need_lv"].toInt();
    if (user().lv_ < needLv) return showToast(getLanText("Text_Fight6", needLv));
    if (user().stamina_ < rowOf(next)["stamina"].toInt()) return openBuyStamina(*this);
    startRoom(next);
}

void SettleLayer::startRoom(const std::string& roomId) {
    send(Req::DungeonStart, {{"card_deck", the<DungeonData>().getNowDeck().toJson()}, {"room_id", roomId}});
}

void SettleLayer::cbRequest(Request, const Json&) {
    DungeonData& dungeon = the<DungeonData>();
    // Taken from the request and not from data_, which still names the room just won, while the
    // new one may be the next.
    const std::string roomId = sent()["room_id"].toText();
    dungeon.setFightType(FightType(rowOf(roomId)["fight_type"].toInt(1)));
    dungeon.setCurRoomId(roomId);
    FightDirector::setTimeScale(1);
    // The old battle's resources go before goFight() sets up the new one, and the window itself is
    // removed last.
    ResDirector::unLoadFightRes(dungeon.getAllCidArr());
    FightDirector::releaseArmatureRes();
    if (FightScene* scene = the<FightDirector>().getFightScene()) scene->goFight();
    remove();
}

void SettleLayer::offerTutorial() {
    NewbieDialog::showNewbieDelay(*this, 0.3, [this] {
        Node& sure = ui_.get("btnConfirm");
        NewbieDialog::showNewbieT(*this, {.serverStep = 11, .myStep = 1, .touchNode = sure});
        // These steps end in the city through toCity, and only step 2 brings a text. Step 11 above
        // passes no callback.
        for (const int step : {2, 4, 7, 9, 16})
            NewbieDialog::showNewbieT(*this, {.serverStep = step,
                                              .myStep = 2,
                                              .touchNode = sure,
                                              .text = step == 2 ? getLanText("SettleLayerTip5") : "",
                                              .openCallback = toCity,
                                              .addstep = 2});
    });
}

void SettleLayer::startOpenGuide() {
    const std::string room = wonRoom();
    // Only the first win of a room listed by getMyOpenRoom starts this guide.
    if (!data_["is_first"].toBool() || std::ranges::count(NewbieDialog::getMyOpenRoom(), room) == 0) return;
    NewbieDialog::setOpenStep(room);
    // The room is captured by value, because the callback runs half a second after this method has
    // returned.
    NewbieDialog::showOpenNewbieDelay(*this, 0.5, [this, room] {
        GuideStepParams step{.serverStep = room, .myStep = 1, .touchNode = ui_.get("btnConfirm")};
        // For "2_6" both lines apply: it gets the text and also the way to the city.
        if (room == "2_6") step.text = getLanText("SettleLayerTip2");
        if (room != "3_1" && room != "3_7") step.openCallback = toCity;  // those two go on on the map
        NewbieDialog::showOpenNewbie(*this, step);
    });
}

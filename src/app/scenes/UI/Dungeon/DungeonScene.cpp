/*
 * Shows the campaign as two page strips, floors above and rooms below, that share curFloorIdx and
 * bNormal. init picks the opening floor and side and builds the floor strip; onEnter builds the
 * room strip each time the scene is entered. When a strip is turned, its fill callback stores the
 * new floor and has the other strip follow a moment later. Changing side moves to a fitting floor
 * and rebuilds the rooms. Wherever the floor strip is rebuilt, setRoomList must run afterwards,
 * because that is what renews the limits of both pagers.
 */
#include "app/scenes/UI/Dungeon/DungeonScene.h"

#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/Openers.h"
#include "app/Openers/DungeonRooms.h"
#include "app/scenes/Download/PackageChecks.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/Popups/CampaignStory.h"
#include "app/scenes/UI/Dungeon/DungeonBars.h"
#include "app/scenes/UI/Dungeon/DungeonInfoLayer.h"
#include "app/scenes/UI/Dungeon/FloorCell.h"
#include "app/scenes/UI/Dungeon/RoomCell.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

namespace {

constexpr int roomSlots = 10, allStars = 3;
constexpr float slotPitch = 123, elitePitch = 240;

DungeonData& campaign() {
    return the<DungeonData>();
}

// The room that a pending jump asks for.
const Room* jumpTarget() {
    // The pending jump can hold other kinds of target; only a string is read as a room id, and
    // anything else gives null.
    const auto& jump = the<JumpFunc>().curJumpType;
    const std::string* roomId = jump ? std::get_if<std::string>(&*jump) : nullptr;
    return roomId ? campaign().getRoom(*roomId) : nullptr;
}

// Of the floors with an open elite room the nearest to that one, and an earlier one before a later.
int nearestOpenElites(int from) {
    const auto isOpen = [](const Room& room) { return !campaign().isRoomLocked(room.idStr); };
    // From floor 5 the order is 5, 4, 6, 3, 7 and so on. Numbers beyond either end have no floor
    // and are skipped, and the bound lets the search reach every floor from any start. With no
    // open elite room at all the caller's own floor comes back.
    for (int away = 0; away < std::ssize(campaign().getRoomCfg()); ++away)
        for (const int number : {from - away, from + away})
            if (const Floor* floor = campaign().getFloorInfo(number);
                floor && std::ranges::any_of(floor->elite, isOpen))
                return number;
    return from;
}

void announce(std::string_view textKey, const Room& room) {
    showToast(getLanText(textKey, room.cfg["title"].toText(), room.cfg["name"].toText()));
}

}  // namespace

Owned<Scene> makeDungeonScene() {
    return make<DungeonScene>();
}

Owned<Scene> FromCity::campaign() {
    return makeDungeonScene();
}

void refreshDungeonRooms() {
    // Does nothing unless the map is the running scene. A map that is entered later builds its
    // rooms in onEnter anyway.
    if (auto* map = dynamic_cast<DungeonScene*>(&the<Director>().running())) map->refreshRoom();
}

DungeonScene::DungeonScene() {
    name = "dungeon";
    RedGiftFig = true;
}

void DungeonScene::init() {
    BaseScene::init();
    ui_ = Ui::load(content(), "CSB/BattleField/DungeonScene.csb");
    // Must come before the backdrop's opacity and setFloorList, as both depend on the side or
    // floor chosen here.
    chooseOpening();
    ui_.get("bgElite").opacity = bNormal ? 0 : 255;
    for (const bool back : {true, false})
        ui_.button(back ? "btnLeft" : "btnRight", {"IMGUI/Common/arrow1.png"},
                   [this, back] { floorView_->setPosRightOrLeft(back); });
    ui_.button("btnBack", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [] { leaveScene(); });
    leavesBy("btnBack");
    ui_.put<DungeonBars>("bars");
    setFloorList();
}

// A flat window shows all of the map, a little smaller.
void DungeonScene::fit(Size visibleSize) {
    BaseScene::fit(visibleSize);
    // The scale is the visible height over the design height, capped at 1: nine tenths of the
    // design height gives 0.9, and a taller window still gives 1.
    ui_.get("board").setScale(std::min(1.f, visibleSize.height / designSize.height));
}

void DungeonScene::chooseOpening() {
    // A jump to a room decides both floor and side, so the newest floor and the jumpElite flag are
    // not looked at.
    if (const Room* target = jumpTarget()) {
        curFloorIdx = target->place.floor;
        bNormal = target->isNormal();
        return;
    }
    curFloorIdx = std::max(1, campaign().getNowFloor());
    // Reading the flag also clears it, so it works for one opening. On floor 1 it is neither read
    // nor cleared, and the normal side stays.
    if (curFloorIdx > 1) bNormal = !std::exchange(the<JumpFunc>().jumpElite, false);
    // bNormal must already be set, as floorOnSwitch goes by the new side. It may move the opening
    // to another floor with an open elite room.
    if (!bNormal) curFloorIdx = floorOnSwitch();
}

void DungeonScene::onEnter() {
    MusicDirector::playMusic(MusicDirector::getMainCityMuisc());
    // Comes before setRoomList, so that the rooms are built for the floor the battle leads to.
    checkRefreshFloor();
    setRoomList();
    if (const Room* target = jumpTarget()) {
        openRoom(target->idStr);
        // Cleared last, because chooseOpening, checkRefreshFloor and the branch above all read the
        // same jump. Left in place, it would open the room again on the next enter.
        the<JumpFunc>().resetJumpType();
    } else if (!the<JumpFunc>().willJump()) {
        const auto tellNews = [this] {
            ComFunc::showDungeonInterlude({}, StoryTime::before, {*this, [this] { checkElite(); }});
        };
        if (NewbieDialog::getOpenStep() == "2_10")
            after(0.5, tellNews);
        else
            tellNews();
    }
    if (bNormal) myNewBie();
    BaseScene::onEnter();
}

void DungeonScene::onExit() {
    the<JumpFunc>().setBPassDungeon(false);
    BaseScene::onExit();
}

// Back from a battle: to its floor, or to the next one when that has just been reached.
void DungeonScene::checkRefreshFloor() {
    const Room* fought = campaign().getRoom(campaign().getCurBattelRoomId());
    if (!fought) return;
    // Forgetting the battle makes the move happen once; later enters keep the floor that the
    // player has turned to. It is cleared even when a pending jump then decides the floor.
    campaign().setCurBattelRoomId({});
    if (jumpTarget()) return;
    // All three must hold: the room fought is the furthest one reached, the room after it lies on
    // a later floor, and that floor's opening is due. A repeated battle in an older room therefore
    // returns to its own floor.
    const bool leadsOn = fought->idStr == campaign().getMaxRoomId() &&
                         RoomId::of(campaign().getNextRoom(fought->idStr)).floor > fought->place.floor &&
                         ComFunc::isFloorOpeningDue();
    const int floor = leadsOn ? campaign().getNowFloor() : fought->place.floor;
    // The floor strip is rebuilt only if the floor differs. onEnter builds the rooms right after.
    if (std::exchange(curFloorIdx, floor) != floor) setFloorList();
}

// Tells once what the third star of the last battle has opened.
void DungeonScene::checkElite() {
    const Room* fought = campaign().getRoom(campaign().getCurRoomId());
    const int stars = campaign().starsOfRoom(campaign().getCurRoomId());
    // The star count kept by setCurRoomStar marks the news as told. With 3 stars and 3 already
    // kept nothing is shown; fewer than 3 stars never get past this line.
    if (!fought || stars < allStars || campaign().getCurRoomStar() == stars) return;
    campaign().setCurRoomStar(stars);
    // An elite room may wait for a room of another floor, so all floors are searched.
    for (const Floor& floor : campaign().getRoomCfg())
        for (const Room& room : floor.elite)
            if (room.need_room == fought->idStr) announce("DungeonSceneTip2", room);
    // The last elite room is looked for only after an elite battle, on the same floor, and is
    // announced only if it is now unlocked.
    if (fought->dungeon_type != RoomKind::elite) return;
    for (const Room& room : campaign().getFloorInfo(fought->place.floor)->elite)
        if (room.dungeon_type == RoomKind::lastElite && !campaign().isRoomLocked(room.idStr))
            return announce("DungeonSceneTip3", room);
}

// The elite side opens where there is something to fight, and the other where he was, unless he has turned a page.
int DungeonScene::floorOnSwitch() {
    // Expects bNormal to hold the new side already. Say the switch at floor 6 led to elite floor
    // 4: going back from 4 returns to 6, but after turning to floor 3 the normal side opens at 3.
    if (bNormal) return curFloorIdx == eliteFloor_ ? floorBefore_ : curFloorIdx;
    floorBefore_ = curFloorIdx;
    return eliteFloor_ = nearestOpenElites(curFloorIdx);
}

void DungeonScene::cbSwitch(bool toNormal) {
    // A tap on the side already shown ends here. The exchange also stores the new side, which
    // everything below reads.
    if (std::exchange(bNormal, toNormal) == toNormal) return;
    Node& elite = ui_.get("bgElite");
    // Stops a fade still running from an earlier switch, so that two fades don't pull the opacity
    // in opposite directions.
    elite.stopAllActions();
    elite.run(fadeTo(0.5, bNormal ? 0 : 255));
    // The cells at hand are updated in place, since the strip is not rebuilt when the floor stays
    // the same.
    for (Node* page : {&floorView_->leftNode(), &floorView_->centerNode(), &floorView_->rightNode()})
        if (auto* cell = dynamic_cast<FloorCell*>(page->childByName("floor"))) cell->updateBox(bNormal);
    // The floor must be settled before showSwitch and setRoomList, which both draw from
    // curFloorIdx.
    if (const int floor = floorOnSwitch(); std::exchange(curFloorIdx, floor) != floor) setFloorList();
    showSwitch();
    setRoomList();
}

void DungeonScene::showSwitch() {
    const Floor* floor = campaign().getFloorInfo(curFloorIdx);
    const bool hasElite = floor && !floor->elite.empty();
    for (const bool normal : {true, false}) {
        const char* holder = normal ? "btnNormal" : "btnElite";
        const std::string side = normal ? "normal" : "elite";
        // On a floor without elite rooms the normal button counts as on whatever the side is, and
        // the elite button is hidden below.
        const bool on = normal ? bNormal || !hasElite : !bNormal;
        ui_.button(holder, {formatText("IMGUI/BattleField/Mission/%s%s.png", side, on ? "On" : "Press")},
                   [this, normal] { cbSwitch(normal); });
        UIRedTipEx::extendDouble(ui_.get(holder), {10, -60},
                                 the<UserData>().checkDouble(side + "_dungeon").value_or(0));
    }
    ui_.show("btnElite", hasElite);
    ui_.show("btnLeft", curFloorIdx > 1);
    ui_.show("btnRight", curFloorIdx < std::ssize(campaign().getRoomCfg()));
}

void DungeonScene::updateFlag() {
    showNewMark(ui_.get("normalNew"), campaign().hasNewRoomNormal(curFloorIdx));
    showNewMark(ui_.get("eliteNew"), campaign().hasNewRoomElite(curFloorIdx));
}

ComPageView& DungeonScene::putPager(std::string_view holderName, Callback<const ComPageView::Page&> fill) {
    // Frees the input lock first: the pager whose turn took it is about to be removed and could no
    // longer report the end of that turn.
    turning_ = nullptr;
    Node& holder = ui_.get(holderName);
    holder.removeChildren();
    // Pages count from 0 and floors from 1, hence the minus one here and the plus one in the fill
    // callbacks. At least one page is made even if the campaign has no floors.
    return holder.add<ComPageView>(
        ComPageView::Params{.rect = {{}, holder.size},
                            .maxCnt = std::max(1, int(campaign().getRoomCfg().size())),
                            .curIndex = curFloorIdx - 1,
                            .fncb = std::move(fill),
                            .touchcb = [this](bool turns) { turning_ = turns ? inputLock.hold() : nullptr; }});
}

void DungeonScene::setFloorList() {
    floorView_ = &putPager("floors", [this](const ComPageView::Page& page) { fillFloor(page); });
}

void DungeonScene::setRoomList() {
    // The former pager has left the holder by now, so the pointer must be replaced before
    // setLimits uses it.
    roomView_ = &putPager("rooms", [this](const ComPageView::Page& page) { fillRooms(page); });
    setLimits();
    updateFlag();
}

void DungeonScene::setLimits() {
    for (ComPageView* pager : {floorView_, roomView_}) {
        // The elite side starts at page 1, which is floor 2. If the newest floor is 4, the last
        // page is 3; a newest floor below 1 is treated as 1.
        pager->limitMin = bNormal ? 0 : 1;
        pager->limitMax = std::max(1, campaign().getNowFloor()) - 1;
    }
}

void DungeonScene::fillFloor(const ComPageView::Page& page) {
    page.node.removeChildren();
    auto& cell = page.node.add<FloorCell>(page.index + 1);
    cell.name = "floor";
    cell.pos = page.node.size.center();
    cell.updateBox(bNormal);
    // page.index is the page being filled and page.curIndex the one in front. A page filled with
    // neither flag set is only drawn. A refresh also updates floor and buttons, and only a real
    // turn makes the rooms follow.
    if (!page.isChanged && !page.isRefresh) return;
    curFloorIdx = page.curIndex + 1;
    showSwitch();
    if (!page.isChanged) return;
    follow(&DungeonScene::roomView_);
    if (curFloorIdx == campaign().getNowFloor()) ComFunc::showDungeonInterlude();
}

void DungeonScene::fillRooms(const ComPageView::Page& page) {
    if (page.isChanged) {
        // The floor is stored before follow is called, as follow compares the other strip with it.
        curFloorIdx = page.curIndex + 1;
        follow(&DungeonScene::floorView_);
    }
    page.node.removeChildren();
    const Floor* floor = campaign().getFloorInfo(page.index + 1);
    if (!floor) return;
    const std::vector<Room>& rooms = bNormal ? floor->normal : floor->elite;
    // The normal side always lays out ten places and fills those without a room with a blank card.
    // The elite side has only as many places as rooms.
    const int places = bNormal ? roomSlots : int(rooms.size());
    const Point middle = page.node.size.center();
    if (bNormal) page.node.add<Sprite>("IMGUI/BattleField/Mission/norRoomBg.png").pos = middle;
    for (int slot = 0; slot < places; ++slot) {
        // Centres the row: ten normal cards run from -553.5 to 553.5 around the middle, and three
        // elite cards stand at -240, 0 and 240.
        const Point at = middle + Point{(float(slot) - float(places - 1) / 2) * (bNormal ? slotPitch : elitePitch), 0};
        if (slot >= std::ssize(rooms)) {
            page.node.add<Sprite>("IMGUI/BattleField/Mission/norCell2.png").pos = at;
            continue;
        }
        const Room& room = rooms[size_t(slot)];
        auto& cell = page.node.add<RoomCell>(room.idStr, [this, id = room.idStr, normal = room.isNormal()] {
            if (normal) HFunc::checkDownloadRestRes();
            openRoom(id);
        });
        cell.pos = at;
    }
}

// The other strip catches up without a slide, and without reporting a turn.
void DungeonScene::follow(ComPageView* DungeonScene::*pager) {
    // The strip is named by member pointer, not by address, because it may be rebuilt during the
    // delay; the pointer is read only when the delay ends.
    after(0.05, [this, pager] {
        ComPageView& other = *(this->*pager);
        // For floor 3 the wanted index is 2: a strip at 3 gets true, one at 1 gets false, and one
        // already at 2 is left alone.
        if (other.curIndex() != curFloorIdx - 1) other.leftOrRightNoAction(other.curIndex() > curFloorIdx - 1);
        updateFlag();
        turning_ = nullptr;
    });
}

void DungeonScene::openRoom(const std::string& roomId) {
    // The weak reference is set while the popup lives, so a second tap cannot open another one on
    // top.
    if (dungeonInfoLayer) return;
    // The popup holds this callback until it closes for a fight; whileAlive ties it to the scene.
    dungeonInfoLayer = open<DungeonInfoLayer>(*this, roomId, whileAlive([this, roomId] { openTeamSetup(roomId); }));
}

void DungeonScene::openTeamSetup(const std::string& roomId) {
    const Room* room = campaign().getRoom(roomId);
    if (fightChooseLayer || !room) return;
    // The room's row does not rely on carrying its own id, so the id is added for the team setup.
    fightChooseLayer =
        open<FightChooseLayer>(*this, FightChooseLayer::Params{.roomCfg = room->cfg.with("idStr", roomId)});
}

void DungeonScene::myNewBie() {
    const auto cell = [this](int number) {
        // Finds a card by the name that RoomCell gives itself, "room" and the id. It gives no node
        // for a room that is not on the centre page.
        return roomView_->centerNode().childByName("room" + RoomId{curFloorIdx, number}.text());
    };
    if (NewbieDialog::getServerStep() == 1) NewbieDialog::setStepStep();  // also after a lost battle
    // Cards are looked up when the delay ends, not when it is set, since the room strip may have
    // been rebuilt in between.
    NewbieDialog::showNewbieDelay(*this, 0.5, [this, cell] {
        for (const GuideStepParams& step : GuideSteps{{1, 2, cell(1), getLanText("DungeonSceneTip6")},
                                                      {11, 2, ui_.get("btnLeft"), getLanText("DungeonSceneTip9")},
                                                      {12, -1, ui_.get("btnLeft")}})
            NewbieDialog::showNewbieT(*this, step);
    });
    NewbieDialog::showOpenNewbieDelay(*this, 0.2, [this, cell] {
        const GuideSteps steps{{.serverStep = "2_2_2", .myStep = 3, .touchNode = cell(2), .myEnd = true},
                               {.serverStep = "3_1",
                                .myStep = 2,
                                .text = getLanText("DungeonSceneTip4"),
                                .openNewId = {{1015, {{ui_.get("btnElite")}}}},
                                .myEnd = true},
                               {.serverStep = "3_7",
                                .myStep = 2,
                                .touchNode = cell(7),
                                .text = getLanText("DungeonSceneTip5"),
                                .openNewId = {{1018, {{ui_.made<DungeonBars>("bars").ui().get("ticketBar")}}}}}};
        for (const GuideStepParams& step : steps) NewbieDialog::showOpenNewbie(*this, step);
    });
}

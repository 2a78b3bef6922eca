/*
 * Runs one court: guards on a map, an arrow over the next one and a box at the end. The count from
 * beaten drives everything: which guard may be tapped, which tombstones stand, where the arrow
 * points and whether the box opens. A won battle comes back through onEnter, and replies redraw
 * the room or close it. leave writes the hall's task into GodPalace and calls back to the hall.
 */
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceRoomNode.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Awards/GodBoxBtn.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Openers/Shops.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodAminRoomBtn.h"
#include "rules/battles/GodPalace.h"

namespace {

struct Map {
    std::string_view picture;
    std::array<Point, GodPalace::guards + 1> places;  // the last is the box's
};
constexpr Map maps[] = {
    {"ggMap.png", {{{210, 406}, {400, 394}, {589, 398}, {653, 535}, {821, 481}, {922, 344}, {1160, 290}}}},
    {"ggMap2.png", {{{198, 406}, {429, 406}, {667, 337}, {742, 508}, {898, 406}, {1125, 380}, {1050, 483}}}},
    {"ggMap3.png", {{{221, 480}, {468, 529}, {613, 440}, {778, 456}, {954, 450}, {1060, 350}, {1095, 475}}}},
};
constexpr Point overHead{0, 100};

// The key begins with the palace, so 2_3 gets the second map. Whatever begins with neither 2 nor 3
// gets the first.
const Map& mapOf(std::string_view key) {
    return maps[key.starts_with('2') ? 1 : key.starts_with('3') ? 2 : 0];
}

}  // namespace

// Capped at the number of guards, as updateUI uses it as an index into the places.
int GodWeaponPlaceRoomNode::beaten() const {
    return std::min(the<GodPlaceData>().beatenGuards(key_), GodPalace::guards);
}

void GodWeaponPlaceRoomNode::initUI() {
    const PalaceRoom* room = the<GodPlaceData>().room(key_);
    // Leaves guards_ empty and arrow_ null, which is what updateUI tests for.
    if (!room) return deleteMe();
    loadCsbFile("CSB/MainCity/GodWeaponPalace/GodWeaponPlaceRoomNode.csb");
    ui_.picture("map", "IMGUI/MainCityRes/GodWeaponPalaceRes/mapRes/" + std::string(mapOf(key_).picture));
    ui_.text("name", room->name);
    leavesBy(
        ui_.button("closeNode", {.picture = "IMGUI/Common/close.png", .sound = Click::close}, [this] { leave(); }));
    addPlaces(*room);
    whenOutdated(*this, [this] {
        // With all guards beaten nothing is asked for, and the room stays open for its box.
        if (beaten() < GodPalace::guards) send(Req::GodPalceInfo);
    });
    NewbieDialog::offer(
        *this,
        [this] {
            // The count of beaten guards is also the index of the next one: 2 beaten point at the
            // third. With all beaten it stays on the last, as there is no button after him.
            const auto standing = size_t(std::min(beaten(), GodPalace::guards - 1));
            return GuideSteps{{.serverStep = "4__2",
                               .myStep = 4,
                               .touchNode = *guards_[standing],
                               .text = getLanText("GWPTip3"),
                               .myEnd = true}};
        },
        0.4);
}

void GodWeaponPlaceRoomNode::addPlaces(const PalaceRoom& room) {
    Node& ground = ui_.get("ground");
    const auto& places = mapOf(key_).places;
    for (int guard = 1; guard <= GodPalace::guards; ++guard) {
        const bool isNamed = std::ssize(room.cid_list) >= guard;
        // A guard beyond the room's list gets the figure 20, so there are as many buttons as
        // guards however short the list is.
        auto& button = ground.add<GodAminRoomBtn>(isNamed ? room.cid_list[size_t(guard - 1)] : "20");
        button.name = formatText("GodAminRoomBtn%d", guard);
        button.pos = places[size_t(guard - 1)];
        // What stands lower on the map is drawn in front: a y of 290 gives 710, a y of 535 only
        // 465.
        button.z = 1000 - int(button.pos.y);
        button.onClick = [this, guard] { tapGuard(guard); };
        // Those beaten before the room opened get their stone at once, without its rising. As a
        // stone is set only once, the updateUI that follows doesn't play it either.
        if (the<GodPlaceData>().getGodWeaponGungeonRoomInfo(key_, guard))
            button.setShowBei(GodAminRoomBtn::Fall::longAgo);
        guards_.push_back(&button);
    }
    box_ = &ground.add<GodBoxBtn>();
    box_->name = "box";
    box_->pos = places.back();
    box_->z = 1000 - int(box_->pos.y);
    box_->onClick = [this] { openBox(); };

    // The holder takes the position and the arrow bobs inside it, so moving on to the next guard
    // doesn't disturb the endless motion.
    Node& holder = ground.add<Node>();
    holder.name = "arrow";
    holder.z = 2000;
    arrow_ = &holder.add<Sprite>("IMGUI/MainCityRes/KillGeneralRes/KGArrow.png");
    arrow_->setScale(0.7f);
    arrow_->run(forever(seq(moveBy(0.2, {0, 10}), moveBy(0.2, {0, -10}))));
}

void GodWeaponPlaceRoomNode::updateUI() {
    // Without a room nothing was built, and there is no arrow to move.
    if (guards_.empty()) return;
    ui_.text("cleared", getLanText("Text_GodWeaponPlaceRoomNode3", beaten()));
    for (int guard = 1; guard <= GodPalace::guards; ++guard)
        if (the<GodPlaceData>().getGodWeaponGungeonRoomInfo(key_, guard))
            guards_[size_t(guard - 1)]->setShowBei(GodAminRoomBtn::Fall::shown);
    // With none beaten this is the first guard's place, with all of them the last entry, the box.
    arrow_->parent()->pos = mapOf(key_).places[size_t(beaten())] + overHead;
}

void GodWeaponPlaceRoomNode::onEnter() {
    GodPlaceData::Return& task = the<GodPlaceData>().GodPalace;
    // Going on means staying here, so the task is done. A leave is not touched, since the hall
    // still has to read it.
    if (task == GodPlaceData::Return::goOn) task = GodPlaceData::Return::nothing;
    updateUI();
}

void GodWeaponPlaceRoomNode::tapGuard(int guard) {
    const GodPlaceData& palace = the<GodPlaceData>();
    const PalaceRoom* room = palace.room(key_);
    // Only the next guard answers: with 2 beaten that is the third, and taps on the others do
    // nothing.
    if (!room || guard != beaten() + 1) return;
    MusicDirector::playUISure();
    const bool isFree = palace.getLeft() > 0;
    // Each guard costs a share of the court's price. A free try drops the stamina to 0, so the
    // test for it below passes, while the coins are still due.
    const int64_t coin = GodPalace::shareOf(room->coin()), stamina = isFree ? 0 : GodPalace::shareOf(room->s_stamina);
    if (user().coin_ < coin) return void(ComFunc::jumpToCharge(*this, Lack::diamonds, [this] { updateUI(); }));
    if (ComFunc::getNumById("StarStamina") < stamina) return openBuySStamina(*this);
    const Json fight{{"room_id", room->room_id}, {"step", guard}, {"sneedCoin", coin},
                     {"sneedGood", stamina},     {"multiply", 1}, {"freeTime", isFree ? 1 : 0}};
    auto& team = open<FightChooseLayer>(
        *this, FightChooseLayer::Params{
                   .dungeonType = DungeonType::GodWeapon, .roomCfg = {{"room_id", room->room_id}}, .reqData = fight});
    afterMerge(team, {Req::GodPalceInfo}, [this, &team, guard] {
        // The team's screen goes only when the new state counts this guard as beaten: for guard 3
        // that takes a count of 3. Otherwise it stays open.
        if (beaten() >= guard) team.deleteMe();
    });
}

void GodWeaponPlaceRoomNode::openBox() {
    if (beaten() < GodPalace::guards) return showToast(getLanText("GWPTip2"));
    // Keeps a second tap from sending the request again. While it is set, letsTouchBelow also
    // holds back the touches below.
    if (std::exchange(opening_, true)) return;
    box_->setBoxOpen([this] { send(Req::GodPalceOpenBox); });
}

// One that has stood unopened until midnight has come by mail, and brings nothing here.
void GodWeaponPlaceRoomNode::cbRequest(Request request, const Json&) {
    if (request == Req::GodPalceInfo) return the<GodPlaceData>().isPassed(key_) ? deleteMe(Changed::yes) : updateUI();
    // Any reply but GodPalceInfo is taken for that of the box.
    const Json awards = the<GodPlaceData>().getGodPalceOpenBoxInfo();
    if (awards.empty()) return deleteMe(Changed::yes);
    // The room closes only after the awards have been shown, and its floor then draws the court
    // anew.
    AwardShowInstance::packShowWard(awards, AwardShowInstance::Force::list,
                                    whileAlive([this] { deleteMe(Changed::yes); }));
}

// Shuts the box again and frees the flag, so that the player can try once more.
void GodWeaponPlaceRoomNode::cbRefused(Request) {
    opening_ = false;
    box_->showOpen(false);
}

void GodWeaponPlaceRoomNode::leave() {
    using enum GodPlaceData::Return;
    const auto go = [this](GodPlaceData::Return task) {
        // Has to be written before the call, because the hall's comeBack reads it at once.
        the<GodPlaceData>().GodPalace = task;
        toHall_();  // which closes all screens on the way
        deleteMe();
    };
    // Without a beaten guard there is nothing to give up, so no question is asked and the hall
    // needs no new state.
    if (beaten() == 0) return go(close);
    // The dialog answers after this method has returned, so it holds its own copy of go.
    open<TipNode>(*this, TipNode::okCancel(getLanText("FightGodTip"), [go] { go(GodPlaceData::Return::leave); }));
}

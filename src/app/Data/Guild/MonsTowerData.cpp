/*
 * Keeps the tower's floor, rooms and chests as the server last reported them, and derives what
 * screens ask: the state of a chest slot, who may enter a room, and whether to show the red tip.
 * Replies fill the fields through the constructor's handlers. Timed answers are worked out at each
 * call by comparing stored times with the server clock, so they change without a new reply.
 */
#include "app/Data/Guild/MonsTowerData.h"

#include <algorithm>

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Module/Fields.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"

namespace {

constexpr int lowestGuildLevel = 4;
constexpr int64_t redFrom = 2;  // challenges

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

}  // namespace

StuffInfo TowerBoxInfo::stuff() const {
    StuffInfo box = StuffInfo::ofPicture(img_);
    box.name_ = name_;
    box.quality_ = quality_;
    box.num_ = num_;
    return box;
}

void MonsTowerData::Room::update(const Json& room) {
    take(wow, room["wow"]);
    take(title, room["title"]);
    take(effect, room["effect"]["id"]);
    take(desc, room["effect"]["desc"]);
    take(progress, room["progress"]);
    take(limit, room["limit"]);
    take(category, room["category"]);
    take(category_up, room["category_up"]);
    deck = Deck::of(room["deck"]);
}

// Challenge counts and opening times lie at the top of the reply, the floor and its rooms one
// level down in "tower_info". The unparsed reply is kept as well, in record.
void MonsTowerData::Tower::update(const Json& info) {
    take(left_cnt, info["left_cnt"]);
    take(next_cnt_time, info["next_cnt_time"]);
    take(recover_period, info["recover_period"]);
    take(start_time, info["start_time"]);
    take(end_time, info["end_time"]);
    const Json rooms = info["tower_info"];
    take(floor, rooms["floor"]);
    take(max_floor, rooms["max_floor"]);
    take(tomorrow_floor, rooms["tomorrow_floor"]);
    take(total_progress, rooms["total_progress"]);
    take(monster_info, rooms["monster_info"]);
    record = info;
}

void MonsTowerData::Box::update(const Json& record) {
    take(box_id, record["box_id"]);
    take(open_time, record["open_time"]);
}

MonsTowerData::MonsTowerData() {
    Replies& replies = the<Replies>();
    replies.on(*this,
               {Req::GuildEnterGuild, Req::EditGuildNotice, Req::GuildEditApplyCondition, Req::GuildMonsTowerInfo,
                Req::GuildUnlockMonBox, Req::GuildSetTommorrowFloor, Req::GuildBuyMonTowerCnt, Req::GuildMonsEnd,
                Req::GuildOpenMonBox},
               [this](const Json& data) { setTowerInfo(data["mons_tower_info"]); });
    replies.on(*this, {Req::GuildMonsStart}, [this](const Json& data) { setTowerStartInfo(data); });
    // The end of a battle is also in the list above, so the same reply refreshes the tower and
    // stores what was won.
    replies.on(*this, {Req::GuildMonsEnd}, [this](const Json& data) {
        newChest_ = data["new_chest"].toText();
        awards_ = data["award_show"];
    });
    replies.on(*this,
               {Req::GuildSpoilInfo, Req::GuildSpoilApply, Req::GuildSpoilCancel, Req::GuildSpoilAccept,
                Req::GuildSpoilReject},
               [this](const Json& data) { spoils_ = data["spoil_info"]; });
    replies.on(*this, {Req::GuildMonTowerTop}, [this](const Json& data) { top_ = data["mon_tower_top"]; });
    replies.on(*this, {Req::GuildAllMon_TowerTop}, [this](const Json& data) { guildTop_ = data["all_mon_tower_top"]; });
}

void MonsTowerData::setTowerInfo(const Json& info) {
    // Several of the subscribed replies mainly concern something else; one without tower data must
    // not wipe what is known.
    if (!info.exists()) return;
    tower_ = taken<Tower>(info);
    free_ = taken<Box>(info["box_info"]["free"]);
    boxes_ = taken<std::vector<Box>>(info["box_info"]["normal"]);
}

MonsTowerData::Tower& MonsTowerData::getTowerInfo() {
    // Before the first tower reply this is the blank none_, so callers need no null check; isKnown
    // tells the two cases apart.
    return tower_ ? *tower_ : none_;
}

const MonsTowerData::Room* MonsTowerData::getTowerMonsDataById(int number) const {
    const std::vector<Room>& rooms = getTowerMons().monster_info;
    // Rooms count from 1: of three rooms, number 3 is rooms[2], while 0 and 4 give null. The
    // pointer leads into the stored tower, so don't keep it across setTowerInfo.
    return number >= 1 && number <= std::ssize(rooms) ? &rooms[size_t(number - 1)] : nullptr;
}

const MonsTowerData::Box& MonsTowerData::getTowerBox(int slot) const {
    // Static, because the function returns a reference that must outlive the call. A slot beyond
    // the received chests thus reads as empty.
    static const Box none;
    if (slot == 0) return free_;
    return slot >= 1 && slot <= std::ssize(boxes_) ? boxes_[size_t(slot - 1)] : none;
}

TowerBoxState MonsTowerData::getTowerBoxState(int slot) const {
    const std::optional<int64_t> opens = getTowerBox(slot).open_time;
    if (!opens) return TowerBoxState::empty;
    // The free chest recharges by itself, so it has no locked or ready state.
    if (slot == 0) return now() >= *opens ? TowerBoxState::openable : TowerBoxState::recharging;
    // Zero must be handled before the clock is compared, or a chest still waiting to be unlocked
    // would count as openable. At time 1000, an open_time of 1600 means unlocking and 900 means
    // openable.
    if (*opens == 0) return isTowerBoxUnlocking() ? TowerBoxState::locked : TowerBoxState::ready;
    return now() >= *opens ? TowerBoxState::openable : TowerBoxState::unlocking;
}

bool MonsTowerData::isTowerBoxUnlocking() const {
    // Empty slots and waiting chests both count as 0 and so are never in the future. The free
    // chest is not in boxes_, so its recharging blocks no other chest.
    return std::ranges::any_of(boxes_, [](const Box& box) { return box.open_time.value_or(0) > now(); });
}

bool MonsTowerData::checkTowerBoxFull() const {
    // Starts at 1, since the free chest takes no slot from those that are won.
    for (int slot = 1; slot <= slots; ++slot)
        if (!getTowerBox(slot).open_time) return false;
    return true;
}

bool MonsTowerData::isTowerOpen() const {
    // The closing second itself no longer counts as open.
    return tower_ && tower_->start_time <= now() && now() < tower_->end_time;
}

bool MonsTowerData::mayEnter(int number) {
    const GuildMember* me = the<LaborUnionData>().getMyself();
    // If the player's member record is not found, just the first room is barred.
    return number > 1 || (me && me->isAtLeast(GuildPost::tiger));
}

bool MonsTowerData::hasRoomLeft() const {
    for (int number = 1; const Room& room : getTowerMons().monster_info)
        if (mayEnter(number++) && room.progress < 1) return true;
    return false;
}

bool MonsTowerData::checkTowerRedTip() const {
    // The guild level gates the chest tips too, not just the challenges.
    if (!tower_ || the<LaborUnionData>().getMyUnInfo().lv < lowestGuildLevel) return false;
    if (tower_->left_cnt >= redFrom && isTowerOpen() && hasRoomLeft()) return true;
    for (int slot = 0; slot <= slots; ++slot)
        if (getTowerBoxState(slot) == TowerBoxState::openable) return true;
    return false;
}

TowerBoxInfo MonsTowerData::getTowerBoxInfo(std::string_view boxId) {
    const Json row = the<DICT>().wowBoxCfg[boxId];
    // num_ is not read from the table and stays 1; the table's "num" goes to awardNum_.
    TowerBoxInfo box{.wowBoxId_ = std::string(boxId)};
    configure(box.unlockHour_, row["unlock_hour"]);
    configure(box.floor_, row["floor"]);
    configure(box.awardNum_, row["num"]);
    configure(box.quality_, row["quality"]);
    box.img_ = "IMGUI/MainCityRes/LaborUnionRes/MonsTowerRes/" + row["mold"].toText() + ".png";
    box.name_ = row["name"].toText();
    return box;
}

void MonsTowerData::setTowerStartInfo(const Json& start) {
    the<DungeonData>().setStartInfo(start);
    fightTime_ = start["api_return"]["last_time"].toInt();
    // The last step that carries "boss_hp" wins: steps with 900, none and 400 leave 400.
    for (const Json& step : start["api_return"]["steps"].items())
        if (step["boss_hp"].exists()) bossHp_ = step["boss_hp"].toInt();
}

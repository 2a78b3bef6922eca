// The campaign's rooms, and the player's way through them.

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"

using Language::getLanText;

namespace {

constexpr int allStars = 3;
constexpr int lastNormalNumber = 10;

Room roomOf(const std::string& id, const Json& row) {
    return {.idStr = id,
            .place = RoomId::of(id),
            .dungeon_type = RoomKind(row["dungeon_type"].toInt(1)),
            .need_lv = int(row["need_lv"].toInt()),
            .need_room = row["need_room"].toText(),
            .cfg = row};
}

RoomLock lockedBy(std::string message) {
    return {true, std::move(message)};
}

std::string idOf(const Room* room) {
    return room ? room->idStr : "";
}

}  // namespace

void DungeonData::takeCampaignReplies() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::DungeonInfo, Req::BuyResetRoom}, [this](const Json& data) {
        initMyDeck(Deck::of(data["dungeon"]["card_deck"]));
        // This replaces the room table, so pointers from getRoom or getFloorInfo must not be kept
        // across these replies.
        reorgCfg();
    });
    replies.on(*this, {Req::DungeonClear}, [this](const Json& data) { setSaoDangResult(data["api_return"]); });
    replies.on(*this,
               {Req::DungeonInfo, Req::BuyResetRoom, Req::DungeonClear, Req::DungeonGetWorldAward, Req::DungeonStart,
                Req::DungeonEnd, Req::NewDayInfo},
               [this](const Json& data) { setUsrDungeonInfo(data["dungeon"]); });
    replies.on(*this, {Req::DungeonGetWorldAward},
               [](const Json& data) { ComFunc::showAwardAlert(data["award_show"]); });
}

void DungeonData::reorgCfg() {
    std::vector<Room> rooms;
    for (const auto& [id, row] : the<DICT>().serverRoomCfg.members()) rooms.push_back(roomOf(id, row));
    // The loop below opens floors one by one, which needs the rooms in ascending floor order; each
    // list also ends up sorted by number.
    std::ranges::stable_sort(rooms, {}, &Room::place);
    roomCfg.clear();
    for (Room& room : rooms) {
        // With floors 1, 2 and 4, the first room of 1 and of 2 each open an entry. For 4 the next
        // expected floor is 3, so none is opened and the room is skipped below.
        if (room.place.floor == std::ssize(roomCfg) + 1) roomCfg.emplace_back();
        // What is no room's id, or lies beyond a gap in the floors, could never be reached.
        if (roomCfg.empty() || room.place.floor != std::ssize(roomCfg)) continue;
        (room.isNormal() ? roomCfg.back().normal : roomCfg.back().elite).push_back(std::move(room));
    }
}

const Floor* DungeonData::getFloorInfo(int floor) const {
    return floor >= 1 && floor <= std::ssize(roomCfg) ? &roomCfg[floor - 1] : nullptr;
}

std::vector<std::vector<Room>> DungeonData::getRoomList(RoomKind kind) const {
    std::vector<std::vector<Room>> floors;
    for (const Floor& floor : roomCfg) floors.push_back(kind == RoomKind::normal ? floor.normal : floor.elite);
    return floors;
}

const Room* DungeonData::getRoom(std::string_view roomId) const {
    const Floor* floor = getFloorInfo(RoomId::of(roomId).floor);
    if (!floor) return nullptr;
    for (const std::vector<Room>* rooms : {&floor->normal, &floor->elite})
        if (const auto room = std::ranges::find(*rooms, roomId, &Room::idStr); room != rooms->end()) return &*room;
    return nullptr;
}

// A reply without the block leaves the progress as it is.
void DungeonData::setUsrDungeonInfo(const Json& block) {
    if (!block.exists()) return;
    // The whole block is kept beside the parsed records because chestsOf reads "world_award" from
    // it.
    usrDunInfo = block;
    records_ = taken<decltype(records_)>(block["dungeon_info"]);
}

const RoomRecord* DungeonData::getRoomRecord(std::string_view roomId) const {
    const auto record = records_.find(roomId);
    return record == records_.end() ? nullptr : &record->second;
}

int DungeonData::starsOfRoom(std::string_view roomId) const {
    const RoomRecord* record = getRoomRecord(roomId);
    // Zero stands for a room never entered as well as for one without a win; getRoomRecord tells
    // them apart.
    return record ? record->star : 0;
}

RoomLock DungeonData::checkLock(std::string_view roomId, LevelTest levelTest) const {
    const Room* room = getRoom(roomId);
    return room ? lockOf(*room, levelTest) : lockedBy("");
}

// A normal room needs the player's level and at least one star in the room before it, an elite
// room three stars in its need_room, and the remaining kind three stars in every other elite room
// of its floor. LevelTest affects normal rooms alone.
RoomLock DungeonData::lockOf(const Room& room, LevelTest levelTest) const {
    const auto titleOf = [this](const std::string& roomId) {
        const Room* other = getRoom(roomId);
        return other ? other->cfg["title"].toText(roomId) : roomId;
    };
    if (room.isNormal()) {
        if (levelTest == LevelTest::counts && the<UserData>().getUserInfo().lv_ < room.need_lv)
            return lockedBy(getLanText("heroNeedLv") + std::to_string(room.need_lv));
        const std::string before = getLastRoom(room.idStr);
        return before.empty() || starsOfRoom(before) > 0 ? RoomLock{}
                                                         : lockedBy(getLanText("pleaseCarnet") + titleOf(before));
    }
    if (room.dungeon_type == RoomKind::elite) {
        if (starsOfRoom(room.need_room) >= allStars) return {};
        return lockedBy(getLanText("guanQian") + titleOf(room.need_room) + getLanText("needThreeStar"));
    }
    // Rooms are told apart by address, so the argument must be the element inside roomCfg. A copy,
    // such as getRoomList returns, would be compared with its own original and demand its own
    // three stars. The floor can't be null for a room taken from roomCfg.
    for (const Room& other : getFloorInfo(room.place.floor)->elite)
        if (&other != &room && starsOfRoom(other.idStr) < allStars) return lockedBy(getLanText("allNeedThreeStar"));
    return {};
}

std::string DungeonData::getLastRoom(std::string_view roomId) const {
    const auto [floor, number] = RoomId::of(roomId);
    // Normal rooms are taken to be numbered from 1 without gaps, so a floor's count is also its
    // last number. If floor 1 has 8 of them, number 1 of floor 2 comes after number 8 of floor 1;
    // number 1 of floor 1 has none before it.
    if (number > 1) return RoomId{floor, number - 1}.text();
    const Floor* below = getFloorInfo(floor - 1);
    return below ? RoomId{floor - 1, int(below->normal.size())}.text() : "";
}

std::string DungeonData::getNextRoom(std::string_view roomId) const {
    const auto [floor, number] = RoomId::of(roomId);
    const Floor* own = getFloorInfo(floor);
    if (!own) return "";
    // On a floor with 8 normal rooms, 7 leads to 8, and 8 to number 1 of the next floor, or to ""
    // where there is no next floor.
    if (number != std::ssize(own->normal)) return RoomId{floor, number + 1}.text();
    return getFloorInfo(floor + 1) ? RoomId{floor + 1, 1}.text() : "";
}

bool DungeonData::anyIsNew(const std::vector<Room>& rooms) const {
    // An entered room has a record and drops out before its lock is tested. The level counts here,
    // so a normal room above the player's level isn't new yet.
    return std::ranges::any_of(
        rooms, [&](const Room& room) { return !getRoomRecord(room.idStr) && !lockOf(room, LevelTest::counts).locked; });
}

bool DungeonData::hasNewRoom() const {
    return std::ranges::any_of(roomCfg,
                               [&](const Floor& floor) { return anyIsNew(floor.normal) || anyIsNew(floor.elite); });
}

bool DungeonData::hasNewRoomNormal(int floor) const {
    return getFloorInfo(floor) && anyIsNew(getFloorInfo(floor)->normal);
}

bool DungeonData::hasNewRoomElite(int floor) const {
    return getFloorInfo(floor) && anyIsNew(getFloorInfo(floor)->elite);
}

template <class Test>
const Room* DungeonData::furthest(Test test) const {
    const Room* best = nullptr;
    // The place is compared first, so the test, which may scan a whole floor, runs just for rooms
    // beyond the best so far. On equal places the earlier one stays, normal before elite.
    for (const Floor& floor : roomCfg)
        for (const std::vector<Room>* rooms : {&floor.normal, &floor.elite})
            for (const Room& room : *rooms)
                if ((!best || room.place > best->place) && test(room)) best = &room;
    return best;
}

std::string DungeonData::getNowRoom() const {
    return idOf(furthest([&](const Room& room) { return !lockOf(room, LevelTest::skipped).locked; }));
}

std::string DungeonData::getNowNorRoom() const {
    return idOf(furthest([&](const Room& room) {
        return room.place.number <= lastNormalNumber && !lockOf(room, LevelTest::skipped).locked;
    }));
}

int DungeonData::getNowFloor() const {
    // Keeps the floor at 1 or above even when no room is open and the id is empty.
    return std::max(1, RoomId::of(getNowRoom()).floor);
}

std::string DungeonData::getMaxRoomId() const {
    return idOf(furthest([&](const Room& room) { return room.isNormal() && starsOfRoom(room.idStr) > 0; }));
}

int DungeonData::starsOfFloor(int floor) const {
    int stars = 0;
    // Normal and elite records count alike: with 3 and 2 stars on floor 1 and 3 on floor 2, floor
    // 1 gets 5.
    for (const auto& [id, record] : records_) stars += RoomId::of(id).floor == floor ? record.star : 0;
    return stars;
}

std::vector<StarChest> DungeonData::chestsOf(int floor) const {
    std::vector<StarChest> chests;
    for (const Json& chest : usrDunInfo["world_award"][std::to_string(floor)].items())
        chests.push_back({int(chest["star"].toInt()), chest["has_got"].toBool(), chest["award"]});
    return chests;
}

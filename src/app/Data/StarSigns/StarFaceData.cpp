/*
 * Joins what the dictionary says about star rooms and pieces with what the player has of them, and
 * works out which hints to show. A star reply replaces the state, sets piece counts and lit
 * relations, and then marks the rooms where something can be lit. That mark ignores whether a room
 * is unlocked; the queries check this when asked, because the player's level is held elsewhere and
 * may change without a star reply.
 */
#include "app/Data/StarSigns/StarFaceData.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

void StarInfo::update(const Json& info) {
    take(s_stamina, info["s_stamina"]);
    take(refresh_time, info["refresh_time"]);
    take(left_star_cnt, info["left_star_cnt"]);
    take(max_star_cnt, info["max_star_cnt"]);
    take(star_cnt_period, info["star_cnt_period"]);
    take(refresh_left_star_cnt_time, info["refresh_left_star_cnt_time"]);
    take(souls, info["souls"]);
    take(buy_star_cnt, info["buy_star_cnt"]);
    take(max_buy_star_cnt, info["max_buy_star_cnt"]);
    take(buy_star_cnt_cost, info["buy_star_cnt_cost"]);
    take(refresh_boss_times, info["refresh_boss_times"]);
    take(total_times, info["total_times"]);
    take(refresh_boss_coin, info["refresh_boss_coin"]);
    take(today_card_up, info["today_card_up"]);
    take(today_crystal_color, info["today_crystal_color"]);
}

void StarBoss::update(const Json& boss) {
    hard = boss["rub"].toText() == "hard";
    take(stage, boss["stage"]);
    take(card_id, boss["boss_info"]["card_id"]);
    take(wid, boss["boss_info"]["wid"]);
    take(boss_drop, boss["boss_drop"]);
}

StarFaceData::StarFaceData() {
    the<Replies>().take(*this, Merge::star, [this](const Json& data) { updateUserFaceStarInfo(data); });
}

void StarFaceData::updateUserFaceStarInfo(const Json& data) {
    const Json block = data["star"];
    if (!block.exists()) return;
    const Json info = block["star_info"];
    setStarDeck(info["star_deck"]);
    UserFaceStarInfo = {taken<StarInfo>(info), taken<Catalogue<MainStats>>(block["star_attr"]),
                        taken<Catalogue<StarBoss>>(block["boss"])};
    take(starProgress, data["api_return"]["star_progress"]);
    addStarFaceHeroWithTab(info["stars"]);
    active_ = taken<decltype(active_)>(info["faces"]);
    // Comes last, because it reads the piece counts and the lit relations set just above.
    setRedTip();
}

void StarFaceData::addStarFaceHeroWithTab(const Json& counts) {
    // The counts are laid over the dictionary's pieces, so these have to be kept: built anew, they
    // would lose them.
    updateEach(pieces(), counts);
}

const Catalogue<StarFaceModule>& StarFaceData::getAllUserStarFace() {
    return builtOnce(rooms_, the<DICT>().getAllBaseStarFace());
}

Catalogue<StarFaceHeroModule>& StarFaceData::pieces() {
    return builtOnce(pieces_, the<DICT>().getAllBaseStarFaceHero());
}

bool StarFaceData::getAllUserStarFaceActive(std::string_view roomId, std::string_view relationId) const {
    const auto* lit = findIn(active_, roomId);
    return lit && std::ranges::count(*lit, relationId) > 0;
}

StarRoomState StarFaceData::getSomeData(std::string_view roomId) {
    StarRoomState state{.activeInAll = activeInAll()};
    if (const auto* lit = findIn(active_, roomId)) state.active = int(lit->size());
    if (const StarFaceModule* room = findIn(getAllUserStarFace(), roomId)) {
        state.needLv = room->needLv_;
        state.needRelations = room->needRelations_;
        state.relations = int(room->facescom_.size());
    }
    return state;
}

int StarFaceData::activeInAll() const {
    size_t count = 0;
    for (const auto& [room, lit] : active_) count += lit.size();
    return int(count);
}

// Relations are counted over all rooms: a room that needs 5 opens with 2 lit in one room and 3 in
// another, if the level is reached too.
bool StarFaceData::isUnlocked(const StarFaceModule& room) const {
    return the<UserData>().getUserInfo().lv_ >= room.needLv_ && activeInAll() >= room.needRelations_;
}

MainStats StarFaceData::getAttributes() const {
    MainStats sum;
    for (const auto& [room, bonus] : UserFaceStarInfo.star_attr) sum += {.attack = bonus.attack, .hp = bonus.hp};
    return sum;
}

const Json& StarFaceData::getStarDeck() {
    constexpr int places = 9;
    // Without a deck there are still nine places, "pos_1" to "pos_9", each empty, so a caller can
    // look up any of them.
    if (deck_.empty())
        for (int place = 1; place <= places; ++place) deck_ = deck_.with("pos_" + std::to_string(place), "");
    return deck_;
}

void StarFaceData::setRedTip() {
    // Holds pointers into the room catalogue, which therefore has to stay in place. `getRedTip`
    // also finds a room in here by its address.
    redRooms_.clear();
    for (const auto& [id, room] : getAllUserStarFace())
        if (std::ranges::any_of(room.facescom_, std::bind_front(&StarFaceData::canLight, this, std::cref(room))))
            redRooms_.push_back(&room);
}

// A relation can be lit when it isn't yet and the player has at least one of each star it names.
bool StarFaceData::canLight(const StarFaceModule& room, const StarRelation& relation) {
    return !getAllUserStarFaceActive(room.sroom_id_, relation.relation_id) &&
           std::ranges::all_of(relation.stars, [this](const std::string& id) { return returnStarHeroNumById(id) > 0; });
}

bool StarFaceData::hasFightsToSpare() const {
    // Ten left is not enough, eleven is.
    return UserFaceStarInfo.star_info.left_star_cnt > 10;
}

bool StarFaceData::getRedTip() {
    if (!ComFunc::checkOpen(Feature::star, Quiet::yes)) return false;
    return hasFightsToSpare() || std::ranges::any_of(redRooms_, [this](const auto* room) { return isUnlocked(*room); });
}

bool StarFaceData::getRedTip(std::string_view roomId) {
    const StarFaceModule* room = findIn(getAllUserStarFace(), roomId);
    // The room has to be unlocked even for spare fights to count, unlike in the hint without a
    // room.
    if (!room || !isUnlocked(*room) || !ComFunc::checkOpen(Feature::star, Quiet::yes)) return false;
    return hasFightsToSpare() || std::ranges::count(redRooms_, room) > 0;
}

// Tells whether the unlit relations of unlocked rooms want more of a star than the player holds. A
// relation that names it twice counts twice: with one such and another that names it once, 3 are
// needed, so holding 2 gives true and 3 false.
bool StarFaceData::getGreenTip(std::string_view starId) {
    int64_t needed = 0;
    for (const auto& [id, room] : getAllUserStarFace()) {
        if (!isUnlocked(room)) continue;
        for (const StarRelation& relation : room.facescom_)
            if (!getAllUserStarFaceActive(id, relation.relation_id))
                needed += std::ranges::count(relation.stars, starId);
    }
    return returnStarHeroNumById(starId) < needed;
}

/*
 * Keeps the player's standing in the god palace as the server tells it: the rooms, his progress,
 * the figures in the hall, the pedestal weapons and the latest awards. The constructor binds the
 * handlers, which fill the fields that the getters read. Progress stays as raw Json, in which a
 * room's key holds its list of beaten guards beside `left` and `has_pass`. Opening a box and
 * sweeping are handled twice, once for the common blocks and once for their award.
 */
#include "app/Data/Campaign/GodPlaceData.h"

#include <algorithm>

#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/Replies.h"
#include "app/Openers/Awards.h"

BestGodWeapon::BestGodWeapon(const Json& entry) : LGWeaponModule(entry["lgw_id"].toText()) {
    update(entry);
    take(payerName_, entry["username"]);
    take(payerLeader_, entry["leader"]);
    take(payeruid_, entry["uid"]);
    take(shaper_, entry["shaper"]);
    // Stands in for `avatar_info` in an entry that lacks it, so that the owner's record still has
    // a head: his leader in the normal frame.
    const Json plainHead{{"avatar", payerLeader_}, {"frame", "normal"}};
    owner_ = {{"uid", payeruid_},          {"name", payerName_},
              {"leader_id", payerLeader_}, {"lv", entry["lv"].toInt()},
              {"shaper", shaper_},         {"avatar_info", entry["avatar_info"].orElse(plainHead)}};
}

void PalaceRoom::update(const Json& row) {
    take(room_id, row["room_id"]);
    take(name, row["name"]);
    take(s_stamina, row["StarStamina"].orElse(row["s_stamina"]));
    take(multiple_coin, row["multiple_coin"]);
    take(need_lv, row["need_lv"]);
    take(cid_list, row["cid_list"]);
    awardList = ComFunc::NotCloneTidyAwardData(row["drop_show"]);
    // Ten is added for a god weapon, so one of quality 3 ranks as 13 and stands ahead of other
    // stuff of quality 5. Equal ranks keep their order, as the sort is stable.
    std::ranges::stable_sort(awardList, std::greater(), [](const StuffInfo& stuff) {
        return stuff.quality_ + (stuff.kind_ == StuffKind::godWeapon ? 10 : 0);
    });
}

GodPlaceData::GodPlaceData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::GodPalceInfo, Req::GodPalceFightEnd, Req::GodPalceOpenBox, Req::GodPalceDungeonClear},
               [this](const Json& data) { setGodPlaceInfo(data); });
    // Of a room that is open the rest would change too much: its box may just have gone by mail.
    replies.on(*this, {Req::NewDayInfo}, [this](const Json& data) {
        // Swaps the free runs alone and leaves guards and passes as they were. A reply without the
        // number changes nothing.
        if (const Json left = data["god_weapon_dungeon_info"]["left"]; left.exists())
            progress_ = progress_.with("left", left);
    });
    replies.on(*this, {Req::GodPalceOpenBox}, [this](const Json& data) { boxAward_ = data["award_show"]; });
    replies.on(*this, {Req::GodPalceDungeonClear}, [](const Json& data) { showAwardsFittingly(data["award_show"]); });
    replies.take(*this, Merge::counters, [this](const Json& property) { stamina_ = property["s_stamina"].toInt(); });
    replies.onRedPoint(*this, "gweps", [this](const Json& on) { red_ = on.toBool(); });
}

void GodPlaceData::setGodPlaceInfo(const Json& data) {
    if (data["best_god_weapon"].exists()) takeBestWeapons(data["best_god_weapon"]);
    if (data["god_weapon_dungeon_info"].exists()) progress_ = data["god_weapon_dungeon_info"];
    take(rooms_, data["god_weapon_rooms_config"]);
    if (data["player"].exists()) {
        walkers_.clear();
        for (const Json& player : data["player"].items())
            walkers_.push_back(
                Walker::of(player.with({{"name", player["username"]}, {"lg_id", player["lw_weapon"]["lgw_id"]}})));
        // Relies on the server listing the player first; no uids are compared here.
        if (!walkers_.empty()) walkers_.front().isMe = true;
    }
    awardList_ = ComFunc::getAwardData(data["award_show"]);
}

void GodPlaceData::takeBestWeapons(const Json& entries) {
    bestGodWeapon_.clear();
    for (const Json& entry : entries.items()) bestGodWeapon_.emplace_back(entry);
    // A single weapon is copied for the other pedestal. Index 0 belongs to `1_leader`: if the
    // owner has that leader, the copy at index 1 drops to level 1; otherwise index 0 does, and the
    // real weapon is the one at index 1.
    if (bestGodWeapon_.size() != 1) return;
    bestGodWeapon_.push_back(bestGodWeapon_.front());
    const bool isFirstLeaders = bestGodWeapon_.front().payerLeader_ == "1_leader";
    bestGodWeapon_[isFirstLeaders ? 1 : 0].lv_ = 1;
}

const PalaceRoom* GodPlaceData::room(std::string_view key) const {
    const auto found = rooms_.find(std::string(key));
    return found == rooms_.end() ? nullptr : &found->second;
}

bool GodPlaceData::isPassed(std::string_view key) const {
    const std::vector<Json> passed = progress_["has_pass"].items();
    return std::ranges::any_of(passed, [&](const Json& one) { return one.toText() == key; });
}

int64_t GodPlaceData::getLeft() const {
    return progress_["left"].toInt();
}

// The room's key leads to an array of guard numbers, so its size is the count;
// getGodWeaponGungeonRoomInfo searches the same array.
int GodPlaceData::beatenGuards(std::string_view key) const {
    return int(progress_[key].size());
}

bool GodPlaceData::getGodWeaponGungeonRoomInfo(std::string_view key, int guard) const {
    const std::vector<Json> beaten = progress_[key].items();
    return std::ranges::any_of(beaten, [&](const Json& one) { return one.toInt() == guard; });
}

bool GodPlaceData::getRedTip() const {
    return red_ && ComFunc::checkOpen(Feature::godWeaponPalace, Quiet::yes);
}

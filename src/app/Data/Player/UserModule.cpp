/*
 * Merges the blocks of a reply into the player's record. `update` hands each block that is present
 * to its own method and leaves the rest of the record alone. The server list goes first because
 * others read it: characters copy their area from it, and an open id picks an area there and puts
 * its addresses into `MyApp`. The property block is split into amounts, looks and company. Its
 * tutorial flag is remembered from one block to the next, so that the change from set to clear can
 * be reported.
 */
#include "app/Data/Player/UserModule.h"

#include <algorithm>

#include "app/Data/Module/Fields.h"
#include "app/Data/Player/SubmitInfoManager.h"
#include "app/Language/Language.h"
#include "app/MyApp.h"

namespace {

// A record without an id of its own takes the key it is listed under.
AreaInfo areaOf(const std::string& key, const Json& record) {
    AreaInfo area{.id = record["id"].toText(key), .name = record["name"].toText()};
    const Json label = record["area_show"];
    // A label of its own goes before the name, three spaces apart. Without one the text is built
    // from the area's number and name.
    area.showName = label.exists() ? label.toText() + "   " + area.name
                                   : Language::getLanText("quTip", Json(area.id).toInt(), area.name);
    take(area.area_pos_show, record["area_pos_show"]);
    take(area.state, record["state"]);
    take(area.url, record["url"]);
    take(area.ws_url, record["ws_url"]);
    take(area.charge_url, record["charge_url"]);
    return area;
}

}  // namespace

AvatarInfo AvatarInfo::of(const Json& info, std::string_view leaderId) {
    return {info["avatar"].toText(leaderId), info["frame"].toText("normal")};
}

// The order matters. Characters look up their area in the list taken just before, and `chooseArea`
// needs both that list and the recent login of the same reply.
void UserModule::update(const Json& data, std::optional<int> maxVipLevel) {
    if (data["partition"].exists()) takeServers(data["partition"]);
    take(recent_login_, data["recent_login"]);
    if (data["uids"].exists()) takeCharacters(data["uids"]);
    if (const std::string openId = data["open_id"].toText(); !openId.empty()) {
        openid_ = openId;
        chooseArea();
    }
    take(uid_, data["uid"]);
    // Only ever set here: a later reply without the flag, or with false, doesn't take it back.
    if (data["is_new"].toBool()) is_new_ = true;
    if (const Json vip = data["vip"]; vip.exists()) {
        take(viplv_, vip["vip_lv"]);
        // With a maximum of 15 a level of 16 is stored as 15. While the maximum is unknown the
        // level is compared with itself and stays.
        viplv_ = std::min(viplv_, maxVipLevel.value_or(viplv_));
        take(vipInfo_, vip["vip_info"]);
    }
    if (data["property"].exists()) takeProperty(data["property"]);
}

void UserModule::setAreaId(std::string_view areaId) {
    if (!areaId.empty()) areaid_ = areaId;
}

// The pointer leads into `allserverlist_`, so it must not be kept beyond the next server list,
// which clears the map.
const AreaInfo* UserModule::getAreaInfo(std::string_view areaId) const {
    const auto found = allserverlist_.find(areaId);
    return found == allserverlist_.end() ? nullptr : &found->second;
}

// A new list replaces the old one whole; servers it doesn't name are gone from both maps.
void UserModule::takeServers(const Json& partition) {
    allserverlist_.clear();
    newServerList_.clear();
    for (const auto& [key, record] : partition.members()) {
        const AreaInfo& area = allserverlist_[key] = areaOf(key, record);
        // Two areas with the same display position share one entry here, and the one read later
        // stays. `allserverlist_` still has both.
        newServerList_[area.area_pos_show] = area;
    }
}

void UserModule::takeCharacters(const Json& uids) {
    myserverlist_.clear();
    for (const Json& record : uids.items()) {
        OwnCharacter& character = myserverlist_.emplace_back();
        take(character.area_id, record["area_id"]);
        take(character.username, record["username"]);
        take(character.lv, record["lv"]);
        take(character.vip_lv, record["vip_lv"]);
        // A record without an "avatar_info" block is searched for the picture itself. No leader is
        // passed as a fallback, so a missing head stays empty.
        character.avatar_info = AvatarInfo::of(record["avatar_info"].orElse(record), "");
        // A copy, not a pointer, so it outlives the clearing of the server list. It also stays as
        // it was until the characters are sent again.
        if (const AreaInfo* area = getAreaInfo(character.area_id)) character.areaInfo = *area;
    }
}

void UserModule::chooseArea() {
    // On an empty list `max_element` would return the end, which must not be dereferenced.
    if (allserverlist_.empty()) return;
    // Ids are compared as numbers, since as text "9" would come after "10".
    const auto number = [](const auto& entry) { return Json(entry.first).toInt(); };
    const std::string& newest = std::ranges::max_element(allserverlist_, {}, number)->first;
    // The area of the last login wins if it is still listed, otherwise the one with the highest
    // number.
    enterArea(allserverlist_.contains(recent_login_) ? recent_login_ : newest);
}

void UserModule::enterArea(std::string_view areaId) {
    // Leaves the area and the addresses untouched together, and keeps the lookups below from
    // yielding null for the id just set.
    if (!getAreaInfo(areaId)) return;
    setAreaId(areaId);
    MyApp& app = the<MyApp>();
    app.LOGICURL = getAreaInfo()->url;
    app.CHATCURL = getAreaInfo()->ws_url;
    app.CHARGEURL = getAreaInfo()->charge_url;
}

// A key that the block lacks keeps its field wherever it is taken, and resets it wherever it is assigned.
void UserModule::takeProperty(const Json& property) {
    take(name_, property["username"]);
    take(leader_id_, property["leader"]);
    take(lv_, property["lv"]);
    take(pelu_vip_, property["pelu_vip"]);
    // A block that lacks the key counts as 2, the award collected, and not as 0.
    has_charged_ = taken(property["has_charged"], 2);
    has_put_gem_ = property["has_put_gem"].toBool();
    take(shop_refresh_time_, property["shop_refresh_time"]);
    takeAmounts(property);
    // Must come after the leader's id is taken, because the head picture falls back to it.
    takeLooks(property);
    takeCompany(property);
    newbie_ = property["newbie"].toBool();
    // Needs the new flag in `newbie_` and the previous one still in `rdNew`, so it follows the
    // assignment directly.
    setNewBieEnd();
    take(newbie_step_, property["newbie_step"]);
    take(next_guide_step_, property["next_guide_step"]);
}

void UserModule::takeAmounts(const Json& property) {
    static constexpr std::pair<int64_t UserModule::*, std::string_view> amounts[] = {
        {&UserModule::next_lv_gap_, "next_lv_gap"},
        {&UserModule::now_lv_exp_, "now_lv_exp"},
        {&UserModule::gold_, "gold"},
        {&UserModule::coin_, "coin"},
        {&UserModule::food_, "food"},
        {&UserModule::generalToken_, "generalToken"},
        {&UserModule::taskToken_, "taskToken"},
        {&UserModule::pvpToken_, "pvpToken"},
        {&UserModule::featsToken_, "featsToken"},
        {&UserModule::chaosToken_, "chaosToken"},
        {&UserModule::gachaToken_, "gachaToken"},
        {&UserModule::guildToken_, "guildToken"},
        {&UserModule::stamina_, "stamina"},
        {&UserModule::refresh_time_, "refresh_time"},
        {&UserModule::ticket_, "ticket"},
        {&UserModule::refresh_ticket_time_, "refresh_ticket_time"},
        {&UserModule::skill_point_, "skill_point"},
        {&UserModule::skill_point_update_time_, "skill_point_update_time"},
        {&UserModule::next_viplv_need_coin_, "next_viplv_need_coin"},
        {&UserModule::this_viplv_now_coin_, "this_viplv_now_coin"},
    };
    // Each pair ties a member to its key, so another amount needs only a row in the table,
    // provided the member is an `int64_t`.
    for (const auto& [field, key] : amounts) take(this->*field, property[key]);
}

void UserModule::takeLooks(const Json& property) {
    shaper_ = property["shaper"].toText();
    owned_shaper_ = taken<std::vector<std::string>>(property["owned_shaper"]);
    // Anything but an id, such as an empty record, says that none is worn.
    const auto takeId = [&](std::string& field, std::string_view key, std::string_view none) {
        // A missing key keeps what is worn, while an empty record for "city_fashion" stores "-1".
        if (property[key].exists()) field = property[key].toText(none);
    };
    takeId(city_fashion_, "city_fashion", noFashion);
    takeId(leader_fashion_, "leader_fashion", noFashion);
    takeId(use_title_, "use_title", "");
    take(fashion_record_, property["fashion_record"]);
    use_fashion_lgw_ = property["use_fashion_lgw"].toBool(true);
    avatar_info_ = AvatarInfo::of(property["avatar_info"], leader_id_);
}

void UserModule::takeCompany(const Json& property) {
    take(guild_id_, property["guild_id"]);
    take(guild_name_, property["guild_name"]);
    take(apply_guid_, property["apply_guid"]);
    can_join_guild_active_ = property["can_join_guild_active"].toBool(true);
    can_red_gift_ = property["can_red_gift"].toBool();
    take(room_id_, property["room_id"]);
    popular_king_ = property["popular_king"].toText();

    const Json gift = property["gift"];
    // Without a gift block its four fields keep their values, the free flower's flag among them.
    // Within a block that flag is reset if its key is missing.
    if (!gift.exists()) return;
    take(heroism_, gift["heroism"]);
    take(left_gift_times_, gift["left_gift_times"]);
    take(popular_, gift["popular"]);
    has_send_free_flower_ = gift["has_send_free_flower"].toBool();
}

void UserModule::setNewBieEnd() {
    // `exchange` stores the new flag and returns the old one, so the event is sent only on a step
    // from true to false. Since `rdNew` starts as false, a first block with the tutorial already
    // over sends nothing.
    if (std::exchange(rdNew, newbie_) && !newbie_) SubmitInfoManager::tutorialCompletionEvent();
}

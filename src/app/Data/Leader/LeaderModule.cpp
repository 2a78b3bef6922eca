/*
 * Maintains the leader's own data and combines it with the bonuses of other stores into battle
 * stats. Server blocks change decorations and equipment, while the table rows of the leader and
 * the current form supply growth and base values. Every stat query passes through makings, which
 * gathers the sources afresh, so nothing has to be invalidated when a store changes. The callers
 * then differ in whether they want the own part or the total, and in rounding.
 */
#include "app/Data/Leader/LeaderModule.h"

#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/TitleData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/GachaData.h"
#include "app/Data/Temple/TempleData.h"
#include "engine/base/Services.h"
#include "rules/leader/LeaderStats.h"

LeaderModule& LeaderModule::update(const Json& block) {
    for (const auto& [key, record] : block["decorations"].members()) {
        const int position = taken<int>(key);
        // The decoration is built anew from its record and replaces the old one; positions that
        // the block doesn't name stay as they are.
        decorations_.insert_or_assign(position, DecorationModule(position).update(record));
    }
    const Json pieces = block["l_weapons"];
    if (pieces.exists()) takePieces(pieces);
    // Deletions follow the new pieces, so an id named in both ends up removed.
    for (const Json& uniqueId : block["del_ulwids"].items()) leadereqlist_.erase(uniqueId.toText());
    take(lweapondeck_, block["l_weapon_deck"]);
    // The derived values are renewed when pieces arrive. A block with just deletions or a new deck
    // stops here and leaves them as they were.
    if (!pieces.exists()) return *this;

    // These steps come after the deletions and the deck, so that they work on the final state of
    // both.
    setEqPower();
    setWearSign();
    setEqComShow();
    setComparisonWithWear();
    return *this;
}

void LeaderModule::setShaperLeaderInfo() {
    leader_id_ = user().leader_id_;
    // What the row of a form leaves out is the leader's own, also for a player who logs in with the form on.
    takeRow(leader_id_);
    // The form's row is taken second so that its values win over the leader's.
    takeRow(ComFunc::getShowLeader(leader_id_, user().shaper_));
}

void LeaderModule::takeRow(std::string_view id) {
    const Json row = the<DICT>().getBaseLeaderCfgById(id);
    configure(name_, row["name"]);
    configure(sex_, row["sex"]);
    configure(ctype_, row["ctype"]);
    configure(range_, row["range"]);
    configure(left_weapon_, row["left_weapon"]);
    configure(move_speed_, row["move_speed"]);
    configure(attack_speed_, row["attack_speed"]);
    // Main stats are read as growth, under the stat's key with "_growth" appended, while the
    // secondary ones below are plain values under the bare key.
    for (const Stat stat : mainStats) configure(growth_[stat], row[std::string(keyOf(stat)) + "_growth"]);
    for (const Stat stat : secondaryStats) configure(secondary_[stat], row[keyOf(stat)]);
}

Stats LeaderModule::getDecorationAdd() const {
    Stats sum;
    for (const auto& [position, decoration] : decorations_)
        sum += LeaderRules::bonusOf(decoration.property_, decoration.add_);
    return LeaderRules::mainOf(sum);
}

LeaderRules::Makings LeaderModule::makings(int level) const {
    const GachaModule& barracks = the<GachaData>().getGachaInfo();
    // The level is the one input that a caller chooses; the rest is what the player has now. The
    // barracks values are given by position, so their order of attack, defence, hp and mdefence
    // matters.
    return {.level = level,
            .growth = growth_,
            .secondary = secondary_,
            .equipment = getTypeAdd(),
            .decorations = getDecorationAdd(),
            .temple = the<TempleData>().getAttributes(),
            .starFaces = the<StarFaceData>().getAttributes(),
            .barracks = {barracks.attack_add_, barracks.defence_add_, barracks.hp_add_, barracks.mdefence_add_},
            .gems = the<ItemData>().getGemLeaderAdd(),
            .title = TitleData::getAddInfo(),
            .godWeapon = the<LeaderGodData>().getLeaderGInfo().getAttributes()};
}

Stats LeaderModule::getAttributes() const {
    return makings(user().lv_).own();
}

Stats LeaderModule::getLeaderAttributesByLv(int level) const {
    // This previews the leader at another level with today's equipment and bonuses, rounded down
    // after everything has been combined.
    return LeaderRules::floored(makings(level).total());
}

LeaderInfo LeaderModule::getHeroAddInfo() const {
    const UserModule& player = user();
    // The unrounded totals feed the fight power, and rounding applies to the displayed stats
    // alone, so the power isn't computed from values already cut.
    const Stats totals = makings(player.lv_).total();
    const LGWeaponModule* weapon = the<LeaderGodData>().getLeaderGInfo().lgw_deck_data();
    // With no weapon equipped the pointer is null, and the result carries an empty id and level 0,
    // which also leaves the weapon in hand empty.
    const auto shen = weapon ? LeaderInfo::GodWeapon{weapon->lg_id_, weapon->lv_} : LeaderInfo::GodWeapon{};
    return {.name = player.name_,
            .leader_id = leader_id_,
            .lv = player.lv_,
            .sex = sex_,
            .ctype = ctype_,
            .range = range_,
            .left_weapon = left_weapon_,
            .speed = move_speed_,
            .atkCD = attack_speed_,
            .stats = LeaderRules::floored(totals),
            .fightPower = LeaderRules::fightPower(totals, player.lv_),
            .fashion_power = the<ItemData>().getTotalFashionData(),
            .shen = shen,
            .wid = shen.id,
            .godlv = the<TempleData>().getTempleDeckData(),
            .beauty = the<HaremData>().getMyHarem(),
            .shaper = player.shaper_,
            .leader_fashion = player.leader_fashion_,
            .city_fashion = player.city_fashion_,
            .use_title = player.use_title_,
            .use_fashion_lgw = player.use_fashion_lgw_,
            .avatar_info = {leader_id_, player.avatar_info_.frame}};
}

// Gathers from an account what the formulas of src/rules ask for. What a family works out for the client (the
// barracks' bonus, a god weapon's attributes) is read from its block.

#include "server/people/Fighters.h"

#include <algorithm>

#include "rules/StuffId.h"
#include "rules/leader/LeaderStats.h"
#include "rules/map/MapRules.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Bonds.h"
#include "server/families/heroes/StarSigns.h"
#include "server/families/heroes/Temple.h"
#include "server/families/leader/Leader.h"
#include "server/people/People.h"

namespace {

// Pieces that a hero must wear before a suit of armor can count.
constexpr size_t armorSlots = 6;
// The stage that a piece of the leader's equipment must have to count towards its suit.
constexpr int suitStage = 5;
constexpr char weaponMastery[] = "E";  // nothing raises it

Stats secondaryOf(const Json& row) {
    Stats stats;
    for (const Stat stat : secondaryStats) stats[stat] = row[keyOf(stat)].toReal();
    return stats;
}

// A table writes an empty list as an empty text.
std::vector<std::string> textsOf(const Json& list) {
    std::vector<std::string> texts;
    fromJson(list, texts);
    return texts;
}

}  // namespace

// Turns the gear's `used_by` round, so that a unit's things are found by its id instead of by a
// search through the whole army. The outfits point into the account's own gear and hold no copies.
Fighters::Fighters(const Account& account, const Content& content)
    : account_(account), content_(content), army_(account.state<Army>()) {
    // A unit has one weapon and one treasure, so a later entry for the same wearer replaces the
    // earlier; armor is collected piece by piece.
    for (const auto& [id, gear] : army_.weapons) outfits_[gear.used_by].weapon = &gear;
    for (const auto& [id, gear] : army_.treasures) outfits_[gear.used_by].treasure = &gear;
    for (const auto& [id, gear] : army_.armor) outfits_[gear.used_by].armor.push_back(&gear);
    // Shares for the same `ctype` and stat add up: two gems of 0.1 each make 0.2. A gem whose
    // `attr` names no known stat is passed over.
    for (const Json& gem : wornGems())
        if (const Json offer = gem["gem_card_offer"]; const auto stat = statOf(offer["attr"].toText()))
            gemShares_[offer["ctype"].toInt()][*stat] += offer["num"].toReal();
}

Json Fighters::battleRecord(const std::string& unit) {
    return unit == leader ? leaderRecord() : heroRecord(unit);
}

// Runs the same calculation as battleRecord, so both show the same power, but spares building the
// record.
int64_t Fighters::powerOf(const std::string& unit) {
    return unit == leader ? leaderTotals().fightPower : attributesOf(unit).fightPower;
}

// Takes what it shows straight from the hero and his row, without working out any stats. The stage
// shows in the longer name: an addition of 2 turns the name into name+2, while 0 leaves it bare.
Json Fighters::portrait(const std::string& cid) const {
    const Army::Hero& hero = army_.heroes.at(cid);
    const std::string name = table("cardconfig")[cid]["name"].toText();
    const int plus = HeroRules::stageAdd(hero.stage);
    return {{"cid_", cid},        {"lv_", hero.lv}, {"stage_", hero.stage},
            {"star_", hero.star}, {"name_", name},  {"newname_", plus > 0 ? name + '+' + std::to_string(plus) : name}};
}

Json Fighters::companions() {
    return block("beauty_info")["beauty"];
}

Json Fighters::table(std::string_view name) const {
    return content_.table(name);
}

// Has a family work out its block at the first request and keeps the result, since the heroes and
// the leader ask for the same blocks repeatedly. This relies on the account staying unchanged in
// the meantime.
Json Fighters::block(const std::string& key) {
    Json& known = blocks_[key];
    // The reference into the map stays valid even if other blocks are added while this one is
    // worked out.
    if (!known.exists()) known = allRoutes().blocks.at(key)(account_, content_);
    return known;
}

// Their rows.
std::vector<Json> Fighters::wornGems() const {
    // Looks into the god weapon in use and into the decorations. The same gem in two holes is
    // listed twice and so counts twice; a hole that holds no text is taken as empty.
    const Leader& gear = account_.state<Leader>();
    std::vector<Json> gems;
    const auto takeFrom = [&](const Leader::Holes& holes) {
        for (const Json& hole : holes)
            if (hole.isText()) gems.push_back(table("itemconfig")[hole.toText()]);
    };
    // The deck may name a weapon that the account lacks; then the decorations alone give gems.
    if (const auto weapon = gear.godWeapons.find(gear.lgw_deck); weapon != gear.godWeapons.end())
        takeFrom(weapon->second.hole);
    for (const Leader::Decoration& decoration : gear.decorations) takeFrom(decoration.hole);
    return gems;
}

MainStats Fighters::starFaces() {
    MainStats sum;
    // Without faces the sum is zero anyway, so the block needn't be worked out.
    if (account_.state<StarSigns>().faces.empty()) return sum;
    for (const Json& room : block("star")["star_attr"].items()) sum += MainStats::of(room);
    return sum;
}

// ---- Heroes ----

HeroAttributes Fighters::attributesOf(const std::string& cid) {
    // Skills, treasure and weapon are filled in before setStats, which receives the attributes
    // with these already in place and completes them from the hero's makings.
    const Army::Hero& hero = army_.heroes.at(cid);
    // A hero who wears nothing gets an empty outfit here, whose null pointers skip the two steps
    // below.
    const Outfit& outfit = outfits_[cid];
    const Json row = table("cardconfig")[cid];
    HeroAttributes attributes;
    // The shorter of the two lengths is copied, so neither side is overrun: surplus skills are
    // dropped and missing ones keep their default.
    std::copy_n(hero.skills.begin(), std::min(hero.skills.size(), attributes.skLvArr.size()),
                attributes.skLvArr.begin());
    if (outfit.treasure) attributes.baby = treasureAdd(*outfit.treasure);
    if (outfit.weapon) arm(attributes, *outfit.weapon);
    HeroRules::setStats(attributes, makingsOf(cid, row), table("cardstrengthxishuconfig"), table("mainconfig"));
    return attributes;
}

// Collects everything that raises a hero, each source in a field of its own, and leaves the
// arithmetic to HeroRules. Gem shares are picked by the row's `super_skill_type`, which has to
// match the `ctype` that the constructor filed them under.
HeroRules::Makings Fighters::makingsOf(const std::string& cid, const Json& row) {
    const Army::Hero& hero = army_.heroes.at(cid);
    const Army::Potential& points = hero.potential;
    HeroRules::Makings makings{.level = hero.lv,
                               .stage = hero.stage,
                               .star = hero.star,
                               .growth = {MainStats::of(row, "_growth")},
                               .secondary = secondaryOf(row),
                               .gems = gemShares_[row["super_skill_type"].toInt()],
                               .bonds = bondsOf(cid, row),
                               .potential = {double(points.attack_know), double(points.defence_know),
                                             double(points.hp_know), double(points.mdefence_know)},
                               .starFaces = starFaces()};
    // Stars add up: a hero with 3 gains the offers of stars 1, 2 and 3, not just that of the
    // third.
    for (int star = 1; star <= hero.star; ++star)
        makings.secondary += Stats::of(row["star_offer"][std::to_string(star)]);
    if (hasOffices()) {
        const OfficeGifts office = MapRules::officeGifts(MapSettings::of(table("slgcommonconfig")), hero.office.lv,
                                                         table("officeconfig")[std::to_string(hero.office.lv)]);
        makings.officeShare = office.share;
        makings.officeAttack = office.attack;
    }
    wear(makings, outfits_[cid].armor);
    return makings;
}

// Offices count once the world map is open.
bool Fighters::hasOffices() const {
    constexpr const char* worldMap = "38";
    // The row of the guide table names a campaign room; a single star there is enough.
    return account_.state<Campaign>().starsOf(table("guidehelpconfig")[worldMap]["room_id"].toText()) > 0;
}

// Levels come in the order of the row's `karma` list, so the place in one is the place in the
// other. A negative level means that the bond gives nothing, while level 0 is looked up like the
// higher ones.
Stats Fighters::bondsOf(const std::string& cid, const Json& row) const {
    const std::vector<int> levels = bondLevelsOf(army_, cid, content_);
    Stats sum;
    for (size_t place = 0; place < levels.size(); ++place) {
        if (levels[place] < 0) continue;
        const std::string id = row["karma"][place].toText();
        // An id doesn't tell which kind of bond it is, so the tables are tried in turn: cards,
        // weapons, then treasures.
        const Json bond = table("cardkarmaconfig")[id]
                              .orElse(table("weaponkarmaconfig")[id])
                              .orElse(table("treasurekarmaconfig")[id]);
        sum += Stats::of(bond["attr_bonus"][std::to_string(levels[place])]);
    }
    return sum;
}

// Adds the bonus of each piece by its type and level, and on top the suit's bonus if all slots are
// filled with armor of one stage.
void Fighters::wear(HeroRules::Makings& makings, const std::vector<const Army::Gear*>& armor) const {
    std::set<std::string> stages;
    for (const Army::Gear* piece : armor) {
        const Json row = table("armorconfig")[piece->kind];
        makings.armor += Stats::of(table("armorbonusconfig")[row["bonus_type"].toText()][std::to_string(piece->lv)]);
        stages.insert(row["stage"].toText());
    }
    // The set holds each stage once, so a size of 1 means that all pieces match. Six pieces of
    // stage 3 earn that suit's bonus; five of stage 3 with one of stage 2 earn none, nor do six of
    // stage 1.
    if (armor.size() == armorSlots && stages.size() == 1 && !stages.contains("1"))
        makings.suit = Stats::of(table("armorsuitconfig")[*stages.begin()]["attr_bonus"]);
}

Stats Fighters::treasureAdd(const Army::Gear& treasure) {
    const Json row = table("treasureconfig")[treasure.kind];
    const std::string quality = row["quality"].toText();
    // One curve serves all treasures of a quality; it is built when the first of them comes up and
    // then reused.
    const LevelCurve& curve = treasureCurves_.try_emplace(quality, table("treasureexplv"), quality).first->second;
    const int level = curve.levelAt(treasure.exp, account_.property.lv);
    const double rate =
        HeroRules::refineRate(table("treasurerefinelv"), treasure.refinelv, int(row["quality"].toInt()));
    Stats add = Stats::of(row["second_attr"]);
    // An offer is assigned, not added: where it names a stat that `second_attr` has set already,
    // the offer's amount replaces it.
    for (const auto& [key, offer] : row["offer"].members())
        if (const auto stat = statOf(key)) add[*stat] = double(HeroRules::treasureBonus(offer.toReal(), level, rate));
    return add;
}

// The weapon's attack is its own power, raised by level and refinement, plus what the barracks add
// for its kind of weapon. The hit rate comes from the row as it is.
void Fighters::arm(HeroAttributes& hero, const Army::Gear& weapon) {
    const Json row = table("weaponconfig")[weapon.kind];
    const double rate = HeroRules::refineRate(table("weaponrefinelv"), weapon.refinelv, int(row["quality"].toInt()));
    hero.wid = weapon.kind;
    hero.eq_attack = double(HeroRules::weaponPower(row["power"].toReal(), weapon.lv, weapon.refinelv, rate)) +
                     block("casern")["weapon_add"][row["left_weapon"].toText()].toReal();
    hero.eq_hit_right = row["hit_right"].toReal();
}

Json Fighters::heroRecord(const std::string& cid) {
    const Army::Hero& hero = army_.heroes.at(cid);
    const Json row = table("cardconfig")[cid];
    const HeroAttributes stats = attributesOf(cid);
    // Skills are numbered from 1: levels 3 and 1 become skill1 = 3 and skill2 = 1.
    Json levels;
    for (size_t slot = 0; slot < hero.skills.size(); ++slot)
        levels = levels.with("skill" + std::to_string(slot + 1), hero.skills[slot]);
    // The treasure's stats go in under names of their own, with baby_ in front, apart from the
    // hero's totals. The stage is capped at the highest that the rules know, unlike in the
    // portrait.
    return stats.baby.toJson("baby_").with({{"cid", cid},
                                            {"name", row["name"]},
                                            {"lv", hero.lv},
                                            {"stage", std::min(hero.stage, HeroRules::maxStage)},
                                            {"star", hero.star},
                                            {"office_lv", hero.office.lv},
                                            {"sex", row["sex"]},
                                            {"countryType", row["belong"]},
                                            {"ctype", row["ctype"]},
                                            {"fightPower", stats.fightPower},
                                            {"attack", stats.attack},
                                            {"defence", stats.defence},
                                            {"hp", stats.hp},
                                            {"mdefence", stats.mdefence},
                                            {"critical_hit", stats.critical_hit},
                                            {"hit_right", stats.hit_right},
                                            {"hit_void", stats.hit_void},
                                            {"luck", stats.luck},
                                            {"wid", stats.wid.empty() ? Json() : Json(stats.wid)},
                                            {"eq_attack", stats.eq_attack},
                                            {"eq_hit_right", stats.eq_hit_right},
                                            {"use_weapon_stage", weaponMastery},
                                            {"left_weapon", row["left_weapon"]},
                                            {"speed", row["move_speed"]},
                                            {"atkCD", row["attack_speed"]},
                                            {"range", row["range"]},
                                            {"skLvArr", levels},
                                            {"feature", toJson(textsOf(row["feature"]))},
                                            {"beauty", companions()}});
}

// ---- The leader ----

// What the row of a form leaves out is the leader's own.
Json Fighters::leaderRow() const {
    return table("leaderconfig")[account_.property.leader].with(table("leaderconfig")[account_.property.shaper]);
}

// Sums up what raises the leader, much as makingsOf does for a hero. Gems count here with their
// `offer`, whereas heroes gain from their `gem_card_offer`.
Fighters::LeaderTotals Fighters::leaderTotals() {
    const Json row = leaderRow();
    LeaderRules::Makings makings{.level = account_.property.lv,
                                 .growth = {MainStats::of(row, "_growth")},
                                 .secondary = secondaryOf(row),
                                 .equipment = equipmentAdd(),
                                 .decorations = decorationAdd(),
                                 .starFaces = starFaces(),
                                 .barracks = MainStats::of(block("casern")["hero_add"]),
                                 .title = MainStats::of(table("titleconfig")[account_.property.use_title]["offer"], ""),
                                 .godWeapon = godWeaponAdd()};
    for (const Json& god : block("god")["gods"].items()) makings.temple += MainStats::of(god["hero_add"]);
    for (const Json& gem : wornGems()) makings.gems += MainStats::of(gem["offer"]);
    const Stats total = makings.total();
    // Power is worked out from the exact total; taking the floored stats instead would lose the
    // fractions and could give a lower number.
    return {LeaderRules::floored(total), LeaderRules::fightPower(total, makings.level)};
}

// Adds up the pieces in the deck, with their fixed and their own attributes, both raised by the
// stars. Suits are counted on the way and added at the end, as their bonus depends on the number
// of pieces.
Stats Fighters::equipmentAdd() const {
    const Leader& gear = account_.state<Leader>();
    Stats sum;
    std::map<int64_t, int> piecesOfSuits;
    for (const std::string& id : gear.deck) {
        // The deck may name a piece that isn't there; it gives nothing.
        if (!gear.pieces.contains(id)) continue;
        const Leader::Piece& piece = gear.pieces.at(id);
        const Json row = table("lweaponidconfig")[piece.lwid];
        // A number of stars without a row counts as 100 percent.
        const double percent = table("weaponstarattr")[std::to_string(piece.star)]["add"].toReal(100);
        for (const auto& [key, amount] : row["first_attr"].members())
            sum += LeaderRules::starred(key, amount.toReal(), percent);
        for (const auto& attribute : piece.attributes)
            sum += LeaderRules::starred(attribute.key, double(attribute.amount), percent);
        // The comparison adds 1 or 0, so a piece of another stage leaves the count of its suit as
        // it was.
        piecesOfSuits[row["suit"].toInt()] += row["stage"] == suitStage;
    }
    LeaderRules::SuitSum suits;
    // Bonuses of a suit pile up: 3 pieces give the entries for 1, 2 and 3 pieces together.
    for (const auto& [suit, pieces] : piecesOfSuits)
        for (int worn = 1; worn <= pieces; ++worn)
            for (const auto& [key, amount] :
                 table("suitconfig")[std::to_string(suit)]["group_attr"][std::to_string(worn)].members())
                suits.add(int(suit), key, amount.toReal());
    return sum + suits.sum;
}

Stats Fighters::decorationAdd() const {
    Stats sum;
    int position = 0;
    // A decoration's bonus depends on its level and its place, counted from 1: the third one, at
    // level 5, reads row 5, entry 3. The order of the list therefore matters.
    for (const Leader::Decoration& decoration : account_.state<Leader>().decorations)
        sum += {MainStats::of(table("decorationsoffer")[std::to_string(decoration.lv)][std::to_string(++position)])};
    return sum;
}

Stats Fighters::godWeaponAdd() {
    const Json weapon = block("god_weapons")["god_weapons"][account_.state<Leader>().lgw_deck];
    // The gain is a share on top: with 0.2, an amount of 50 becomes 60. At level 0 nothing is
    // added and the table isn't asked.
    const double gain = weapon["lv"].toInt() > 0 ? table("lgwlvconfig")[weapon["lv"].toText()]["xi"].toReal() : 0;
    Stats sum;
    for (const Json& attribute : weapon["second_attr"].items())
        for (const auto& [key, amount] : attribute.members())
            sum += LeaderRules::bonusOf(key, amount.toReal() + amount.toReal() * gain);
    sum = LeaderRules::mainOf(sum);
    // Set last, because mainOf replaces the whole sum, and without the gain of the level.
    sum.hit_right = weapon["first_attr"]["hit_right_add"].toReal();
    return sum;
}

// Of those in the wardrobe: one that is worn counts only when there is another like it.
Json Fighters::fashionPower() const {
    const Property& property = account_.property;
    MainStats sum;
    for (const auto& [id, count] : account_.stuff) {
        if (StuffId::typeWordOf(id) != "fashion") continue;
        const Json row = table("itemconfig")[id];
        const bool worn = id == property.city_fashion || id == property.leader_fashion;
        const std::string owner = row["belong"].toText();
        // `worn` counts as 1 or 0: a single piece that is worn gives 1 > 1 and drops out, two give
        // 2 > 1 and count. However many there are, the piece is added once. One that belongs to
        // the other leader is left out, one without an owner suits both.
        if (count > worn && (owner.empty() || owner == property.leader)) sum += MainStats::of(row["offer"], "_add_pre");
    }
    return {{"attack", sum.attack}, {"defence", sum.defence}, {"hp", sum.hp}, {"mdefence", sum.mdefence}};
}

// Starts from the look that others see of the player and lays the finished stats and battle fields
// over it. The share from fashion goes in as a field of its own and isn't part of the totals.
Json Fighters::leaderRecord() {
    const Property& property = account_.property;
    const Temple& temple = account_.state<Temple>();
    std::vector<Json> gods;
    // Keeps the order of the deck and passes over an id for which the temple has no god.
    for (const std::string& id : temple.god_deck)
        if (const auto god = temple.gods.find(id); god != temple.gods.end())
            gods.push_back({{id, {{"lv", god->second.lv}, {"star", god->second.star}}}});
    const Json weapon = block("god_weapons")["god_weapons"][account_.state<Leader>().lgw_deck];
    const Json row = leaderRow();
    const LeaderTotals totals = leaderTotals();
    return People::lookOf(account_, content_)
        .with(totals.stats.toJson())
        .with({{"fightPower", totals.fightPower},
               {"sex", row["sex"]},
               {"ctype", row["ctype"]},
               {"range", row["range"]},
               {"left_weapon", row["left_weapon"]},
               {"speed", row["move_speed"]},
               {"atkCD", row["attack_speed"]},
               {"country", -1},
               {"shen", {{"id", weapon["lgw_id"]}, {"lv", weapon["lv"]}}},
               {"godlv", Json::array(gods)},
               {"city_fashion", property.city_fashion},
               {"fashion_power", fashionPower()},
               {"avatar_info", {{"avatar", property.leader}, {"frame", property.avatar_info.frame}}},
               {"beauty", companions()}});
}

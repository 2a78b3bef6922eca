/*
 * Makes up the past of a player: from an account's level and a zeal it fills in the campaign,
 * heroes with their gear, the leader's equipment, gods, companions and looks. The tables of the
 * content say what a level allows, zeal scales how much of that was reached, and dice choose among
 * equals. Career::live() runs the steps in order on the account's own state, starting with the
 * features, which later steps ask about through has(). Gear is picked from a Wardrobe that sorts
 * the table rows by what they are looked up by.
 */
#include "server/people/Career.h"

#include <algorithm>
#include <cmath>

#include "rules/heroes/GearGrowth.h"
#include "rules/heroes/HeroGrowth.h"
#include "server/Content.h"
#include "server/WorkedOut.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Army.h"
#include "server/families/heroes/Temple.h"
#include "server/families/leader/Leader.h"

namespace {

// Guide numbers.
constexpr int decorationsGuide = 16, godWeaponsGuide = 31, potentialGuide = 36, gemsGuide = 37, mapGuide = 38;
// Each of these that is open gives one place for a god in battle.
constexpr int godGuides[] = {7, 25, 34};

// The last of the steps from 1 on whose "need_card_lv" a hero of that level has.
int highestStep(const Json& steps, int level) {
    // Step 1 is taken for granted, so the result is never below it. The default for a missing step
    // ends the loop: if step 2 needs level 10 and step 3 level 20, level 15 gives 2.
    int step = 1;
    while (steps[std::to_string(step + 1)]["need_card_lv"].toInt(INT32_MAX) <= level) ++step;
    return step;
}

using Choices = std::vector<Json>;

// What there is to wear, sorted once.
struct Wardrobe {
    // Weapons with a related hero are left out, so they can't be drawn for another. An item may
    // land among clothes and gems both, or in neither.
    Wardrobe(const Json& ofWeapons, const Json& ofTreasures, const Json& ofArmor, const Json& ofItems) {
        for (const Json& row : ofWeapons.items())
            if (row["related_hero"].toText().empty())
                weapons[{row["right_weapon"].toInt(), row["quality"].toInt()}].push_back(row);
        for (const Json& row : ofTreasures.items()) treasures[row["quality"].toInt()].push_back(row);
        for (const Json& row : ofArmor.items()) armor[row["stage"].toInt()].push_back(row);
        for (const Json& row : ofItems.items()) {
            if (row["belong"].exists()) clothes[row["belong"].toText()].push_back(row);
            if (row["gem_lv"].exists()) gems[row["gem_lv"].toInt()].push_back(row);
        }
    }

    template <class K>
    static const Choices& in(const std::map<K, Choices>& all, const K& key) {
        // Lets a missing key yield a reference to an empty list, without adding anything to the
        // shared maps.
        static const Choices none;
        const auto found = all.find(key);
        return found == all.end() ? none : found->second;
    }

    std::map<std::pair<int64_t, int64_t>, Choices> weapons;  // that are no hero's own, by kind and quality
    std::map<int64_t, Choices> treasures, armor, gems;       // by quality, stage and level
    std::map<std::string, Choices> clothes;                  // by whose they are
};

// Works on one account, once. share() multiplies by the zeal, rounds to the nearest whole number
// and applies a floor: at a zeal of 0.5, share(45) is 23, and share(0.8, 1) is 1 instead of 0.
class Career {
public:
    Career(Account& account, const Content& content, double zeal, Random dice)
        : account_(account), content_(content), zeal_(zeal), dice_(dice) {}

    // openFeatures() has to come first, because the steps after it ask has() what is open.
    void live() {
        openFeatures();
        gatherHeroes();
        equipLeader();
        raiseDecorations();
        wieldGodWeapon();
        callGods();
        courtCompanions();
        chooseLooks();
    }

private:
    Json table(std::string_view name) const { return content_.table(name); }
    // As much of `most` as the player's zeal has made of it.
    int share(double most, int least = 0) const { return std::max(least, int(std::lround(most * zeal_))); }
    bool has(int guideNumber) const { return hasFeature(account_, guideNumber); }

    // By chance; nothing when there is none.
    Json anyOf(const Choices& rows) { return rows.empty() ? Json() : dice_.pick(rows); }

    // Goes through the guides until one needs a room too far above the player's level, and gives
    // three stars to each room before it. If levels_ahead were 2, a player of level 20 would pass
    // a room of level 22 and stop at 23.
    void openFeatures() {
        const Json rooms = content_.own("campaign")["rooms"];
        account_.property.newbie_step = Property::pastTheTutorial;
        for (const auto& [number, guide] : table("guidehelpconfig").members()) {
            // Set before the test, so on a stop it names the guide that is still to be done.
            account_.property.next_guide_step = std::stoi(number);
            const std::string room = guide["room_id"].toText();
            if (rooms[room]["lv"].toInt() > lv_ + rules_["levels_ahead"].toInt()) return;
            if (!room.empty()) account_.state<Campaign>().rooms[room].star = 3;
        }
        // Reached when no guide stopped the loop: the next step is then one past the last.
        ++account_.property.next_guide_step;
    }

    // The rarer heroes come with the levels.
    void gatherHeroes() {
        // At level 60 and full zeal this is 10 + 5 = 15, and it is never below 11.
        const int64_t rarest = 10 + share(lv_ / 12.0, 1);
        std::vector<std::string> pool;
        table("cardconfig").eachMember([&](std::string_view cid, const Json& row) {
            if (!row["patch_getway"].empty() && row["qualification"].toInt() <= rarest) pool.emplace_back(cid);
        });
        // Shuffled before the cut, so that the heroes kept are a random draw and not the first of
        // the table.
        dice_.shuffle(pool);
        // Level 30 gives 2 + 7 = 9 heroes, and from level 64 on it stays at 18, or fewer if the
        // pool has fewer. Zeal has no part in this number.
        pool.resize(std::min(pool.size(), size_t(std::min(2 + lv_ / 4, 18))));

        const int64_t step = rules_["neglect"]["step"].toInt(), least = rules_["neglect"]["least"].toInt();
        // Percentage of the player's level that the next hero gets. With a step of 10 and a least
        // of 40 the heroes get 100, 90, 80 and so on, and from the seventh on 40 each.
        int64_t care = 100;
        for (const std::string& cid : pool) {
            raiseHero(cid, share(lv_ * double(std::max(care, least)) / 100, 1));
            care -= step;
        }
        // The front of the pool is the hero raised first, and so with the most care.
        account_.property.avatar_info.avatar =
            pool.empty() || dice_.chance(0.3) ? account_.property.leader : pool.front();
        army_.barracksPeople = share(lv_ * lv_ * 3);
    }

    // Recruits the hero and then overwrites what that set. The stage is worked out before the
    // skills that it unlocks, and armHero() comes last, as it reads level and stage.
    void raiseHero(const std::string& cid, int level) {
        const Json row = table("cardconfig")[cid];
        army_.recruit(cid, content_);
        Army::Hero& hero = army_.heroes.at(cid);
        hero.lv = level;
        hero.exp = table("cardlvtypeconfig")[row["card_lv_type"].toText()][std::to_string(level)]["exp"].toInt();
        hero.stage = highestStep(table("cardstageconfig"), level);
        // Never lowers the stars that the hero was recruited with. If the level allows 5, full
        // zeal gives 4.
        hero.star = std::max(hero.star, share(highestStep(content_.own("heroes")["stars"], level) * 0.8));
        // Slots count from 1 and the list from 0. A skill that is still locked keeps its value
        // from recruiting.
        for (int slot = 1; slot <= std::ssize(hero.skills); ++slot)
            if (hero.stage >= HeroGrowth::skillUnlockStage(slot)) hero.skills[size_t(slot - 1)] = share(level, 1);
        // Goes by the player's level, not the hero's: at 52 and full zeal it is 1 + 4 = 5.
        if (has(mapGuide)) hero.office.lv = 1 + share(std::max(lv_ - 42, 0) * 0.4);
        if (has(potentialGuide)) hero.potential = {.attack_know = share(level / 2.0), .hp_know = share(level / 3.0)};
        armHero(cid, row, hero);
    }

    void armHero(const std::string& cid, const Json& row, const Army::Hero& hero) {
        // Whole division: levels 1 to 19 give quality 1, 20 to 39 give 2.
        const int64_t quality = 1 + hero.lv / 20;
        // The floor of share() turns what is negative below level 15 into 0. Level 45 gives 2 at
        // full zeal.
        const int refined = share(hero.lv / 15.0 - 1);
        Army::Gear* weapon = &army_.weapons.at(hero.starterWeapon);
        // At quality 1, or when the table has no match, the hero keeps the starter weapon. The
        // draw happens before the test either way.
        if (const Json& better = weaponFor(row["right_weapon"].toInt(), quality); quality > 1 && better.exists()) {
            // The starter is put down first, so that the hero doesn't hold two weapons.
            weapon->used_by.clear();
            weapon = &army_.addGear({.kind = better["wid"].toText(), .used_by = cid, .refinelv = refined}, content_);
        }
        // Levels whichever weapon the hero ended up with.
        weapon->lv = share(hero.lv, 1);

        if (hero.stage >= GearGrowth::treasureHeroStage) {
            const Json treasure = anyOf(Wardrobe::in(wardrobe_.treasures, quality));
            const Json exp = table("treasureexplv")[std::to_string(share(hero.lv, 1))][std::to_string(quality)];
            if (treasure.exists())
                army_.addGear({.kind = treasure["tid"].toText(), .used_by = cid, .exp = exp.toInt()}, content_);
        }
        // The sixth piece takes an office, and the fifth a hero of a higher stage than its own.
        const int pieces = std::min(hero.lv / 6, 5);
        // Quality serves as the armor's stage, up to 5. A hero of level 13 wears positions 1 and
        // 2; one of level 40 wears five pieces of stage 3, each at level 20 under full zeal unless
        // its top level is lower.
        for (const Json& piece : Wardrobe::in(wardrobe_.armor, std::min<int64_t>(quality, 5)))
            if (piece["pos"].toInt() <= pieces)
                army_.addGear({.kind = piece["armor_id"].toText(),
                               .used_by = cid,
                               .lv = share(std::min(piece["top_lv"].toReal(), hero.lv / 2.0), 1)},
                              content_);
    }

    // Draws once for each kind and quality, so heroes who share both get the same model, though
    // each a piece of his own. A fruitless search is remembered too. The reference stays good, as
    // a map doesn't move its entries.
    const Json& weaponFor(int64_t kind, int64_t quality) {
        const auto [weapon, isNew] = weapons_.try_emplace({kind, quality});
        if (isNew) weapon->second = anyOf(Wardrobe::in(wardrobe_.weapons, {kind, quality}));
        return weapon->second;
    }

    // Of the last suit that its level allows.
    void equipLeader() {
        // The first piece of a suit at its lowest stage speaks for the whole suit, and a missing
        // suit ends the search.
        int64_t suit = 1;
        while (piece(suit + 1, 1, 1)["require_lv"].toInt(INT32_MAX) <= share(lv_)) ++suit;
        // Level 10 fills three positions, and the size of the deck is the upper bound.
        for (int64_t pos = 1; pos <= std::min<int64_t>(std::ssize(leader_.deck), 1 + lv_ / 4); ++pos) {
            // At level 40 and full zeal this is 4 or 5, drawn anew for each position.
            const int64_t stage = std::min<int64_t>(share(2 + lv_ / 20.0, 1) + dice_.between(0, 1), 5);
            if (const Json row = piece(suit, pos, stage); row.exists())
                leader_.deck[size_t(pos - 1)] = leader_.addPiece(row["lwid"].toText(), content_);
        }
    }

    // Builds the key from digits: suit 3, position 2, stage 4 is "324_equipment". Position and
    // stage have to stay below 10, or keys would run into each other.
    Json piece(int64_t suit, int64_t pos, int64_t stage) const {
        return table("lweaponidconfig")[std::to_string(suit * 100 + pos * 10 + stage) + "_equipment"];
    }

    void raiseDecorations() {
        if (!has(decorationsGuide)) return;
        int position = 0;
        for (Leader::Decoration& decoration : leader_.decorations) {
            // Set before the hole is looked at, whose conditions include this level.
            decoration.lv = share(lv_ * 0.8, 1);
            // Positions count from 1 in the order of the decorations, and "1" is the first hole of
            // each.
            const Json hole = table("decorationshole")[std::to_string(++position)]["1"];
            if (has(gemsGuide) && lv_ >= hole["user_lv"].toInt() && decoration.lv >= hole["decoration_lv"].toInt())
                decoration.hole.front() = gemOf(hole["type"]);
        }
    }

    // Collects the gems of one level at the first call, one for each type; of several that fit,
    // the last row wins. At level 50 and full zeal that gem level is 3, as 2.5 rounds up. Without
    // a gem of the colour the answer is 0.
    Json gemOf(const Json& colour) {
        if (gems_.empty())
            for (const Json& item : Wardrobe::in(wardrobe_.gems, int64_t(share(lv_ / 20.0, 1))))
                if (item["min_user_lv"].toInt() <= lv_) gems_[item["type"].toText()] = item["item_id"];
        return gems_[colour.toText()].orElse(0);
    }

    void wieldGodWeapon() {
        // Keeps the weapons of the highest quality among those that the level allows and draws one
        // of them. A better one clears the list, an equal one joins it.
        const auto bestUpTo = [&](int level) {
            Choices best;
            for (const Json& weapon : table("lgweaponconfig").items()) {
                if (weapon["need_lv"].toInt() > level) continue;
                const int64_t better = weapon["quality"].toInt() - (best.empty() ? 0 : best[0]["quality"].toInt());
                if (better > 0) best.clear();
                if (better >= 0) best.push_back(weapon);
            }
            return anyOf(best)["lg_id"].toText();
        };
        const std::string first = bestUpTo(1), best = bestUpTo(share(lv_, 1));
        // Given even while the feature is closed; the better one and the levels come after that
        // check.
        leader_.addGodWeapon(first, content_);
        if (!has(godWeaponsGuide)) return;
        if (best != first) leader_.lgw_deck = leader_.addGodWeapon(best, content_);
        Leader::GodWeapon& weapon = leader_.godWeapons.at(leader_.lgw_deck);
        weapon.lv = weapon.max_lv = share(lv_ / 8.0);
    }

    // They wake in the order of their table; the latest ones go into battle.
    void callGods() {
        Temple& temple = account_.state<Temple>();
        std::vector<Json::Member> gods = table("godconfig").members();
        // The number of open guides, not their order, decides how many gods can fight.
        const auto places = size_t(std::ranges::count_if(godGuides, [&](int guide) { return has(guide); }));
        // No god wakes without a place to fight. Otherwise level 60 at full zeal wakes five, if
        // the table has that many.
        gods.resize(places == 0 ? 0 : std::min(gods.size(), size_t(share(lv_ / 12.0, 1))));
        for (const auto& [id, row] : gods) {
            // Spreads the god's levels over 150 player levels: with 60 entries, player level 75
            // gives 30 at full zeal.
            temple.gods[id] = {.lv = share(double(row["gitem_lv"].size()) * lv_ / 150, 1),
                               .star = share(lv_ / 30.0, 1)};
            // Overwritten on each turn, so the god woken last remains.
            temple.current_god = id;
        }
        // Fills the deck from the back of the list: of four gods and two places, the fourth comes
        // first and the third second.
        for (size_t i = 0; i < std::min(places, gods.size()); ++i) temple.god_deck[i] = gods[gods.size() - 1 - i].key;
    }

    void courtCompanions() {
        for (const auto& [id, row] : table("beautyconfig").members()) {
            // Levels since the companion became available. With 12 of them the experience is read
            // from row 1 + 12 / 5 = 3.
            const int64_t levelsKnown = share(lv_) - row["open_lv"].toInt();
            if (levelsKnown < 0) continue;
            const Json exp = table("beautyexp")[std::to_string(1 + levelsKnown / 5)][row["exp_table"].toText()];
            // Asked before the entry is made below, so the first companion, and no later one,
            // follows the leader.
            const bool follows = leader_.companions.empty();
            leader_.companions[id] = {.exp = exp.toInt(), .status = follows, .unlocked = true};
        }
    }

    // The keenest have paid for theirs.
    void chooseLooks() {
        Property& property = account_.property;
        // Zeal counts twice over. At level 60 with a draw of 0.5, full zeal gives 5, while a zeal
        // of 0.5 gives 1, cut down from 1.25.
        account_.vipLv = int(lv_ * zeal_ * zeal_ * dice_.real() / 6);
        // The last frame that qualifies stays, and one without a VIP condition is passed over by
        // the default. Titles below work alike.
        for (const auto& [id, frame] : content_.own("frames").members())
            if (frame["need"]["vip_lv"].toInt(INT32_MAX) <= account_.vipLv) property.avatar_info.frame = id;
        table("titleconfig").eachMember([&](std::string_view id, const Json& title) {
            if (title["need"]["vip_lv"].toInt(INT32_MAX) <= account_.vipLv) property.use_title = id;
        });
        if (account_.vipLv < 2) return;
        // A quarter get a shaper and 0.6 of the others clothes, so 45 in 100 try for clothes and
        // 30 keep the plain look.
        if (dice_.chance(0.25)) {
            // Worn and owned are set in one go, so that nobody wears what he doesn't own.
            property.owned_shaper.insert(property.shaper = dice_.chance(0.5) ? "3_leader" : "4_leader");
        } else if (dice_.chance(0.6)) {
            const Json clothes = anyOf(Wardrobe::in(wardrobe_.clothes, property.leader));
            if (clothes.exists()) account_.stuff[property.leader_fashion = clothes["item_id"].toText()] = 1;
        }
    }

    Account& account_;
    const Content& content_;
    const double zeal_;
    Random dice_;
    // This and the members below are initialised from account_ and content_, so they have to be
    // declared after those two.
    Army& army_ = account_.state<Army>();
    Leader& leader_ = account_.state<Leader>();
    const Wardrobe& wardrobe_ =
        workedOut<Wardrobe>(table("weaponconfig"), table("treasureconfig"), table("armorconfig"), table("itemconfig"));
    const Json rules_ = content_.own("people");
    // Read once at the start, so the account's level has to be set before the career is made up.
    const int lv_ = account_.property.lv;

    // Rows that were looked for once.
    std::map<std::pair<int64_t, int64_t>, Json> weapons_;
    std::map<std::string, Json> gems_;
};

}  // namespace

// Meant for a new account, as the steps add to what is there: a companion already present, for
// instance, would keep the first new one from following.
void makeUpCareer(Account& account, const Content& content, double zeal, Random dice) {
    Career(account, content, zeal, dice).live();
}

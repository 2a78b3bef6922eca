/*
 * Puts a player into situations that are slow or hard to reach by play, by writing straight into
 * his account and the world. Each function takes a `Call`, from which it gets the account, the
 * time and the content tables. The table at the end ties the functions to names; one name can have
 * several, and one function can serve several names.
 */
#include "app/Screens/Fortunes.h"

#include "app/Graduate.h"
#include "rules/Calendar.h"
#include "server/families/battles/GodPalace.h"
#include "server/families/guild/Guilds.h"
#include "server/families/heroes/Army.h"
#include "server/families/heroes/StarSigns.h"
#include "server/families/heroes/Temple.h"
#include "server/families/leader/Leader.h"
#include "server/families/map/Realm.h"

namespace {

// Nobody in his area is as strong.
void becomeTheStrongestLord(Call& call) {
    for (auto& [cid, hero] : call.account.state<Army>().heroes) hero.potential.attack_know = 1'000'000;
}

// He stands before the palace's last court, and is no match for its guards. Who loses there may buy another try.
void loseAllStrength(Call& call) {
    Account& player = call.account;
    Army& army = player.state<Army>();
    // Resets each hero but for his starter weapon and the number of his skills: three skills
    // become {1, 1, 1}. The round brackets matter, as braces would make a vector of two numbers.
    for (auto& [cid, hero] : army.heroes)
        hero = {.skills = std::vector(hero.skills.size(), 1), .starterWeapon = hero.starterWeapon};
    army.barracksPeople = 0;
    player.state<StarSigns>().faces.clear();
    Temple& temple = player.state<Temple>();
    for (auto& [id, god] : temple.gods) god = {.gitem = std::vector<std::string>(god.gitem.size())};
    std::ranges::fill(temple.god_deck, "");
    Leader& leader = player.state<Leader>();
    std::ranges::fill(leader.decorations, Leader::Decoration());
    std::ranges::fill(leader.deck, "");
    leader.lgw_deck.clear();

    PalaceCourts& palace = player.state<PalaceCourts>();
    for (const auto& [court, row] : call.own("palace").members()) palace.close(court);
    // The table needs at least one row here, since `back()` of an empty one is undefined.
    palace.passed.erase(call.own("palace").members().back().key);
}

// A court's box waits to be opened.
void passACourt(Call& call) {
    PalaceCourts& palace = call.account.state<PalaceCourts>();
    // The same key goes into `beaten` and `earned` and out of `passed`, so that the three agree
    // about this court.
    const std::string court = call.own("palace").members().front().key;
    palace.passed.erase(court);
    palace.beaten[court] = {"1", "2", "3", "4", "5", "6"};
    palace.earned = court;
}

// More than any whole number of 32 bits.
void inherit(Call& call) {
    for (Amounts* store : {&call.account.purse, &call.account.stuff})
        for (auto& [id, count] : *store) count += 1'000'000'000'000;
}

void findUsedGear(Call& call) {
    Army& army = call.account.state<Army>();
    for (Army::GearSet* set : {&army.weapons, &army.treasures})
        for (auto& [uid, piece] : *set) {
            // Gear that a hero wears stays as it is; only the spare pieces are changed.
            if (!piece.used_by.empty()) continue;
            set == &army.weapons ? void(piece.lv = 5) : void(piece.exp = 1000);
            piece.refinelv = 1;
        }
}

void dressUp(Call& call) {
    Property& property = call.account.property;
    const std::string robe = property.leader == "1_leader" ? "3_fashion" : "4_fashion";
    property.shaper.clear();
    property.leader_fashion = robe;
    property.fashion_record[robe] = call.now + 30 * Calendar::day;
    // Makes sure that he owns the robe he wears: 0 becomes 1, while 3 stays 3.
    call.account.amountOf(robe) = std::max<int64_t>(call.account.amountOf(robe), 1);
}

// He is the deputy of a master who was last seen a month ago.
void loseSightOfTheMaster(Call& call) {
    constexpr char name[] = "Wanderer";
    const std::string me = call.account.uid;
    Guild* guild = guildOf(call, me);
    if (!guild) return;
    const int64_t lastSeen = call.now - 30 * Calendar::day;
    const Account* known = call.world.accounts.find(name, call.account.areaId);
    // The master is made once for each area and found by name after that. `keep` is followed by a
    // new search, so that `known` points to the stored account and not to the draft.
    if (!known) {
        Account master = call.world.accounts.draft(name, call.account.areaId, call.content(), lastSeen);
        master.property.username = name;
        graduate(master, call.content());
        // Set after `graduate`, so that this time stands whatever that call does to the account.
        master.lastLogin = lastSeen;
        call.world.accounts.keep(master);
        known = call.world.accounts.find(name, call.account.areaId);
    }
    const std::string master = known->uid;
    // He has to leave another guild before he can be admitted to this one.
    if (Guild* other = guildOf(call, master); other && other != guild) partFrom(call, *other, master, Parting::left);
    if (!guild->find(master)) {
        if (guild->isFull(call.content())) return;
        admit(call, *guild, master);
    }
    // The master comes first, so that the player, who may hold that post himself, is made deputy
    // after it has passed on.
    makeMaster(call, *guild, master);
    setPost(call, *guild, me, GuildPosts::deputy);
}

void loseHalfTheWall(Call& call) {
    // A player without a city is left alone, and `ownCity` is called only once there is one.
    if (!cityOf(call, call.account.uid)) return;
    Realm::City& city = ownCity(call);
    city.hp = MapRules::wholeWall / 2;
    city.hitAt = call.now;
}

}  // namespace

const std::vector<Fortune>& fortunes() {
    // Built at the first call and kept until the program ends, so the reference stays good.
    // "palace" stands here twice, so a search by name must not stop at the first match if it wants
    // both.
    static const std::vector<Fortune> all{
        {"worship", becomeTheStrongestLord},
        {"killGeneral", becomeTheStrongestLord},
        {"palace", loseAllStrength},
        {"palace", passACourt},
        {"packBtn", inherit},
        {"smithy", findUsedGear},
        {"playBtn", dressUp},
        {"guild", loseSightOfTheMaster},
        {"cityWall", loseHalfTheWall},
    };
    return all;
}

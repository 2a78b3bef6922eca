/*
 * Resolves a jump word through one table, in which each word has its city jump, an optional gate
 * and an optional preparation. `jumpFunction` finds the entry, asks the gate, prepares, and only
 * then starts the jump. The shared `JumpFunc` carries `kind` and the elite flag to the jump and
 * brings `ledNowhere` back, which decides whether `done` is called. A new word needs just a new
 * entry, unless its gate needs a function of its own.
 */
#include "app/Common/Prompts/JumpFunction.h"

#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/ArenaUnlocks.h"
#include "app/Openers/City.h"
#include "app/Openers/Shops.h"

namespace {

// Makes a function without parameters out of each feature, so that its address fits `Jump::isOpen`
// in a constexpr table.
template <Feature feature>
bool needs() {
    return ComFunc::checkOpen(feature);
}

// The gate is a template argument by reference, for the same reason as the feature above.
template <const ArenaGate& gate>
bool passes() {
    return gate.isOpen(Quiet::no);
}

bool isInGuild() {
    // The feature's own gate comes first, so a player who hasn't unlocked guilds isn't told to
    // join one.
    if (!needs<Feature::union_>()) return false;
    const bool member = !the<UserData>().getUserInfo().guild_name_.empty();
    if (!member) showToast(getLanText("ComFuncJoinGuild"));
    return member;
}

bool mayDrawWeapons() {
    // The level comes from the server's settings: if it is 30, level 29 is refused with a toast
    // that names 30, and level 30 passes.
    const int64_t needLv = the<DICT>().serverMainCfg["weapon_gacha_open"].toInt();
    const bool reached = the<UserData>().getUserInfo().lv_ >= needLv;
    if (!reached) showToast(getLanText("ComFuncHeroLvOpen", needLv));
    return reached;
}

// A null `isOpen` means that the entry has no gate, a null `prepare` that nothing is to be done
// beforehand.
struct Jump {
    std::string_view type;
    std::string_view cityJump;  // none: `prepare` is all of it
    bool (*isOpen)() = nullptr;
    void (*prepare)() = nullptr;
};

// The search takes the first match, so each `type` may stand here once, while several may share a
// `cityJump`.
constexpr Jump jumps[]{
    {"shopTime", "goToShop"},
    {"shopItem", "goToShop"},
    {"pvpTime", "goToPvpShop", needs<Feature::pvp>},
    {"warTime", "goToWarShop", passes<warlordsGate>},
    {"chaosTime", "goToChaosShop", passes<fuzionGate>},
    {"unionTime", "goToCatShop", isInGuild},
    {"unionItem", "goToCatShop", isInGuild},
    {"killGeneralTime", "goToKillShop", needs<Feature::killGeneral>},
    {"sura", "goToActivityDungeon", needs<Feature::fly>},
    {"god_wep_room", "goToGodWeaponPalace", needs<Feature::godWeaponPalace>},
    {"pvp", "goToPvp", needs<Feature::pvp>},
    {"warlords", "goToPvp", needs<Feature::pvp>},
    {"chaos", "goToPvp", needs<Feature::pvp>},
    {"kill_general", "goToKillGeneral", needs<Feature::killGeneral>},
    {"star", "goToStar", needs<Feature::star>},
    {"gacha", "goToBar", needs<Feature::prayGod>},
    {"expedition", "goToWho", needs<Feature::who>},
    {"normal_dungeon", "goToDungeon"},
    {"elite_dungeon", "goToDungeon", nullptr, [] { the<JumpFunc>().jumpElite = true; }},
    {"guild", "goToGuild", needs<Feature::union_>},
    {"buy_gold", "goToBuyGold"},
    {"smash_egg", "goToActivityEgg"},
    {"weapon_gacha", "goToWeaponGacha", mayDrawWeapons},
    {"card", "goToHero", needs<Feature::hero>},
    {"leader_equip", "goToLeader", needs<Feature::leaderEquip>},
    {"leader_decoration", "goToDec", needs<Feature::leaderDec>},
    {"hired_people", "goToBarrack", needs<Feature::barrack>},
    {"blacksmith_wep", "goToSmithy", needs<Feature::smithy>},
    {"blacksmith_treasure", "goToTreasure", needs<Feature::smithy>},
    {"god_wep", "goToGodWeapon", needs<Feature::godWeapon>},
    {"friend", "goToFriend", needs<Feature::friend_>},
    {"buy_stamina", "goToBuyStamina"},
    {"buy_s_stamina", "", nullptr, [] { openBuySStamina(the<Director>().running()); }},
    {"gemDig", "goToGemDig", needs<Feature::gemDig>},
    {"slgdoor", "slgdoor"},
    {"card_craft2", "goToOpenMessage"},
};

}  // namespace

void ComFunc::jumpFunction(std::string_view jumpType, const Callback<>& done, std::string_view kind) {
    const Jump* jump = std::ranges::find(jumps, jumpType, &Jump::type);
    if (jump == std::end(jumps) || (jump->isOpen && !jump->isOpen())) return;
    // Comes after the gate, so that a refused jump doesn't leave a flag such as `jumpElite`
    // behind.
    if (jump->prepare) jump->prepare();
    the<JumpFunc>().KindDoGo = kind;
    // The flag outlives a jump, so it is cleared first. An entry without a `cityJump` leaves it
    // false, and `done` is called.
    the<JumpFunc>().ledNowhere = false;
    if (!jump->cityJump.empty()) checkJumpWithType(jump->cityJump);
    if (!the<JumpFunc>().ledNowhere) done();
}

/*
 * Holds one row of requests and field names for each arena, so that the same code can serve all
 * three. A caller passes the arena to of() and reads from the row what to send and which fields to
 * look for. The rows are built at the first call and are constant from then on, so the returned
 * reference can be kept while the program runs.
 */
#include "rules/battles/ArenaTraits.h"

// The enum counts from 1, so its value less one is the row: Arena::fuzion is 3 and takes all[2],
// the "chaos" row. The rows must keep the enum's order, and the argument must be one of its three
// values. Names can't be built from the word: the second arena has "war" in its record fields but
// "warlords" as purchase kind and rules, and it shares its reset price key with the first.
const ArenaTraits& ArenaTraits::of(Arena arena) {
    // clang-format off
    static const ArenaTraits all[] = {
        {.word = "pvp",
         .info = Req::PvpGetPvpInfo, .setDefence = Req::PvpSetDefendDeck, .refresh = Req::PvpRefreshOpponent,
         .resetCooldown = Req::PvpResetPvpCd, .buy = Req::BuyBuyPvp, .start = Req::PvpStartFight,
         .end = Req::PvpEndFight, .top50 = Req::PvpGetTop50, .records = Req::PvpRecord,
         .rank = "pvp_rank", .offerPower = "total_strength", .cardPower = "total_strength",
         .wins = "total_pvp_win", .losses = "total_pvp_lose", .cardDeck = "pvp_defend_deck",
         .ownPower = "defence_deck_total_strength",
         .purchaseKind = "pvp", .resetPrice = "pvp_minus_cd_coin", .shop = "pvp_shop", .rules = "pvp",
         .rankAward = {"coin", "pvpToken", "5_item"}, .fightAward = "gold"},
        {.word = "war",
         .info = Req::WarlordsGetWarInfo, .setDefence = Req::WarlordsSetDefendDeck, .refresh = Req::WarlordsRefreshOpponent,
         .resetCooldown = Req::WarlordsResetWarCd, .buy = Req::BuyBuyWar, .start = Req::WarlordsStartFight,
         .end = Req::WarlordsEndFight, .top50 = Req::WarlordsGetTop50, .records = Req::WarlordsRecord,
         .rank = "war_rank", .offerPower = "war_strength", .cardPower = "war_strength",
         .wins = "total_war_win", .losses = "total_war_lose", .cardDeck = "war_defend_deck",
         .ownPower = "war_strength",
         .purchaseKind = "warlords", .resetPrice = "pvp_minus_cd_coin", .shop = "war_shop", .rules = "warlords",
         .rankAward = {"featsToken", "12_item", "gold"}, .fightAward = "featsToken"},
        {.word = "chaos",
         .info = Req::ChaosGetChaosInfo, .setDefence = Req::ChaosSetDefendDeck, .refresh = Req::ChaosRefreshOpponent,
         .resetCooldown = Req::ChaosResetChaosCd, .buy = Req::BuyBuyChaos, .start = Req::ChaosStartFight,
         .end = Req::ChaosEndFight, .top50 = Req::ChaosGetTop50, .records = Req::ChaosRecord,
         .rank = "chaos_rank", .offerPower = "total_strength", .cardPower = "chaos_strength",
         .wins = "total_chaos_win", .losses = "total_chaos_lose", .cardDeck = "chaos_defend_deck",
         .ownPower = "chaos_strength",
         .purchaseKind = "chaos", .resetPrice = "chaos_minus_cd_coin", .shop = "chaos_shop", .rules = "chaos",
         .rankAward = {"chaosToken", "gold"}, .fightAward = "chaosToken"},
    };
    // clang-format on
    return all[int(arena) - 1];
}

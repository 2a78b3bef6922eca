/*
 * Does the work that is the same in each arena, with the traits naming the requests and fields to
 * use. `takeReply` hands the result to the subclass, updates the offer and the record, and then
 * lets the subclass read its decks. The start request isn't subscribed to here, because each
 * subclass follows it with its own `setStartInfo`.
 */
#include "app/Data/Arena/ArenaData.h"

#include "app/Data/Arena/FuzionData.h"
#include "app/Data/Arena/PvpData.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

ArenaData& ArenaData::of(Arena arena) {
    if (arena == Arena::single) return the<PvpData>();
    if (arena == Arena::warlords) return the<WarlordsData>();
    return the<FuzionData>();
}

ArenaData::ArenaData(Arena arena) : traits_(ArenaTraits::of(arena)) {
    the<Replies>().on(
        *this, {traits_.info, traits_.setDefence, traits_.refresh, traits_.resetCooldown, traits_.buy, traits_.end},
        [this](const Json& data) { takeReply(data); });
    the<Replies>().onRedPoint(*this, traits_.word, [this](const Json& on) { setRedTip(on.toBool()); });
}

void ArenaData::takeReply(const Json& data) {
    takeResult(data["api_return"]);
    const Json offer = data["api_return"]["opponents"];
    // A reply without an offer keeps the opponents of the earlier one.
    opponentFirst_ = offer[0][0].orElse(opponentFirst_);
    opponentList_ = offer[1].orElse(opponentList_);

    const Json record = data[traits_.word];
    if (!record.exists()) return;
    // The record is replaced as a whole. The award alone is carried over when the reply lacks it,
    // read from the old record before the assignment.
    record_ = {.known = true,
               .user_rank = record["user_rank"].toInt(),
               .fight_cnt = record["fight_cnt"].toInt(),
               .free_cnt = record["free_cnt"].toInt(),
               .next_fight_time = record["next_fight_time"].toInt(),
               .unfought = record["unfought"].toText(),
               .strength = record[traits_.ownPower].toInt(),
               .award = record["award"].orElse(record_.award),
               .defend_deck = record["defend_deck"],
               .pos_strength = record["pos_strength"]};
    takeDecks(record);
}

int64_t ArenaData::challengesLeft() const {
    // With 5 free, 2 bought and 6 fought, 1 is left.
    return ComFunc::getNeedCoinByVip(traits_.purchaseKind).bought + record_.free_cnt - record_.fight_cnt;
}

bool ArenaData::beginStart(const Json& start) {
    DungeonData& dungeon = the<DungeonData>();
    dungeon.setStartInit(start);
    // `setStartInit` runs even for a busy opponent. What follows doesn't, so `startInfo_` still
    // tells of the earlier start, and callers must stop on false.
    if (start["busy"].toBool()) return false;
    dungeon.setAllCidArr();
    dungeon.setEnemyGemOffer();
    startInfo_ = start;
    return true;
}

void ArenaData::preloadHeroes(const BattleTeam& team) {
    // Records without a "cid" hold no hero to load.
    for (const Json& record : team)
        if (record["cid"].exists()) the<DungeonData>().addToAllCidArr(record["cid"].toText());
}

/*
 * Takes the nine-position arena's replies and, on a start, turns the enemy's records into a
 * mirrored team whose heroes join the preload list.
 */
#include "app/Data/Arena/WarlordsData.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

WarlordsData::WarlordsData() : ArenaData(Arena::warlords) {
    the<Replies>().on(*this, {Req::WarlordsMinusWarTimes}, [this](const Json& data) { setWarlordsData(data); });
    the<Replies>().on(*this, {Req::WarlordsStartFight}, [this](const Json& data) {
        setWarlordsData(data);
        setStartInfo(data["api_return"]);
    });
}

void WarlordsData::setStartInfo(const Json& start) {
    // For a busy opponent the earlier enemy team stays in `oppDeck_`.
    if (!beginStart(start)) return;
    oppDeck_ = Deck::mirrored(DungeonData::setBeautyToEnemy(start["war_fight_info"]));
    preloadHeroes(oppDeck_);
}

/*
 * Keeps the player's three teams and the three enemy teams of a started battle. A start reply
 * first renews the record and the decks, and then `setStartInfo` reads the enemy. Teams count from
 * 1 in calls and on the wire, and from 0 in the arrays.
 */
#include "app/Data/Arena/FuzionData.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

FuzionData::FuzionData() : ArenaData(Arena::fuzion) {
    the<Replies>().on(*this, {Req::ChaosStartFight}, [this](const Json& data) {
        takeReply(data);  // the challenge is spent, whatever becomes of the battle's end
        setStartInfo(data["api_return"]);
    });
}

bool FuzionData::getRedTip() const {
    return UserData::getShowFeaturesEN(4) && ArenaData::getRedTip();
}

void FuzionData::takeDecks(const Json& record) {
    for (int team = 1; team <= teams; ++team)
        myDeck_[team - 1] = Deck::of(record["defend_pos_deck"][std::to_string(team)]);
}

std::optional<int> FuzionData::getTeamId(std::string_view ucid) const {
    // An empty id belongs to no team, whatever empty positions the decks have.
    for (int team = 1; team <= teams; ++team)
        if (!ucid.empty() && getMyDefendDeckByIndex(team).contains(ucid)) return team;
    return {};
}

Json FuzionData::defenceWith(int edited, const Deck& deck) const {
    std::vector<Json::Member> all;
    // With `edited` 2, teams 1 and 3 come from the stored defence. The stored decks themselves
    // stay unchanged until a reply brings new ones.
    for (int team = 1; team <= teams; ++team)
        all.push_back({std::to_string(team), (team == edited ? deck : getMyDefendDeckByIndex(team)).toJson()});
    return Json::object(all);
}

void FuzionData::setStartInfo(const Json& start) {
    if (!beginStart(start)) return;
    const Json enemy = start["chaos_fight_info"];
    for (int team = 1; team <= teams; ++team) {
        const Json deck = enemy[std::to_string(team)];
        // The "beauty" stands beside the teams in the reply, so it is copied into each team that
        // is an object.
        enemyDeckArr_[team - 1] = Deck::mirrored(
            deck.isObject() ? DungeonData::setBeautyToEnemy(deck.with("beauty", enemy["beauty"])) : deck);
    }
    preloadHeroes(enemyDeckArr_[0]);
}

/*
 * Starts arena battles against the local server's inhabitants by sending the requests itself.
 * offerOneOfLevel rewrites the saved account so that its offer holds one chosen opponent.
 * challenge then asks for the arena's info again, sends that arena's start request and waits until
 * the fight has left its start state.
 */
#include "app/scenes/Fight/LadderStage.h"

#include "app/Data/Arena/Bans.h"
#include "app/Data/Arena/FuzionData.h"
#include "app/Data/Arena/PvpData.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/scenes/UI/Arena/ArenaViews.h"
#include "server/Call.h"
#include "server/families/battles/Arenas.h"
#include "server/families/heroes/Army.h"
#include "server/families/leader/Leader.h"
#include "server/people/Career.h"

TestAccount madeUpPlayer(int level, uint64_t seed) {
    return account().with([=](Account& player, const Content& content) {
        // Army and leader are emptied first, so that the career is built from nothing and not on
        // top of what the account had.
        player.state<Army>() = {};
        player.state<Leader>() = {};
        player.property.lv = level;
        makeUpCareer(player, content, 0.9, Random(seed));
    });
}

void LadderStage::offerOneOfLevel(Arena arena, int level) {
    const ArenaTraits& traits = ArenaTraits::of(arena);
    // Asked before the account is read, so that whatever the server changes while answering is
    // already in the copy edited below.
    ask(traits.info);
    Account player = savedAccount();
    server().withWorld([&](World& world) {
        Area area = world.accounts.area(player.areaId);
        const ArenaLadders::Ladder& ladder = area.state<ArenaLadders>().of[traits.word];
        std::vector<Resident> others = world.inhabitants.of(player.areaId, world.content);
        // Rank 0 means that the inhabitant is not on this ladder and can't be offered.
        std::erase_if(others, [&](const Resident& other) { return ladder.rankOf(other.uid) == 0; });
        ArenaStandings::Standing& standing = player.state<ArenaStandings>().of[traits.word];
        // Picks the smallest distance in level: for 45, an inhabitant of 47 wins over one of 40.
        // At least one must be left, as min needs a range that isn't empty.
        standing.offer = {
            std::ranges::min(others, {}, [=](const Resident& it) { return std::abs(it.lv - level); }).uid};
        standing.next_fight_time = 0;
        // player is a local copy, so the new offer reaches the world only through this call.
        world.accounts.keep(player);
    });
}

void LadderStage::challenge(Arena arena, int placeInOffer) {
    // The offer may have been rewritten on the server, and this brings it to the client before a
    // place in it is chosen.
    ask(ArenaTraits::of(arena).info);
    if (arena == Arena::single) startSingle(placeInOffer);
    if (arena == Arena::warlords) startWarlords(placeInOffer);
    if (arena == Arena::fuzion) startFuzion(placeInOffer);
    waitUntil([] { return director().getFightLayer() && state() != FightState::start; });
}

// Turns a request into a plain call: a local target catches the reply while three frames run, and
// a reply that has not come by then is an exception.
Json LadderStage::ask(Request request, const Json& fields) {
    struct Sender final : RequestTarget {
        void cbRequest(Request, const Json& reply) override { result = reply; }
        Json result;
    } sender;
    sender.send(request, fields, anyPrice);
    frames(3);
    if (!sender.result.exists()) throw NotThere("no result of " + std::string(Requests::methodOf(request)));
    return sender.result;
}

void LadderStage::startSingle(int place) {
    ask(Req::PvpStartFight, {{"opp_index", place}, {"attack_deck", the<PvpData>().getMyAttackDeck().toJson()}});
    ArenaViews::enterFight(DungeonType::Pvp, {});
}

// He bans whoever comes first.
void LadderStage::startWarlords(int place) {
    WarlordsData& arena = the<WarlordsData>();
    // Places count from 1, the list from 0.
    const Json opponent = arena.getOpponentList()[size_t(place - 1)];
    const Json card = ask(Req::MainUserDeckMessage, ArenaViews::cardRequest(Arena::warlords, opponent));
    Bans bans(card["war_fight_info"], arena.getMyDefendDeck(), arena.getBaseInfo().pos_strength);
    for (int position = 1; position <= Deck::slots; ++position) bans.ban(position);
    arena.setAttackDeck(bans.own().deck);
    ask(Req::WarlordsStartFight, {{"opp_index", place},
                                  {"time_id", ask(Req::WarlordsMinusWarTimes)["time_id"]},
                                  {"oppo_choice_deck", bans.enemy().deck.toJson()},
                                  {"me_choice_deck", bans.own().deck.toJson()}});
    ArenaViews::enterFight(DungeonType::Warlords, bans.own().deck);
}

void LadderStage::startFuzion(int place) {
    ask(Req::ChaosStartFight, {{"opp_index", place}});
    ArenaViews::enterFight(DungeonType::Fuzion, the<FuzionData>().getMyDefendDeckByIndex(1));
}

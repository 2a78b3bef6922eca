// The trial of the gods: ten floors for each, and a sweep each day of those that are cleared.

#include "rules/battles/GodTrial.h"
#include "server/Routes.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Temple.h"

namespace {

constexpr char mode[] = "trial";
constexpr int guideNumber = 9;
enum Sweep { nothingToSweep, ready, taken };

// Counts over all gods: with ten floors each, the second god at current_lv 4 gives 1 * 10 + 4 - 1
// = 13. After the very last floor current_lv stays at 11, so the count still comes out right.
int floorsCleared(const Temple& temple) {
    return (GodTrial::getGodIndex(temple.current_god) - 1) * GodTrial::floors + temple.current_lv - 1;
}

// Names the floor that has so many below it, which is the next one to fight: 13 gives "god2_4".
std::string roomOf(int floorsBelow) {
    return "god" + std::to_string(floorsBelow / GodTrial::floors + 1) + "_" +
           std::to_string(floorsBelow % GodTrial::floors + 1);
}

// Nothing above the last.
Json floorOf(const Content& content, int floorsBelow) {
    return content.own("trial")[roomOf(floorsBelow)];
}

// Midnight calls this whatever the status was, so it also turns a taken sweep into a new one.
void offerSweep(Temple& temple) {
    temple.clear_status = floorsCleared(temple) >= GodTrial::floorsPerChest ? ready : nothingToSweep;
}

void tell(Call& call) {
    const int cleared = floorsCleared(call.account.state<Temple>());
    const Json next = floorOf(call.content(), cleared);
    call.reply("god", allRoutes().blocks.at("god")(call.account, call.content()));
    call.reply("room_info", {{"pass_award", next["award"]}, {"can_clear", cleared}, {"recommend_lv", next["lv"]}});
}

void start(Call& call) {
    requireFeature(call.account, guideNumber, call.content());
    Temple& temple = call.account.state<Temple>();
    // current_lv passes the last floor only when no further god follows, because end moves on to
    // the next god otherwise.
    require(temple.current_lv <= GodTrial::floors, "You have passed every trial.");
    const Json deck = deckNamedBy(call, "card_deck", size_t(GodTrial::heroLimit(temple.current_god)));
    fromJson(deck, temple.deck);
    // Single slots may stay empty, but not all of them.
    bool anyone = false;
    for (const auto& [slot, unit] : temple.deck) {
        require(unit != "leader", "The gods try your heroes, not you.");
        anyone |= !unit.empty();
    }
    require(anyone, "Choose at least one hero.");
    startBattle(call, {.mode = mode, .room = roomOf(floorsCleared(temple)), .deck = deck});
}

void end(Call& call) {
    const bool won = call.count("ret", 0, 1);
    const RunningBattle battle = endBattle(call, mode);
    // A lost battle counts as a deed too; only the award and the step upward need a win.
    call.deed("god_trial");
    if (!won) return call.result(Json::object());
    // The room comes from the battle that was started, not from the player's present floor.
    const Json award = call.own("trial").need(battle.room)["award"];
    call.account.give(award, call.content());
    call.result(award);

    Temple& temple = call.account.state<Temple>();
    // Winning floor 10 of the first god makes current_lv 11, so "2_god" is looked up and begun at
    // floor 1. Without such a row the 11 stays, and start refuses from then on.
    if (++temple.current_lv > GodTrial::floors) {
        call.announce({call.account.property.username + "|yellow", " has passed a temple trial: ",
                       call.table("godconfig")[temple.current_god]["name"].toText() + "|green", "!"});
        const std::string next = std::to_string(GodTrial::getGodIndex(temple.current_god) + 1) + "_god";
        if (call.table("godconfig")[next].exists()) {
            temple.current_god = next;
            temple.current_lv = 1;
        }
    }
    // The win that completes the first chest's floors offers a sweep at once. A sweep already
    // taken today is left alone, or each win would bring another.
    if (temple.clear_status == nothingToSweep) offerSweep(temple);
}

void sweep(Call& call) {
    Temple& temple = call.account.state<Temple>();
    require(temple.clear_status == ready, "There is nothing to sweep.");
    std::vector<Json> chests;
    // One chest for each full group of floors: if a group had 5 floors, 13 cleared ones would pay
    // for floors 5 and 10. floorOf wants the number of floors below, hence floor - 1.
    for (int floor = GodTrial::floorsPerChest; floor <= floorsCleared(temple); floor += GodTrial::floorsPerChest) {
        const std::vector<Json> prizes = floorOf(call.content(), floor - 1).need("chest").items();
        chests.push_back(call.world.random.pick(prizes));
        call.account.give(chests.back(), call.content());
    }
    temple.clear_status = taken;
    temple.clear_award = Json::array(chests);
    call.result(temple.clear_award);
    call.deed("god_trial");
}

}  // namespace

void addTempleTrial(Routes& routes) {
    routes.on(Req::GodStart, start);
    routes.on(Req::GodEnd, end);
    routes.on(Req::GodClear, sweep);
    for (const Request request : {Req::GodDungeonInfo, Req::GodEnd, Req::GodClear}) routes.on(request, tell);
    routes.atMidnight([](const TimePassed& passed) { offerSweep(passed.account.state<Temple>()); });
    routes.whenFull([](Account& account, const Content&) { offerSweep(account.state<Temple>()); });

    routes.redPoints["god_clear"] = [](const Account& account, const Content&) {
        return account.state<Temple>().clear_status == ready;
    };
    routes.redPoints["god_fight"] = [](const Account& account, const Content& content) {
        // Above the last floor there is no row and so no level, and the red point stays off.
        const Json level = floorOf(content, floorsCleared(account.state<Temple>()))["lv"];
        return level.exists() && level.toInt() <= account.property.lv;
    };
}

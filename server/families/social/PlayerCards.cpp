// What a player's card tells of him.

#include "server/Routes.h"
#include "server/families/leader/Leader.h"
#include "server/families/map/Realm.h"
#include "server/people/Fighters.h"
#include "server/people/People.h"

namespace {

constexpr size_t heroesOnACard = 8;

// other_uid names whose card it is, so all that is read here is that player's and not the
// caller's. The answer is his head from headOf with the card's own keys added to it.
void showDetails(Call& call) {
    const Account& player = People::namedBy(call, "other_uid");
    const Leader& gear = player.state<Leader>();
    const Strength strength = People::strengthOf(call, player);
    const Json record = Fighters(player, call.content()).battleRecord(std::string(Fighters::leader));
    Json stats = Json::object();
    // The record is that of his leader among his fighters. Four of its numbers go on the card,
    // each under the name it has there.
    for (const char* stat : {"hp", "attack", "defence", "mdefence"}) stats = stats.with(stat, record[stat]);
    // He may have no city; city_pos is then an empty Json.
    const std::optional<MapCell> city = cityOf(call, player.uid);
    call.result(People::headOf(call, player)
                    .with({{"title", player.property.use_title},
                           {"leader_attr", stats},
                           {"city_pos", city ? Json(city->key()) : Json()},
                           {"total_cards_strength", strength.ofHeroes()},
                           {"god_weapon_info",
                            allRoutes().blocks.at("god_weapons")(player, call.content())["god_weapons"][gear.lgw_deck]},
                           {"cards", People::cardsOf(call, player, heroesOnACard)}}));
}

}  // namespace

void addPlayerCards(Routes& routes) {
    routes.on(Req::MainUserDetailMessage, showDetails);
}

// The temple's gods.

#include "server/families/heroes/Temple.h"

#include <algorithm>
#include <utility>

#include "server/Routes.h"
#include "server/families/battles/Campaign.h"

namespace {

// Calls a player's gods, fills their slots with offerings, raises their levels and stars, combines
// the offerings and sets the deck. The handlers work on the account's Temple state, where a god
// holds only the offerings of its present level; godBlock works out the bonus for the client anew
// from those and the tables. A level can rise only once its slots are full, which lets the bonus
// count past levels straight from the tables. The first god a player gets is prepared for the
// tutorial, whether he called it himself or it was sent to him.
constexpr int64_t percentPerStar = 10;
constexpr int floorsPerGod = 10;
constexpr int deckFeatures[] = {7, 25,
                                34};  // the guide numbers that open the temple and the further places of its deck

// A god keeps what every offering has given it, those of its past levels too.
Json bonusOf(const Temple::God& god, const Json& slotsByLevel, const Json& offerings) {
    // The four stats start at 0, so that they are in the map before any offering adds to them.
    Amounts bonus{{"attack_add", 0}, {"defence_add", 0}, {"hp_add", 0}, {"mdefence_add", 0}};
    const auto addOffering = [&](const std::string& id) {
        for (const auto& [stat, amount] : offerings[id]["provide"].members()) bonus[stat] += amount.toInt();
    };
    // The offerings of past levels are no longer stored. They are taken from the table as
    // complete, because raiseLevel refuses to go on while a slot is empty.
    for (int lv = 1; lv < god.lv; ++lv)
        for (const Json& id : slotsByLevel[std::to_string(lv)].items()) addOffering(id.toText());
    for (const std::string& id : god.gitem) addOffering(id);
    // The first star adds nothing, each further one a tenth of the sum. With 200 attack and 3
    // stars this gives 200 + 200 * 2 * 10 / 100 = 240; the division drops fractions.
    for (auto& [stat, amount] : bonus) amount += amount * (god.star - 1) * percentPerStar / 100;
    return toJson(bonus);
}

Json godBlock(const Account& account, const Content& content) {
    std::vector<Json::Member> gods;
    // The god is a copy, so that the resize below fills up the slots for the answer without
    // changing what is saved.
    for (auto [id, god] : account.state<Temple>().gods) {
        const Json row = content.table("godconfig")[id], slotsByLevel = row["gitem_lv"];
        if (!row.exists()) continue;  // an older content had it
        god.gitem.resize(slotsByLevel[std::to_string(god.lv)].size());
        gods.push_back({id, toJson(god).with({{"index", std::stoi(id)},
                                              {"hero_add", bonusOf(god, slotsByLevel, content.table("gostitem"))}})});
    }
    return toJson(account.state<Temple>()).with("gods", Json::object(gods));
}

// The reference points into the saved map, so what the callers change on it stays with the
// account.
Temple::God& ownedGod(Call& call) {
    auto& gods = call.account.state<Temple>().gods;
    const auto found = gods.find(call.text("god_id"));
    require(found != gods.end(), "That god has not answered your call.");
    return found->second;
}

Json slotsOf(Call& call, int level) {
    return call.rowNamedBy("god_id", call.table("godconfig"))["gitem_lv"][std::to_string(level)];
}

// The row is that of the star to be reached: from 2 stars to 3, it is row "3".
Json starCost(Call& call, int star) {
    return call.table("godstar")[call.text("god_id")][std::to_string(star)]["cost"];
}

// The guide has the player fill the last slot, and then raise the level and the stars.
void prepareForTheGuide(Account& account, const Content& content, const std::string& id) {
    // This makes the god if there is none yet, which sendTheFirstGod relies on.
    Temple::God& god = account.state<Temple>().gods[id];
    const Json slots = content.table("godconfig")[id]["gitem_lv"][std::to_string(god.lv)];
    for (const Json& item : slots.items()) god.gitem.push_back(item.toText());
    // All slots were filled above. The last is emptied again and its offering goes to the player's
    // bag, so that he can make that one himself and then raise the level.
    if (!god.gitem.empty()) ++account.amountOf(std::exchange(god.gitem.back(), ""));
    account.give(content.table("godstar")[id][std::to_string(god.star + 1)]["cost"], content);
}

void callGod(Call& call) {
    requireFeature(call.account, deckFeatures[0], call.content());
    const Json row = call.rowNamedBy("god_id", call.table("godconfig"));
    Temple& temple = call.account.state<Temple>();
    // The number that the god's name begins with gives the floors: with "3_god" it is (3 - 1) * 10
    // = 20. Floors passed within the current god's own ten don't count.
    const int floorsPassed = (std::stoi(temple.current_god) - 1) * floorsPerGod;
    require(row["open_lv"].exists() && row["open_lv"].toInt() <= floorsPassed, "That god is still asleep.");
    const auto [god, isNew] = temple.gods.try_emplace(call.text("god_id"));
    require(isNew, "That god is with you already.");
    call.payAll(row["call_cost"]);
    // The new god is in the map already, so a size of 1 means that it is the first.
    if (temple.gods.size() == 1) prepareForTheGuide(call.account, call.content(), god->first);
}

void setGodItem(Call& call) {
    Temple::God& god = ownedGod(call);
    const Json slots = slotsOf(call, god.lv);
    const auto slot = size_t(call.count("index", 1, int64_t(slots.size())) - 1);
    // A new god, and one that has just risen, has an empty list, which must have all its places
    // before a slot is looked at.
    god.gitem.resize(slots.size());
    require(god.gitem[slot].empty(), "That offering has been made.");
    god.gitem[slot] = slots[slot].toText();
    call.pay(god.gitem[slot], 1);
}

void raiseLevel(Call& call) {
    Temple::God& god = ownedGod(call);
    require(slotsOf(call, god.lv + 1).exists(), "This god has reached the highest level.");
    // Without this, slots that were never touched would be missing from the list, and the count of
    // empty ones below would not see them.
    god.gitem.resize(slotsOf(call, god.lv).size());
    require(std::ranges::count(god.gitem, "") == 0, "Fill every slot with its offering first.");
    // The next level begins with empty slots. The bonus loses nothing, since bonusOf takes the
    // past level from the table.
    god.gitem.clear();
    ++god.lv;
    call.deed("god_up");
}

void raiseStar(Call& call) {
    // The star goes up first, and the cost looked up is that of the new star.
    const Json cost = starCost(call, ++ownedGod(call).star);
    require(cost.isObject(), "This god has all its stars.");
    call.payAll(cost);
    call.deed("god_up");
}

void produceItem(Call& call) {
    const Json row = call.rowNamedBy("gitem", call.table("gostitem"));
    require(row["cost"].isObject(), "That can't be combined.");
    // The screen offers it as soon as the missing parts could be composed in their turn.
    for (const auto& [part, count] : row["cost"].members())
        require(call.account.countOf(part) >= count.toInt() || !call.table("gostitem")[part]["cost"].isObject(),
                "Combine its parts first: tap the one that is short.");
    call.payAll(row["cost"]);
    call.pay("gold", row["need_gold"].toInt());
    ++call.account.amountOf(call.text("gitem"));
}

void setDeck(Call& call) {
    const Json asked = call.fields["god_deck"];
    require(asked.isArray() && asked.size() == std::size(deckFeatures), "That is no deck.");
    Temple& temple = call.account.state<Temple>();
    std::vector<std::string> deck;
    for (const Json& place : asked.items()) {
        const std::string id = place.toText();
        if (id.empty()) continue;
        require(temple.gods.contains(id), "That god has not answered your call.");
        require(std::ranges::count(deck, id) == 0, "A god takes one place.");
        // The requirement follows the number of gods chosen so far, not the place asked for: the
        // first god needs feature 7, the second 25 and the third 34.
        requireFeature(call.account, deckFeatures[deck.size()], call.content());
        deck.push_back(id);
    }
    // The gods have moved up to the front, and the places left over become empty again: "", A, B
    // is kept as A, B, "".
    deck.resize(asked.size());
    temple.god_deck = deck;
}

// Halfway up, so that there is still something to raise.
void fillTemple(Account& account, const Content& content) {
    Temple& temple = account.state<Temple>();
    for (const auto& [id, god] : content.table("godconfig").members()) {
        // With 10 levels this is 11 / 2 = 5.
        temple.gods[id] = {.lv = int(god["gitem_lv"].size() + 1) / 2, .star = 3};
        temple.current_god = id;
    }
    auto god = temple.gods.begin();
    for (std::string& place : temple.god_deck)
        if (god != temple.gods.end()) place = (god++)->first;
}

}  // namespace

void sendTheFirstGod(Account& account, const Content& content) {
    Temple& temple = account.state<Temple>();
    // The assignment puts the god in the first place of the deck and hands the same id on. One who
    // has any god is left as he is, so a second call does nothing.
    if (temple.gods.empty()) prepareForTheGuide(account, content, temple.god_deck[0] = temple.current_god);
}

void addTemple(Routes& routes) {
    routes.blocks["god"] = godBlock;
    routes.on(Req::GodCallGod, callGod);
    routes.on(Req::GodSetGodItem, setGodItem);
    routes.on(Req::GodLvUp, raiseLevel);
    routes.on(Req::GodStarUp, raiseStar);
    routes.on(Req::GodProduceGitem, produceItem);
    routes.on(Req::GodGodDeck, setDeck);
    routes.whenFull(fillTemple);
}

// The temple's gods.

#include "server/families/Temple.h"

#include "server/Routes.h"

namespace {

// Counted from the second star on; a god with one star gets no extra.
constexpr int64_t percentPerStar = 10;

// A god keeps what every offering has given it, those of its past levels too.
Json bonusOf(const Temple::God& god, const Json& slotsByLevel, const Json& offerings) {
    // These four are named beforehand so that they appear as 0 even if no offering provides them.
    Amounts bonus{{"attack_add", 0}, {"defence_add", 0}, {"hp_add", 0}, {"mdefence_add", 0}};
    const auto addOffering = [&](const std::string& id) {
        for (const auto& [stat, amount] : offerings[id]["provide"].members()) bonus[stat] += amount.toInt();
    };
    // Levels below the present one count in full, from the table. For the present level only the
    // offerings recorded in the god itself count, so a god at level 3 takes all of levels 1 and 2
    // and its own gitem.
    for (int lv = 1; lv < god.lv; ++lv)
        for (const Json& id : slotsByLevel[std::to_string(lv)].items()) addOffering(id.toText());
    for (const std::string& id : god.gitem) addOffering(id);
    // Whole numbers, rounded down: 57 at star 3 gains 57 * 2 * 10 / 100 = 11 and becomes 68.
    for (auto& [stat, amount] : bonus) amount += amount * (god.star - 1) * percentPerStar / 100;
    return toJson(bonus);
}

Json godBlock(const Account& account, const Content& content) {
    std::vector<Json::Member> gods;
    for (auto [id, god] : account.state<Temple>().gods) {
        const Json slotsByLevel = content.table("godconfig").need(id)["gitem_lv"];
        // The god is a copy here, so filling its list up to the number of slots of its level
        // changes the reply and not the account.
        god.gitem.resize(slotsByLevel[std::to_string(god.lv)].size());
        gods.push_back({id, toJson(god).with({{"index", std::stoi(id)},
                                              {"hero_add", bonusOf(god, slotsByLevel, content.table("gostitem"))}})});
    }
    return toJson(account.state<Temple>()).with("gods", Json::object(gods));
}

// Halfway up, so that there is still something to raise.
void fillTemple(Account& account, const Content& content) {
    Temple& temple = account.state<Temple>();
    for (const auto& [id, god] : content.table("godconfig").members()) {
        // With 9 levels this gives (9 + 1) / 2 = 5, with 10 also 5.
        temple.gods[id] = {.lv = int(god["gitem_lv"].size() + 1) / 2, .star = 3};
        temple.current_god = id;
    }
    // The deck is filled in the order of the gods map; places beyond the last god stay as they
    // were.
    auto god = temple.gods.begin();
    for (std::string& place : temple.god_deck)
        if (god != temple.gods.end()) place = (god++)->first;
}

}  // namespace

void addTemple(Routes& routes) {
    routes.blocks["god"] = godBlock;
    routes.whenFull(fillTemple);
}

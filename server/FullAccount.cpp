#include "server/FullAccount.h"

#include "server/Content.h"

namespace {

void fillPurse(Account& account, const Content& content) {
    account.property.lv = int(content.table("mainconfig")["max_leader_lv"].toInt());
    account.give({{"gold", 50'000'000}, {"coin", 100'000}, {"food", 500'000}, {"soul", 20'000}});
    for (const auto token : {"generalToken", "pvpToken", "featsToken", "chaosToken", "guildToken", "gachaToken"})
        account.amountOf(token) = 20'000;
}

void fillInventories(Account& account, const Content& content) {
    const auto giveEach = [&](std::string_view table, const std::string& ending, int64_t count) {
        for (const auto& [id, row] : content.table(table).members())
            account.amountOf(id + ending) = typeWordOf(id) == "item" ? 10 * count : count;
    };
    giveEach("itemconfig", "", 20);
    giveEach("gostitem", "", 30);
    giveEach("starconfig", "", 5);
    giveEach("cardconfig", "_patch", 25);
    giveEach("weaponconfig", "_patch", 25);
}

// Halfway up, so that there is still something to raise and to light.
void fillTempleAndStars(Account& account, const Content& content) {
    Temple& temple = account.temple;
    for (const auto& [id, god] : content.table("godconfig").members()) {
        temple.gods[id] = {.lv = int(god["gitem_lv"].size() + 1) / 2, .star = 3};
        temple.current_god = id;
    }
    auto god = temple.gods.begin();
    for (std::string& place : temple.god_deck)
        if (god != temple.gods.end()) place = (god++)->first;

    for (const auto& [id, room] : content.table("facesconfig").members())
        for (size_t i = 0; i + 1 < room["faces"].size(); ++i)
            account.starSigns.faces[id].insert(room["faces"][i].toText());
}

}  // namespace

void makeFull(Account& account, const Content& content) {
    fillPurse(account, content);
    fillInventories(account, content);
    fillTempleAndStars(account, content);
}

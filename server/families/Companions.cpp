// The companions and their food.

#include <algorithm>

#include "server/Routes.h"
#include "server/families/Leader.h"

namespace {

// Every food is listed, also with 0: the client keeps the count of one that is left out.
Json beautyBlock(const Account& account, const Content& content) {
    std::vector<Json::Member> companions;
    // A companion without a name gets an empty Json there instead of an empty text.
    for (const auto& [id, companion] : account.state<Leader>().companions)
        companions.push_back({id, companion.name.empty() ? toJson(companion).with("name", {}) : toJson(companion)});
    Amounts food;
    for (const auto& [id, row] : content.table("beautyfoodconfig").members()) food[id] = account.countOf(id);
    return {{"beauty", Json::object(companions)}, {"delicacy", toJson(food)}};
}

// Lights the red point if at least one companion is unlocked, is below the top level's exp and has
// a special food of which the account holds some. Without companions it stays dark.
Json canFeedAFavourite(const Account& account, const Content& content) {
    const Json levels = content.table("beautyexp");
    // The levels are keyed from "1" without gaps, so their number is also the last key: with 30
    // rows, "30". A gap in the table would make this miss the top level.
    const Json topLevel = levels[std::to_string(levels.size())];
    const auto isHeld = [&](const Json& food) { return account.countOf(food.toText()) > 0; };
    return std::ranges::any_of(account.state<Leader>().companions, [&](const auto& entry) {
        const Json row = content.table("beautyconfig")[entry.first];
        // "exp_table" names the column of the level table that this companion grows by, so two
        // companions may have different tops.
        return entry.second.unlocked && entry.second.exp < topLevel[row["exp_table"].toText()].toInt() &&
               std::ranges::any_of(row["special_food"].items(), isHeld);
    });
}

// The last one is left to be unlocked.
void fillCompanions(Account& account, const Content& content) {
    account.state<Leader>().companions["1_beauty"] = {.exp = 5000, .status = 1, .unlocked = true};
    account.state<Leader>().companions["2_beauty"] = {.exp = 500, .unlocked = true};
    // Sets the count rather than adding to it, so filling twice still leaves 50 of each.
    for (const auto& [id, row] : content.table("beautyfoodconfig").members()) account.amountOf(id) = 50;
}

}  // namespace

void addCompanions(Routes& routes) {
    routes.blocks["beauty_info"] = beautyBlock;
    routes.redPoints["beauty"] = canFeedAFavourite;
    routes.on(Req::BeautyInfo,
              [](Call& call) { call.reply("beauty_info", beautyBlock(call.account, call.world.content)); });
    routes.whenFull(fillCompanions);
}

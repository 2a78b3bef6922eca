// The companions and their food.

#include "rules/leader/Companions.h"

#include <algorithm>

#include "engine/base/Utf8.h"
#include "rules/Levels.h"
#include "server/Routes.h"
#include "server/families/leader/Leader.h"

namespace {

// Every food is listed, also with 0: the client keeps the count of one that is left out.
Json beautyBlock(const Account& account, const Content& content) {
    std::vector<Json::Member> companions;
    // A companion who has not been renamed has an empty name in the state; her record then gets {}
    // in its place.
    for (const auto& [id, companion] : account.state<Leader>().companions)
        companions.push_back({id, companion.name.empty() ? toJson(companion).with("name", {}) : toJson(companion)});
    Amounts food;
    // The loop runs over the table and not over what the player holds, which is how foods with a
    // count of 0 get in.
    for (const auto& [id, row] : content.table("beautyfoodconfig").members()) food[id] = account.countOf(id);
    return {{"beauty", Json::object(companions)}, {"delicacy", toJson(food)}};
}

// Each companion names her own curve in "exp_table", so the limit can differ between them. It is
// the experience at which the top level begins, and feed never goes beyond it.
int64_t highestExp(const Json& row, const Content& content) {
    const LevelCurve levels(content.table("beautyexp"), row["exp_table"].toText());
    return levels.expOf(levels.top());
}

Json canFeedAFavourite(const Account& account, const Content& content) {
    const auto isHeld = [&](const Json& food) { return account.countOf(food.toText()) > 0; };
    // One companion must meet all three conditions herself: she has joined, a favourite of hers is
    // in the bag, and she can still gain. The curve is read last, only for one who passed the
    // other two.
    return std::ranges::any_of(account.state<Leader>().companions, [&](const auto& entry) {
        const Json row = content.table("beautyconfig")[entry.first];
        return entry.second.unlocked && std::ranges::any_of(row["special_food"].items(), isHeld) &&
               entry.second.exp < highestExp(row, content);
    });
}

Leader::Companion& ownCompanion(Call& call) {
    auto& companions = call.account.state<Leader>().companions;
    const auto found = companions.find(call.text("beauty_id"));
    // An entry in the map is not enough: she may be listed and still be locked. The handlers for
    // status, name and feeding all come through here.
    require(found != companions.end() && found->second.unlocked, "She hasn't joined you yet.");
    return found->second;
}

// She brings a few of her first favourite along, so that she can be fed at once.
void unlock(Call& call) {
    const Json row = call.rowNamedBy("beauty_id", call.table("beautyconfig"));
    // The entry is made here if she has none, and starts out locked.
    Leader::Companion& companion = call.account.state<Leader>().companions[call.text("beauty_id")];
    require(!companion.unlocked, "She has joined you already.");
    require(call.account.property.lv >= row["open_lv"].toInt(), "Your level is too low.");
    call.payAll(row["unlock_cost"]);
    companion.unlocked = true;
    // Only the first favourite in the row is given; one without favourites brings nothing.
    if (const std::vector<Json> favourites = row["special_food"].items(); !favourites.empty())
        call.account.amountOf(favourites.front().toText()) += call.own("leader")["companion_brings"].toInt();
}

// One follows at a time.
void changeStatus(Call& call) {
    Leader::Companion& companion = ownCompanion(call);
    const int status = int(call.count("status", 0, 1));
    // All are cleared, she too, before her own status is set below. With status 0 the others are
    // left alone, so it may be that no one follows.
    if (status == 1)
        for (auto& [id, other] : call.account.state<Leader>().companions) other.status = 0;
    companion.status = status;
}

void changeName(Call& call) {
    Leader::Companion& companion = ownCompanion(call);
    companion.name = call.name("name", longestCompanionName);
}

void feed(Call& call) {
    Leader::Companion& companion = ownCompanion(call);
    const Json row = call.rowNamedBy("beauty_id", call.table("beautyconfig"));
    const Json food = call.rowNamedBy("delicacy_id", call.table("beautyfoodconfig"));
    const std::string foodId = call.text("delicacy_id");
    // Whether the food is a favourite of hers goes into the Feeding, so that the count allowed and
    // the experience gained below follow from the same value.
    const Feeding feeding{food["exp"].needInt(), std::ranges::count(row["special_food"].items(), Json(foodId)) > 0};
    const int64_t top = highestExp(row, call.content());
    require(companion.exp < top, "She has reached the highest level.");

    // The most that may be given depends on the experience she still lacks, so that food isn't
    // spent beyond the top. The check above ensures that she lacks at least 1.
    const int64_t count = call.count("cnt", 1, feeding.itemsFor(top - companion.exp));
    call.pay(foodId, count);
    // The last food may give more than is missing: at 980 of 1000, food worth 50 brings her to
    // 1000 and not to 1030.
    companion.exp = std::min(top, companion.exp + feeding.expOf(count));
}

// The last one is left to be unlocked.
void fillCompanions(Account& account, const Content& content) {
    // One follows with much experience and one is only unlocked, and there are 50 of each food to
    // feed them with.
    account.state<Leader>().companions["1_beauty"] = {.exp = 5000, .status = 1, .unlocked = true};
    account.state<Leader>().companions["2_beauty"] = {.exp = 500, .unlocked = true};
    for (const auto& [id, row] : content.table("beautyfoodconfig").members()) account.amountOf(id) = 50;
}

}  // namespace

void addCompanions(Routes& routes) {
    routes.blocks["beauty_info"] = beautyBlock;
    routes.redPoints["beauty"] = canFeedAFavourite;
    // The answer is built by the same function as the block, so both have the same shape.
    routes.on(Req::BeautyInfo,
              [](Call& call) { call.reply("beauty_info", beautyBlock(call.account, call.world.content)); });
    routes.on(Req::BeautyUnlock, unlock);
    routes.on(Req::ChangeStatus, changeStatus);
    routes.on(Req::ChangeName, changeName);
    routes.on(Req::UseDelicacy, feed);
    routes.whenFull(fillCompanions);
}

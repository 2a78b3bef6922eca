// The leader's six decorations: their levels and break-throughs.

#include "server/families/leader/Decorations.h"

#include <algorithm>

#include "rules/leader/LeaderLooks.h"
#include "server/families/leader/Leader.h"

namespace {

using Decoration = Leader::Decoration;

// The table sets the limit: a decoration is at the top when there is no row for the level after
// its own.
bool isAtTop(const Decoration& decoration, const Content& content) {
    return !content.table("decorationsoffer")[std::to_string(decoration.lv + 1)].exists();
}

int64_t goldForNextLevel(const Decoration& decoration, const Content& content) {
    // The price grows faster than the level. With a base of 5, level 20 costs 5 * 20 * 30 = 3000
    // gold.
    return content.own("leader").need("decoration_gold").needInt() * decoration.lv * (decoration.lv + 10);
}

// Only the levels at which a break-through is due have a row; rise asks whether it exists to tell
// them apart.
Json breakThroughAt(int level, const Content& content) {
    return content.table("decorationscost")[std::to_string(level)];
}

// False also when the gold is short, so that raiseOne and raiseAll can stop or pass on without an
// error.
bool canRise(const Call& call, const Decoration& decoration) {
    return !decoration.need_break && !isAtTop(decoration, call.content()) &&
           call.account.countOf("gold") >= goldForNextLevel(decoration, call.content());
}

void rise(Call& call, Decoration& decoration) {
    // The price must be taken before the level goes up, as it is reckoned from the present one.
    call.pay("gold", goldForNextLevel(decoration, call.content()));
    ++decoration.lv;
    // Looked up for the level just reached. At the top no break-through is asked for, even if
    // there is a row, since nothing could follow it.
    decoration.need_break =
        breakThroughAt(decoration.lv, call.content()).exists() && !isAtTop(decoration, call.content());
    call.deed("decoration_up");
}

// Missing materials are paid for in diamonds.
void breakThrough(Call& call, Decoration& decoration, const std::string& position) {
    const Json row = breakThroughAt(decoration.lv, call.content());
    // The leader's level that is needed depends on the position of the decoration as well as on
    // its level.
    require(call.account.property.lv >= row["lead_lv"][position].toInt(), "Your level is too low.");
    for (const auto& [id, needed] : row[position + "_cost"].members()) {
        // If 30 are needed and 12 are held, the 12 are taken and the other 18 are paid for at the
        // price per piece.
        const int64_t given = std::min(needed.toInt(), call.account.countOf(id));
        call.pay(id, given);
        call.pay("coin", (needed.toInt() - given) * LeaderLooks::coinPerMissingMaterial);
    }
    // The level stays as it is; only the way to the next one is free again.
    decoration.need_break = false;
    call.deed("decoration_up");
}

// With "all" it rises as far as the gold goes, up to the next break-through; or it takes the one that it waits for.
void raiseOne(Call& call) {
    auto& decorations = call.account.state<Leader>().decorations;
    const int64_t position = call.count("decoration", 1, std::ssize(decorations));
    Decoration& decoration = decorations[size_t(position - 1)];
    const bool all = call.fields["all"].toBool();
    require(!isAtTop(decoration, call.content()), "It has reached the highest level.");
    require(all || !decoration.need_break, "It needs a breakthrough first.");
    // A break-through is all that this call does. Rising on takes another one, even with "all".
    if (decoration.need_break) return breakThrough(call, decoration, std::to_string(position));
    // The first rise is not put to canRise, so with too little gold it comes to the payment
    // instead of passing in silence. Only the further ones depend on canRise.
    rise(call, decoration);
    while (all && canRise(call, decoration)) rise(call, decoration);
}

// Each rises by one level, the lowest first while the gold lasts. Answers the levels gained, by position.
void raiseAll(Call& call) {
    require(call.account.vipLv >= LeaderLooks::allUpVip, "Your VIP level is too low.");
    auto& decorations = call.account.state<Leader>().decorations;
    std::vector<std::pair<int, size_t>> byLevel;
    // The levels are noted before anything rises, so each place comes up just once. Equal levels
    // go by place: levels 5, 3, 3 are taken in the order of positions 2, 3, 1.
    for (size_t place = 0; place < decorations.size(); ++place) byLevel.push_back({decorations[place].lv, place});
    std::ranges::sort(byLevel);
    Amounts gained;
    // What one costs is gone for the next, so canRise is asked again for each. The lower levels
    // are also the cheaper ones.
    for (const auto& [level, place] : byLevel)
        if (canRise(call, decorations[place])) {
            rise(call, decorations[place]);
            gained[std::to_string(place + 1)] = 1;
        }
    require(!gained.empty(), "No jewel can be strengthened now.");
    call.result(toJson(gained));
}

// Each has a gem, an empty hole and a locked one, and the last waits for its break-through.
void fillDecorations(Account& account, const Content& content) {
    Leader& leader = account.state<Leader>();
    int position = 0;
    for (Decoration& decoration : leader.decorations) {
        // The gem has the colour that the table gives for the first hole at this position, so that
        // it fits there.
        const Json colour = content.table("decorationshole")[std::to_string(++position)]["1"]["type"];
        decoration = {.lv = 60, .hole = {middlingGem(colour, content), 0, -1}};
    }
    leader.decorations.back().need_break = true;
}

}  // namespace

// At the top there is no cost.
Json decorationRecords(const Account& account, const Content& content) {
    std::vector<Json::Member> records;
    for (const Decoration& decoration : account.state<Leader>().decorations) {
        const Json cost =
            isAtTop(decoration, content) ? Json::object() : Json{{"gold", goldForNextLevel(decoration, content)}};
        // The key comes from the number of records so far, so positions count from 1, as raiseOne
        // expects them.
        records.push_back({std::to_string(records.size() + 1), toJson(decoration).with("cost", cost)});
    }
    return Json::object(records);
}

void addDecorations(Routes& routes) {
    routes.on(Req::LeaderDecorationUp, raiseOne);
    routes.on(Req::LeaderAllDecorationUp, raiseAll);
    routes.whenFull(fillDecorations);
}

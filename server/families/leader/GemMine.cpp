// The gem mine: free and paid digs, the miner's level, and who else is there.

#include "server/families/leader/GemMine.h"

#include <algorithm>

#include "rules/leader/Gems.h"
#include "server/Routes.h"
#include "server/families/draws/Pools.h"
#include "server/families/leader/Gems.h"
#include "server/people/People.h"

namespace {

// Runs the mine, where free digs are used up before diamonds and each dig draws a gem and gives
// the miner experience. The Miner state holds his level, his experience within it and the free
// digs left, which grow back as time passes. What can be found and how much experience the next
// level takes come from the row of his level. Digging and entering both end by telling the client
// the new state.
Json minerLevels(const Content& content) {
    return content.own("gems").need("miner_levels");
}

Json levelOf(const Miner& miner, const Content& content) {
    // Levels count from 1 and the rows from 0, so lv must stay between 1 and the number of rows.
    return minerLevels(content)[size_t(miner.lv - 1)];
}

Gems::Digs termsOf(const Content& content) {
    return Gems::Digs(content.table("gemcommonconfig"));
}

void tellMine(Call& call) {
    const Miner& miner = call.account.state<Miner>();
    call.reply("mine_info", {{"lv", miner.lv},
                             {"now_lv_exp", miner.exp},
                             {"next_lv_exp", levelOf(miner, call.content())["exp"].toInt()},
                             {"mine_cnt", miner.freeDigs},
                             {"last_recover_time", miner.lastRecovery}});
}

// The made-up players never dig: they are taken to have come as far in the mine as in the game.
int64_t shownLevelOf(const Account& player, const Content& content) {
    if (!People::isMadeUp(player.uid)) return player.state<Miner>().lv;
    const Json rules = content.own("gems");
    const int64_t beyond = player.property.lv - rules.need("visitors_from_lv").needInt();
    // One level for every 6 beyond the starting level: if visitors start at 30, a player of 45
    // shows 1 + 15 / 6 = 3. The clamp keeps it to levels that exist, also for a player below the
    // start.
    return std::clamp<int64_t>(1 + beyond / 6, 1, int64_t(minerLevels(content).size()));
}

Json figureOf(Call& call, const Account& player) {
    const Json head = People::headOf(call, player);
    return head.with({{"username", head["name"]},
                      {"lw_weapon", {{"lgw_id", head["wid"]}}},
                      {"miner_lv", shownLevelOf(player, call.content())}});
}

void enter(Call& call) {
    const Json rules = call.own("gems");
    // The player's own figure comes first, before the others.
    std::vector<Json> figures{figureOf(call, call.account)};
    for (const Account* other : People::someOthers(call, size_t(rules.need("visitors").needInt()),
                                                   int(rules.need("visitors_from_lv").needInt())))
        figures.push_back(figureOf(call, *other));
    call.reply("player", Json::array(figures));
    tellMine(call);
}

Json poolOf(const Json& minerLevel, const std::vector<GemKind>& kinds) {
    std::vector<Json> lots;
    for (const Json& weight : minerLevel.need("finds").items()) {
        std::vector<Json> ids;
        // The weights stand in the order of the gem levels from 1. The lots made so far tell which
        // level is next: with two of them done, the third weight is for gems of level 3.
        for (const GemKind& gem : kinds)
            if (gem.level == std::ssize(lots) + 1) ids.push_back(gem.id);
        lots.push_back({{"weight", weight}, {"of", Json::array(ids)}});
    }
    return Json::array(lots);
}

void gainExp(Miner& miner, const Content& content) {
    const int64_t needed = levelOf(miner, content)["exp"].toInt();
    // A level that needs no experience is the last, and nothing is gathered there.
    if (needed <= 0) return;
    miner.exp += content.own("gems").need("exp_per_dig").needInt();
    if (miner.exp < needed) return;
    ++miner.lv;
    // What is left over is kept: 95 + 10 with 100 needed leaves 5 in the new level. On reaching
    // the last level it is dropped.
    miner.exp = levelOf(miner, content)["exp"].toInt() > 0 ? miner.exp - needed : 0;
}

void dig(Call& call) {
    const int64_t digs = call.count("num", 1, Gems::mostDigs);
    Miner& miner = call.account.state<Miner>();
    // The price must be worked out before the free digs are taken off, as it depends on how many
    // there were. With 3 left, 10 digs use up those 3.
    call.pay("coin", termsOf(call.content()).price(digs, miner.freeDigs));
    miner.freeDigs -= std::min(digs, miner.freeDigs);

    const std::vector<GemKind> kinds = gemKinds(call.content());
    Amounts found;
    for (int64_t i = 0; i < digs; ++i) {
        // The pool is built anew for each dig, because gainExp may have raised the miner in
        // between and the next find then follows his new level.
        ++found[drawFrom(call, poolOf(levelOf(miner, call.content()), kinds)).id];
        gainExp(miner, call.content());
    }
    call.award(toJson(found));
    call.deed("gem_dig", digs);
    const auto isFound = [&](const GemKind& gem) { return found.contains(gem.id); };
    // The kinds go from the lowest level up, so the search from the end finds the best gem of the
    // whole lot. There is at least one dig, so there is something to find.
    announceIfRare(call, " has dug up a ", *std::find_if(kinds.rbegin(), kinds.rend(), isFound));
    tellMine(call);
}

}  // namespace

void addGemMine(Routes& routes) {
    routes.on(Req::GetBaseData, tellMine);
    routes.on(Req::GemMineInfo, enter);
    routes.on(Req::DigGem, dig);
    routes.asTimePasses([](const TimePassed& passed) {
        Miner& miner = passed.account.state<Miner>();
        growBack(miner.freeDigs, miner.lastRecovery, passed.now, termsOf(passed.content).regrowth);
    });
    routes.whenFull([](Account& account, const Content& content) {
        // Two levels below the highest, so that digging still gives experience.
        account.state<Miner>().lv = int(minerLevels(content).size()) - 2;
    });
}

/*
 * Keeps the books of what each feature brings and costs the player. Once opened, it listens to the
 * reply to each request, compares the account on the server with the holdings it remembers, and
 * books the difference and the time passed under the feature that the request's method belongs to.
 * The remembered holdings and the time of the last booking move on with each reply, so a change
 * counts once, under the first reply that shows it. The two print methods then sum the entries up,
 * by the day played or over the whole run.
 */
#include "Ledger.h"

#include <cstdio>

#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"
#include "rules/StuffId.h"
#include "rules/heroes/HeroGrowth.h"
#include "server/Call.h"
#include "server/families/heroes/Army.h"

namespace {

// The first two stand among the ids of held things, for sums that the account doesn't keep as
// such. The third is a feature whose seconds are not counted.
constexpr std::string_view lordExp = "lord's experience", heroExp = "heroes' experience", awayFromIt = "time";

// By a part of the request's method; the first that fits counts.
constexpr std::pair<std::string_view, std::string_view> features[]{
    {"general", "generals' pass"},
    {"dungeon.special", "daily trials"},
    {"time_dungeon", "timed trial"},
    {"dungeon.time", "timed trial"},
    {"dungeon.clear", "sweeps"},
    {"get_world_award", "star chests"},
    {"dungeon.", "campaign"},
    {"god_palace", "god palace"},
    {"god.", "gods' trial"},
    {"star.", "star signs"},
    {"pvp", "arena"},
    {"warlords", "warlords' arena"},
    {"friend.", "friends"},
    {"gift.", "friends"},
    {"night_strike", "night strike"},
    {"weapon_gacha", "smithy's draws"},
    {"gacha", "tavern"},
    {"shop", "shops"},
    {"get_stamima_free", "meals"},
    {"loong", "dragon pulse"},
    {"mon_", "monster tower"},
    {"mons_", "monster tower"},
    {"pray", "tripod"},
    {"tripod", "tripod"},
    {"tree", "money tree"},
    {"donate", "donations"},
    {"red_envelope", "red packets"},
    {"guild.", "guild"},
    {"buy.", "for diamonds"},
    {"open_box", "boxes"},
    {"usual_award", "award hub"},
    {"joy", "carnival"},
    {"jackpot", "jackpot"},
    {"lottery", "lottery"},
    {"worship", "worship"},
    {"red_gift", "red gifts"},
    {"active.", "event hub"},
    {"slg.", "world map"},
    {"mail.", "mail"},
    {"new_day_info", awayFromIt},
};

std::string_view featureOf(Request request) {
    const std::string_view method = Requests::methodOf(request);
    // The part may stand anywhere in the method, and the order of the table matters:
    // "dungeon.special" has to come before "dungeon.", and "weapon_gacha" before "gacha", or the
    // broader part would take its requests.
    for (const auto& [part, feature] : features)
        if (method.find(part) != std::string_view::npos) return feature;
    return "raising";
}

std::string nameOf(const std::string& id) {
    const std::string name = ComFunc::getAwardInfo({id, 1}).fullName();
    return name.empty() ? id : name;
}

}  // namespace

void Ledger::open() {
    // Taken before the first reply, so that what he already owns is not booked as won.
    held_ = holdings();
    skipTime();
    for (size_t number = 0; number < std::size(Requests::table); ++number)
        the<Replies>().on(*this, {Request(number)}, [this, number](Json&) { book(Request(number)); });
}

void Ledger::skipTime() {
    // Moves the mark without booking, so that the time until now falls to no feature.
    bookedUntil_ = stage_.clock().played;
}

void Ledger::turnTo(int day) {
    day_ = day;
}

std::map<std::string, int64_t> Ledger::holdings() {
    return stage_.server().withWorld([](World& world) {
        const Account& account = world.accounts.byUid().at(the<UserData>().getUserInfo().uid_);
        std::map<std::string, int64_t> held(account.purse.begin(), account.purse.end());
        for (const auto& [id, count] : account.stuff) held[id] += count;
        // An eaten drink changes into what it held.
        int64_t& lessons = held[std::string(heroExp)];
        // Drinks not yet drunk count by what they would give, so drinking changes nothing here. A
        // hero with 100 and two drinks of 60 make 220; after one drink it is 160 and 60, still
        // 220.
        for (const auto& [cid, hero] : account.state<Army>().heroes) lessons += hero.exp;
        for (const HeroGrowth::ExpItem& drink : HeroGrowth::expItems)
            lessons +=
                account.countOf(drink.id) * world.content.table("itemconfig")[drink.id]["offer"]["card_exp"].toInt();
        int64_t& exp = held[std::string(lordExp)] = account.exp;
        // Adds what the levels already behind him took, so that the sum doesn't drop at a
        // level-up. With 20 on the third level, after levels of 50 and 80, it is 150.
        for (Account younger; younger.property.lv < account.property.lv; ++younger.property.lv)
            exp += younger.expOfLevel(world.content);
        return held;
    });
}

void Ledger::book(Request request) {
    const std::string_view feature = featureOf(request);
    Entry& entry = features_[feature];
    entry.days.insert(day_);
    const double now = stage_.clock().played;
    // The time since the last booking goes to the request that ends it. For a new day's info it is
    // dropped, but the mark below moves on all the same.
    if (feature != awayFromIt) entry.seconds += now - bookedUntil_;
    bookedUntil_ = now;
    std::map<std::string, int64_t> held = holdings();
    for (const auto& [id, count] : held) {
        // A thing not held before starts from 0. Gold that goes from 500 to 420 adds 80 to what
        // was used.
        const int64_t more = count - held_[id];
        if (more != 0) (more > 0 ? entry.won : entry.used)[id] += std::abs(more);
    }
    held_ = std::move(held);
}

void Ledger::printIncome() {
    std::printf("%-16s days minutes   gold diamonds stamina tickets lord's exp heroes' exp shards and besides, a day\n",
                "feature");
    for (const auto& [feature, entry] : features_) {
        // A feature that only takes has no line here; its costs show in printLeftovers.
        if (entry.won.empty()) continue;
        const double days = double(entry.days.size());
        std::map<std::string, int64_t> rest = entry.won;
        // Takes the thing out of the rest as it reads it, so that what has a column of its own is
        // not listed again at the end of the line.
        const auto aDay = [&](std::string_view id) {
            const auto found = rest.find(std::string(id));
            return found == rest.end() ? 0.0 : double(rest.extract(found).mapped()) / days;
        };
        double shards = 0;
        // Shards of all heroes are summed into one column. Experience drinks are dropped, as the
        // heroes' experience already contains them.
        std::erase_if(rest, [&](const auto& thing) {
            const bool isShard = thing.first.ends_with("_card_patch");
            if (isShard) shards += double(thing.second) / days;
            return isShard || HeroGrowth::expItem(thing.first);
        });
        std::printf("%-16s %4.0f %7.1f", std::string(feature).c_str(), days, entry.seconds / 60 / days);
        const double gold = aDay("gold"), coin = aDay("coin"), stamina = aDay("stamina"), ticket = aDay("ticket");
        const double lord = aDay(lordExp), heroes = aDay(heroExp);
        std::printf(" %6.0f %8.0f %7.0f %7.0f %10.0f %11.0f %6.1f", gold, coin, stamina, ticket, lord, heroes, shards);
        // Sorted by the daily count, the largest first, with room for equal counts. Only the first
        // six are printed.
        std::multimap<double, std::string, std::greater<>> besides;
        for (const auto& [id, count] : rest) besides.emplace(double(count) / days, nameOf(id));
        int listed = 0;
        for (const auto& [count, name] : besides)
            if (++listed <= 6) std::printf("%s %.1f %s", listed > 1 ? "," : "", count, name.c_str());
        std::printf("\n");
    }
}

void Ledger::printLeftovers() {
    // For each thing the sum won and the sum used, over all features.
    std::map<std::string, std::pair<int64_t, int64_t>> turnover;
    for (const auto& [feature, entry] : features_) {
        for (const auto& [id, count] : entry.won) turnover[id].first += count;
        for (const auto& [id, count] : entry.used) turnover[id].second += count;
    }
    std::printf("Won, used and left:\n");
    for (const auto& [id, sums] : turnover)
        std::printf("  %-18s %-24s %9ld %9ld %9ld\n", id.c_str(), nameOf(id).c_str(), sums.first, sums.second,
                    held_[id]);
}

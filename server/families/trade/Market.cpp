// The six currency shops, and fashions as gifts.

#include <algorithm>

#include "rules/Calendar.h"
#include "rules/StuffId.h"
#include "rules/leader/LeaderLooks.h"
#include "rules/trade/Bag.h"
#include "rules/trade/Tiers.h"
#include "server/Events.h"
#include "server/Purchases.h"
#include "server/Routes.h"
#include "server/families/battles/ArenaTeams.h"
#include "server/families/battles/Campaign.h"
#include "server/families/guild/Guilds.h"
#include "server/families/leader/Leader.h"
#include "server/families/player/Mailbox.h"
#include "server/families/social/Favours.h"
#include "server/families/social/Friends.h"
#include "server/families/trade/Things.h"
#include "server/people/People.h"

namespace {

constexpr char refreshToken[] = "17_item";
// Doubles as what timesLeft answers for unlimited goods, so buy's two checks on the count agree.
constexpr int64_t mostAtOnce = 9999;

// `today` and `laidOut` are emptied at midnight, while `ever` is kept, since it is what hides the
// goods sold once in a lifetime. The list is part of the key, so the same goods in two lists are
// counted apart.
struct MarketPurchases {
    SAVED_AS("market")
    Amounts today, ever;  // by "shop/list/goods"
    // By shop, the timed goods that the day's first look or the last refresh has laid out. They stay when the player
    // reaches a level, or opens a feature, that puts more on sale.
    std::map<std::string, std::vector<std::string>> laidOut;
    RECORD(today, ever, laidOut)
};

// One thing on sale, on the terms of its lot in "market.json".
struct Ware {
    std::string key;
    std::string stuffId;  // its goods id as well
    Json terms;

    // A lot that names no type of its own is a daily one if it has "buy_times", and unlimited if
    // not.
    std::string buyType() const {
        return terms["buy_type"].toText(terms["buy_times"].exists() ? "once_per_day" : "unlimit");
    }
    // Unlimited goods are counted by the day too, so a price that rises with the purchases starts
    // afresh at midnight.
    bool countsDaily() const { return buyType() != "once"; }
    // A lot without "count" holds one. A lot of 5 bought 3 times gives 15.
    Json offer(int64_t times = 1) const { return {{stuffId, terms["count"].toInt(1) * times}}; }
};

bool sellsFashions(const Call& call) {
    return Events::running(call, "normal_shop_fashion_open").exists();
}

// Zero without a guild, which still satisfies goods that ask for no guild level.
int guildLevelOf(Call& call) {
    const Guild* guild = guildOf(call, call.account.uid);
    return guild ? guild->lv : 0;
}

bool isFor(const Account& account, const Json& lot) {
    return account.property.lv >= lot["show_lv"].toInt() &&
           (!lot["feature"].exists() || hasFeature(account, int(lot["feature"].needInt())));
}

// A lot can name several ids in "of"; they become separate wares that share its terms but are
// counted under their own keys.
std::vector<Ware> waresOf(const Json& lots, const std::string& keyStart, const Account& account) {
    std::vector<Ware> wares;
    for (const Json& lot : lots.items())
        if (isFor(account, lot))
            for (const Json& id : lot.need("of").items())
                wares.push_back({keyStart + id.needText(), id.needText(), lot});
    return wares;
}

// Shelf by shelf, shuffles the ids that the player qualifies for and keeps as many as there are
// places. With 5 ids and 3 places, 3 remain; with only 2 ids, std::min keeps both, where a plain
// resize would add an empty id.
std::vector<std::string> drawGoods(const Call& call, const Json& shelves) {
    std::vector<std::string> goods;
    for (const Json& shelf : shelves.items()) {
        std::vector<std::string> ids;
        for (const Json& lot : shelf.need("lots").items())
            if (isFor(call.account, lot))
                for (const Json& id : lot.need("of").items()) ids.push_back(id.needText());
        call.world.random.shuffle(ids);
        ids.resize(std::min(ids.size(), size_t(shelf["places"].needInt())));
        goods.insert(goods.end(), ids.begin(), ids.end());
    }
    return goods;
}

// None for what the content no longer sells.
Json lotOf(const Json& shelves, const std::string& stuffId) {
    for (const Json& shelf : shelves.items())
        for (const Json& lot : shelf["lots"].items())
            for (const Json& id : lot["of"].items())
                if (id == stuffId) return lot;
    return {};
}

// Draws only when nothing is laid out and saves the draw, so later looks and the purchase itself
// see the same goods. Ids that the content has dropped since are passed over. The tiers are
// replaced by one purchase from VIP 0 up, so a daily lot can be bought once until the next refresh
// or midnight.
std::vector<Ware> timedGoodsOf(Call& call, const std::string& shop, const Json& shelves) {
    std::vector<std::string>& laidOut = call.account.state<MarketPurchases>().laidOut[shop];
    if (laidOut.empty()) laidOut = drawGoods(call, shelves);
    std::vector<Ware> stock;
    for (const std::string& id : laidOut)
        if (const Json lot = lotOf(shelves, id); lot.exists())
            stock.push_back({shop + "/goods/" + id, id, lot.with("buy_times", {{"0", 1}})});
    return stock;
}

// Must look in the same map that buy adds to, or limits and rising prices would miss the
// purchases.
int64_t timesBought(const Account& account, const Ware& ware) {
    const MarketPurchases& purchases = account.state<MarketPurchases>();
    return amountIn(ware.countsDaily() ? purchases.today : purchases.ever, ware.key);
}

// What is sold once in a lifetime is gone afterwards.
std::vector<Ware> stockOf(Call& call, const std::string& shop, const std::string& list) {
    const Json rules = call.own("market")[shop][list];
    // This list holds shelves to draw from, where the others hold lots that are all on sale at
    // once.
    if (list == "goods") return timedGoodsOf(call, shop, rules);
    if (list == "fashions" && !sellsFashions(call)) return {};
    std::vector<Ware> wares = waresOf(rules, shop + "/" + list + "/", call.account);
    // Only lifetime goods vanish. Daily ones stay in the list and are shown as sold until
    // midnight.
    std::erase_if(wares, [&](const Ware& ware) { return !ware.countsDaily() && timesBought(call.account, ware) > 0; });
    return wares;
}

// The limit is 1 for lifetime goods and goes by VIP tier for daily ones: with a limit of 3 and 2
// bought, 1 is left. The result stops at zero if the limit is now below what was already bought.
int64_t timesLeft(const Account& account, const Ware& ware) {
    if (ware.buyType() == "unlimit") return mostAtOnce;
    const int64_t limit = ware.countsDaily() ? tierAt(readTiers(ware.terms["buy_times"]), account.vipLv) : 1;
    return std::max<int64_t>(limit - timesBought(account, ware), 0);
}

// The tables name their columns differently, so the first description that exists is taken.
// Quality falls back to "stage" and then to "init_star" plus one: an "init_star" of 2 gives 3.
Json looksOf(const Call& call, const std::string& stuffId) {
    const Json row = rowOfThing(call.content(), stuffId);
    std::string desc = row["des"].orElse(row["desc"]).orElse(row["card_desc"]).orElse(row["gitem_explain"]).toText();
    if (const Json hero = call.table("cardconfig")[row["related_hero"].toText()]; hero.exists())
        desc += " " + hero.need("name").needText() + " alone can equip it.";
    return {{"name", (StuffId(stuffId).isPatch ? "Scrap of " : "") + row.need("name").needText()},
            {"desc", desc},
            {"quality", row["quality"].orElse(row["stage"]).toInt(row["init_star"].toInt() + 1)}};
}

// Starts from the lot's terms, blanks the fields meant for the server, and then lays the computed
// ones over them. So the client gets a "buy_type" even where the lot leaves it out.
Json recordOf(const Call& call, const Ware& ware) {
    const int64_t left = timesLeft(call.account, ware);
    return ware.terms.with("of", {})
        .with("count", {})
        .with("feature", {})
        .with(looksOf(call, ware.stuffId))
        .with({{"goods_id", ware.stuffId},
               {"offer", ware.offer()},
               {"buy_type", ware.buyType()},
               {"bought_times", timesBought(call.account, ware)},
               {"left_times", left},
               {"is_sold", left == 0}});
}

// A later arena's shop opens with it. Else its fresh goods would redden the arena each day, long before he may enter.
bool isOpenTo(const Account& account, std::string_view shop) {
    // Only the shops of these two arenas depend on admission; any other falls through to true.
    for (const Arena arena : {Arena::warlords, Arena::fuzion})
        if (ArenaTraits::of(arena).shop == shop) return ArenaForm::of(arena).admits(account);
    return true;
}

enum class Goods { without, with };

// Answers with the shops open to the player, even after a purchase in just one. Asking with goods
// also draws the timed goods of a shop that has none laid out yet, so it can change the account.
void replyShops(Call& call, Goods goods) {
    // The start of the player's next day, when the midnight handler empties the daily counts and
    // the laid out goods.
    const std::string midnight = Calendar::write("%Y-%m-%d %H:%M:%S", Calendar::startOf(call.account.day + 1));
    std::vector<Json::Member> pages;
    for (const auto& [shop, lists] : call.own("market").members()) {
        if (!isOpenTo(call.account, shop)) continue;
        std::vector<Json::Member> page{{"next_refresh_time", midnight}};
        if (shop == "guild_shop") page.push_back({"me_guild_lv", guildLevelOf(call)});
        for (const auto& [list, rules] : lists.members()) {
            // Leaves the page with its head only, and stops before stockOf could draw any timed
            // goods.
            if (goods == Goods::without) break;
            std::vector<Json> records;
            for (const Ware& ware : stockOf(call, shop, list)) records.push_back(recordOf(call, ware));
            page.push_back({list, Json::array(records)});
        }
        pages.push_back({shop, Json::object(page)});
    }
    call.reply("shop", Json::object(pages));
}

// Searches the stock as this player would be shown it now. What his level, a closed event or an
// earlier lifetime purchase keeps out of the list can't be bought by sending its id either.
Ware wareOnSale(Call& call, const std::string& shop, const std::string& list, const std::string& goodsId) {
    const std::vector<Ware> stock = stockOf(call, shop, list);
    const auto found = std::ranges::find(stock, goodsId, &Ware::stuffId);
    require(found != stock.end(), "That is no longer on sale.");
    return *found;
}

// Only the first currency's price rises.
void payFor(Call& call, const Ware& ware, int64_t count) {
    // The exchange hands the tiers to the first currency and leaves empty ones for the rest.
    // Prices start from the purchases already counted: after 2, a count of 3 is priced as the
    // third to the fifth. So this must run before the new purchase is recorded.
    Tiers tiers = readTiers(ware.terms["buy_times_price"]);
    for (const auto& [currency, price] : ware.terms.need("price").members()) {
        const RisingPrice rising{std::exchange(tiers, {}), price.needInt(), timesBought(call.account, ware)};
        call.pay(currency, rising.ofNext(count));
    }
}

// Nobody pays for what he has no room for, or for a second of a fashion that lasts for ever.
void requireUseFor(const Call& call, const Account& owner, const Ware& ware, int64_t times, int64_t onTheWay = 0) {
    // What arrives is the lot's count times the purchases, so a lot of 5 bought twice needs room
    // for 10.
    const int64_t count = ware.offer(times)[ware.stuffId].toInt();
    const std::string word{StuffId::typeWordOf(ware.stuffId)};
    const Leader& leader = owner.state<Leader>();
    // Pieces that are in the leader's deck take no room in the bag.
    const int64_t loosePieces = std::ranges::count_if(
        leader.pieces, [&](const auto& piece) { return std::ranges::count(leader.deck, piece.first) == 0; });
    // One god weapon is left out of the count. For other kinds of goods this number is worked out
    // but not used.
    const int64_t inBag = word == "equipment" ? loosePieces : std::ssize(leader.godWeapons) - 1;
    if (word == "equipment" || word == "lgweapon")
        require(inBag + count <= Bag::EqGodPackNum, "Your leader's bag has no room for that.");
    // A delay this long marks a fashion that doesn't run out. Owned, on the way and newly bought
    // together may make one, so asking for two at once is refused as well.
    if (call.table("itemconfig")[ware.stuffId]["other_message"]["delay_time"].toInt() >= LeaderLooks::forEver)
        require(owner.countOf(ware.stuffId) + onTheWay + count <= 1, "That fashion is owned for good already.");
}

// All the checks come before payFor, and payFor before the count is raised, since its price
// depends on the old count.
void buy(Call& call) {
    const Ware ware = wareOnSale(call, call.text("shop_type"), call.text("buy_type"), call.text("buy_id"));
    const int64_t count = call.count("buy_num", 1, mostAtOnce);
    // Goods above the guild's level are still listed, with the level they need, and are refused
    // only here.
    require(ware.terms["guild_lv"].toInt() <= guildLevelOf(call), "Your guild's level is too low.");
    require(count <= timesLeft(call.account, ware), "You can't buy that many.");
    requireUseFor(call, call.account, ware, count);
    payFor(call, ware, count);
    MarketPurchases& purchases = call.account.state<MarketPurchases>();
    (ware.countsDaily() ? purchases.today : purchases.ever)[ware.key] += count;
    call.award(ware.offer(count));
    call.deed("shop_buy", count);
    replyShops(call, Goods::with);
}

// Replaces a shop's timed goods for a token or, without one, for the daily price.
void refresh(Call& call) {
    const std::string shop = call.text("shop_type");
    require(call.own("market")[shop].exists(), "There is no such shop.");
    const PurchaseKind kind = PurchaseKind::of(shop);
    if (call.account.countOf(refreshToken) > 0) {
        // A token spares the player the price but not the limit: the refresh is still counted in
        // the shop's daily field.
        call.useDaily(kind.countField, pricesOf(call).limitOf(kind.limitField));
        call.pay(refreshToken, 1);
    } else {
        buyDaily(call, kind);
    }
    MarketPurchases& purchases = call.account.state<MarketPurchases>();
    // With the entry gone, timedGoodsOf draws anew when replyShops asks for the stock below.
    purchases.laidOut.erase(shop);
    // Goods drawn a second time can then be bought again. Only keys under "goods" go; the day's
    // purchases from the shop's other lists still count.
    std::erase_if(purchases.today, [&](const auto& bought) { return bought.first.starts_with(shop + "/goods/"); });
    call.deed("shop_refresh");
    replyShops(call, Goods::with);
}

bool sharesGuild(Call& call, const std::string& uid) {
    const Guild* guild = guildOf(call, call.account.uid);
    return guild && guild->find(uid);
}

// Sorts the possible receivers into three lists without overlap: friends in the guild, other guild
// members, and friends outside it.
void listReceivers(Call& call) {
    const Friends& friends = std::as_const(call.account).state<Friends>();
    const Guild* guild = guildOf(call, call.account.uid);
    std::vector<Json> friendlyMates, otherMates, otherFriends;
    // Leaves out the player himself and any uid for which no player is found.
    const auto add = [&](const std::string& uid, std::vector<Json>& list) {
        if (const Account* player = People::find(call, uid); player && uid != call.account.uid)
            list.push_back(People::lookOf(*player, call.content()));
    };
    if (guild)
        for (const auto& [uid, member] : guild->members) add(uid, friends.has(uid) ? friendlyMates : otherMates);
    // Friends who share the guild were added by the loop above, so they are skipped here.
    for (const std::string& uid : friends.uids)
        if (!guild || !guild->find(uid)) add(uid, otherFriends);
    call.result({{"friends_and_guild", Json::array(friendlyMates)},
                 {"guild_others", Json::array(otherMates)},
                 {"friends", Json::array(otherFriends)}});
}

void giveFashion(Call& call) {
    // Uses the same stock as a purchase, so gifts can be sent only while the fashion event runs.
    const Ware ware = wareOnSale(call, "normal_shop", "fashions", call.text("shop_good_id"));
    require(call.text("other_uid") != call.account.uid, "A gift is for somebody else.");
    const Account& receiver = People::namedBy(call, "other_uid");
    require(std::as_const(call.account).state<Friends>().has(receiver.uid) || sharesGuild(call, receiver.uid),
            "Such a gift is for friends and for your guild.");
    // A fashion that names no wearer suits every lord.
    const std::string wearer = call.table("itemconfig")[ware.stuffId]["belong"].toText();
    require(wearer.empty() || wearer == receiver.property.leader, "That lord can't wear it.");
    // Counts copies still waiting in the receiver's mail, or two givers could each send him the
    // same lasting fashion before he opens either. The limit is the receiver's, though the giver
    // pays.
    requireUseFor(call, receiver, ware, 1, Post::unclaimed(receiver, call.area(), ware.stuffId));
    payFor(call, ware, 1);
    call.deed("shop_buy");
    const std::string giver = call.account.property.username;
    call.mail(receiver.uid, {.cause = "fashion",
                             .title = "A gift from " + giver,
                             .from = giver,
                             .text = "My friend, I saw this in the shop and thought of you. Wear it well!",
                             .award = ware.offer(),
                             .fireworks = true});
    if (People::isMadeUp(receiver.uid)) planThanks(call, receiver.uid, "fashion");
}

}  // namespace

void addMarket(Routes& routes) {
    routes.on(Req::GetBaseData, [](Call& call) { replyShops(call, Goods::without); });
    routes.on(Req::ShopShopInfo, [](Call& call) { replyShops(call, Goods::with); });
    routes.on(Req::ShopBuy, buy);
    routes.on(Req::ShopRefreshGood, refresh);
    routes.on(Req::GuildGuildAndFriends, listReceivers);
    routes.on(Req::GuildSend, giveFashion);
    // The new goods aren't drawn here but at the first look of the day, so they suit the level the
    // player has by then.
    routes.atMidnight([](const TimePassed& passed) {
        MarketPurchases& purchases = passed.account.state<MarketPurchases>();
        purchases.today.clear();
        purchases.laidOut.clear();
    });
}

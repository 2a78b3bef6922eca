/*
 * Tests the shops from both ends: through their screens, by tapping what is in view, and by
 * requests sent straight to the server, which must refuse what the screens would not offer. Door
 * fetches the shop data and then opens the layer; Customer sends a single request and tells
 * whether it was granted. Both rely on the stage being settled for the reply to arrive. The shared
 * ShopData holds the pages that the tests read prices and goods from, so it has to be filled by a
 * shop request first. Two further tests walk through the game's content tables instead of the
 * screens.
 */
#include <gtest/gtest.h>

#include "app/Common/Prompts/NoCoinLayer.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/UI/MainCity/Shop/SendFashionNode.h"
#include "app/scenes/UI/MainCity/Shop/ShopCellNode.h"
#include "app/scenes/UI/MainCity/Shop/ShopItemInfo.h"
#include "app/scenes/UI/MainCity/Shop/ShopLayer.h"
#include "app/scenes/UI/MainCity/Shop/ShopRefreshConfirm.h"
#include "rules/StuffId.h"
#include "rules/battles/ArenaTraits.h"
#include "rules/leader/GodWeapons.h"
#include "rules/leader/LeaderEquipment.h"
#include "rules/map/MapItems.h"
#include "rules/trade/Bag.h"
#include "rules/trade/Draws.h"
#include "server/Call.h"
#include "server/families/leader/Leader.h"
#include "server/families/player/Mailbox.h"
#include "server/families/social/Friends.h"

using Language::getLanText;

namespace {

// Asks the server directly, past the checks that the screens make.
struct Customer : RequestTarget {
    // Whether the server has granted it.
    bool ask(TestStage& stage, Request request, const Json& data = {}) {
        // Cleared first, since a refusal doesn't touch it and the answer to an earlier request
        // would otherwise remain.
        granted = false;
        send(request, data, anyPrice);
        stage.settle();
        return granted;
    }
    void cbRequest(Request, const Json&) override { granted = true; }

    bool granted = false;
};

// Opens the shop as the features do.
struct Door : Node, RequestTarget {
    explicit Door(std::string shopType) : type(std::move(shopType)) {}
    // The layer is opened only by the reply, so that it finds the shop data in place.
    void init() override { send(Req::ShopShopInfo); }
    void cbRequest(Request, const Json&) override {
        // Opening comes before remove(), because type belongs to this node.
        open<ShopLayer>(the<Director>().running(), type);
        remove();
    }
    // A refused request opens nothing, and the door still goes away.
    void cbRefused(Request) override { remove(); }

    std::string type;
};

// Settling brings the reply that opens the layer; the wait gives the layer time to come in before
// anything is tapped.
void enterShop(TestStage& stage, const std::string& type = "normal_shop") {
    stage.add<Door>(type);
    stage.settle().wait(0.4);
}

// The neighbouring pages have nodes of the same names.
Node& inView(TestStage& stage, const std::string& name, size_t which = 0) {
    // Only shown nodes whose middle lies strictly between the left and right edges count, which
    // drops the pages beside the current one. With several matches, which picks one by its place
    // in the order of stage.all, from 0.
    std::vector<Node*> found;
    for (Node* node : stage.all<Node>()) {
        if (node->name != name || !node->shown()) continue;
        if (const float x = Stage::middleOf(*node).x; x > 0 && x < designSize.width) found.push_back(node);
    }
    if (which >= found.size()) throw Stage::NotThere("no \"" + name + "\" is in view");
    return *found[which];
}

void tap(TestStage& stage, const std::string& name, size_t which = 0) {
    stage.tap(inView(stage, name, which)).settle().wait(0.2);
}

// Refers into the shared ShopData rather than to a copy, so what it shows is what the app holds at
// that time.
const ShopPage& page(const std::string& type = "normal_shop") {
    return the<ShopData>().getShopDataByType(type);
}

// The neighbour is a copy of the player as saved at this moment, with whatever he owns by then.
// Tests choose when to call it accordingly: before a purchase the neighbour lacks the goods, after
// it he has them too. Only the player's list of friends is changed.
void addNeighbour(TestStage& stage) {
    const Account self = stage.savedAccount();
    stage.server().withWorld([&](World& world) {
        Account other = self;
        other.uid = other.openId = "neighbour";
        other.property.username = "Zhao Zilong";
        world.accounts.keep(other);
        Account me = self;
        me.state<Friends>().uids = {other.uid};
        world.accounts.keep(me);
    });
}

// Stops at the choice of a receiver with nothing paid yet. The neighbour is added before the shop
// opens, and so doesn't own the fashion.
void chooseGift(TestStage& stage) {
    addNeighbour(stage);
    enterShop(stage);
    tap(stage, "tab3");
    // The path tells this tab from the main tab of the same name.
    stage.tap("subTabs/tab3").settle().wait(0.2);
    tap(stage, "tap");
    tap(stage, "btnFashion");
}

// The leader's gear is kept piece by piece.
int64_t owned(const Account& player, const std::string& id) {
    const Leader& leader = player.state<Leader>();
    // Adds the plain count to the gear whose id matches, so one call serves for currencies, items
    // and gear alike.
    return player.countOf(id) +
           std::ranges::count(leader.pieces, id, [](const auto& entry) { return entry.second.lwid; }) +
           std::ranges::count(leader.godWeapons, id, [](const auto& entry) { return entry.second.lgw_id; });
}

}  // namespace

SCREENS(Shop) {
    // Enters the given shop and taps the names in order, each looked up only when its turn comes,
    // as a tap may bring the next node into being. Type and names are copied, because the function
    // runs after this call has ended.
    const auto after = [](std::string type, std::vector<std::string> taps) {
        return [=](TestStage& stage) {
            enterShop(stage, type);
            for (const std::string& name : taps) tap(stage, name);
        };
    };
    return {{.name = "Shop", .reach = after("normal_shop", {})},
            {.name = "ShopItems", .reach = after("normal_shop", {"tab2"})},
            {.name = "ShopGuildItems", .reach = after("guild_shop", {"tab2"})},
            {.name = "ShopArena", .reach = after("pvp_shop", {}), .player = account().full()},
            {.name = "ShopGoods", .reach = after("normal_shop", {"tap"})},
            {.name = "ShopRefresh", .reach = after("normal_shop", {"btnRefresh"})},
            {.name = "ShopFashions", .reach = after("normal_shop", {"tab3", "tap"})},
            {.name = "ShopGift", .reach = chooseGift}};
}

TEST(ShopData, KeepsItsOwnOrderOfPages) {
    TestStage stage;
    ShopData& shops = the<ShopData>();
    // The reply names war_shop first, yet it gets 2. A shop that isn't in the reply gives 1, and
    // place 3 gives normal_shop though only two shops came.
    shops.setShopData(Json::parse(R"({"war_shop": {}, "normal_shop": {}})"));
    EXPECT_EQ(shops.getShopIdxByType("war_shop"), 2);
    EXPECT_EQ(shops.getShopIdxByType("pvp_shop"), 1);
    EXPECT_EQ(shops.getShopTypeByIdx(3), "normal_shop");
}

TEST(Shop, HasARedDotUntilItIsSeenAndAgainAfterARestock) {
    CityStage stage;
    const ShopData& shops = the<ShopData>();
    EXPECT_TRUE(shops.checkShopRedTip("normal_shop"));
    stage.city().cbCityMap(8);
    stage.settle().wait(0.4);
    // Seeing one page clears the dot of that shop alone; the next one keeps its dot until the
    // arrow leads there.
    EXPECT_FALSE(shops.checkShopRedTip("normal_shop"));
    EXPECT_TRUE(shops.checkShopRedTip("general_shop"));

    stage.tap("arrowRight").wait(1);
    EXPECT_FALSE(shops.checkShopRedTip("general_shop"));
    EXPECT_EQ(stage.text("currencyNum"), std::to_string(stage.savedCount("generalToken")));

    // Moves the clock into the next day while the second shop's page is still the one in view.
    stage.clock().played += 17 * 3600;
    RequestTarget touch;  // the first one of the new day asks
    touch.send(Req::NewDayInfo);
    stage.settle().wait(0.1);
    EXPECT_TRUE(shops.checkShopRedTip("normal_shop"));
    EXPECT_FALSE(shops.checkShopRedTip("general_shop")) << "its new goods lie before him";
}

TEST(Shop, SellsEverythingAtThePriceThatItShows) {
    TestAccount rich = account().lv(100).vip(16);
    for (const char* id : {"gold", "coin", "generalToken", "guildToken", "pvpToken", "featsToken", "chaosToken", "soul",
                           "food", "7_item"})
        rich.stuff(id, 10'000'000);
    // Brings the heroes that fuzionEntry asks for.
    for (int hero = 1; hero <= fuzionEntry.needHeroNum; ++hero) rich.given(std::to_string(hero) + "_card");
    TestStage stage{rich, {.settings = {.featureLevel = 4}}};  // in the edition with all six shops
    Customer customer;
    customer.ask(stage, Req::ShopShopInfo);
    // A copy, so that purchases don't change the list while it is walked. Its prices stay right,
    // as each of the goods is bought in one request only.
    const std::vector<ShopPage> pages = the<ShopData>().getShopData();
    ASSERT_EQ(pages.size(), 6u);
    for (const ShopPage& shop : pages)
        for (const ShopList list : {ShopList::goods, ShopList::items, ShopList::fashions})
            for (const ShopModule& goods : shop.list(list)) {
                SCOPED_TRACE(shop.shopType + " " + goods.goods_id_);
                ASSERT_TRUE(goods.stuffInfo_.exists());
                // Four at once, where the limit allows it, can reach into a dearer tier and so
                // test the summing; otherwise one.
                const int64_t count = goods.getTimesByVip(16) > 3 ? 4 : 1;
                const Account before = stage.savedAccount();
                const bool granted = customer.ask(stage, Req::ShopBuy,
                                                  {{"shop_type", shop.shopType},
                                                   {"buy_type", wordOf(list)},
                                                   {"buy_id", goods.goods_id_},
                                                   {"buy_num", count}});
                // Locked goods take part too: the server has to refuse them, and then there is
                // nothing to compare.
                ASSERT_EQ(granted, !shop.locks(goods));
                if (!granted) continue;
                const Account now = stage.savedAccount();
                // Positive for what was paid. What was received comes out negative, hence the
                // minus in the last check.
                const auto spent = [&](const std::string& id) { return owned(before, id) - owned(now, id); };
                EXPECT_EQ(spent(goods.priceType_), goods.risingPrice().ofNext(count));
                // The second price doesn't rise with the count, so it is simply multiplied.
                EXPECT_EQ(spent(goods.priceType2_), goods.priceNum2_ * count);
                // For treasure only the payment is checked, not what arrives.
                if (goods.stuffInfo_.kind_ != StuffKind::treasure) {
                    EXPECT_EQ(-spent(goods.offerIdOld_), goods.offerNum_ * count);
                }
            }
}

TEST(Shop, RefusesWhatIsNotOnSale) {
    TestStage stage{ScreenRow::wellOff()};
    Customer customer;
    customer.ask(stage, Req::ShopShopInfo);
    // A request that is fine as it stands. Each change below spoils one field of it, so a refusal
    // can be laid to that field.
    const Json fair{{"shop_type", "normal_shop"},
                    {"buy_type", "goods"},
                    {"buy_num", 1},
                    {"buy_id", page().list(ShopList::goods).at(0).goods_id_}};
    for (const Json& change : {Json{{"buy_num", 2}}, Json{{"buy_num", -1}}, Json{{"buy_id", "1_card"}},
                               Json{{"buy_type", "gifts"}}, Json{{"shop_type", "black_market"}}})
        EXPECT_FALSE(customer.ask(stage, Req::ShopBuy, fair.with(change))) << change;
    // Granted only now, after the spoiled ones, so that none of those was refused merely for being
    // sold out. The repeat fails because one purchase uses the goods up.
    EXPECT_TRUE(customer.ask(stage, Req::ShopBuy, fair));
    EXPECT_FALSE(customer.ask(stage, Req::ShopBuy, fair));
}

TEST(Shop, SellsNoGearIntoAFullBag) {
    // Gear and god weapons have bags of their own, each with its own message.
    for (const auto& [kept, list, toast] : {std::tuple{"114_equipment", ShopList::goods, "ComFuncHeroEqFull"},
                                            {"2_lgweapon", ShopList::items, "ComFuncGodFull"}}) {
        SCOPED_TRACE(kept);
        // Drops the pieces that aren't in the deck, so that the count given below is what fills
        // the bag.
        const auto emptyTheBag = [](Account& player) {
            Leader& leader = player.state<Leader>();
            std::erase_if(leader.pieces,
                          [&](const auto& piece) { return !std::ranges::count(leader.deck, piece.first); });
        };
        // Leaves room for exactly one more.
        TestStage stage{
            account().lv(40).gold(1'000'000).coin(10'000).with(emptyTheBag).given(kept, Bag::EqGodPackNum - 1)};
        enterShop(stage);
        std::vector<std::string> gear;
        // Gathers the goods of the same kind as what fills the bag; the test needs two of them.
        for (const ShopModule& goods : page().list(list))
            if (StuffId::typeWordOf(goods.goods_id_) == StuffId::typeWordOf(kept)) gear.push_back(goods.goods_id_);
        for (const bool fits : {true, false}) {
            // Zeroes the money in the app's data only for the second try, which must still end in
            // the message about the bag.
            UserModule& purse = the<UserData>().getUserInfo();
            if (!fits) purse.gold_ = purse.coin_ = 0;  // he is told of the bag before the price
            // The index is the flag itself: the purchase that fits takes gear[1], the one that
            // doesn't takes gear[0].
            stage.all<ShopLayer>().at(0)->askToBuy("normal_shop", list, gear.at(fits));
            stage.settle().wait(0.2);
            // Forgets earlier requests, so that what is found after the tap comes from the tap.
            stage.takeSent();
            tap(stage, "btnSure");
            EXPECT_EQ(stage.takeSent().empty(), !fits);
            EXPECT_EQ(stage.toasted(getLanText(toast)), !fits);
        }
        EXPECT_EQ(page().find(list, gear[1])->bought_times_, 1);
        // The earlier request with the other piece in it, sent past the screen: the server has to
        // notice the full bag by itself.
        EXPECT_FALSE(Customer().ask(stage, Req::ShopBuy, stage.lastSent(Req::ShopBuy).with("buy_id", gear[0])));
    }
}

// The three-team arena's shop is hidden with its arena, and has no row in these lists.
TEST(Shop, IsNamedInTheWhereToGetListOfAllThatItSells) {
    const std::tuple<const char*, const char*, const char*> ways[]{{"normal_shop", "goods", "shopTime"},
                                                                   {"normal_shop", "items", "shopItem"},
                                                                   {"pvp_shop", "goods", "pvpTime"},
                                                                   {"war_shop", "goods", "warTime"},
                                                                   {"guild_shop", "goods", "unionTime"},
                                                                   {"guild_shop", "items", "unionItem"},
                                                                   {"general_shop", "goods", "killGeneralTime"}};
    TestStage stage{account()};
    Json market;
    // Copied out of the world, as the loops below run outside the call.
    stage.server().withWorld([&](World& world) { market = world.content.own("market"); });
    for (const auto& [shop, list, way] : ways)
        for (const Json& shelf : market.need(shop).need(list).items())
            for (const Json& lot : shelf["lots"].orElse(Json::array({shelf})).items())
                for (const Json& id : lot.need("of").items()) {
                    const StuffInfo ware = ComFunc::getStuffInfoById(id.toText());
                    if (ware.get_way_.empty() || ware.kind_ == StuffKind::templeItem) continue;
                    // Exactly once, so a missing way and a doubled one both fail.
                    EXPECT_EQ(std::ranges::count(ware.get_way_, way), 1) << id << " " << way;
                }
}

// What can be used or worn needs no taker.
TEST(Shop, WhateverAShopAChestOrAnAwardGivesIsTakenSomewhere) {
    // The set of takers starts with ids named in the code; the rest are gathered from the content
    // below.
    std::set<std::string> given,
        taken{GodWeapons::iron,        GodWeapons::stone,    GodWeapons::sureStone,    LeaderEquipment::starStone,
              Bag::singleDrawOrder,    Bag::tenDrawOrder,    Draws::forgeOrder(false), Draws::forgeOrder(true),
              ShopLayer::refreshToken, MapItems::chosenMove, MapItems::randomMove,     MapItems::peace};
    TestStage stage{account()};
    const Json things = the<ConfigFunc>().getConfig("itemconfig");
    // Walks any nesting and files each text that is an id in itemconfig under given or taken.
    // Object keys count as well as values, since amounts are written as {"coin": 10}. From a key
    // ending in "price" or "cost" downwards everything is a price: {"offer": {"1_item": 1},
    // "price": {"coin": 10}} gives 1_item and takes coin. It is a std::function because it calls
    // itself.
    const std::function<void(const Json&, bool)> sort = [&](const Json& place, bool isPrice) {
        if (place.isText() && things[place.toText()].exists()) (isPrice ? taken : given).insert(place.toText());
        if (place.isArray())
            for (const Json& item : place.items()) sort(item, isPrice);
        for (const auto& [key, value] : place.isObject() ? place.members() : std::vector<Json::Member>{}) {
            sort(key, isPrice);
            sort(value, isPrice || key.ends_with("price") || key.ends_with("cost"));
        }
    };
    stage.server().withWorld([&](World& world) {
        for (const char* file :
             {"market", "rewards", "campaign", "arenas", "draws", "first_charge", "trial", "worship"})
            sort(world.content.own(file), false);
        // In these files and tables all that is named counts as taken, whatever key it stands
        // under.
        for (const char* file : {"heroes", "refills"}) sort(world.content.own(file), true);
        for (const char* table : {"cardstageconfig", "decorationscost"}) sort(world.content.table(table), true);
    });
    // What an item gives when opened or used has to be taken somewhere as well.
    for (const Json& thing : things.items()) sort(thing["offer"], false);
    // Were the walk to find next to nothing, the loop below would pass without having checked
    // much.
    EXPECT_GT(given.size(), 50u);
    for (const std::string& id : given) {
        const Json thing = things[id];
        if (id.ends_with("_item") && !thing["type"].exists()) EXPECT_TRUE(taken.contains(id)) << thing["name"];
    }
}

TEST(Shop, SellsTimedGoodsOnce) {
    walkOnABadLine({.player = ScreenRow::wellOff(),
                    .steps = {{.take = [](TestStage& stage) { stage.add<Door>("normal_shop"); }},
                              {.take =
                                   [](TestStage& stage) {
                                       stage.wait(0.4);
                                       tap(stage, "tap");
                                       stage.tap("btnSure");
                                   }}},
                    .arrived = [](TestStage& stage) {
                        const ShopModule& goods = page().list(ShopList::goods).at(0);
                        // The price has gone once from the 5,000,000 that he starts with.
                        EXPECT_EQ(stage.savedCount("gold"), 5'000'000 - goods.priceNum_);
                        // The goods are marked as sold out, and tapping them no longer opens the
                        // purchase.
                        tap(stage, "soldOut");
                        EXPECT_FALSE(stage.isOpen<ShopItemInfo>());
                    }});
}

TEST(Shop, IsRestockedForATokenThenForDiamondsUpToTheLimit) {
    TestStage stage{account().coin(1000).stuff("17_item", 1)};
    enterShop(stage);
    const auto restock = [&] { stage.tap(inView(stage, "btnRefresh")).wait(1.2); };
    stage.tap(inView(stage, "btnRefresh")).wait(0.2);
    // The second tap comes 0.2 s after the first. Together they use up the token and cost no coin.
    restock();
    EXPECT_EQ(stage.savedCount("17_item"), 0);
    EXPECT_EQ(stage.savedCount("coin"), 1000);

    // Without a token the shop asks first. The box ticked here holds although the question is then
    // cancelled, so the next restock pays 10 at once, without asking.
    restock();
    tap(stage, "tickBox");
    tap(stage, "btnCancel");
    EXPECT_EQ(stage.savedCount("coin"), 1000);
    restock();
    EXPECT_EQ(stage.savedCount("coin"), 990);
    restock();

    stage.takeSent();
    restock();
    // After two paid restocks the limit is reached, and the button sends nothing more.
    EXPECT_TRUE(stage.takeSent().empty());
}

TEST(Shop, RestocksAtTheNewLevelsPriceRightAfterATopUp) {
    TestStage stage{account().vip(1).coin(1000).stuff("17_item", 0)};
    enterShop(stage);
    const auto restock = [&] {
        for (const char* name : {"btnRefresh", "btnSure"}) tap(stage, name);
        stage.wait(0.4);
    };
    // Uses up the four restocks that this level allows.
    for (int i = 0; i < 4; ++i) restock();
    tap(stage, "btnRefresh");  // no more at this level
    stage.tap("rightBtnNode").settle();
    stage.tap("com.example.threekingdoms.rd.999").settle().tap("rightBtnNode").settle().wait(2);
    tap(stage, "closeBtnNode");
    // Read after the top-up, so that the diamonds bought don't hide what the restock costs.
    const int64_t before = stage.savedCount("coin");
    restock();
    EXPECT_LT(stage.savedCount("coin"), before);
}

TEST(ShopItemInfo, StopsAtWhatTheMoneyCovers) {
    // With 2 bought before, the next ones cost 20, 20, 20 and then 50.
    const Json goods = Json::parse(R"({"offer": {"1_item": 1}, "price": {"coin": 10}, "buy_type": "unlimit",
        "bought_times": 2, "buy_times_price": {"1": 10, "3": 20, "6": 50}})");
    TestStage stage{account().coin(65).gold(250)};
    const auto show = [&](const Json& changes) {
        // Closes the earlier dialogs, whose nodes have the same names as those of the new one.
        for (CLayerBase* screen : stage.all<CLayerBase>()) screen->deleteMe();
        stage.open<ShopItemInfo>(ShopItemInfo::Form::quantity, ShopModule().update(goods.with(changes)),
                                 Callback<int64_t, Shown>());
        stage.tap("plusTen");
    };
    // The gold is the tighter of the two: 250 covers two at 100, while 65 coin would cover three.
    show({{"price", {{"coin", 10}, {"gold", 100}}}});
    EXPECT_EQ(stage.text("picker/num"), "2");
    stage.tap("plus").frame();
    EXPECT_TRUE(stage.toasted(getLanText("T_noGold")));

    // A limit of 5 less the 2 bought leaves 3, just as many as 65 coin pay for.
    show({{"buy_type", "once_per_day"}, {"buy_times", {{"0", 5}}}});  // a tie counts as the limit
    stage.tap("plus").frame();
    EXPECT_TRUE(stage.toasted(getLanText("ComFuncDayTimeOver")));

    show(Json::object());
    // Three cost 60, and the 5 left over don't reach the fourth at 50.
    EXPECT_EQ(stage.text("picker/num"), "3");
    EXPECT_EQ(stage.text("cost"), "60");
    EXPECT_FALSE(stage.isOpen<NoCoinLayer>());
    stage.tap("plus");
    EXPECT_TRUE(stage.isOpen<NoCoinLayer>());
}

TEST(Fashions, APermanentOneIsNotSoldTwice) {
    TestStage stage{ScreenRow::wellOff()};
    enterShop(stage);
    // Buys it for good, then tries the same button again.
    for (const char* name : {"tab3", "tap", "btnFashion", "btnSure", "btnFashion"}) tap(stage, name);
    EXPECT_TRUE(stage.toasted(getLanText("ShopResTip6")));
    // Called after the purchase, so the copied account owns the fashion as well and the gift must
    // be refused.
    addNeighbour(stage);  // who owns it too
    Customer customer;
    EXPECT_FALSE(customer.ask(stage, Req::GuildSend, {{"shop_good_id", "3_fashion"}, {"other_uid", "neighbour"}}));
    EXPECT_FALSE(customer.ask(
        stage, Req::ShopBuy,
        {{"shop_type", "normal_shop"}, {"buy_type", "fashions"}, {"buy_id", "3_fashion"}, {"buy_num", 1}}));
    // Neither refused request has added a second one.
    EXPECT_EQ(stage.savedCount("3_fashion"), 1);
}

TEST(Fashions, AGiftReachesItsReceiverAlsoAfterARefusal) {
    TestStage stage{ScreenRow::wellOff()};
    chooseGift(stage);
    // The first gift is refused by the server, and the second try starts over from the choice of
    // the receiver, on the same open screen.
    stage.fail(Req::GuildSend, Fault::refuse(11));
    for (const bool isSent : {false, true}) {
        tap(stage, "receiver");
        tap(stage, "rightBtnNode");
        EXPECT_EQ(stage.toasted(getLanText("ShopTip1")), isSent);
    }
    // Paid for once over both tries. The giver keeps none of it, and the day's count rises by one
    // only.
    EXPECT_EQ(stage.savedCount("coin"), 50'000 - page().list(ShopList::fashions).at(0).priceNum_);
    EXPECT_EQ(stage.savedCount("3_fashion"), 0);
    EXPECT_EQ(amountIn(stage.savedAccount().deeds.today, "shop_buy"), 1);
    stage.server().withWorld([](World& world) {
        const Account& neighbour = world.accounts.byUid().at("neighbour");
        // The gift waits in the neighbour's mail until he claims it.
        EXPECT_EQ(Post::unclaimed(neighbour, world.accounts.area(neighbour.areaId), "3_fashion"), 1);
    });
}

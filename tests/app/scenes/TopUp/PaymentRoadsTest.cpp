/*
 * Plays whole purchases against the game with a simulated phone, store and server, one "road" per
 * edition: Apple's store, payment through the host, and the host's own page. PayStage is the
 * test's grip on both ends. It tells the server's PaymentProvider that money was taken, and hands
 * the game the callbacks a store would send. A purchase then runs from report to queue on disk, to
 * upload, to credited diamonds, to the confirmation that lets the store forget it. The Redelivery
 * tests put records into that queue directly and wait for the game to work it off.
 */
#include <gmock/gmock.h>

#include "app/Data/Player/UserData.h"
#include "app/Data/TopUp/PurchaseQueue.h"
#include "app/Language/Language.h"
#include "app/Network/TeamHttpComm.h"
#include "app/TestStage.h"
#include "app/scenes/UI/MainCity/Charge/ChargeLayer.h"
#include "engine/base/Digest.h"
#include "engine/base/Settings.h"
#include "server/families/trade/TopUp.h"

using namespace testing;
using Language::getLanText;

namespace {

const std::string pack = "com.example.threekingdoms.rd.999";
// The pack holds 600 diamonds. The first purchase brings 600 more, so 1200, and a later one a
// bonus of 30, so 630.
constexpr int firstWorth = 1200, laterWorth = 630;

// A player without diamonds on a phone whose host and store the test plays.
class PayStage : public TestStage {
public:
    // The host's answers must stand before start(), because creating the GameStore there already
    // asks whether the device can pay. "ios_en" gives an iPhone, "android_qx" an Android phone.
    explicit PayStage(const std::string& edition) : TestStage(account().coin(0)), edition_(edition) {
        host().target = edition.starts_with("ios") ? TargetSystem::iPhone : TargetSystem::android;
        host().answers["Store.canMakePurchases"] = true;
        start();
    }

    // The program is killed, and started again when no reply is held back any more.
    void startAnew() {
        // The order matters. The old objects go first, then the scene, and the login runs as
        // "standalone" before start() puts the edition back and lets the store report again. The
        // stage itself lives on, so paid_ and the host's recorded calls outlast the restart.
        the<MyApp>().lifelong.clear();
        the<MyApp>().startOver([] { return make<Scene>(); });
        frame(0);
        clock().played += 10;
        the<MyApp>().MYPlatform = "standalone";
        logInAgain();
        start();
    }
    void loadProducts(const Json& list = Json::array({{{"productIdentifier", pack}}})) {
        host().callBack("Store.loadProducts", "callback", list);
        frame();
    }
    // Transactions arrive through the callback given at "Store.init", not through one belonging to
    // a single purchase. That is how a report can reach a game that has just started and ordered
    // nothing.
    void report(const Json& transaction) { host().callBack("Store.init", "transaction", transaction); }
    // The store takes the money, and reports that in the next frame.
    void payInStore(const std::string& id) {
        const std::string receipt = "~~~???" + id;  // its Base64 holds "+" and "/"
        take({.id = id, .product = pack, .proof = base64Of(receipt)});
        paid_.push_back({{"state", "purchased"}, {"transactionIdentifier", id}, {"date", 77}, {"receipt", receipt}});
        report(paid_.back());
    }
    void take(const Payment& payment) {
        server().withWorld([&](World& world) { PaymentProvider::take(world, payment); });
    }
    void payThroughHost(const std::string& order) {
        // The payment is booked first and announced second, as notify names it only by its id. An
        // empty order leaves the uid as the only link to the player.
        take({.id = "host", .product = pack, .uid = uid(), .order = order});
        server().withWorld([&](World& world) { PaymentProvider::notify(world, "host", int64_t(clock().now())); });
    }

    static std::string uid() { return the<UserData>().getUserInfo().uid_; }
    static std::vector<Json> queue() { return PurchaseQueue::recordsOf(APPSTORE_PURCHASE_DATA); }
    // Counts from the beginning of the stage, across restarts.
    size_t calls(std::string_view operation) { return host().argumentsOf(operation).size(); }
    // Takes the list of sent requests away, so a second call counts only what was sent since the
    // first, whichever request was asked for.
    size_t countSent(Request request) { return size_t(std::ranges::count(takeSent(), request, &Sent::request)); }

private:
    void start() {
        the<MyApp>().MYPlatform = edition_;
        the<TeamHttpComm>().doRequestBroadcast(true);
        if (edition_ != "ios_en") return;
        GameStore::getInstance();
        // Like the real store, this one repeats each paid transaction that the game has not
        // finished. The list is taken before the loop, and a transaction counts as finished only
        // if the game handed back exactly the same JSON.
        const std::vector<Json> finished = host().argumentsOf("Store.finishTransaction");
        for (const Json& transaction : paid_)
            if (std::count(finished.begin(), finished.end(), transaction) == 0) report(transaction);
    }

    std::string edition_;
    std::vector<Json> paid_;
};

void orderInStore(PayStage& stage) {
    // The products have to be there before the tap. Without them a tap only shows a message and no
    // purchase starts.
    stage.loadProducts();
    stage.open<ChargeLayer>();
    stage.tap(pack).settle();
}

}  // namespace

TEST(AppStoreRoad, QueuesUploadsAndConfirmsAPurchase) {
    PayStage stage{"ios_en"};
    // The server knows no payment for this record, so it must still be in the queue at the end,
    // untouched by the purchase made beside it.
    const Json older{{"qx_order", "A"}, {"ovix_transaction_id", "older"}};
    PurchaseQueue::append(APPSTORE_PURCHASE_DATA, older);
    the<ChargeData>().setOvixUserId("u7");
    orderInStore(stage);
    EXPECT_THAT(stage.host().argumentsOf("Store.purchase"), ElementsAre(Json{{"productIdentifier", pack}}));
    // While the store has not answered, the layer refuses to close and the waiting box stays up.
    stage.tap("closeBtnNode").wait(1);
    ASSERT_TRUE(stage.isOpen<ChargeLayer>() && stage.shows("netBox"));

    bool heard = false;
    GameStore::getInstance().events.listen(stage.scene(), [&](GameStore::Event, const Json&) {
        heard = true;
        // The file is read afresh from disk, not from the settings in memory. When the event is
        // heard, the purchase must already be written and not yet finished. Finishing first would
        // lose it if the program died in between, since the store would not report it again.
        EXPECT_THAT(Settings(the<Files>().writable() / "settings.json").getText(APPSTORE_PURCHASE_DATA),
                    HasSubstr("t1"));
        EXPECT_EQ(stage.calls("Store.finishTransaction"), 0u);
    });
    stage.payInStore("t1");
    stage.wait(2.5);
    EXPECT_TRUE(heard && stage.toasted(getLanText("ChargeOk")));
    EXPECT_EQ(stage.calls("Store.finishTransaction"), 1u);
    EXPECT_EQ(stage.lastSent(Req::KREQ_ChargeApple)["cp_define"], *the<ChargeData>().getProductOrder());
    EXPECT_THAT(stage.host().argumentsOf("ZQViewController.purchasedTracking"),
                ElementsAre(Json{{"price", 9.99}, {"userId", "u7"}}));
    EXPECT_EQ(stage.savedCount("coin"), firstWorth);
    EXPECT_THAT(stage.queue(), ElementsAre(older));
    // A queued record normally goes out within 5.5 seconds, as the Redelivery tests show. Six
    // seconds with no second upload therefore mean that the older record waits while the layer is
    // open.
    stage.wait(6);
    EXPECT_EQ(stage.countSent(Req::KREQ_ChargeApple), 1u) << "re-delivery rests";
}

TEST(AppStoreRoad, APaidPurchaseIsCreditedOnceWhereverTheGameEnds) {
    const std::optional<Fault> faults[]{{}, Fault::refuse(5), Fault::late(3), Fault::lostRequest(), Fault::lostReply()};
    PayStage stage{"ios_en"};
    // Starts one later purchase too low, because the loop adds laterWorth each time: 570 + 630 =
    // 1200 after the first purchase, 1830 after the second, and 25770 after all 5 * 2 * 4 = 40.
    int64_t owed = firstWorth - laterWorth;
    size_t purchases = 0;
    for (const std::optional<Fault>& fault : faults)
        for (const Request request : {Req::KREQ_ChargeApple, Req::MainCheckCpDefine})
            for (const int frames : {0, 1, 2, 130}) {
                SCOPED_TRACE(formatText("purchase %d", ++purchases));
                orderInStore(stage);
                // The fault is set only after the order is through, so it strikes the crediting
                // and not the ordering. With 0 frames the game dies before it has even heard the
                // store's report.
                if (fault) stage.fail(request, *fault);
                stage.payInStore("t" + std::to_string(purchases));
                stage.frames(frames);
                stage.startAnew();
                // The first frame is run regardless, because the repeated report has not been
                // handled yet and the queue may still be empty. After that the game has up to 60 *
                // 0.25 = 15 seconds.
                for (int tick = 0; tick < 60 && (tick == 0 || !stage.queue().empty()); ++tick) stage.frame(0.25);
                ASSERT_EQ(stage.savedCount("coin"), owed += laterWorth);
                ASSERT_THAT(stage.queue(), IsEmpty());
                // The total equals the number of purchases, so each was finished once, neither
                // forgotten nor repeated after the restart.
                ASSERT_EQ(stage.calls("Store.finishTransaction"), purchases);
                // A fault that nothing has met yet must not strike the next purchase.
                stage.server().forgetFaults();
            }
}

TEST(AppStoreRoad, APurchaseThatCannotBeWrittenStaysUnfinished) {
    PayStage stage{"ios_en"};
    const Path file = the<Files>().writable() / "settings.json";
    std::filesystem::remove(file);
    // A directory with something in it now stands where the settings file belongs, so writing the
    // file fails. The purchase cannot be kept, and the store has to go on remembering it.
    std::filesystem::create_directories(file / "inTheWay");
    stage.payInStore("t1");
    stage.frame();
    EXPECT_EQ(stage.calls("Store.finishTransaction"), 0u);

    std::filesystem::remove_all(file);
    stage.startAnew();
    stage.frame();
    EXPECT_THAT(stage.queue(), SizeIs(1));
    stage.wait(5.5);
    EXPECT_EQ(stage.calls("Store.finishTransaction"), 1u);
    // Nothing was ordered in this test, so the upload carries no order, and the purchase is
    // credited all the same.
    EXPECT_FALSE(stage.lastSent(Req::KREQ_ChargeApple)["cp_define"].exists());
    EXPECT_EQ(stage.savedCount("coin"), firstWorth);
}

TEST(AppStoreRoad, AnyOtherAnswerOfTheStoreFreesTheScreen) {
    PayStage stage{"ios_en"};
    stage.open<ChargeLayer>();
    stage.tap(pack).settle();
    // The list is still on its way, so the tap gives a message and does not ask a second time.
    // After the empty list below, a tap does ask again.
    EXPECT_TRUE(stage.toasted(getLanText("ChargeLayerTip4")));
    EXPECT_EQ(stage.calls("Store.loadProducts"), 1u);
    stage.loadProducts(Json::array());
    stage.tap(pack).settle();
    EXPECT_EQ(stage.calls("Store.loadProducts"), 2u);
    stage.loadProducts();
    // A refused order never reaches the store. That is why the count below is three purchases
    // after four taps.
    stage.fail(Req::MainCreate_Order, Fault::refuse(5));
    stage.tap(pack).settle();

    // Each round can only buy if the round before released the screen. All three states are
    // finished with the store and none enters the queue.
    for (const char* state : {"failed", "restored", "deferred"}) {
        stage.tap(pack).settle();
        stage.report({{"state", state}});
        stage.settle();
    }
    EXPECT_EQ(stage.calls("Store.purchase"), 3u);
    EXPECT_EQ(stage.calls("Store.finishTransaction"), 3u);
    EXPECT_TRUE(stage.toasted(getLanText("ChargeLayerTip5")));
    EXPECT_THAT(stage.queue(), IsEmpty());
    stage.tap("closeBtnNode").settle();
    EXPECT_FALSE(stage.isOpen<ChargeLayer>());
}

TEST(AppStoreRoad, ARefusedUploadIsSentAgainWhileTheScreenStays) {
    PayStage stage{"ios_en"};
    orderInStore(stage);
    // The layer stays open here, so this shows that the upload of the current purchase is repeated
    // even while older records rest.
    stage.fail(Req::KREQ_ChargeApple, Fault::refuse(5));
    stage.payInStore("t1");
    stage.wait(5.5);
    EXPECT_EQ(stage.savedCount("coin"), firstWorth);
    EXPECT_THAT(stage.queue(), IsEmpty());
}

TEST(Redelivery, AMadeUpPurchaseIsNeverCreditedAndHoldsUpNoOther) {
    struct Case {
        std::string edition, key;
        Json madeUp, real;
    };
    const auto google = [](const char* signature) {
        return Json{{"googleplay_purchaseData", R"({"orderId": "p"})"}, {"googleplay_signature", signature}};
    };
    const auto apple = [](const char* receipt) {
        return Json{{"ovix_transaction_id", "p"}, {"appstore_receipt", receipt}};
    };
    // Each made-up record differs from the payment "p" in what proves it: another receipt, a wrong
    // or empty signature, or an order nobody paid.
    const Case cases[]{
        {"ios_en", APPSTORE_PURCHASE_DATA, apple("forged"), apple("a+b/=")},
        {"android_en", GOOGLEPLAY_PURCHASE_DATA, google("forged"), google("a+b/=")},
        {"android_weben", GOOGLEPLAY_PURCHASE_DATA, google(""), google("a+b/=")},
        {"android_qx", MYCARD_PURCHASE_DATA, {{"qx_order", "q"}}, {{"qx_order", "p"}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.edition);
        PayStage stage{c.edition};
        stage.take({.id = "p", .product = pack, .proof = "a+b/=", .uid = stage.uid()});
        // Unreadable text in the store of records must count as an empty queue and not stop the
        // appends that follow. The real record is queued twice to show that a duplicate is
        // credited once and then removed too.
        the<Settings>().set(c.key, "{unreadable");
        for (const Json& record : {c.madeUp, c.real, c.real}) PurchaseQueue::append(c.key, record);
        stage.wait(5.5);
        // The made-up record stands first and uses up the first attempt, so nothing is credited
        // yet. It must not block the records behind it, and it stays in the queue itself.
        EXPECT_EQ(stage.savedCount("coin"), 0);
        stage.wait(15);
        EXPECT_EQ(stage.savedCount("coin"), firstWorth);
        EXPECT_THAT(PurchaseQueue::recordsOf(c.key), ElementsAre(c.madeUp));
    }
}

TEST(Redelivery, ThePaymentPlatformsFailuresKeepTheRecord) {
    // Each row gives the fault, how often it strikes, and the message it leads to. The lost reply
    // is set to strike three times, the HTTP errors once.
    const std::tuple<Fault, int, const char*> cases[]{{Fault::httpStatus(500), 1, "exceptMsg2"},
                                                      {Fault::httpStatus(502), 1, "exceptMsg3"},
                                                      {Fault::lostReply(), 3, "exceptMsg1"}};
    for (const auto& [fault, times, toast] : cases) {
        PayStage stage{"android_qx"};
        stage.take({.id = "p", .product = pack, .uid = stage.uid()});
        PurchaseQueue::append(MYCARD_PURCHASE_DATA, {{"qx_order", "p"}});
        stage.server().failPlatform(fault, times);
        stage.wait(5.5);
        EXPECT_TRUE(stage.toasted(getLanText(toast)));
        // A failed attempt has to give the input back, or the player would be stuck. Five seconds
        // later the faults are used up, and the kept record is credited.
        EXPECT_FALSE(stage.scene().inputLock.held());
        EXPECT_THAT(PurchaseQueue::recordsOf(MYCARD_PURCHASE_DATA), SizeIs(1));
        stage.wait(5);
        EXPECT_THAT(PurchaseQueue::recordsOf(MYCARD_PURCHASE_DATA), IsEmpty());
        EXPECT_EQ(stage.savedCount("coin"), firstWorth);
    }
}

TEST(HostPayRoad, AsksTenTimesAtMostAndStopsWhenCredited) {
    PayStage stage{"android_en"};
    stage.open<ChargeLayer>();
    // Nobody pays in this time, so the checks end at their limit of ten, well within 25 seconds.
    stage.tap(pack).wait(25);
    EXPECT_EQ(stage.countSent(Req::MainCheckCpDefine), 10u);

    stage.tap(pack).wait(8.5);
    const std::string order = *the<ChargeData>().getProductOrder();
    EXPECT_EQ(stage.host().argumentsOf("PayZQ").back(),
              Json::array({"1", stage.uid(), pack, "600 Diamonds", order, "9.99"}));
    stage.payThroughHost(order);
    stage.wait(7);
    // The count covers both waits, 8.5 seconds before the payment and 7 after it. It ends at five
    // of the ten possible checks because one of them found the credit.
    EXPECT_EQ(stage.countSent(Req::MainCheckCpDefine), 5u);
    EXPECT_TRUE(stage.toasted(getLanText("ChargeOk")));
    EXPECT_EQ(the<UserData>().getUserInfo().coin_, firstWorth);
}

TEST(HostPageRoad, OpensTheHostsPageWithoutAnOrder) {
    PayStage stage{"android_weben"};
    stage.open<ChargeLayer>();
    stage.tap(pack).wait(3);
    // The host's page chooses the product itself, so the game passes only the player and creates
    // no order. The payment below is matched by uid alone.
    EXPECT_THAT(stage.host().argumentsOf("ShowMorePayment"), ElementsAre(Json::array({stage.uid(), "1"})));
    EXPECT_FALSE(stage.lastSent(Req::MainCreate_Order).exists() || stage.toasted(getLanText("ChargeOk")));
    stage.payThroughHost("");
    stage.wait(2);
    EXPECT_TRUE(stage.toasted(getLanText("ChargeOk")));
}

TEST(AppStoreRoad, TheHostsAndTheInfoServersSwitchesDecideTheButtons) {
    PayStage stage{"ios_en"};
    // Both switches are set before the layer opens, because they decide which buttons it shows.
    the<UserData>().setShowMorePayment(1);
    the<Session>().GoToApple = true;
    stage.open<ChargeLayer>();
    EXPECT_FALSE(stage.shows("btnToggle"));
    stage.tap("btnMorePayment").wait(2.5);
    EXPECT_THAT(stage.host().argumentsOf("ZQViewController.showMorePayment"),
                ElementsAre(Json{{"roleId", stage.uid()}, {"serverId", "1"}}));
    EXPECT_EQ(stage.countSent(Req::MainCheckPfDefine), 1u);
}

TEST(AppStoreRoad, ADeviceThatCannotPayIsToldSoAndLoadsNothing) {
    // A plain TestStage, because PayStage answers that the device can pay and creates the
    // GameStore in its constructor. Here the refusal must be in place before the first
    // getInstance().
    TestStage stage;
    stage.host().target = TargetSystem::iPhone;
    stage.host().answers["Store.canMakePurchases"] = false;
    EXPECT_EQ(GameStore::getInstance().getStoreStatus(), GameStore::Status::notLoaded);
    EXPECT_THAT(stage.host().alerts, ElementsAre(Field(&HostBridge::Alert::title, "IAP Error")));
}

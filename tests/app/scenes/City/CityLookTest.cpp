/*
 * Takes pictures of the city and fails on visual blemishes the stage can find, for a new and a
 * full account in three window shapes, then for three fashions and a crowd of running events. Both
 * tests go through lookAt, which lets the city come to rest, drops two expected blemishes, checks
 * what remains and takes the picture. The screens listed at the end show the first top-up window
 * before and after a payment, from one merged reply.
 */
#include <gmock/gmock.h>

#include "app/Data/Player/UserData.h"
#include "app/Network/ServerClock.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/UI/MainCity/City/ChargeFristLayer.h"
#include "app/scenes/UI/MainCity/City/CityMap.h"
#include "server/Call.h"

namespace {

void lookAt(CityStage& stage, const std::string& name) {
    stage.wait(4);
    std::vector<std::string> blemishes = stage.blemishes();
    std::erase(blemishes, "the control \"walker\" can't be hit");  // they pass behind buttons and each other
    std::erase(blemishes,
               "the control \"market\" can't be hit");  // the map is dragged from under a second row of events
    // An EXPECT lets the test go on, so the picture is taken even when a blemish was found.
    EXPECT_THAT(blemishes, testing::IsEmpty()) << name;
    stage.shot(name);
}

auto showFirstTopUp = [](TestStage& stage) {
    // Merged before the layer opens, as if the server had already answered the request for the
    // awards.
    stage.merge(R"({"first_charge_award": [{"award": {"19_card_patch": 80}, "flash": 1}, {"award": {"23_item": 50}},
                                           {"award": {"statima": 100}}, {"award": {"gold": 100000}}]})",
                Req::MainGetFirstChargeAwardInfo);
    open<ChargeFristLayer>(stage.scene(), WeakCallback<>{});
};

}  // namespace

TEST(CityLook, IsWholeForANewcomerAndAVeteranInEveryWindow) {
    for (const auto& [shape, window] : {std::pair{"wide", designSize}, {"tall", {1024, 768}}, {"flat", {1334, 616}}}) {
        {
            // The inner block ends this stage before the veteran's stage is built.
            CityStage stage{account().with([](Account& player) { player.property.next_guide_step = 1; }),
                            {.stage = {.window = window}}};
            lookAt(stage, std::string("CityNew-") + shape);
        }
        CityStage stage{account().full(), {.stage = {.window = window}}};
        stage.city().cityMap().scrollTo(-486);
        lookAt(stage, std::string("CityFull-") + shape);
    }
}

TEST(CityLook, IsWholeInEveryThemeAndWithAllEventsRunning) {
    CityStage stage{account().full(), {.settings = {.featureLevel = 4}}};
    for (const char* fashion : {"1_fashion", "2_fashion", "17_fashion"}) {
        // Written straight into the local data, so the city has to be told by refreshInfo.
        the<UserData>().getUserInfo().city_fashion_ = fashion;
        stage.city().refreshInfo();
        lookAt(stage, std::string("City-") + fashion);
    }
    // Begun at time 0 and ending 99 seconds from now, each event outlasts the few seconds that the
    // test waits.
    const Json always{{"start_time", 0}, {"end_time", the<ServerClock>().getTimeStamp() + 99}, {"tip_icon", 1}};
    Json windows{{"all_doule_award", {{"guild", always}, {"elite_dungeon", always}}}};
    for (const char* event : {"open_server_happy", "card_god", "time", "card_craft_open", "limit_gacha_open", "jackpot",
                              "lucky_wheel", "lucky_grid", "lottery", "return"})
        windows = windows.with(event, always);
    the<UserData>().setActiveTime(windows);
    lookAt(stage, "CityEvents");
    stage.city().cityMap().scrollTo(-486);
    stage.wait(1);
    // Here the market must be free, which shows that the blemish dropped in lookAt depends on the
    // scroll position.
    EXPECT_THAT(stage.blemishes(), testing::Not(testing::Contains("the control \"market\" can't be hit")));
}

SCREENS(City) {
    return {{.name = "FirstTopUp", .reach = showFirstTopUp},
            {.name = "FirstTopUpToClaim", .reach = showFirstTopUp, .player = account().with([](Account& player) {
                 player.property.has_charged = 1;
             })}};
}

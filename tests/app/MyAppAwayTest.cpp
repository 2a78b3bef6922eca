/*
 * Checks what the app does when the player leaves it and comes back: which local pushes it plans,
 * how each system is given them, and whether the return leads to a rating or a logout. The fixture
 * is itself a stage, whose clock is moved by hand, so hours pass at once.
 */
#include <gmock/gmock.h>

#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/CampaignStars.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/TestStage.h"
#include "engine/base/Settings.h"
#include "engine/device/Window.h"

using testing::ElementsAre;

namespace {

// At noon, with all pushes switched on, two stamina points missing and the tickets full.
struct Away : testing::Test, TestStage {
    // The stage is a base class, so it is complete before these references are taken from it.
    MyApp& app = the<MyApp>();
    UserModule& user = the<UserData>().getUserInfo();

    Away() {
        setTable("mainconfig", R"({"lunch": [12, 14], "supper": [18, 20], "late_supper": [9, 10],
            "max_stamina": 120, "stamina_gap": 360, "max_ticket": 10, "ticket_gap": 600})");
        MusicDirector::initSoundAndMuisc();
        setStars({{"2_10", 1}});
        user.stamina_ = 118;
        user.ticket_ = 10;
        user.refresh_time_ = user.refresh_ticket_time_ = int64_t(clock().now()) - 60;
    }

    std::vector<int64_t> delays() const {
        const std::vector<LocalPush> pushes = app.getPushCfg().value();
        std::vector<int64_t> seconds;
        for (const LocalPush& push : pushes) seconds.push_back(push.pushTime);
        return seconds;
    }

    void leaveFor(double seconds) {
        the<Window>().setInBackground(true);
        clock().start += seconds;
        the<Window>().setInBackground(false);
    }
};

}  // namespace

TEST_F(Away, PushesComeAtTheNextMealsAndWhenSomethingIsFull) {
    // Lunch begins this very moment, supper in 6 hours, and the late supper at 9 tomorrow, 21
    // hours away. Two missing points take 2 * 360 seconds, of which 60 have passed: 660. Full
    // tickets give no push.
    EXPECT_THAT(delays(), ElementsAre(0, 6 * 3600, 21 * 3600, 660));
    clock().start += 1;
    user.stamina_ = 130;
    user.ticket_ = 9;
    the<Settings>().set("bGetStaminaTwo", false);
    // Lunch is now a day less one second away, and supper is switched off. Stamina above its
    // maximum gives no push; one missing ticket takes 600 - 60 - 1 = 539 seconds.
    EXPECT_THAT(delays(), ElementsAre(86399, 21 * 3600 - 1, 539));
}

TEST_F(Away, PushesNeedTheServersLeaveAClearedRoomAndTheMainTable) {
    app.PushOpen = false;
    EXPECT_FALSE(app.getPushCfg());
    // Only a real `false` closes the pushes; the number 0 does not.
    app.PushOpen = 0;
    EXPECT_TRUE(app.getPushCfg());
    setStars({{"2_10", 0}});
    EXPECT_FALSE(app.getPushCfg());
    setStars({{"2_10", 3}});
    setTable("mainconfig", "{}");
    EXPECT_FALSE(app.getPushCfg());
}

TEST_F(Away, EachPhoneGetsThePushesInItsOwnForm) {
    leaveFor(1);
    EXPECT_TRUE(host().calls.empty());
    host().target = TargetSystem::android;
    leaveFor(1);
    // The stamina push, in milliseconds and as a text: the first absence took one of the 660
    // seconds. The iPad below gets plain seconds, two absences after noon: 21600 - 2.
    EXPECT_EQ(host().argumentsOf("LocalPush").at(3), Json::array({Language::getLanText("MyAppTip4"), "659000", 0, 1}));
    host().target = TargetSystem::iPad;
    leaveFor(1);
    EXPECT_EQ(host().argumentsOf("ZQViewController.localPush").at(1),
              Json({{"mytype", 1}, {"time", 21598}, {"alertBody", Language::getLanText("MyAppTip2")}}));
}

TEST_F(Away, ComingBackRatesOrLogsOutButNeverBoth) {
    struct Case {
        bool rating, timeout;
        double away;
        int rated;
        bool loggedOut;
    };
    // Rating needs more than 15 seconds away, a logout more than 7200. With both switched on, 9000
    // seconds still lead to the rating alone.
    const Case cases[]{
        {true, true, 15, 0, false},    {true, true, 16, 1, false},     {true, true, 9000, 1, false},
        {false, true, 7200, 0, false}, {false, false, 9000, 0, false}, {false, true, 7201, 0, true},
    };
    for (const Case& c : cases) {
        int rated = 0;
        const Weak<Scene> before = scene();
        app.setFiveStarCb({app, [&] { ++rated; }});
        app.setFiveStarTime(c.rating);
        app.setTimeoutRelogon(c.timeout);
        leaveFor(c.away);
        wait(0.4);
        EXPECT_TRUE(before && rated == 0) << "not before half a second";
        wait(0.2);
        // Long enough for a rating, yet it must add none: the first return has used up the chance,
        // even after only 15 seconds.
        leaveFor(20);
        wait(0.6);
        EXPECT_EQ(rated, c.rated) << c.away;
        EXPECT_EQ(!before, c.loggedOut) << c.away;
    }
    EXPECT_EQ(app.Game_FirstLogon, LogonMode::waitForButton);
}

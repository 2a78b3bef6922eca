/*
 * Checks which events the game reports to its host, in what form and for which editions. The
 * edition in MYPlatform decides this, so each test sets it before acting. The stage's host records
 * the calls, and the tests compare them as text or count them. In the two loops over editions the
 * record is emptied after each pass, so the expected texts stand alone.
 */
#include <gtest/gtest.h>

#include "app/Data/Player/RoleSubmission.h"
#include "app/Data/Player/SubmitInfoManager.h"
#include "app/Data/Player/UserData.h"
#include "app/TestStage.h"

TEST(SubmitInfoManager, OnlyTheAccountPlatformsEditionsTellTheirHost) {
    const std::string android = R"(AppsFlyer.RegistrationEvent[1] AppsFlyer.LoginEvent[1] )"
                                R"(AppsFlyer.LevelAchievedEvent["15"] )";
    const std::pair<std::string, std::string> cases[]{
        {"ios_qx", R"(SDKEventHelp.RegistrationEvent SDKEventHelp.LoginEvent )"
                   R"(SDKEventHelp.LevelAchievedEvent{"level":"15"} )"},
        {"android_qx", android},
        {"android_hk", android},
        {"android_en", ""},
    };
    TestStage stage;
    for (const auto& [edition, expected] : cases) {
        the<MyApp>().MYPlatform = edition;
        SubmitInfoManager::registrationEvent();
        SubmitInfoManager::loginEvent();
        // Of these five levels only 15 is reported, and it is passed on as text.
        for (const int level : {0, 15, 16, 29, 61}) SubmitInfoManager::levelAchievedEvent(level);
        std::string told;
        // std::exchange hands over the recorded calls and leaves an empty list for the next
        // edition. Empty arguments are left out of the text.
        for (const auto& call : std::exchange(stage.host().calls, {}))
            told += call.operation + (call.arguments.empty() ? "" : call.arguments.dump()) + " ";
        EXPECT_EQ(told, expected) << edition;
    }
}

TEST(SubmitInfoManager, TheTutorialEndsOnlyWhenASetFlagIsCleared) {
    TestStage stage;
    the<MyApp>().MYPlatform = "android_qx";
    // Pairs the new flag with the total number of events so far. The first false clears nothing,
    // the fourth step ends a set flag and counts 1, and the repeated false adds no second event.
    const std::pair<bool, size_t> steps[]{{false, 0}, {true, 0}, {true, 0}, {false, 1}, {false, 1}};
    for (const auto& [newbie, told] : steps) {
        the<UserData>().setUserInfo({{"property", {{"newbie", newbie}}}});
        EXPECT_EQ(stage.host().argumentsOf("AppsFlyer.TutorialCompletionEvent").size(), told);
    }
}

TEST(RoleSubmission, OnlyThePartnersEditionsAreToldOfTheRole) {
    const std::tuple<std::string, TargetSystem, std::string> cases[]{
        {"android_pelu_hd", TargetSystem::android,
         R"(SubmitPelu["all_0","levelUp","7","Xuande","12","","300","0","No guild",1])"},
        {"ios_peluhd", TargetSystem::iPhone,
         R"(PeLuViewController.submit{"zoneId":"all_0","_id":"levelUp","roleId":"7","roleName":"Xuande",)"
         R"("roleLevel":"12","zoneName":"","balance":"300","vip":"0","partyName":"No guild"})"},
        {"android_qx", TargetSystem::android, ""},
    };
    TestStage stage;
    UserModule& user = the<UserData>().getUserInfo();
    // The expected reports differ from these values: the area test appears as all_0, and the level
    // and the coins are sent as text.
    std::tie(user.areaid_, user.uid_, user.name_, user.lv_, user.coin_) = std::tuple("test", "7", "Xuande", 12, 300);
    for (const auto& [edition, system, expected] : cases) {
        the<MyApp>().MYPlatform = edition;
        // Edition and target system are set together: the Android partner edition receives a plain
        // list, the iPhone one named fields.
        stage.host().target = system;
        ComFunc::submitPlayerData("levelUp");
        std::string told;
        for (const auto& call : std::exchange(stage.host().calls, {})) told += call.operation + call.arguments.dump();
        EXPECT_EQ(told, expected);
    }
}

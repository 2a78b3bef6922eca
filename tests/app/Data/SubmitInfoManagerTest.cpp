#include <gtest/gtest.h>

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
        for (const int level : {0, 15, 16, 29, 61}) SubmitInfoManager::levelAchievedEvent(level);
        std::string told;
        for (const auto& call : std::exchange(stage.host().calls, {}))
            told += call.operation + (call.arguments.empty() ? "" : call.arguments.dump()) + " ";
        EXPECT_EQ(told, expected) << edition;
    }
}

TEST(SubmitInfoManager, TheTutorialEndsOnlyWhenASetFlagIsCleared) {
    TestStage stage;
    the<MyApp>().MYPlatform = "android_qx";
    const std::pair<bool, size_t> steps[]{{false, 0}, {true, 0}, {true, 0}, {false, 1}, {false, 1}};
    for (const auto& [newbie, told] : steps) {
        the<UserData>().setUserInfo({{"property", {{"newbie", newbie}}}});
        EXPECT_EQ(stage.host().argumentsOf("AppsFlyer.TutorialCompletionEvent").size(), told);
    }
}

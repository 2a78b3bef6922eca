/*
 * Passes each event to the host under the prefix of the edition's platform. Editions other than
 * the three named in `submit` send nothing.
 */
#include "app/Data/Player/SubmitInfoManager.h"

#include <algorithm>

#include "app/MyApp.h"

namespace {

// Must stay in ascending order, because `levelAchievedEvent` looks levels up with a binary search.
constexpr int toldLevels[]{15, 30, 40, 50, 60};

void submit(const std::string& event, const Json& iosArguments = {}, const Json& androidArgument = 1) {
    const std::string& edition = the<MyApp>().MYPlatform;
    if (edition == "ios_qx") the<HostBridge>().call("SDKEventHelp." + event, iosArguments);
    if (edition == "android_qx" || edition == "android_hk")
        the<HostBridge>().call("AppsFlyer." + event, Json::array({androidArgument}));
}

}  // namespace

void SubmitInfoManager::registrationEvent() {
    submit("RegistrationEvent");
}

void SubmitInfoManager::loginEvent() {
    submit("LoginEvent");
}

void SubmitInfoManager::tutorialCompletionEvent() {
    submit("TutorialCompletionEvent");
}

void SubmitInfoManager::levelAchievedEvent(int level) {
    // Level 30 is sent and 31 is not. The level goes out as text.
    if (!std::ranges::binary_search(toldLevels, level)) return;
    const std::string text = std::to_string(level);
    submit("LevelAchievedEvent", {{"level", text}}, text);
}

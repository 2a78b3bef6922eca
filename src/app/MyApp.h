#pragma once

#include <optional>

#include "AppSettings.h"
#include "engine/base/Services.h"
#include "engine/base/WeakCallback.h"
#include "engine/device/HostBridge.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Signal.h"

// What the start scene does: it logs in by itself, unless it is to wait for its enter button.
enum class LogonMode { launch = 1, atOnce = 2, waitForButton = 3 };

// A notice that the phone shows while the game is away.
struct LocalPush {
    enum Type { once = 0, meal = 1 };

    int64_t pushTime = 0;  // seconds from now
    std::string alertBody;
    Type mytype = once;

    bool operator==(const LocalPush&) const = default;
};

// The application object, `the<MyApp>()`: holds what outlives a restart, owns the session, which doesn't, and leads
// the roads from one session to the next. It lives inside the engine's life.
class MyApp final : public virtual Mortal {
public:
    explicit MyApp(AppSettings);
    ~MyApp() override;

    void run();  // enters the start scene

    const AppSettings settings;
    TargetSystem pTag = TargetSystem::desktop;
    std::string GAME_VERSION;  // as it is sent and shown: "1.0001"
    std::string MYPlatform;    // the edition id
    std::string ClientType;
    std::string IDFA;  // the device id
    LogonMode Game_FirstLogon = LogonMode::launch;
    Json PushOpen;  // as the info server sent it: only `false` stops the local pushes

    std::string INFOURL;
    std::string LOGICURL, CHATCURL, CHARGEURL;  // of the chosen area

    Services lifelong;  // what is made when it is first needed, and outlives a restart

    Signal<> UserInfo;    // a reply that carried "property" has been merged
    Signal<> SLGMessage;  // world-map messages have arrived

    // The restart roads. Each ends the session at the frame's end and passes through the update scene.
    bool updateRes(const Json& block = {});              // false: the block names no version, and is only stored
    void reLogon(LogonMode = LogonMode::waitForButton);  // forgets the saved open id
    void reLogin();                                      // keeps it, and logs in again at once

    // At the frame's end all scenes and the session end, and the scene that `first` makes starts on a fresh session.
    void startOver(Owned<Scene> (*first)());
    // Replaces the session by one that holds the first-load list. Only while no scene uses the old one.
    void newSession();

    // Leaving the screen schedules the local pushes. Coming back runs the rating callback, when that is armed, and
    // otherwise may log out after two hours away.
    std::optional<std::vector<LocalPush>> getPushCfg() const;  // none while this player gets no pushes
    void schedulePushes() const;
    void setTimeoutRelogon(bool armed) { timeoutFlag_ = armed; }
    void setFiveStarTime(bool armed) { fiveStarFlag_ = armed; }
    void setFiveStarCb(WeakCallback<> rated = {}) { fiveStarCb_ = std::move(rated); }

private:
    void readEdition();
    void reportError(const std::string& report) const;
    void restart(LogonMode, const Json& updateBlock);
    void onEnterBackground();
    void onEnterForeground();

    Services login_;
    std::optional<int64_t> backTime_;  // in server time
    bool timeoutFlag_ = false;
    bool fiveStarFlag_ = false;
    WeakCallback<> fiveStarCb_;
};

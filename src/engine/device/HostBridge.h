#pragma once

#include <map>
#include <optional>

#include "engine/base/Callback.h"
#include "engine/base/Json.h"
#include "engine/base/Weak.h"

enum class TargetSystem { desktop = 2, android = 3, iPhone = 4, iPad = 5 };

// What the host application does for the game, `the<HostBridge>()`: logins, payments, pushes, the film, sharing.
// Callbacks run on the loop, in a later frame than the call, as often as the host likes, while their owner lives.
class HostBridge {
public:
    using Callbacks = std::map<std::string, Callback<const Json&>>;

    struct Call {
        std::string operation;  // on iOS with its module: "ZQViewController.skipBackup"
        Json arguments;         // on Android an array, on iOS an object
        Callbacks callbacks;    // a host may call them from any thread
    };

    struct Alert {
        std::string title, message;
        std::vector<std::string> buttons;
    };

    virtual ~HostBridge() = default;

    virtual TargetSystem system() const = 0;
    bool isDesktop() const { return system() == TargetSystem::desktop; }
    bool isAndroid() const { return system() == TargetSystem::android; }
    bool isIos() const { return system() == TargetSystem::iPhone || system() == TargetSystem::iPad; }

    // What the host answers at once, which may be nothing. No value: this host has no such operation.
    std::optional<Json> call(std::string operation, Json arguments = {});
    std::optional<Json> call(std::string operation, Json arguments, Owner, const Callbacks&);

    // The system's own dialog; `onButton` hears which button was pressed, counted from 0, or -1 for none.
    void alert(const Alert&, Owner = {}, Callback<int> onButton = {});
    virtual void openUrl(const std::string&) = 0;  // in the browser
    virtual void exit() = 0;                       // the program ends after this frame

private:
    virtual std::optional<Json> perform(const Call&) = 0;
    virtual void showAlert(const Alert&, Callback<int> onButton) = 0;
};

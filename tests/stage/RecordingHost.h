#pragma once

#include "engine/device/HostBridge.h"

// A host that notes what it is asked and answers as the test says: `stage.host()`. As a desktop it lacks every
// operation that has no answer here; as a phone it takes them all.
class RecordingHost final : public HostBridge {
public:
    TargetSystem target = TargetSystem::desktop;
    std::map<std::string, std::optional<Json>> answers;  // given at once, by operation; no value: absent

    std::vector<Call> calls;
    std::vector<Alert> alerts;
    std::vector<std::string> openedUrls;
    bool exited = false;

    std::vector<Json> argumentsOf(std::string_view operation) const;  // of each of its calls
    // Calls a callback of the operation's latest call; the game hears it in the next frame.
    void callBack(std::string_view operation, const std::string& callback, const Json& value = {}) const;
    void pressAlertButton(int button);  // of all alerts that are open

    TargetSystem system() const override { return target; }
    void openUrl(const std::string& url) override { openedUrls.push_back(url); }
    void exit() override { exited = true; }

private:
    std::optional<Json> perform(const Call&) override;
    void showAlert(const Alert&, Callback<int> onButton) override;

    std::vector<Callback<int>> openAlerts_;
};

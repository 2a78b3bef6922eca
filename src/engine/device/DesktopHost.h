#pragma once

#include "engine/device/HostBridge.h"

// A desktop has alerts, a browser and a way out, and none of the operations of a phone's host.
class DesktopHost final : public HostBridge {
public:
    TargetSystem system() const override { return TargetSystem::desktop; }
    void openUrl(const std::string&) override;  // web addresses only
    void exit() override;                       // as if the window were closed

private:
    std::optional<Json> perform(const Call&) override { return std::nullopt; }
    void showAlert(const Alert&, Callback<int> onButton) override;
};

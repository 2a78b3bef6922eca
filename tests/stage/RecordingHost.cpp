/*
 * Keeps every call and alert for the test to inspect. Answers come at once from a table, while
 * callbacks and alert buttons wait until the test sets them off.
 */
#include "stage/RecordingHost.h"

#include <algorithm>

std::vector<Json> RecordingHost::argumentsOf(std::string_view operation) const {
    std::vector<Json> all;
    for (const Call& call : calls)
        if (call.operation == operation) all.push_back(call.arguments);
    return all;
}

void RecordingHost::callBack(std::string_view operation, const std::string& callback, const Json& value) const {
    const auto latest = std::ranges::find(calls.rbegin(), calls.rend(), operation, &Call::operation);
    if (latest == calls.rend() || !latest->callbacks.contains(callback))
        throw std::runtime_error("no call of " + std::string(operation) + " with a callback \"" + callback + "\"");
    latest->callbacks.at(callback)(value);
}

std::optional<Json> RecordingHost::perform(const Call& call) {
    calls.push_back(call);
    // An entry without a value also counts, so a test can take an operation away from a phone.
    if (const auto answer = answers.find(call.operation); answer != answers.end()) return answer->second;
    return isDesktop() ? std::nullopt : std::optional(Json());
}

void RecordingHost::showAlert(const Alert& alert, Callback<int> onButton) {
    alerts.push_back(alert);
    openAlerts_.push_back(std::move(onButton));
}

void RecordingHost::pressAlertButton(int button) {
    // Emptied first, so that an alert opened by one of these handlers waits for the next press.
    for (const Callback<int>& onButton : std::exchange(openAlerts_, {})) onButton(button);
}

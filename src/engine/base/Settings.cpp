/*
 * Holds the settings in a map that is loaded once from a JSON file and written back whole by
 * flush() when something has changed.
 */
#include "engine/base/Settings.h"

#include "engine/base/Log.h"

Settings::Settings(Path file, Readers readers) : file_(std::move(file)), readers_(readers) {
    const auto text = readFile(file_);
    if (!text) return;
    const Json stored = Json::parse(*text);
    if (!stored.isObject()) logWarning(file_.filename().string() + " is damaged: starting without its values");
    for (const auto& [key, value] : stored.members()) values_[key] = value;
}

Json Settings::value(std::string_view key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? Json() : found->second;
}

void Settings::set(std::string_view key, const Json& value) {
    Json& stored = values_[std::string(key)];
    // Adds to earlier changes that aren't saved yet; setting an equal value causes no write.
    changed_ |= stored != value;
    stored = value;
}

bool Settings::flush() {
    if (!changed_) return true;
    std::vector<Json::Member> members;
    for (const auto& [key, value] : values_) members.push_back({key, value});
    const Status written = writeFile(file_, Json::object(members).dump(), readers_);
    if (!written && !failing_) logError("settings not saved: " + written.error());
    // After a failure `changed_` stays set, so the next flush() tries again, while `failing_`
    // silences repeated messages.
    changed_ = failing_ = !written;
    return !changed_;
}

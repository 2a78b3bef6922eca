/*
 * Reads tables and the server's own files on first use and keeps them parsed. Replaced texts take
 * precedence over the shipped ones, and the check list follows them.
 */
#include "server/Content.h"

#include "engine/base/Digest.h"

std::optional<std::string> Content::tableText(std::string_view listedName) const {
    if (const auto replaced = replaced_.find(listedName); replaced != replaced_.end()) return replaced->second;
    return served_.text(listedName);
}

Json Content::table(std::string_view name) const {
    if (const auto known = tables_.find(name); known != tables_.end()) return known->second;
    Json read;
    for (const auto& [listedName, digest] : checkList_.members()) {
        // "card_config" is found as "cardconfig". A name that matches nothing is remembered as
        // well, as an empty Json.
        std::string joined = listedName;
        std::erase(joined, '_');
        if (joined == name) read = *Json::read(tableText(listedName).value_or(""), listedName);
    }
    return tables_[std::string(name)] = read;
}

Json Content::own(std::string_view name) const {
    if (const auto known = own_.find(name); known != own_.end()) return known->second;
    const Json read = *readJsonFile(resources_ / "server" / (std::string(name) + ".json"));
    return own_[std::string(name)] = read;
}

void Content::replaceTable(const std::string& listedName, std::string text) {
    checkList_ = checkList_.with(listedName, md5Hex(text));
    replaced_[listedName] = std::move(text);
    // The parsed tables go by names without underscores, not by listed names, so all are dropped.
    tables_.clear();
}

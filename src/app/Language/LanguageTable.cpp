/*
 * Reads the JSON files of one language from each search root and merges them into one map.
 * Problems are collected as texts instead of being thrown, and lookups then work on the merged
 * map, noting the keys that had no text.
 */
#include "app/Language/LanguageTable.h"

#include "engine/base/Log.h"

namespace {

using Texts = std::map<std::string, Json, std::less<>>;

// The set sorts the paths, so files are read in the same order whatever order the folder lists
// them in.
std::set<Path> textFiles(const Path& folder) {
    std::set<Path> files;
    std::error_code noSuchFolder;
    // With the error code passed, a folder that can't be opened gives an empty loop instead of an
    // exception; a root without texts is normal.
    for (const auto& entry : std::filesystem::directory_iterator(folder, noSuchFolder))
        if (entry.path().extension() == ".json") files.insert(entry.path());
    return files;
}

Texts textsIn(const Path& folder, std::vector<std::string>& faults) {
    Texts texts;
    for (const Path& file : textFiles(folder)) {
        const Result<Json> read = readJsonFile(file);
        if (!read) {
            faults.push_back(read.error());
            continue;
        }
        // emplace keeps the value that came first: if a.json and b.json both give a key, the text
        // of a.json stays and the place in b.json is noted as a fault.
        for (const auto& [key, value] : read->members())
            if (const auto [entry, isNew] = texts.emplace(key, value); !isNew)
                faults.push_back(value.where() + ": this key is also given at " + entry->second.where());
    }
    return texts;
}

}  // namespace

// A fault must not stop the game: it would never again get as far as the update that mends it.
LanguageTable::LanguageTable(const Files& files, std::string_view language) {
    // merge takes over only keys that are not yet in the map, so the order of the roots decides
    // which text wins. Such overlaps between roots are intended and make no fault.
    for (const Path& root : files.searchPath()) values_.merge(textsIn(root / "texts" / language, faults_));
}

Json LanguageTable::operator[](std::string_view key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? Json() : found->second;
}

std::string LanguageTable::text(std::string_view key) {
    const Json value = (*this)[key];
    // The insertion succeeds only the first time a key is missed, which keeps a text asked for in
    // every frame from flooding the log.
    if (!value.exists() && missed_.emplace(key).second) logWarning("no text for the key " + std::string(key));
    return value.toText(key);
}

Json LanguageTable::all() const {
    std::vector<Json::Member> members;
    for (const auto& [key, value] : values_) members.push_back({key, value});
    return Json::object(members);
}

#include "app/Language/LanguageTable.h"

#include "engine/base/Log.h"

namespace {

std::set<std::string> textFiles(const Files& files, const Path& folder) {
    std::set<std::string> names;
    for (const Path& root : files.searchPath()) {
        std::error_code noSuchFolder;
        for (const auto& entry : std::filesystem::directory_iterator(root / folder, noSuchFolder))
            if (entry.path().extension() == ".json") names.insert((folder / entry.path().filename()).generic_string());
    }
    return names;
}

}  // namespace

LanguageTable::LanguageTable(const Files& files, std::string_view language) {
    for (const std::string& name : textFiles(files, Path("texts") / language)) {
        const Json texts = *files.readJson(name);
        for (const auto& [key, value] : texts.members()) {
            const auto [entry, isNew] = values_.emplace(key, value);
            if (!isNew) value.fail("this key is also given at " + entry->second.where());
        }
    }
}

Json LanguageTable::operator[](std::string_view key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? Json() : found->second;
}

std::string LanguageTable::text(std::string_view key) {
    const Json value = (*this)[key];
    if (!value.exists() && missed_.emplace(key).second) logWarning("no text for the key " + std::string(key));
    return value.toText(key);
}

Json LanguageTable::all() const {
    std::vector<Json::Member> members;
    for (const auto& [key, value] : values_) members.push_back({key, value});
    return Json::object(members);
}

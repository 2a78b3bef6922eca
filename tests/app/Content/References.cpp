/*
 * Finds values in the configuration tables that name something which does not exist. addRules
 * sorts each member into a path rule or, when its key starts with a dollar sign, a named list of
 * targets. faults walks the path of each rule through the tables and tests what it finds with
 * leadsTo, which tries the alternatives one by one in leadsToOne. Names are looked up only during
 * that check, so a rule may use a name that is added later.
 */
#include "app/Content/References.h"

#include <fnmatch.h>

#include <algorithm>
#include <span>

#include "app/Data/Dict/ConfigFunc.h"
#include "app/Language/Language.h"
#include "engine/base/Files.h"
#include "engine/base/Services.h"

namespace {

using Words = std::vector<std::string>;

// The result has at least one word, even for an empty text, which is why callers take front()
// without a check.
Words split(const std::string& text, std::string_view separator) {
    Words words;
    for (size_t from = 0, to = 0; to != text.npos; from = to + separator.size()) {
        to = text.find(separator, from);
        words.push_back(text.substr(from, to - from));
    }
    return words;
}

struct Found {
    std::string value;
    Json place;
};

// A step of * enters the items, # reports the keys themselves, and other steps are patterns for
// keys: 5_* enters 5_card but not 15_card.
void collect(const Json& node, std::span<const std::string> path, std::vector<Found>& found) {
    if (!node.exists()) return;
    if (path.empty()) return found.push_back({node.toText(node.empty() ? "" : node.dump()), node});
    const std::string& step = path.front();
    if (step == "*") {
        for (const Json& item : node.items()) collect(item, path.subspan(1), found);
        return;
    }
    for (const auto& [key, member] : node.members()) {
        if (step == "#") found.push_back({key, member});
        if (fnmatch(step.c_str(), key.c_str(), 0) == 0) collect(member, path.subspan(1), found);
    }
}

std::vector<Found> valuesAt(const std::string& path) {
    const Words steps = split(path, "/");
    std::vector<Found> found;
    collect(the<ConfigFunc>().getConfig(steps.front()), std::span(steps).subspan(1), found);
    return found;
}

// Puts the whole value for %s and the part before its first underscore for %k, so %k/%s turns
// 5_card into 5/5_card. Each search resumes behind the inserted text, or a value that holds the
// field itself would be replaced without end.
std::string filled(std::string pattern, const std::string& value) {
    const std::pair<std::string, std::string> fields[] = {{"%s", value}, {"%k", split(value, "_").front()}};
    for (const auto& [field, text] : fields)
        for (size_t at = 0; (at = pattern.find(field, at)) != pattern.npos; at += text.size())
            pattern.replace(at, field.size(), text);
    return pattern;
}

}  // namespace

void References::addRules(const Json& rules) {
    for (const auto& [key, targets] : rules.members()) {
        if (key.starts_with('$')) {
            if (!named_.emplace(key, targets.needText()).second) targets.fail("this name is given twice");
            continue;
        }
        // Each target of an array becomes its own rule, so the value must satisfy all of them,
        // while " | " inside one text asks for just one.
        for (const Json& target : targets.isArray() ? targets.items() : std::vector{targets})
            rules_.push_back({key, target});
    }
}

std::vector<std::string> References::faults() const {
    std::vector<std::string> faults;
    for (const auto& [path, targets] : rules_) {
        const std::vector<Found> found = valuesAt(path);
        if (found.empty()) faults.push_back(path + ": no table has such a value");
        for (const auto& [value, place] : found)
            if (!value.empty() && value != "none" && !leadsTo(value, targets.needText()))
                faults.push_back(place.where() + ": \"" + value + "\" leads to no " + targets.needText());
    }
    return faults;
}

bool References::leadsTo(const std::string& value, const std::string& targets) const {
    return std::ranges::any_of(split(targets, " | "), [&](const std::string& one) { return leadsToOne(value, one); });
}

bool References::leadsToOne(const std::string& value, const std::string& target) const {
    const Words words = split(target, " ");
    const std::string& kind = words.front();
    if (kind == "word") return std::find(words.begin() + 1, words.end(), value) != words.end();
    // The ending is cut off before the rest is tested: for "$hero + _patch" the value 5_card_patch
    // must lead to $hero as 5_card.
    if (words.size() == 3 && words[1] == "+")
        return value.ends_with(words[2]) && leadsToOne(value.substr(0, value.size() - words[2].size()), kind);
    const std::string name = words.size() > 1 ? filled(words[1], value) : value;
    if (kind == "file") return the<Files>().exists(name);
    if (kind == "text") return Language::getLanTable(name).exists();
    if (const auto named = named_.find(kind); named != named_.end()) return leadsTo(name, named->second);
    return the<ConfigFunc>().getConfig(kind)[name].exists();
}

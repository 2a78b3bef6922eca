/*
 * Loads the texts of a language, and converts a table to one flat object and back. flatten walks
 * down the table and writes its way into each key; Branch takes such keys apart again and grows
 * the tree from them in whatever order they come. Both directions rely on the same two markers, so
 * these can't change without making existing flat files unreadable.
 */
#include "tools/content/texts/Converter.h"

#include <algorithm>
#include <map>

#include "app/Language/LanguageTable.h"

namespace {

const std::string mapMarker = "_zxc_", listMarker = "_qwer_";
// A larger count in a key doesn't size a list, so a mistyped number can't claim memory for
// millions of entries.
constexpr int64_t longestList = 10'000;

bool holdsValues(const Json& value) {
    return value.isArray() || value.isObject();
}

// Every step into a list or an object ends in a marker, and a plain value adds just its key.
// {"Posts": ["a", "b"]} gives "Posts_zxc_1_2_qwer_" and "Posts_zxc_2_2_qwer_". An empty list or
// object leaves no key at all.
void flatten(const Json& value, const std::string& path, std::vector<Json::Member>& flat) {
    if (!holdsValues(value)) return flat.push_back({path, value});
    for (const auto& [key, member] : value.members())
        flatten(member, path + key + (holdsValues(member) ? mapMarker : ""), flat);
    if (!value.isArray()) return;
    for (size_t i = 0; i < value.size(); ++i)
        flatten(value[i], path + std::to_string(i + 1) + "_" + std::to_string(value.size()) + listMarker, flat);
}

// A table while it is being rebuilt.
struct Branch {
    Json leaf = "";
    std::vector<Branch> list;
    std::map<std::string, Branch> map;

    void put(const std::string& path, const Json& value) {
        // The marker that comes first decides the step; they are equal only when neither is found,
        // and then the path is a plain key. "Posts_zxc_2_5_qwer_" goes to "Posts" in the map, then
        // to entry "2_5", where the rest is empty and the value becomes the leaf.
        const size_t inMap = path.find(mapMarker), inList = path.find(listMarker);
        if (path.empty())
            leaf = value;
        else if (inMap == inList)
            map[path].leaf = value;
        else if (inMap < inList)
            map[path.substr(0, inMap)].put(path.substr(inMap + mapMarker.size()), value);
        else
            entry(path.substr(0, inList), value).put(path.substr(inList + listMarker.size()), value);
    }

    // `place` is "3_7" for the third of seven.
    Branch& entry(const std::string& place, const Json& value) {
        const size_t underscore = place.find('_');
        const int64_t number = Json(place.substr(0, underscore)).toInt();
        const int64_t count = underscore == place.npos ? 0 : Json(place.substr(underscore + 1)).toInt();
        // The first key to arrive sizes the list, and the counts in later keys are not compared
        // with it. Entries that no key fills keep their empty leaf.
        if (list.empty() && count > 0 && count <= longestList) list.resize(count);
        if (number < 1 || number > std::ssize(list)) value.fail("\"" + place + "\" is no place in its list");
        return list[number - 1];
    }

    // A list goes before a map, and a map before the leaf.
    Json toJson() const {
        std::vector<Json> items;
        for (const Branch& item : list) items.push_back(item.toJson());
        std::vector<Json::Member> members;
        for (const auto& [key, member] : map) members.push_back({key, member.toJson()});
        if (!items.empty()) return Json::array(items);
        return members.empty() ? leaf : Json::object(members);
    }
};

// Numbers by their value, then all other keys by their text.
std::pair<int64_t, std::string> rankOf(const Json::Member& member) {
    // A key that is no number ranks as the largest one and so comes after the numbers. "9" stands
    // before "10", which sorting by text would turn round.
    return {Json(member.key).toInt(INT64_MAX), member.key};
}

// The last entry gets a comma as well, so whatever reads these files must accept one before a
// closing bracket.
std::string written(const Json& value, const std::string& indent) {
    if (!holdsValues(value)) return value.dump();
    const std::string inner = indent + "    ";
    std::string lines;
    if (value.isArray()) {
        for (const Json& item : value.items()) lines += inner + written(item, inner) + ",\n";
        return "[\n" + lines + indent + "]";
    }
    std::vector<Json::Member> members = value.members();
    std::ranges::sort(members, {}, rankOf);
    for (const auto& [key, member] : members) lines += inner + Json(key).dump() + ": " + written(member, inner) + ",\n";
    return "{\n" + lines + indent + "}";
}

}  // namespace

Json textsOf(const Path& content, std::string_view language) {
    Files files(content);
    files.addSearchPath(content);
    const LanguageTable table(files, language);
    // Only the first fault is reported, and before the check for emptiness, so that a faulty file
    // isn't taken for a missing language.
    if (!table.faults().empty()) throw DataError(table.faults().front());
    const Json texts = table.all();
    if (texts.empty()) throw DataError("there are no texts of the language \"" + std::string(language) + "\"");
    return texts;
}

Json flattenTexts(const Json& table) {
    std::vector<Json::Member> flat;
    flatten(table, "", flat);
    return Json::object(flat);
}

Json rebuildTexts(const Json& flat) {
    // With the leaf as an object, no keys at all give an empty table instead of an empty text.
    Branch root{.leaf = Json::object()};
    for (const auto& [path, value] : flat.members()) root.put(path, value);
    return root.toJson();
}

std::string textsFile(const Json& table) {
    return written(table, "") + "\n";
}

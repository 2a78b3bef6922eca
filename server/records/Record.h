#pragma once

#include <map>
#include <set>
#include <tuple>
#include <vector>

#include "engine/base/Json.h"

// Makes a struct a record: `toJson` and `fromJson` then carry the listed members under their own names. Members may
// be numbers, texts, Json, records, and vectors, sets, maps by text and `Rows` of those. One that was ever saved stays:
// see "Traps" in docs/features.md.
#define RECORD(...)                                              \
    static constexpr std::string_view fieldNames = #__VA_ARGS__; \
    auto fields() {                                              \
        return std::tie(__VA_ARGS__);                            \
    }                                                            \
    auto fields() const {                                        \
        return std::tie(__VA_ARGS__);                            \
    }

using Amounts = std::map<std::string, int64_t, std::less<>>;

// 0 when it isn't there.
inline int64_t amountIn(const Amounts& amounts, std::string_view key) {
    const auto found = amounts.find(key);
    return found == amounts.end() ? 0 : found->second;
}

template <class T>
concept Record = requires {
    T::fieldNames;
};

template <class T>
concept MapByText = requires {
    typename T::mapped_type;
};

// The names in a record's `fieldNames`, one after the other.
inline std::string_view nextFieldName(std::string_view& names) {
    const std::string_view name = names.substr(0, names.find(','));
    names.remove_prefix(std::min(names.size(), name.size() + 2));
    return name;
}

void eachField(auto& record, auto visit) {
    std::string_view names = record.fieldNames;
    std::apply([&](auto&... field) { (visit(nextFieldName(names), field), ...); }, record.fields());
}

template <Record T>
void eachFieldOfBoth(const T& a, const T& b, auto visit) {
    std::string_view names = a.fieldNames;
    const auto withB = [&](const auto&... mine) {
        std::apply([&](const auto&... its) { (visit(nextFieldName(names), mine, its), ...); }, b.fields());
    };
    std::apply(withB, a.fields());
}

template <class T>
Json toJson(const T& value) {
    std::vector<Json::Member> members;
    const auto addMember = [&](std::string_view key, const auto& member) {
        members.push_back({std::string(key), toJson(member)});
    };
    if constexpr (Record<T>) {
        eachField(value, addMember);
        return Json::object(members);
    } else if constexpr (MapByText<T>) {
        for (const auto& [key, member] : value) addMember(key, member);
        return Json::object(members);
    } else if constexpr (std::convertible_to<T, Json>) {
        return value;
    } else {
        std::vector<Json> items;
        for (const auto& item : value) items.push_back(toJson(item));
        return Json::array(items);
    }
}

// Whether both would be saved the same.
template <class T>
bool alike(const T& a, const T& b) {
    if constexpr (Record<T>) {
        const auto likeFieldsOfB = [&](const auto&... mine) {
            return std::apply([&](const auto&... its) { return (alike(mine, its) && ...); }, b.fields());
        };
        return std::apply(likeFieldsOfB, a.fields());
    } else if constexpr (std::convertible_to<T, Json>) {
        return a == b;
    } else if constexpr (requires { a.eachDifference(b, [](auto&&...) {}); }) {
        bool same = a.size() == b.size();
        a.eachDifference(b, [&](const auto&, const auto* mine, const auto* its) {
            same = same && mine && its && alike(*mine, *its);
        });
        return same;
    } else if constexpr (requires { a.second; }) {
        return a.first == b.first && alike(a.second, b.second);
    } else {
        return std::equal(a.begin(), a.end(), b.begin(), b.end(), alike<typename T::value_type>);
    }
}

// What `json` lacks keeps its value, so that a file saved before a member was added still reads.
template <class T>
void fromJson(const Json& json, T& value) {
    if (!json.exists()) return;
    if constexpr (Record<T>) {
        eachField(value, [&](std::string_view key, auto& field) { fromJson(json[key], field); });
    } else if constexpr (MapByText<T>) {
        for (const auto& [key, member] : json.members()) fromJson(member, value[key]);
    } else if constexpr (std::same_as<T, Json>) {
        value = json;
    } else if constexpr (std::same_as<T, std::string>) {
        value = json.toText();
    } else if constexpr (std::same_as<T, bool>) {
        value = json.toBool();
    } else if constexpr (std::integral<T>) {
        value = T(json.toInt());
    } else if constexpr (std::floating_point<T>) {
        value = T(json.toReal());
    } else {
        value.clear();
        for (const Json& item : json.items()) {
            typename T::value_type read{};
            fromJson(item, read);
            value.insert(value.end(), std::move(read));
        }
    }
}

// An id for `Rows` whose entries are counted: they stand in the order of their numbers.
std::string numberId(int64_t number);

// Whether `read`, which was made of `saved`, lacks nothing of it. It may have more: members that were added since.
bool holdsAllOf(const Json& read, const Json& saved);

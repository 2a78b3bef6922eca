#pragma once

#include <concepts>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"

// What the data classes are written with. A data class is a plain, copyable struct whose members end in an underscore
// and start at their defaults. Its constructor copies what it needs of its configuration row, `update` merges a server
// record and ends by recomputing what is derived, and a preview is a changed copy:
//
//     Weapon::Weapon(std::string_view wid) : wid_(wid) {
//         const Json row = needRow(the<DICT>().getBaseEquipByEid(wid), "weaponconfig", wid);
//         configure(orname_, row["name"]);
//     }
//     Weapon& Weapon::update(const Json& record) {
//         take(refinelv_, record["refine_system"]["lv"]);
//         name_ = withPlus(orname_, refinelv_);
//         return *this;
//     }
//
// A field is a bool, a number, a text, a Json, a struct with `update(const Json&)`, or an optional, a vector or a map
// by text of these. Numbers may arrive as text. A vector or map is replaced whole.

namespace Fields {

enum class Misfit { isSkipped, isAnError };

void read(bool&, const Json&, Misfit);
void read(int&, const Json&, Misfit);
void read(int64_t&, const Json&, Misfit);
void read(double&, const Json&, Misfit);
void read(std::string&, const Json&, Misfit);
void read(Json&, const Json&, Misfit);
bool holdsValues(const Json&, Misfit);

template <class T>
requires requires(T record, Json value) {
    record.update(value);
}
void read(T& field, const Json& value, Misfit) {
    if (value.exists()) field.update(value);
}

template <class T>
void read(std::optional<T>&, const Json&, Misfit);
template <class T, class Order>
void read(std::map<std::string, T, Order>&, const Json&, Misfit);

template <class T>
void read(std::vector<T>& field, const Json& value, Misfit misfit) {
    if (!holdsValues(value, misfit)) return;
    field.clear();
    field.reserve(value.size());
    for (const Json& item : value.items()) read(field.emplace_back(), item, misfit);
}

template <class T, class Order>
void read(std::map<std::string, T, Order>& field, const Json& value, Misfit misfit) {
    if (!holdsValues(value, misfit)) return;
    field.clear();
    value.eachMember([&](std::string_view key, const Json& item) { read(field[std::string(key)], item, misfit); });
}

template <class T>
void read(std::optional<T>& field, const Json& value, Misfit misfit) {
    if (value.exists()) read(field ? *field : field.emplace(), value, misfit);
}

}  // namespace Fields

// Takes a value of a server record when it is there and of the field's kind; otherwise the field stays as it is.
template <class T>
void take(T& field, const Json& value) {
    Fields::read(field, value, Fields::Misfit::isSkipped);
}

// The value as a new field: `taken<std::vector<std::string>>(record["owned_shaper"])` is empty when there is none.
template <class T>
T taken(const Json& value, T otherwise = {}) {
    take(otherwise, value);
    return otherwise;
}

// Takes a value of a configuration row when it is there. One of the wrong kind throws a DataError with its place.
template <class T>
void configure(T& field, const Json& value) {
    Fields::read(field, value, Fields::Misfit::isAnError);
}

// The row that a getter answered; throws a DataError that names the table and the id when there is none.
Json needRow(const Json& row, std::string_view table, std::string_view id);

// "Sky Piercer+3", and the bare name for 0.
std::string withPlus(std::string_view name, int64_t number);

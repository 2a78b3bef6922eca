/*
 * Reads JSON values into typed fields, with one overload for each basic kind; the templates in the
 * header build lists, maps and optionals from these. Each overload checks the kind first and
 * leaves the field alone when the value does not fit. `Misfit` decides whether a wrong kind is
 * passed over or thrown as an error.
 */
#include "app/Data/Module/Fields.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Fields {
namespace {

// An absent value is never an error, even under `isAnError`: the field just keeps its default.
bool fits(bool isOfKind, std::string_view kind, const Json& value, Misfit misfit) {
    if (!isOfKind && value.exists() && misfit == Misfit::isAnError)
        value.fail(value.dump() + " is not " + std::string(kind));
    return isOfKind;
}

bool holdsNumber(const Json& value, Misfit misfit) {
    // NAN is the fallback for text that does not parse, so "12" passes as a number and "abc" does
    // not.
    const bool numeric = value.isNumber() || (value.isText() && !std::isnan(value.toReal(NAN)));
    return fits(numeric, "a number", value, misfit);
}

}  // namespace

bool holdsValues(const Json& value, Misfit misfit) {
    return fits(value.isArray() || value.isObject(), "a list or a map", value, misfit);
}

void read(bool& field, const Json& value, Misfit misfit) {
    // Servers also write their flags as 0 and 1.
    if (misfit == Misfit::isSkipped || fits(value.isBool(), "true or false", value, misfit))
        field = value.toBool(field);
}

void read(int& field, const Json& value, Misfit misfit) {
    using Limits = std::numeric_limits<int>;
    // Read in 64 bits and clamped, so 3000000000 becomes 2147483647 instead of wrapping.
    if (holdsNumber(value, misfit)) field = int(std::clamp<int64_t>(value.toInt(field), Limits::min(), Limits::max()));
}

void read(int64_t& field, const Json& value, Misfit misfit) {
    if (holdsNumber(value, misfit)) field = value.toInt(field);
}

void read(double& field, const Json& value, Misfit misfit) {
    if (holdsNumber(value, misfit)) field = value.toReal();
}

void read(std::string& field, const Json& value, Misfit misfit) {
    if (fits(value.isText() || value.isNumber(), "a text", value, misfit)) field = value.toText();
}

void read(Json& field, const Json& value, Misfit) {
    field = value.orElse(field);
}

}  // namespace Fields

Json needRow(const Json& row, std::string_view table, std::string_view id) {
    if (!row.exists()) throw DataError(std::string(table) + " has no row \"" + std::string(id) + "\"");
    return row;
}

std::string withPlus(std::string_view name, int64_t number) {
    return std::string(name) + (number > 0 ? "+" + std::to_string(number) : "");
}

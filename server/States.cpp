/*
 * Keeps states by key behind untyped pointers, with a table of functions for each key that know
 * the type. Types enrol as the program starts; saving, reading and comparing then look the
 * functions up. Comparing and writing changes go through `eachUnshared`, which passes over states
 * that two copies still share.
 */
#include "server/States.h"

#include <algorithm>
#include <stdexcept>

std::map<std::string_view, States::Kind>& States::kinds() {
    // Made at the first call, because types enrol while the statics of other files are still being
    // set up, in no fixed order.
    static std::map<std::string_view, Kind> all;
    return all;
}

std::string_view States::enrol(std::string_view key, Kind kind) {
    // A slash ends the key in a row's name, so no key may contain one.
    if (key.empty() || key.find('/') != key.npos)
        throw std::logic_error("no state can be saved as \"" + std::string(key) + '"');
    if (!kinds().emplace(key, kind).second) throw std::logic_error("two states are saved as " + std::string(key));
    return key;
}

void States::eachUnshared(const States& other, const std::function<void(const Kind&)>& visit) const {
    for (const auto& [key, held] : held_)
        if (const auto its = other.held_.find(key); its == other.held_.end() || its->second != held)
            visit(kinds().at(key));
    // One that only `other` holds is compared with an untouched state.
    for (const auto& [key, held] : other.held_)
        if (!held_.contains(key)) visit(kinds().at(key));
}

bool States::hasStatesLike(const States& other) const {
    bool alike = true;
    eachUnshared(other, [&](const Kind& kind) { alike = alike && kind.same(*this, other); });
    return alike;
}

Json States::savedStates() const {
    std::vector<Json::Member> members;
    for (const auto& [key, held] : held_) members.push_back({std::string(key), kinds().at(key).toJson(*this)});
    return Json::object(members);
}

void States::readStates(const Json& saved) {
    for (const auto& [key, kind] : kinds())
        if (saved[key].exists()) kind.fromJson(*this, saved[key]);
}

void States::writeChangedStates(const States& before, const RowWriter& write) const {
    eachUnshared(before, [&](const Kind& kind) { kind.writeChanges(*this, before, write); });
}

bool States::readStateRow(std::string_view name, const Json& saved) {
    // "arena/wins" gives the key "arena" and the entry "wins"; without a slash the entry is empty.
    const size_t end = std::min(name.find('/'), name.size());
    const auto kind = kinds().find(name.substr(0, end));
    return kind != kinds().end() && kind->second.readRow(*this, name.substr(std::min(end + 1, name.size())), saved);
}

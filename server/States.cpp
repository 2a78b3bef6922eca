#include "server/States.h"

#include <algorithm>
#include <stdexcept>

std::map<std::string_view, States::Kind>& States::kinds() {
    static std::map<std::string_view, Kind> all;
    return all;
}

std::string_view States::enrol(std::string_view key, Kind kind) {
    if (!kinds().emplace(key, kind).second) throw std::logic_error("two states are saved as " + std::string(key));
    return key;
}

bool States::hasStatesLike(const States& other) const {
    return std::ranges::all_of(kinds(), [&](const auto& kind) { return kind.second.same(*this, other); });
}

Json States::savedStates() const {
    std::vector<Json::Member> members;
    for (const auto& [key, held] : held_) members.push_back({std::string(key), kinds().at(key).write(held)});
    return Json::object(members);
}

void States::readStates(const Json& saved) {
    for (const auto& [key, kind] : kinds())
        if (saved[key].exists()) held_[key] = kind.read(saved[key]);
}

#pragma once

#include <algorithm>
#include <array>
#include <string>

#include "engine/base/Json.h"

// The battle records of another player's team, in the order of the slots. An empty place holds nothing.
using BattleTeam = std::array<Json, 9>;

// A formation of nine slots, counted from 1: the top row first, each row from the rear to the front. A slot holds an
// owned hero's unique id, "leader", or nothing. Servers write it as {"pos_1": "13_card", "pos_2": "", ...}.
class Deck {
public:
    using value_type = std::string;

    static constexpr int slots = 9;
    static constexpr std::string_view leader = "leader";

    static std::string keyOf(int slot) { return "pos_" + std::to_string(slot); }

    static Deck of(const Json& written) {
        Deck deck;
        for (int slot = 1; slot <= slots; ++slot) deck[slot] = written[keyOf(slot)].toText();
        return deck;
    }
    Json toJson() const {
        std::vector<Json::Member> written;
        for (int slot = 1; slot <= slots; ++slot) written.push_back({keyOf(slot), (*this)[slot]});
        return Json::object(written);
    }

    // Another player's team as it faces the player's: the first is the record that stands where a wave has slot 1.
    static BattleTeam mirrored(const Json& team) {
        BattleTeam records;
        for (int i = 0; i < slots; ++i)
            if (const Json record = team[keyOf(i - i % 3 + 3 - i % 3)]; !record.empty()) records[i] = record;
        return records;
    }
    // The same at the player's side.
    static BattleTeam allied(const Json& team) {
        BattleTeam records;
        for (int i = 0; i < slots; ++i)
            if (const Json record = team[keyOf(i + 1)]; !record.empty()) records[i] = record;
        return records;
    }

    std::string& operator[](int slot) { return units_.at(slot - 1); }
    const std::string& operator[](int slot) const { return units_.at(slot - 1); }
    bool contains(std::string_view unit) const { return std::ranges::count(units_, unit) > 0; }
    bool empty() const { return *this == Deck{}; }
    auto begin() const { return units_.begin(); }
    auto end() const { return units_.end(); }
    bool operator==(const Deck&) const = default;

private:
    std::array<std::string, slots> units_;
};

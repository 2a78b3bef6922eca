#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"

// A god whose skill goes into battle.
struct DeckGod {
    // From a leader record's "godlv": [{"3_god": {"lv": 1, "star": 2}}], or with the bare level for the value.
    static std::vector<DeckGod> listOf(const Json& godlv) {
        std::vector<DeckGod> gods;
        for (const Json& entry : godlv.items()) {
            if (!entry.isObject() || entry.empty()) continue;
            const auto [id, god] = entry.members().front();
            gods.push_back({id, int(god["lv"].orElse(god).toInt(1)), int(god["star"].toInt(1))});
        }
        return gods;
    }

    std::string god_id;
    int lv = 1;
    int star = 1;

    bool operator==(const DeckGod&) const = default;
};

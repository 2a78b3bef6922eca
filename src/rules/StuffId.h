#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"

// The name of anything that can be owned, paid or won: "31_card", "5_item", "gold". In award maps it may end in
// "_patch" for shards of a hero or weapon, or in "_message" for a hero's tokens.
struct StuffId {
    explicit StuffId(std::string_view key);

    // All that follows the first underscore, or the whole id: "item" of "5_item", "card_patch" of "19_card_patch".
    static std::string_view typeWordOf(std::string_view id);
    std::string_view typeWord() const { return typeWordOf(bare); }
    bool isCard() const { return typeWord() == "card"; }  // a hero, its shards or its tokens

    std::string bare;  // without "_patch" and "_message"
    bool isPatch = false;
    bool isMessage = false;
};

// One entry of an award map or of a cost.
struct StuffCount {
    std::string id;  // as it is written there, with its ending
    int64_t num = 0;

    bool operator==(const StuffCount&) const = default;
};

// The entries of {"gold": 500, "19_card_patch": "5"} in their order. Whatever is no map has none.
std::vector<StuffCount> readAwardMap(const Json&);

namespace ImgGet {

// The picture of a stuff id or of a picture word such as "guildexp"; empty when its kind has none. The file may be
// missing.
std::string getStuffImg(std::string_view stuffId);

}  // namespace ImgGet

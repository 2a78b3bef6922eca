/*
 * Splits stuff ids into their parts and finds pictures for them. A StuffId cuts its markers out
 * once, when it is built, and its type word is then read from what is left. getStuffImg works on
 * the raw text instead and shares only typeWordOf with it. It tries one kind after another, and
 * the first match decides.
 */
#include "rules/StuffId.h"

#include <algorithm>

#include "engine/base/Format.h"

namespace {

struct PicturePath {
    std::string_view word;
    std::string_view pattern;  // "%s" takes the id
};

constexpr std::string_view itemPicture = "IMGUI/Stuff/Item/%s.png";
constexpr std::string_view godWeaponPicture = "IMGUI/Stuff/LeaderGodWeapon/%s.png";
constexpr std::string_view guildTokenPicture = "IMGUI/Stuff/Item/guildTokenBig.png";

constexpr std::string_view itemWords[] = {"item", "ore", "box", "boxpic", "gem", "ititle", "fashion", "gitem"};

// Their pictures lie among the items', named after the word.
constexpr std::string_view resourceWords[] = {
    "gold",         "coin",     "food",       "email",      "statima",    "soul",       "ticket",
    "taskToken",    "pvpToken", "featsToken", "chaosToken", "smashToken", "gachaToken", "luckyToken",
    "lotteryToken", "wood",     "stone",      "iron",       "herb",
};

// Searched last, by exact word. Rows without "%s" name one picture for whatever id carries their
// word.
constexpr PicturePath imgArr[] = {
    {"card", "IMGUI/Card/Body/%s.png"},
    {"weapon", "IMGUI/Stuff/Equip/%s.png"},
    {"treasure", "IMGUI/Stuff/Fashion/%s.png"},
    {"star", "IMGUI/Stuff/Star/%s.png"},
    {"skill", "IMGUI/Stuff/Skill/%s.png"},
    {"StarStamina", "IMGUI/Stuff/Item/starStamina.png"},
    {"generalToken", "IMGUI/Stuff/Item/KGTokenBig.png"},
    {"guildToken", guildTokenPicture},
    {"guildexp", guildTokenPicture},
    {"tripodexp", guildTokenPicture},
    {"goldstamp", "IMGUI/MainCityRes/LaborUnionRes/MoneyTreeRes/UNMoney.png"},
    {"leaderexp", "IMGUI/Stuff/Item/leaderExp.png"},
    {"harem", "IMGUI/Stuff/HaremBit/bitHead1.png"},
};

// Takes the word out of the id, with the underscore before it, and tells whether it was there. It goes through the id
// once: strangers send long ones.
bool cutWord(std::string& id, std::string_view word) {
    std::string rest;
    size_t from = 0;
    for (size_t at; (at = id.find(word, from)) != id.npos; from = at + word.size()) {
        rest.append(id, from, at - from);
        // The underscore was just appended to rest, so it is taken off again: "19_card_patch"
        // gives "19_card_" and then "19_card". Without at > from, a word at the very start or
        // right after another would look at a character that is not in the piece just copied.
        if (at > from && id[at - 1] == '_') rest.pop_back();
    }
    // from moves only past a found word, so 0 means there was none and id stays untouched.
    if (from == 0) return false;
    id = rest.append(id, from);
    return true;
}

}  // namespace

// Members are set in the order of their declaration, so bare must stay declared before the two
// flags: their initialisers cut the words out of it.
StuffId::StuffId(std::string_view key)
    : bare(key), isPatch(cutWord(bare, "patch")), isMessage(cutWord(bare, "message")) {}

std::string_view StuffId::typeWordOf(std::string_view id) {
    const size_t underscore = id.find('_');
    return underscore == id.npos ? id : id.substr(underscore + 1);
}

std::vector<StuffCount> readAwardMap(const Json& map) {
    std::vector<StuffCount> entries;
    map.eachMember([&](std::string_view id, const Json& count) {
        entries.push_back({std::string(id), count.toInt()});
    });
    return entries;
}

std::string ImgGet::getStuffImg(std::string_view stuffId) {
    // Matches anywhere in the id and comes before the other rules; the whole id goes into the
    // path, with no ending cut off.
    if (stuffId.find("lgweapon") != stuffId.npos) return formatText(godWeaponPicture, stuffId);
    // Without "_patch" find gives npos and substr keeps the whole id. "19_card_patch" becomes
    // "19_card", so shards show the picture of their hero.
    const std::string_view id = stuffId.substr(0, stuffId.find("_patch"));
    const std::string_view word = StuffId::typeWordOf(id);
    if (std::ranges::count(itemWords, word)) return formatText(itemPicture, id);
    // The word alone names the file here, where the items above use the full id: "5_item" leads to
    // 5_item.png, "gold" to gold.png.
    if (std::ranges::count(resourceWords, word)) return formatText(itemPicture, word);
    const PicturePath* path = std::ranges::find(imgArr, word, &PicturePath::word);
    return path == std::end(imgArr) ? "" : formatText(path->pattern, id);
}

/*
 * Builds a wave from one step of a start reply, and lists the ids of the figures in it. monsterOf
 * looks monsters up in the mode's table, for the formation and the reinforcements alike, and gives
 * nothing where the row has no cid.
 */
#include "app/Data/Campaign/Wave.h"

#include "app/Data/Campaign/Deck.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Rules/HFunc.h"

namespace {

// From [monster id, drop].
std::optional<WaveMonster> monsterOf(const Json& pair, DungeonType table) {
    const Json row = DungeonData::getMonsterCfgById(pair[0].toText(), table);
    const std::string cid = row["cid"].toText();
    if (cid.empty()) return std::nullopt;
    return WaveMonster{.cid = cid, .cfg = row, .monDrop = pair[1]};
}

// Both enumerations have the values 1 and 2 beside "none".
template <class Kind>
Kind kindOf(const Json& number) {
    // Any other number becomes `none`, so the cast can't make a value that the enumeration lacks.
    return number.toInt() == 1 || number.toInt() == 2 ? Kind(number.toInt()) : Kind::none;
}

}  // namespace

Wave Wave::of(const Json& step, DungeonType monsterTable) {
    Wave wave{
        .scene = int(step["scene"].toInt(1)), .succor_type = kindOf<SuccorType>(step["succor_type"]), .sent = step};
    for (int i = 0; i < Deck::slots; ++i) {
        const std::string key = Deck::keyOf(i + 1);
        wave.hinderArr[i] = step["barrier"][key].toText();
        wave.pitfallArr[i] = step["pitfall"][key].toText();
        std::optional<WaveMonster>& monster = wave.monArr[i] = monsterOf(step[key], monsterTable);
        // Having an entry here is what makes a boss. It is ignored for a slot whose monster was
        // left out.
        if (const Json bars = step["boss_info"][key]; monster && bars.exists()) {
            monster->bBoss = true;
            monster->hpLine = int(bars.toInt());
        }
    }
    for (const Json& entries : step["succor"].items()) {
        // The group is added before its monsters are looked up, so it keeps its place even if the
        // table has none of them.
        std::vector<WaveMonster>& group = wave.succorArr.emplace_back();
        for (const Json& entry : entries.items())
            if (auto monster = monsterOf(entry, monsterTable)) group.push_back(std::move(*monster));
    }
    // One entry holds both: its key chooses the type and its value is the delay, so 1 with 2.5
    // means a timer of 2.5 seconds.
    if (const auto appear = HFunc::getTableOneValue(step["succor_appear_type"])) {
        wave.appearType = kindOf<SuccorAppearType>(appear->key);
        wave.appearDelay = appear->value.toReal();
    }
    return wave;
}

std::vector<std::string> Wave::armatureIds() const {
    std::vector<std::string> ids;
    for (const auto& monster : monArr)
        if (monster) ids.push_back(HFunc::getArmatureCid(monster->cid));
    for (const auto& group : succorArr)
        for (const WaveMonster& monster : group) ids.push_back(HFunc::getArmatureCid(monster.cid));
    ids.insert(ids.end(), hinderArr.begin(), hinderArr.end());
    ids.insert(ids.end(), pitfallArr.begin(), pitfallArr.end());
    // Slots without an obstacle or a trap gave empty ids. Repeated ids stay in the list.
    std::erase(ids, "");
    return ids;
}

/*
 * Builds a skill's record in two layers: the built-in row, moved once into a static map by id, and
 * over it a row of the login's tables. getSkCfgById copies the built-in row into a new SkillRecord
 * before merge changes it, so the map stays as it was built. getHeroCfgSkById turns a key into
 * five slot ids, resolves each of them by the same path, and gives a number to the slots whose
 * record brings none.
 */
#include "app/scenes/Fight/Skill/CfgSkill.h"

#include "app/Data/Dict/DICT.h"
#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "engine/base/Services.h"

namespace {

constexpr int firstTempleSkill = 3000;
constexpr SkillId scripted = "31_a";  // the first battle depends on its values

struct SlotRow {
    std::vector<std::string_view> keys;
    std::array<SkillId, 5> slots;
};

const std::vector<SlotRow>& heroSkillArr() {
    static const std::vector<SlotRow> rows = {
        {{"b01"}, {"500", "501"}},
        {{"b02", "b03"}, {"506", "507"}},
        {{"b04", "b05"}, {"508", "509"}},
        {{"b06", "b07"}, {"510", "511"}},
        {{"b08", "b09"}, {"518", "519"}},
        {{"b10", "b11"}, {"520", "521"}},
        {{"b12", "b13"}, {"525", "526"}},
        {{"s01"}, {"503", "504", "505", "", "502"}},
        {{"s02"}, {"513", "514", "", "", "512"}},
        {{"s03"}, {"516", "517", "", "", "515"}},
        {{"s04"}, {"523", "524", "", "", "522"}},
        {{"s06"}, {"527", "528", "529"}},
        {{"a01"}, {"1001"}},
        {{"a02"}, {"1005"}},
        {{"a04"}, {"1006"}},
        {{"a05"}, {"1007"}},
    };
    return rows;
}

// By position in the slots, and not simply one more than it: the fourth slot gets 6 and the fifth
// gets 4.
constexpr int skIdxOfSlot[] = {1, 2, 3, 6, 4};

const std::map<SkillId, SkillRow>& skillArr() {
    static const auto rows = [] {
        std::map<SkillId, SkillRow> byId;
        for (SkillRow& row : skills::catalogue()) {
            // Copied first, because the row is moved away in the next statement while the error
            // text still needs its id.
            const SkillId id = row.id;
            if (!byId.emplace(id, std::move(row)).second) throw std::logic_error("two skills are named " + id.text());
        }
        return byId;
    }();
    return rows;
}

// A table's row can't give a skill a buff or an effect that it lacks.
void merge(SkillRecord& skill, const Json& row) {
    if (!row.exists()) return;
    skill.baseValue = row["baseValue"].toReal(skill.baseValue);
    skill.grow = row["grow"].toReal(skill.grow);
    skill.odds = row["odds"].toReal(skill.odds);
    skill.CDStep = int(row["CDStep"].toInt(skill.CDStep));
    // A type other than 1 or 2, or none, leaves the built-in one in force.
    if (const int64_t type = row["atkType"].toInt(); type == 1 || type == 2) skill.atkType = AtkType(type);
    if (row["buffRate"].exists()) skill.buffRate = row["buffRate"].toReal(1);
    // Unlike the numbers above, barrier and segRate have no fallback to the built-in row: once a
    // table row exists, it decides both, with 1 as the default rate.
    skill.barrier = row["barrier"].toBool();
    skill.segRate = row["segrate"].toReal(1);
    if (std::optional<SkillBuff>& buff = skill.buff)
        buff = {BuffType(row["buffId"].toInt(int(buff->buffId))), row["buffTime"].toReal(buff->buffTime),
                row["buff_value"].toReal(buff->baseValue), row["buff_grow"].toReal()};
    // A table row without an effect takes the built-in effect away, whereas a built-in buff stays
    // and falls back on its own id, time and value.
    if (!row["effect_id"].exists()) skill.effect.reset();
    if (skill.effect)
        skill.effect = {BuffType(row["effect_id"].toInt()), row["effect_time"].toReal(), row["effect_value"].toReal(),
                        row["effect_grow"].toReal()};
}

Json tableRowOf(SkillId id) {
    if (id == scripted) return {};
    if (id.view() != id.number()) return the<DICT>().getBaseSkillCfgById(id.view());
    // An id that is a bare number is looked up with a suffix: "1001" becomes "1001_skill" among
    // the base skills, and "3001" becomes "3001_skill" among the temple skills.
    const std::string key = id.text() + "_skill";
    return Json(id.view()).toInt() < firstTempleSkill ? the<DICT>().getBaseSkillCfgById(key)
                                                      : the<DICT>().getTempleSkCfgById(key);
}

}  // namespace

// Null for an unknown id. The pointer stays good, since the map is static and nothing changes it
// once it is built.
const SkillRow* CfgSkill::rowOf(SkillId id) {
    const auto found = skillArr().find(id);
    return found == skillArr().end() ? nullptr : &found->second;
}

std::vector<SkillId> CfgSkill::allIds() {
    std::vector<SkillId> ids;
    for (const auto& [id, row] : skillArr()) ids.push_back(id);
    return ids;
}

std::optional<SkillRecord> CfgSkill::getSkCfgById(SkillId id) {
    const SkillRow* row = rowOf(id);
    if (!row) return {};
    const SkillRow::Values& values = row->values;
    SkillRecord skill{.skId = id,
                      .baseValue = values.baseValue,
                      .grow = values.grow,
                      .atkType = values.atkType,
                      .segRate = values.segRate,
                      .barrier = values.barrier,
                      .odds = values.odds,
                      .CDStep = values.CDStep,
                      .kong = row->kong,
                      .buff = row->buff,
                      .buffRate = values.buffRate,
                      .effect = row->effect,
                      .skIdx = row->skIdx,
                      .bSprint = row->bSprint,
                      .speed = row->speed};
    merge(skill, tableRowOf(id));
    return skill;
}

CfgSkill::Slots CfgSkill::getHeroCfgSkById(std::string_view key) {
    const auto heroSkill = [key](char letter) { return SkillId(std::string(key) + "_" + letter); };
    // For the key "4" these become "4_a" to "4_d", with the fifth left empty. The "a" skill alone,
    // built in or in a table, tells whether the key is a hero's. A match among the fixed rows
    // below replaces all five.
    std::array<SkillId, 5> ids;
    if (rowOf(heroSkill('a')) || tableRowOf(heroSkill('a')).exists())
        ids = {heroSkill('a'), heroSkill('b'), heroSkill('c'), heroSkill('d')};
    for (const SlotRow& row : heroSkillArr())
        if (std::ranges::count(row.keys, key)) ids = row.slots;

    Slots slots;
    for (size_t i = 0; i < ids.size(); ++i) {
        if (ids[i].empty()) continue;
        // An id without a built-in row still fills its slot, with a record that carries little
        // more than the id.
        slots[i] = getSkCfgById(ids[i]).value_or(SkillRecord{.skId = ids[i]});
        if (slots[i]->skIdx == 0) slots[i]->skIdx = skIdxOfSlot[i];
    }
    return slots;
}

/*
 * Builds companions, their pets and foods from configuration rows, then lays the player's progress
 * over them. The constructors read only the tables; update() brings in what the server recorded.
 * For a companion the experience decides the level, and the level decides both the pet's skill and
 * the buff, so these are worked out again in that order at each update. Buff and pet skill share
 * one helper, which joins an effect's text with its amount at a level.
 */
#include "app/Data/Companions/HaremModule.h"

#include <cmath>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "engine/base/Format.h"
#include "engine/base/Services.h"
#include "rules/Levels.h"

namespace {

// Other effect types get no text, though effectsOf() still keeps their amount. The sign is
// dropped: a "rel" amount of -0.05 is shown as 5, so the wording in "desc" has to say which way it
// goes.
std::string textOf(const Json& effect, double amount) {
    const std::string type = effect["effect_type"].toText();
    if (type != "abs" && type != "rel") return {};
    // Rounded to millionths, since "%d" would cut 0.29 x 100 down to 28.
    const double shown = std::round(std::abs(amount) * (type == "rel" ? 100 : 1) * 1e6) / 1e6;
    return formatText(effect["desc"].toText(), shown);
}

// The amounts are keyed by level first and by effect id second, while the texts are keyed by id
// alone. An id that is listed twice gives two effects.
std::vector<HaremEffect> effectsOf(const Json& ids, std::string_view table, std::string_view amountTable, int level) {
    // DICT binds neither of these tables, so they come straight from the registry.
    const Json rows = the<ConfigFunc>().getConfig(table);
    const Json amounts = the<ConfigFunc>().getConfig(amountTable)[std::to_string(level)];
    std::vector<HaremEffect> effects;
    for (const std::string& id : taken<std::vector<std::string>>(ids)) {
        const double amount = amounts[id].toReal();
        effects.push_back({amount, textOf(rows[id], amount)});
    }
    return effects;
}

// What companions and pets have in common.
void configureLook(auto& figure, const Json& row) {
    // The two types have no common base; the template only relies on their fields having the same
    // names.
    configure(figure.name_, row["name"]);
    configure(figure.desc_, row["desc"]);
    configure(figure.quality_, row["quality"]);
    configure(figure.stage_, row["stage"]);
    configure(figure.state_, row["state"]);
    configure(figure.num_, row["num"]);
    // One avatar name serves both pictures: "fox" gives "fox.png" and "fox_body.png".
    figure.headPic_ = row["avatar"].toText() + ".png";
    figure.bodyPic_ = row["avatar"].toText() + "_body.png";
}

}  // namespace

// The skill's level and data wait for update(), because they depend on the companion's level.
HaremPetModule::HaremPetModule(std::string_view petId) : haremPet_(petId) {
    const Json row = the<DICT>().getBaseHaremPetById(petId);
    configureLook(*this, row);
    configure(des_, row["des"]);
    configure(skill_, row["skill"]);
    configure(petSkillId_, row["petSkillId"]);
    configure(petSkillName_, row["petSkillName"]);
    configure(petSkillDesc_, row["petSkillDesc"]);
}

HaremPetModule& HaremPetModule::update(int companionLevel) {
    // The division drops the remainder: companion levels 1 and 2 give skill level 1, levels 3 to 5
    // give 2, and level 6 gives 3.
    lv_ = companionLevel / 3 + 1;
    setSkillInfo();
    return *this;
}

void HaremPetModule::setSkillInfo() {
    const Json row = the<ConfigFunc>().getConfig("petskillconfig")[skill_];
    petSkillData_ = {.name = row["name"].toText(),
                     .myDesc = formatText(row["desc"].toText(), row["cooldown"]),
                     .cooldown = row["cooldown"].toReal(),
                     .skillInfo = effectsOf(row["skill_effect"], "petskilleffectconfig", "skilleffectexp", lv_)};
    // The whole struct was replaced just above, so the texts are added to a fresh description and
    // don't pile up over repeated updates.
    for (const HaremEffect& effect : petSkillData_.skillInfo) petSkillData_.myDesc += effect.myDesc;
}

// The row passes needRow() before any member is built, since the pet is already constructed from
// it in the initialiser list.
HaremModule::HaremModule(std::string_view companionId)
    : HaremModule(companionId, needRow(the<DICT>().getBaseHaremById(companionId), "beautyconfig", companionId)) {}

HaremModule::HaremModule(std::string_view companionId, const Json& row)
    : harem_(companionId), pet_(row["pet"].toText()), petData_(pet_) {
    configureLook(*this, row);
    configure(get_way_, row["get_way"]);
    configure(offer_, row["offer"]);
    configure(voice_, row["voice"]);
    configure(open_lv_, row["open_lv"]);
    configure(unlock_cost_, row["unlock_cost"]);
    configure(special_food_, row["special_food"]);
    configure(exp_table_, row["exp_table"]);
    configure(buff_, row["buff"]);
    myName_ = name_;
    foodKey_ = {special_food_.begin(), special_food_.end()};
    // Needs exp_table_ from the row, as initBuffData() below needs buff_. The buff is that of
    // level 1 until a record arrives.
    expData_ = getExpLine();
    maxlv_ = int(expData_.size());
    initBuffData();
}

HaremModule& HaremModule::update(const Json& record) {
    if (!record.exists()) return *this;
    take(exp_, record["exp"]);
    take(myName_, record["name"]);
    take(status_, record["status"]);
    // Once unlocked, a companion stays so, even if a later record lacks the flag.
    unlocked_ = unlocked_ || record["unlocked"].toBool();
    // Must come before the pet and the buff, which both read the new level.
    setLv();
    petData_.update(lv_);
    initBuffData();
    return *this;
}

std::vector<int64_t> HaremModule::getExpLine() const {
    return LevelCurve(the<DICT>().haremExp, exp_table_).starts();
}

// With level starts of 0, 100 and 250 and an experience of 120, two starts are passed: the level
// is 2, and the bar stands at 20 of 150.
void HaremModule::setLv() {
    for (size_t passed = 0; passed < expData_.size() && expData_[passed] <= exp_;) lv_ = int(++passed);
    maxExp_ = expData_.empty() ? 0 : expData_.back();
    nowExp_ = lvNeedExp_ = 1;
    // Also guards the indexing below: under the highest level a next start exists, and an empty
    // curve, with maxlv_ 0, returns here.
    if (lv_ >= maxlv_) return;
    const int64_t levelStart = expData_[size_t(lv_) - 1];
    nowExp_ = exp_ - levelStart;
    lvNeedExp_ = expData_[size_t(lv_)] - levelStart;
}

void HaremModule::initBuffData() {
    const Json row = the<DICT>().haremSkill[buff_];
    buffData_ = {row["name"].toText(), effectsOf(row["buff_effect"], "buffeffectconfig", "buffeffectexp", lv_)};
}

HaremItemModule::HaremItemModule(std::string_view foodId) : haremItem_(foodId) {
    const Json row = needRow(the<DICT>().getBaseHaremItemById(foodId), "beautyfoodconfig", foodId);
    configure(name_, row["name"]);
    configure(desc_, row["des"]);
    configure(stage_, row["stage"]);
    configure(exp_, row["exp"]);
    headPic_ = row["icon"].toText() + ".png";
}

// The argument is the bare count, not a record with fields.
HaremItemModule& HaremItemModule::update(const Json& count) {
    take(num_, count);
    return *this;
}

/*
 * Keeps the player's companions and their food, and works out which companions get a red tip. The
 * tables are filled from DICT once and then updated from the server's blocks. New companion
 * records lead to setFindBeautiy, which marks those within reach that he hasn't looked at; new
 * food counts lead to setLevelUpTips, which marks those he can feed. getOppositeADD stands apart:
 * it turns a side's records into battle bonuses without touching this store.
 */
#include "app/Data/Companions/HaremData.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"
#include "engine/base/Settings.h"

namespace {

// The uid is part of the key, so players who share a device have separate marks.
std::string lookedAtKey(std::string_view companionId) {
    return "b_it_harem_" + std::string(companionId) + user().uid_;
}

double amountAt(const std::vector<HaremEffect>& effects, size_t index) {
    return index < effects.size() ? effects[index].addNum : 0;
}

// The pointers lead into the catalogue itself, and hold only while its entries stay.
template <class T>
std::vector<const T*> listOf(const Catalogue<T>& byId) {
    std::vector<const T*> list;
    for (const auto& [id, entry] : byId) list.push_back(&entry);
    return list;
}

}  // namespace

HaremData::HaremData() {
    the<Replies>().take(*this, Merge::beautyInfo, [this](const Json& block) {
        addHaremWithTab(block["beauty"]);
        addHaremItemWithTab(block["delicacy"]);
    });
    // A higher level or more gold may bring one within reach.
    the<Replies>().take(*this, Merge::userInfoEvent, [this](const Json&) { setFindBeautiy(); });
    the<Replies>().onRedPoint(*this, "beauty", [this](const Json& on) { setAllRedTip(on.toBool()); });
}

void HaremData::harmCtor() {
    if (!allUserHaremKV.empty()) return;
    // The empty record puts companions that the server may not name through the same update as the
    // others.
    for (auto& [id, companion] : builtOnce(allUserHaremKV, the<DICT>().getAllBaseHarem()))
        companion.update(Json::object());
}

void HaremData::addHaremWithTab(const Json& companions) {
    if (!companions.exists()) return;
    serverHarmData = companions;
    harmCtor();
    updateEach(allUserHaremKV, companions);
    // True while no companion of the table has any experience, which includes an empty block. Ids
    // that the table lacks don't count.
    isNew = std::ranges::none_of(companions.members(), [this](const Json::Member& entry) {
        return allUserHaremKV.contains(entry.key) && entry.value["exp"].toInt() > 0;
    });
    setFindBeautiy();
}

void HaremData::addHaremItemWithTab(const Json& foodCounts) {
    if (!foodCounts.exists()) return;
    updateEach(builtOnce(allHaremItemKV, the<DICT>().getAllBaseHaremItem()), foodCounts);
    setLevelUpTips();
}

std::vector<const HaremModule*> HaremData::getAllUserHarems() const {
    return listOf(allUserHaremKV);
}

std::vector<const HaremItemModule*> HaremData::getAllUserHaremsItem(
    const std::set<std::string>& favouritesFirst) const {
    std::vector<const HaremItemModule*> foods = listOf(allHaremItemKV);
    std::ranges::stable_partition(foods, [&](const auto* food) { return favouritesFirst.contains(food->haremItem_); });
    return foods;
}

int HaremData::openLv() {
    harmCtor();
    // 999 is also the answer for an empty table.
    int lowest = 999;
    for (const auto& [id, companion] : allUserHaremKV) lowest = std::min(lowest, companion.open_lv_);
    return lowest;
}

bool HaremData::getOpenState() {
    return user().lv_ >= openLv();
}

std::optional<std::string> HaremData::getMyPetId() const {
    for (const auto& [id, companion] : allUserHaremKV)
        if (companion.isFollowing()) return companion.pet_;
    return {};
}

HaremBonuses HaremData::getOppositeADD(const Json& companions) {
    HaremBonuses bonuses;
    for (const auto& [id, record] : companions.members()) {
        if (!the<DICT>().getBaseHaremById(id).exists()) continue;
        const HaremModule companion = HaremModule(id).update(record);
        const std::vector<HaremEffect>& buff = companion.buffData_.buffInfo;
        const HaremPetModule::Skill& skill = companion.petData_.petSkillData_;
        if (companion.unlocked_) bonuses.companions[id] = {amountAt(buff, 0), amountAt(buff, 1)};
        // Depends on following alone, not on the unlocking above. The first effect is the rate and
        // the second the duration; a skill with just one effect gets the duration 0.
        if (companion.isFollowing())
            bonuses.pets[companion.pet_] = {skill.cooldown, amountAt(skill.skillInfo, 0), amountAt(skill.skillInfo, 1)};
    }
    return bonuses;
}

void HaremData::setLevelUpTips() {
    harmRed.clear();
    if (!getOpenState()) return;
    const auto isHeld = [this](const std::string& foodId) { return countOf(getHaremItemById(foodId)) > 0; };
    // Holding one of its special foods is enough, as long as its level is below the highest.
    for (const auto& [id, companion] : allUserHaremKV)
        if (companion.lv_ < companion.maxlv_ && std::ranges::any_of(companion.special_food_, isHeld))
            harmRed.insert(id);
}

void HaremData::setFindBeautiy() {
    tabTip.clear();
    for (const auto& [id, companion] : allUserHaremKV) {
        // A companion without a gold price passes; a price of 500 passes from 500 gold on.
        const auto gold = companion.unlock_cost_.find("gold");
        const bool affordable = gold == companion.unlock_cost_.end() || gold->second <= user().gold_;
        if (!companion.unlocked_ && companion.open_lv_ <= user().lv_ && affordable && !getLookBeautiy(id))
            tabTip.insert(id);
    }
}

void HaremData::setLookBeautiy(const HaremModule& companion) {
    // A look below the opening level leaves no mark, so the tip can still appear once he reaches
    // it.
    if (user().lv_ < companion.open_lv_) return;
    the<Settings>().set(lookedAtKey(companion.harem_), true);
    tabTip.erase(companion.harem_);
}

bool HaremData::getLookBeautiy(std::string_view id) {
    return the<Settings>().getBool(lookedAtKey(id));
}

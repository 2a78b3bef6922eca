/*
 * Builds a treasure from its table row and merges the server's records into it. The row gives up
 * to two stats with their words and pictures; the level comes from experience, and the main bonus
 * from level and refining. `update` ends by deriving the name and both bonuses, which
 * `getAddNumWithType` then hands out by stat.
 */
#include "app/Data/Gear/WeaponBabyModule.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"
#include "rules/Levels.h"
#include "rules/heroes/HeroRules.h"

namespace {

constexpr int lowestRefinedQuality = 3;

// The key of the first member names the stat; further members are ignored, and an empty object
// gives none.
std::optional<Stat> statIn(const Json& offer) {
    return offer.isObject() && !offer.empty() ? statOf(offer.members().front().key) : std::nullopt;
}

std::string wordOf(Stat stat) {
    return Language::getLanTable("tableAttributeText")[keyOf(stat)].toText();
}

}  // namespace

std::string WeaponBabyModule::pictureOf(Stat stat) {
    // The stat's own value is the index, so a change to the order of the stats must be repeated
    // here.
    constexpr int numbers[] = {10, 2, 8, 4, 9, 1, 3, 7};  // in the order of the stats
    return "IMGUI/HeroSys/HeroPropLabel/treasureLabel" + std::to_string(numbers[size_t(stat)]) + ".png";
}

WeaponBabyModule::WeaponBabyModule(std::string_view tid) : tid_(tid) {
    const Json row = needRow(the<DICT>().getBaseWeaponBabyById(tid), "treasureconfig", tid);
    configure(orname_, row["name"]);
    configure(desc_, row["desc"]);
    configure(quality_, row["quality"]);
    configure(offer_exp_, row["offer_exp"]);
    take(get_way_, row["get_way"]);
    display_ = desc_;
    if ((type_ = statIn(row["offer"]))) {
        configure(offernum_, row["offer"][keyOf(*type_)]);
        offerWord_ = wordOf(*type_);
        offerpic_ = pictureOf(*type_);
    }
    if ((type2_ = statIn(row["second_attr"]))) {
        configure(offernum2_, row["second_attr"][keyOf(*type2_)]);
        offerWord2_ = wordOf(*type2_);
        offerpic2_ = pictureOf(*type2_);
    }
    if (quality_ >= lowestRefinedQuality) refinemaxlv_ = int(the<DICT>().serverBaseSurereRefineLv.size());
    // An empty record still derives the name and bonuses, so a treasure that is merely shown has
    // them too.
    update({});
}

WeaponBabyModule& WeaponBabyModule::update(const Json& record) {
    take(utid_, record["utid"]);
    // An empty wearer is not taken over: to show a treasure as taken off, start from a fresh one.
    if (std::string wearer = record["used_by"].toText(); !wearer.empty()) used_by_ = std::move(wearer);

    const Json refine = record["refine_system"];
    take(refinelv_, refine["lv"]);
    take(refineCost_, refine["cost"]);
    take(refineGold_, refine["gold"]);
    take(refinelv_, record["refinelv"]);

    take(lv_, record["lv"]);
    if (const Json level = record["lv_system"]; level.exists()) {
        take(current_exp_, level["current_exp"]);
        // Experience overrides the plain "lv" read above, which therefore counts only without
        // "lv_system".
        lv_ = getLvExpPercent(current_exp_).lv;
    }

    name_ = withPlus(orname_, refinelv_);
    myoffernum_ = double(HeroRules::treasureBonus(offernum_, lv_, getRefineRate()));
    myoffernum2_ = offernum2_;
    return *this;
}

double WeaponBabyModule::getRefineRate(std::optional<int> refineLevel) const {
    return HeroRules::refineRate(the<DICT>().serverBaseSurereRefineLv, refineLevel.value_or(refinelv_), quality_);
}

WeaponBabyModule::Progress WeaponBabyModule::getLvExpPercent(int64_t exp) const {
    const LevelCurve curve(the<DICT>().serverTreasureExpCfg, std::to_string(quality_));
    // The lowest cap wins: with a curve up to 120, a player at 45 and a leader limit of 100, it is
    // 45.
    const int highest = std::min(
        {curve.top(), the<UserData>().getUserInfo().lv_, taken(the<DICT>().serverMainCfg["max_leader_lv"], INT32_MAX)});
    const int level = curve.levelAt(exp, highest);
    // Returning here also avoids asking the curve for a level above its top.
    if (level >= highest) return {level, 100};
    const auto begins = double(curve.expOf(level));
    // If the level begins at 200 and the next at 300, 250 experience gives 50.
    return {level, (double(exp) - begins) * 100 / (double(curve.expOf(level + 1)) - begins)};
}

double WeaponBabyModule::getAddNumWithType(Stat stat) const {
    // A stat that the treasure lacks is an empty optional, which equals no stat, so the answer is
    // 0.
    if (stat == type_) return myoffernum_;
    return stat == type2_ ? myoffernum2_ : 0;
}

/*
 * Turns a server record of the barracks into plain fields for the screens. `update` splits it into
 * bonuses, progress and hires, and some fields are derived on the way: the casern's number and
 * name, the people a level needs in all, and the hires left. The promotion's cost comes from the
 * dictionary instead of the record.
 */
#include "app/Data/Temple/GachaModule.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

void GachaModule::update(const Json& record) {
    if (record["kings"].exists()) return take(spokeman_, record["kings"]);
    takeBonuses(record);
    takeProgress(record);
    takeHires(record);
}

std::string GachaModule::getNameById(std::string_view casernId) {
    return Language::getLanTable("casernNameList")[casernId].toText();
}

double GachaModule::weaponaddnum(int weaponType) const {
    // Types count from 1 and the array from 0: type 6 reads index 5, while 0 and 7 give 0.
    return weaponType >= 1 && weaponType <= allcasern ? weaponAdd_[size_t(weaponType - 1)] : 0;
}

void GachaModule::takeBonuses(const Json& record) {
    const Json heroAdd = record["hero_add"];
    take(attack_add_, heroAdd["attack_add"]);
    take(defence_add_, heroAdd["defence_add"]);
    take(hp_add_, heroAdd["hp_add"]);
    take(mdefence_add_, heroAdd["mdefence_add"]);
    // There is room for one coming bonus, so of several entries the last one stays.
    for (const auto& [key, amount] : record["next_add"].members()) {
        take(nextaddtype_, Language::getLanTable("heroAddType")[key]);
        take(nextaddnum_, amount);
    }
    for (size_t i = 0; i < weaponAdd_.size(); ++i) take(weaponAdd_[i], record["weapon_add"][std::to_string(i + 1)]);
}

void GachaModule::takeProgress(const Json& record) {
    take(casern_id_, record["casern_id"]);
    // The number is what stands before the first underscore: "3_2" gives "3". Without an
    // underscore `find` returns npos and `substr` keeps the whole id, as with the initial "0".
    // This line, the name and the promotion cost below rely on `casern_id_` being taken first.
    take(nowcasern_, Json(casern_id_.substr(0, casern_id_.find('_'))));
    name_ = getNameById(casern_id_);
    take(title_, record["title"]);
    take(stage_, record["stage"]);
    take(lv_, record["lv"]);
    take(total_people_, record["total_people"]);
    take(now_lv_hired_peopel_, record["now_lv_hired_peopel"]);
    take(this_lv_people_gap_, record["this_lv_people_gap"]);
    // With 30 hired and a gap of 20, the level needs 50 in all.
    this_lv_all_people_ = now_lv_hired_peopel_ + this_lv_people_gap_;

    const Json promotion = the<DICT>().serverBaseCasernEvolution[casern_id_]["cost"];
    take(casern_evolution_foodnum_, promotion["food"]);
    take(casern_evolution_goldnum_, promotion["gold"]);
}

void GachaModule::takeHires(const Json& record) {
    take(hired_max_times_, record["1_hired_max_times"]);
    take(hired_times_, record["1_hired_times"]);
    // Derived after both counts are taken: 10 allowed and 3 made leave 7.
    rest_time_ = hired_max_times_ - hired_times_;

    const Json cost = record["hired_cost"];
    take(foodnum_, cost["food"]);
    take(goldnum_, cost["gold"]);
    take(hride_coin_, cost["hride_coin"]);
}

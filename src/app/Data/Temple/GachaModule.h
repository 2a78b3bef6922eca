#pragma once

#include <array>
#include <string>

#include "engine/base/Json.h"

// The barracks: the people hired there raise the leader's stats and every type of weapon. `GachaData` owns the one
// there is.
struct GachaModule {
    static constexpr int allcasern = 6;  // the types of weapon

    // A record with "kings" brings the spokesmen and nothing else.
    void update(const Json& record);
    static std::string getNameById(std::string_view casernId);
    double weaponaddnum(int weaponType) const;  // 0 for what is no type

    std::string casern_id_ = "0", name_, title_;
    int nowcasern_ = 1;
    int stage_ = 0, lv_ = 0;
    int64_t total_people_ = 0;
    int64_t now_lv_hired_peopel_ = 0, this_lv_people_gap_ = 0, this_lv_all_people_ = 0;
    Json spokeman_ = Json::array();

    double attack_add_ = 0, defence_add_ = 0, hp_add_ = 0, mdefence_add_ = 0;
    std::string nextaddtype_;  // the name of what the next level raises
    double nextaddnum_ = 0;

    int64_t foodnum_ = 0, goldnum_ = 0, hride_coin_ = 0;  // a hire's cost
    int64_t casern_evolution_foodnum_ = 0, casern_evolution_goldnum_ = 0;
    int hired_max_times_ = 0, hired_times_ = 0, rest_time_ = 0;  // hires of the first kind: allowed, made and left

private:
    void takeBonuses(const Json& record);
    void takeProgress(const Json& record);
    void takeHires(const Json& record);

    std::array<double, allcasern> weaponAdd_{};
};

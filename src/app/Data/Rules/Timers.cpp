/*
 * Brings counters that grow with time up to date and picks the stamina meal for the hour. Each
 * update pairs a growth rule with a count and the time of its last step, and catchUp moves both on
 * to the server's clock. The stores are changed in place, so asking for the wait also credits what
 * is due.
 */
#include "app/Data/Rules/Timers.h"

#include <cmath>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Services.h"

namespace {

// A reference, because catchUp has to write to the store itself.
StarInfo& stars() {
    return the<StarFaceData>().UserFaceStarInfo.star_info;
}

const Json& mainConfig() {
    return the<DICT>().serverMainCfg;
}

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

Json claimedMeals() {
    return user().vipInfo_["free_stamina_record"];
}

}  // namespace

int64_t ComFunc::updateStamTime() {
    return Regrowth::ofStamina(mainConfig()).catchUp(user().stamina_, user().refresh_time_, now());
}

int64_t ComFunc::updateStamTimeStar() {
    return Regrowth::ofStarStamina(mainConfig(), user().lv_).catchUp(stars().s_stamina, stars().refresh_time, now());
}

int64_t ComFunc::updateStarTime() {
    StarInfo& info = stars();
    return Regrowth{info.star_cnt_period, info.max_star_cnt}.catchUp(info.left_star_cnt,
                                                                     info.refresh_left_star_cnt_time, now());
}

int64_t ComFunc::updateTicketTime() {
    return Regrowth::ofTickets(mainConfig()).catchUp(user().ticket_, user().refresh_ticket_time_, now());
}

int64_t ComFunc::updateSkPointTime() {
    return Regrowth::ofSkillPoints(mainConfig(), user().viplv_)
        .catchUp(user().skill_point_, user().skill_point_update_time_, now());
}

int64_t ComFunc::updateChallengeTime(TowerChallenges& tower) {
    // The period may be a fraction of an hour, so the product is rounded to a whole number.
    const Regrowth regrowth{.period = std::llround(tower.recover_period * Calendar::hour)};
    // The record holds the next time but catchUp works from the last step, so a period is taken
    // off here and put back afterwards. With a period of 3600 and a next time of 10000 the last
    // step is 6400; once it moves to 10000, the next time becomes 13600.
    int64_t lastStep = tower.next_cnt_time - regrowth.period;
    const int64_t wait = regrowth.catchUp(tower.left_cnt, lastStep, now());
    tower.next_cnt_time = lastStep + regrowth.period;
    return std::max<int64_t>(wait, 0);
}

Meal ComFunc::checkGetStamina() {
    if (!user().vipInfo_.exists()) return {};
    return Meal::at(mainConfig(), getDateWithZone().hour, claimedMeals());
}

Meal ComFunc::getInReplenishStatimaType() {
    return Meal::missed(mainConfig(), getDateWithZone().hour, claimedMeals());
}

/*
 * Takes a snapshot of the running cycle, its number, config row and end, and answers from it. The
 * tries and the clock are read live, so an old snapshot still gives current counts for its own
 * cycle.
 */
#include "app/scenes/UI/MainCity/TimeCome/TimeCome.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/ServerClock.h"

TimeCome TimeCome::now() {
    const Json window = the<UserData>().getActiveTime()["time"];
    const std::string number = window["now_cycle"].toText("1");
    return {number, the<DICT>().serverTimeDungeonCfg[number], window["end_time"].toInt()};
}

Json TimeCome::room(int difficulty) const {
    return the<DICT>().getSepcialRoomsCfgById(formatText("time_%s_%d", number, difficulty));
}

int64_t TimeCome::triesLeft() const {
    // With 2 from the VIP info, 3 from the row and 4 played today, 1 is left. The result may fall
    // below 0.
    return the<UserData>().getUserInfo().vipInfo_["buy_time_times"].toInt() + row["max_times"].toInt() -
           course().today_times;
}

int64_t TimeCome::secondsLeft() const {
    return end - the<ServerClock>().getTimeStamp();
}

const SpecialDungeon& TimeCome::course() {
    return the<AcheronData>().getInfoById("time");
}

bool TimeCome::isLimited(const Json& cycle, const Json& hero) {
    constexpr std::string_view fields[]{"belong", "sex", "left_weapon"};
    const int64_t type = cycle["limit_type"].toInt();
    // Types count from 1, so 2 compares "sex". Any other type limits nobody, and the range test
    // must come before the index.
    return type >= 1 && type <= std::ssize(fields) && hero[fields[type - 1]] != cycle["limit_param"];
}

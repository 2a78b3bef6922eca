/*
 * Looks up the anger rules in the `angerconfig` table on every call: two are plain numbers, the
 * other three are ranges.
 */
#include "app/scenes/Fight/Soldier/AngerGet.h"

#include "app/Data/Dict/ConfigFunc.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"

namespace {

Json setting(std::string_view key) {
    return the<ConfigFunc>().getConfig("angerconfig")[key];
}

// The range is a pair, low end first, taken as whole numbers. Every call rolls anew, so call once
// per gain.
double draw(std::string_view key) {
    const Json range = setting(key);
    return double(the<FightDirector>().random(range[0].toInt(), range[1].toInt()));
}

}  // namespace

double AngerGet::getMaxAnger() {
    return setting("max_anger").toReal();
}

double AngerGet::getAttackAnger() {
    return draw("attack_anger");
}

double AngerGet::getDamageAnger() {
    return draw("damage_anger");
}

double AngerGet::getHurtAnger() {
    return draw("hurt_anger");
}

double AngerGet::getKillAnger() {
    return setting("kill_anger").toReal();
}

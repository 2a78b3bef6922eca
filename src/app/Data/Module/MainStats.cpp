/*
 * Reads the four main stats from a bonus record and adds them up; stats that the record lacks keep
 * their value, which is 0 in a fresh `of`.
 */
#include "app/Data/Module/MainStats.h"

#include "app/Data/Module/Fields.h"

MainStats MainStats::of(const Json& bonus, std::string_view suffix) {
    MainStats stats;
    stats.update(bonus, suffix);
    return stats;
}

void MainStats::update(const Json& bonus, std::string_view suffix) {
    // `stat` is taken by value because `append` changes it.
    const auto valueOf = [&](std::string stat) { return bonus[stat.append(suffix)]; };
    take(attack, valueOf("attack"));
    take(defence, valueOf("defence"));
    take(hp, valueOf("hp"));
    take(mdefence, valueOf("mdefence"));
}

MainStats& MainStats::operator+=(const MainStats& other) {
    attack += other.attack;
    defence += other.defence;
    hp += other.hp;
    mdefence += other.mdefence;
    return *this;
}

#pragma once

#include <set>
#include <string>

#include "app/TestStage.h"

// The skills, buffs, and talents with a hook that have not fired in any battle yet. It goes on from stage to stage:
//     SkillCensus census;
//     TestStage stage;
//     census.listen();
class SkillCensus {
public:
    SkillCensus();

    void listen();  // in the present session, for as long as that lasts

    const std::set<std::string>& unfired() const { return names_; }  // "talent 3_office"
    void print() const;

private:
    std::set<std::string> names_;
    size_t all_ = 0;
};

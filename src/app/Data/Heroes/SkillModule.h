#pragma once

#include <string>

#include "engine/base/Json.h"

// One skill of a hero at its level, with the texts that the skill screens show.
struct SkillModule {
    explicit SkillModule(std::string_view skid);  // throws a DataError for an id that the tables lack
    SkillModule& update(const Json& record);

    std::string skid_, name_;
    std::string desc1_, desc2_, desc3_;  // the last two are patterns for one number
    double baseValue_ = 0, grow_ = 0;

    int lv_ = 1;
    int64_t upNeedGold_ = 0;
    std::string rDesc1_, rDesc2_, rDesc3_;  // as they read at this level

private:
    void writeTexts();
};

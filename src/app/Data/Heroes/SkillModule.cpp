#include "app/Data/Heroes/SkillModule.h"

#include <algorithm>
#include <cmath>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "engine/base/Format.h"
#include "engine/base/Services.h"

SkillModule::SkillModule(std::string_view skid) : skid_(skid) {
    const Json row = needRow(the<DICT>().getBaseSkillCfgById(skid), "skillconfig", skid);
    configure(name_, row["name"]);
    configure(desc1_, row["desc1"]);
    configure(desc2_, row["desc2"]);
    configure(desc3_, row["desc3"]);
    // The table leaves words in the columns that a skill has no use for.
    take(baseValue_, row["baseValue"]);
    take(grow_, row["grow"]);
    take(lv_, row["lv"]);
    take(upNeedGold_, row["upNeedGold"]);
    writeTexts();
}

SkillModule& SkillModule::update(const Json& record) {
    const int before = lv_;
    take(upNeedGold_, record["cost"]);
    take(lv_, record["lv"]);
    if (lv_ != before) writeTexts();
    return *this;
}

void SkillModule::writeTexts() {
    // Rounded, since 0.29 * 100 is a hair below 29 and "%d" would show 28.
    const double percent = std::round((baseValue_ + grow_ * (lv_ - 1.0)) * 1e8) / 1e6;
    rDesc1_ = desc1_;
    rDesc2_ = formatText(desc2_, percent);
    rDesc3_ = formatText(desc3_, std::max(lv_, 11) - 10);
}

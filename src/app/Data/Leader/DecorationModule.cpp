/*
 * Turns a server record into a decoration's level, holes, costs, bonus and look. Bonus and look
 * are derived from tables by level and pending break-through, so they are found after the record's
 * own fields are taken. A missing record changes nothing.
 */
#include "app/Data/Leader/DecorationModule.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"

namespace {

bool hasOwnLook(int breakLevel) {
    return breakLevel == 1 || (breakLevel >= 10 && breakLevel <= 310 && breakLevel % 10 == 0);
}

// 0 when there is none.
int highestBreakUpTo(int level) {
    int highest = 0;
    the<DICT>().serverBaseDecorationCost.eachMember([&](std::string_view key, const Json&) {
        if (const int breakLevel = taken<int>(key); breakLevel <= level) highest = std::max(highest, breakLevel);
    });
    return highest;
}

}  // namespace

DecorationModule& DecorationModule::update(const Json& record) {
    if (!record.exists()) return *this;
    take(lv_, record["lv"]);
    // A record can turn this on but not off, so a finished break-through needs a new object.
    need_break_ = need_break_ || record["need_break"].toBool();
    take(costGold_, record["cost"]["gold"]);
    cost_ = taken<Cost>(record["cost"]);
    take(hole, record["hole"]);
    findBonus();
    findStage();
    return *this;
}

std::string DecorationModule::picture() const {
    return formatText("IMGUI/Stuff/HeroDecoration/dec_%d_%d.png", stageDec_, ldid_);
}

void DecorationModule::findBonus() {
    const auto offerAt = [&](int level) {
        return the<DICT>().serverBaseDecorationOffer[std::to_string(level)][std::to_string(ldid_)];
    };
    const std::vector<Json::Member> offer = offerAt(lv_).members();
    if (offer.empty()) return logWarning(formatText("decorationsoffer lacks level %d of position %d", lv_, ldid_));
    property_ = offer.front().key;
    add_ = offer.front().value.toReal();
    // Without a value for the next level `toReal` falls back to `add_`, and the gain is 0. From
    // 0.10 to 0.12 it is 0.02.
    addNext_ = offerAt(lv_ + 1)[property_].toReal(add_) - add_;
}

void DecorationModule::findStage() {
    const Json breaks = the<DICT>().serverBaseDecorationCost;
    const std::string position = std::to_string(ldid_);
    // A break-through still awaited at the present level does not count as passed: with breaks at
    // 10 and 20, level 20 gives 10 while waiting and 20 afterwards.
    const int passed = highestBreakUpTo(need_break_ ? lv_ - 1 : lv_);
    const Json passedRow = breaks[std::to_string(passed)];
    take(name_, passedRow["name"][position]);
    if (hasOwnLook(passed)) {
        // Break 20 gives picture 2 and break 310 gives 16, while the colour stops at 5.
        stageDec_ = passed / 20 + 1;
        stage_ = std::min(stageDec_, 5);
    }

    const Json ownRow = breaks[std::to_string(lv_)];
    lead_lv_ = taken<int>(ownRow["lead_lv"][position]);
    // Between break levels there is no row of its own, so the cost comes from the last break
    // passed.
    costBreak_ = taken<Cost>(ownRow.orElse(passedRow)[position + "_cost"]);
}

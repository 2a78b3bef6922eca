/*
 * Keeps the player's treasures as the server last sent them and works out which heroes deserve a
 * red mark. Each block replaces the whole set, then the marks are worked out anew, and after login
 * the heroes' attributes follow. The marks per hero are stored, while those on single treasures
 * depend on the worn one they were last compared with.
 */
#include "app/Data/Gear/WeaponBabyData.h"

#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/Replies.h"
#include "app/Session.h"
#include "engine/base/Services.h"
#include "rules/heroes/GearGrowth.h"

namespace {

// Equal quality is not enough: against a worn 3, a free 3 is refused and a free 4 accepted.
bool wouldReplace(const WeaponBabyModule& treasure, const WeaponBabyModule* worn) {
    return treasure.used_by_.empty() && (!worn || worn->quality_ < treasure.quality_);
}

}  // namespace

WeaponBabyData::WeaponBabyData() {
    the<Replies>().take(*this, Merge::treasure, [this](const Json& block) { addWeaponBabyWithTab(block); });
}

void WeaponBabyData::addWeaponBabyWithTab(const Json& block) {
    if (!block.exists()) return;
    // No old piece is kept, since merging a record never clears a wearer. A fresh copy from the
    // tables starts unworn.
    const auto never = [](const WeaponBabyModule&, const Json&) { return false; };
    treasures_.replace(block, never,
                       [this](const Json& record) { return getBaseWeaponBabyByTid(record["tid"].toText()); });
    setRedTip();
    // Heroes are merged before treasures, so their stats still hold the old ones.
    if (the<Session>().HASLOGIN) the<CardData>().updateCardAttributes();
}

const WeaponBabyModule& WeaponBabyData::getBaseWeaponBabyByTid(std::string_view tid) const {
    return base_.try_emplace(std::string(tid), tid).first->second;
}

void WeaponBabyData::setRedTip() {
    // The best free treasure so far takes the place of the worn one, which leaves the highest
    // quality. If that one can't improve on a hero's treasure, no free one can.
    const WeaponBabyModule* bestFree = nullptr;
    for (const auto& [utid, treasure] : treasures_.all())
        if (wouldReplace(treasure, bestFree)) bestFree = &treasure;

    redTips_.clear();
    const WeaponBabyModule* lastWorn = nullptr;
    for (const auto& [ucid, hero] : the<CardData>().getAllUserCards()) {
        const WeaponBabyModule* worn = treasures_.wornBy(ucid);
        if ((bestFree && wouldReplace(*bestFree, worn)) || checkRedTipRefineById(ucid)) redTips_.insert(ucid);
        if (worn) lastWorn = worn;
    }
    // Each call overwrites the marks of the whole set, so one comparison has to stand for all
    // heroes.
    if (lastWorn) recordRedTip(lastWorn);
}

bool WeaponBabyData::recordRedTip(const WeaponBabyModule* worn) {
    bool any = false;
    for (auto& [utid, treasure] : treasures_.all()) {
        treasure.redtip_ = wouldReplace(treasure, worn);
        any |= treasure.redtip_;
    }
    return any;
}

bool WeaponBabyData::checkRedTipRefineById(std::string_view ucid) const {
    const UserModule& user = the<UserData>().getUserInfo();
    const WeaponBabyModule* worn = treasures_.wornBy(ucid);
    // The test for null must precede the reads of `worn`.
    if (user.lv_ < GearGrowth::treasureRefineLevel || !worn || worn->refinelv_ >= worn->refinemaxlv_) return false;
    return worn->refineGold_ <= user.gold_ && isCovered(worn->refineCost_, "treasure", [&](std::string_view tid) {
               // Passing its own unique id keeps the worn treasure from counting as material for
               // itself.
               return getRefineNumById(tid, worn->utid_);
           });
}

bool WeaponBabyData::getRedTip(std::string_view ucid, int heroStage) const {
    return heroStage >= GearGrowth::treasureHeroStage && redTips_.contains(ucid);
}

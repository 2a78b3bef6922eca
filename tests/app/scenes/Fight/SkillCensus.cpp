/*
 * Keeps a checklist of everything a battle can fire and crosses names off as they fire. The
 * constructor fills one set with the names of skills, buffs and hooked talents, the callbacks set
 * in listen erase from it, and print reports what is left against the size at the start. A name
 * must be built the same way when inserted and when erased, or it would stay in the set forever.
 */
#include "app/scenes/Fight/SkillCensus.h"

#include <cstdio>

#include "app/scenes/Fight/Buff/BuffRow.h"
#include "app/scenes/Fight/Skill/CfgSkill.h"
#include "app/scenes/Fight/Skill/SkillWatch.h"
#include "app/scenes/Fight/Talent/Gift.h"

namespace {

std::string nameOf(BuffType id) {
    // The number keeps two buffs that share a name apart in the set.
    return "buff " + std::to_string(int(id)) + " " + std::string(CfgBuff::getNameById(id));
}

}  // namespace

SkillCensus::SkillCensus() {
    for (const SkillId id : CfgSkill::allIds()) names_.insert("skill " + id.text());
    for (const BuffRow& buff : CfgBuff::all()) names_.insert(nameOf(buff.id));
    for (const GiftId id : CfgGift::allIds())
        if (CfgGift::getGiftById(id)->hook.index() > 0) names_.insert("talent " + id.text());
    all_ = names_.size();
}

void SkillCensus::listen() {
    SkillWatch& watch = the<Session>().add<SkillWatch>();
    // The callbacks hold this, so the census must stay alive and in place while the session can
    // call them. Repeated firings are harmless, since erasing an absent name does nothing.
    watch.onSkill = [this](BaseSoldier&, SkillId id, SkillEvent) { names_.erase("skill " + id.text()); };
    watch.onBuff = [this](BaseSoldier&, BuffType id) { names_.erase(nameOf(id)); };
    watch.onGift = [this](BaseSoldier&, GiftId id) { names_.erase("talent " + id.text()); };
}

void SkillCensus::print() const {
    for (const std::string& name : names_) std::printf("never fired: %s\n", name.c_str());
    std::printf("%zu of %zu skills, buffs and talents fired\n", all_ - names_.size(), all_);
}

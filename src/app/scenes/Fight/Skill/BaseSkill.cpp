/*
 * Keeps the skills of one soldier and runs their casts. The constructor loads the records and
 * adapts them to the owner's kind: called soldier, hero or leader. start opens a cast, the methods
 * that take an event string pass it to dispatch, which runs its parts through a Cast, and the end
 * and reset methods close it. Undo steps left with atCastEnd run at that close, or at the latest
 * when the next cast starts.
 */
#include "app/scenes/Fight/Skill/BaseSkill.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/Cast.h"
#include "app/scenes/Fight/Skill/CfgSkill.h"
#include "app/scenes/Fight/Skill/KongSkillCheck.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

// Tables write "2002_skill" for the skill 2002.
std::optional<SkillRecord> skillNamed(const std::string& name, int level) {
    if (name.empty()) return {};
    // The first four characters are the id. One without a configuration still gives a record,
    // holding little but that id.
    const SkillId id(name.substr(0, 4));
    SkillRecord skill = CfgSkill::getSkCfgById(id).value_or(SkillRecord{.skId = id});
    skill.setSkillData(level);
    return skill;
}

// Takes the text up to the next `mark` off the front.
std::string_view takeUpTo(std::string_view& text, char mark) {
    const std::string_view front = text.substr(0, text.find(mark));
    // Front and mark go together, but never more than is there. "ATTACK~BUFF" gives "ATTACK" and
    // drops 7 characters; "BUFF" then has no mark, so min(5, 4) empties the text and ends the loop
    // in dispatch.
    text.remove_prefix(std::min(front.size() + 1, text.size()));
    return front;
}

// "ATTACK" and "SHOT" must match whole, "RECOVER" may stand anywhere in the word, and whatever is
// left counts as a buff.
SkillEvent eventOf(std::string_view type) {
    if (type == "ATTACK") return SkillEvent::attack;
    if (type.find("RECOVER") != type.npos) return SkillEvent::recover;
    return type == "SHOT" ? SkillEvent::shot : SkillEvent::buff;
}

}  // namespace

BaseSkill::BaseSkill(BaseSoldier& owner)
    : owner_(owner), skillRangeFunc_(owner), memory_(std::make_unique<SkillMemory>()) {
    if (!owner.isHinder() && !owner.getBFake()) reorgAllSkillData();
}

BaseSkill::~BaseSkill() = default;

// The records first get the owner's own level; the branches below then overwrite what his kind has
// differently.
void BaseSkill::reorgAllSkillData() {
    cfgSkill_ = CfgSkill::getHeroCfgSkById(HFunc::getDefaultLeaderIdByAnimId(owner_.id));
    for (std::optional<SkillRecord>& skill : cfgSkill_)
        if (skill) skill->setSkillData(owner_.getFightFactor().getLv());
    // The first two slots hold blank records and not empty ones, so getSkill still returns a
    // record for them.
    if (owner_.bCallSoldier)
        cfgSkill_ = {SkillRecord(), SkillRecord()};
    else if (owner_.getSoldierType() == SoldierType::Hero)
        reorgHeroSkill();
    else if (owner_.getSoldierType() == SoldierType::Leader)
        reorgLeaderSkill();
}

// A hero among a wave's monsters has every skill at its own level.
void BaseSkill::reorgHeroSkill() {
    const CardInfo& card = owner_.getFightFactor().getCardInfo();
    const BattleMode& mode = BattleMode::of(owner_.getFightFactor().rules().dungeonType);
    // Tells whether the card's own skill levels count for a unit outside the army. For a unit of
    // the army they count in any mode. A level of 0 leaves the slot at the unit's level.
    const bool fromRecord = mode.allFromRecords || owner_.getBChargeHelper() ||
                            (!owner_.isArmy() && (mode.againstPlayer || mode.foesFromRecords));
    for (size_t slot = 0; slot < card.skLvArr.size(); ++slot)
        if (cfgSkill_[slot] && card.skLvArr[slot] > 0 && (fromRecord || owner_.isArmy()))
            cfgSkill_[slot]->setSkillData(card.skLvArr[slot]);
    // At server step 0 such a hero keeps his skills whatever his stage, because the locks below
    // are skipped.
    if (fromRecord && NewbieDialog::getServerStep() == 0) return;
    // A skill that the stage has not opened becomes a blank record. This holds for foes as well,
    // not just for the army.
    if (card.stage < OpenLv1) cfgSkill_[size_t(SkillSlot::Sha)] = SkillRecord();
    if (card.stage < OpenLv2) cfgSkill_[size_t(SkillSlot::Kong)] = SkillRecord();
}

void BaseSkill::reorgLeaderSkill() {
    const LeaderInfo* leader = owner_.getFightFactor().getLeaderInfo();
    const BattleMode& mode = BattleMode::of(owner_.getFightFactor().rules().dungeonType);
    // A foe's leader is adapted only where the mode takes everything from records or is fought
    // against a player; otherwise the configured skills stay.
    if (!leader || !(owner_.isArmy() || mode.allFromRecords || mode.againstPlayer)) return;

    const Json weapon = the<DICT>().getBaseLgWeaponCfgById(leader->shen.id);
    const auto ofForm = ComFunc::getGodWeaponShowInfo(leader->shen.id, leader->shen.lv, leader->shaper);
    std::optional<SkillRecord>& shen = cfgSkill_[size_t(SkillSlot::Shen)];
    // The skill of the weapon's present form goes before the weapon's own. An empty name leaves
    // the slot without a skill.
    shen = skillNamed(ofForm ? ofForm->lg_skill_ : weapon["lg_skill"].toText(), leader->shen.lv);
    if (shen) {
        shen->animPos = int(weapon["pos"].toInt(1));
        shen->effectLv = int(weapon["effect_lv"].toInt(1));
    }
    for (const DeckGod& god : leader->godlv) {
        std::optional<SkillRecord> skill =
            skillNamed(the<DICT>().getBaseGodCfgById(god.god_id)["gskid"].toText(), god.lv);
        // Gods without a skill are skipped, so templeSkArr_ has no gaps, and templeIndex_ can walk
        // through it in the order of the deck.
        if (!skill) continue;
        skill->star = god.star;
        templeSkArr_.push_back(std::move(*skill));
    }
}

const SkillRecord* BaseSkill::getSkill(SkillSlot slot) const {
    // start counts templeIndex_ up before the cast, so the running temple skill lies one behind it
    // and getCurTempleSkill already gives the next. At index 0 the subtraction becomes a huge
    // unsigned number, which fails the test and gives null.
    if (slot == SkillSlot::Hu)
        return templeIndex_ - 1 < templeSkArr_.size() ? &templeSkArr_[templeIndex_ - 1] : nullptr;
    const std::optional<SkillRecord>& skill = cfgSkill_[size_t(slot)];
    return skill ? &*skill : nullptr;
}

const SkillRecord* BaseSkill::getCurTempleSkill() const {
    return templeIndex_ < templeSkArr_.size() ? &templeSkArr_[templeIndex_] : nullptr;
}

// Made at first use from the Kong record, which is dereferenced without a test: callers must make
// sure that the slot has one.
KongSkillCheck& BaseSkill::kongSkillCheck() {
    if (!kongSkillCheck_) kongSkillCheck_ = std::make_unique<KongSkillCheck>(owner_, *getSkill(SkillSlot::Kong));
    return *kongSkillCheck_;
}

bool BaseSkill::checkKongSkRelease(KongSkillType trigger, double param) {
    const SkillRecord* skill = getSkill(SkillSlot::Kong);
    return skill && skill->kong && skill->kong->kongType == trigger && kongSkillCheck().checkRelease(param);
}

bool BaseSkill::getCanRevive() {
    return getSkill(SkillSlot::Kong) && kongSkillCheck().getCanRevive();
}

void BaseSkill::doRevive() {
    if (getSkill(SkillSlot::Kong)) kongSkillCheck().doRevive();
}

// The owners "2", "7" and "38" need a foe within their own range; for others any living foe will
// do.
bool BaseSkill::checkMieAoRelease() {
    if (owner_.id == "2") return !skillRangeFunc_.getAllOPPLiveArrWithMyPosInYX(3, 1).empty();
    if (owner_.id == "7") return !skillRangeFunc_.getNear3p3Arr().empty();
    if (owner_.id == "38") return !skillRangeFunc_.getAllOPPLiveArrWithMyPosInYX(2, 1).empty();
    return !skillRangeFunc_.getAllOPPLiveArr().empty();
}

double BaseSkill::getRealShaSkOdds() const {
    // The lock wins over any addition. Without a Sha skill the odds are the addition alone.
    return shaLock_ ? 0 : (getShaSkill() ? getShaSkill()->odds : 0) + fShaOddsAdd_;
}

void BaseSkill::addBuffRateBySkType(SkillSlot slot, double add) {
    // Temple skills do not live in cfgSkill_, so this slot must not be used as an index into it.
    if (slot == SkillSlot::Hu) return;
    // A skill without a rate stays without one, and a reduction stops at 0: 0.2 with -0.5 gives 0,
    // not -0.3.
    if (std::optional<SkillRecord>& skill = cfgSkill_[size_t(slot)]; skill && skill->buffRate)
        skill->buffRate = std::max(*skill->buffRate + add, 0.);
}

double BaseSkill::getRealBuffRate(const SkillRecord& skill) const {
    // The additions are summed before they multiply. With 0.1 in general, 0.2 for super skills and
    // a rate of 0.5, a super skill gets 1.3 * 0.5 = 0.65 and another 0.55. A missing rate counts
    // as 1.
    return (1 + fBuffRateAdd_ + (skill.isSuper() ? fMieAoBuffRateAdd_ : 0)) * skill.buffRate.value_or(1);
}

void BaseSkill::start(SkillSlot slot) {
    // The undo steps of an earlier cast run before the new one begins, so they cannot take back
    // what it sets up.
    endCast();
    memory_->times.clear();
    bRunning_ = true;
    bAoRunning_ = slot == SkillSlot::Ao;
    // Ao also counts as a running Mie, and every start sets both flags afresh.
    bMieRunning_ = bAoRunning_ || slot == SkillSlot::Mie;
    // Must come before getSkill, which looks one behind the index for this slot.
    if (slot == SkillSlot::Hu) ++templeIndex_;
    if (const SkillRecord* skill = getSkill(slot)) Cast(owner_, *skill).run(SkillEvent::start);
}

void BaseSkill::endCommonSkill() {
    memory_->times.clear();
    resetSkillRunning();
}

void BaseSkill::endMieSkill() {
    bMieRunning_ = false;
    endCommonSkill();
}

// Leaves bMieRunning_ as it is; resetMieSkillRunning and endMieSkill clear that flag first.
void BaseSkill::resetSkillRunning() {
    bRunning_ = false;
    if (!atCastEnd_.empty()) endCast();
}

void BaseSkill::resetMieSkillRunning() {
    bMieRunning_ = false;
    resetSkillRunning();
}

void BaseSkill::atCastEnd(std::function<void()> undo) {
    atCastEnd_.push_back(std::move(undo));
}

void BaseSkill::endCast() {
    // The list is emptied before the steps run, so one that registers another step or ends the
    // cast again does not disturb this loop. They run in the order in which they were added.
    for (const auto& undo : std::exchange(atCastEnd_, {})) undo();
}

void BaseSkill::unlockAfter(double seconds, std::function<void()> unlock) {
    // The waits hang on a node of the owner, made at first use, which ownerDied removes.
    if (!lockClock_) lockClock_ = owner_.add<Node>();
    lockClock_->after(seconds, std::move(unlock));
}

void BaseSkill::ownerDied() {
    if (lockClock_) lockClock_->remove();
}

void BaseSkill::setCurChosenUnAtker(BaseSoldier* unit) {
    memory_->curChosenUnAtker = unit;
}

void BaseSkill::setCurSkillTotem(BaseSoldier* totem) {
    memory_->curSkillTotem = totem;
}

void BaseSkill::doSkill(SkillSlot slot, std::string_view events, BaseSoldier* target) {
    // An empty slot is replaced by a blank record, so the events are still dispatched, though
    // without any art, which needs an id.
    const SkillRecord none;
    triggerSkill(getSkill(slot) ? *getSkill(slot) : none, events, target);
}

void BaseSkill::doTempleSkill(std::string_view events, const Soldiers& units) {
    const SkillRecord* skill = getRealeaseTempleSkill();
    if (!skill) return;
    Cast cast(owner_, *skill);
    cast.passed = units;
    dispatch(cast, events);
}

void BaseSkill::triggerSkill(const SkillRecord& skill, std::string_view events, BaseSoldier* target, FromEffect from) {
    Cast cast(owner_, skill);
    cast.target = target;
    cast.fromEffect = from == FromEffect::yes;
    dispatch(cast, events);
}

// Runs the attack alone and goes past dispatch, so neither the drawing order nor any art is
// touched.
void BaseSkill::triggerAttackSkill(const SkillRecord& skill, BaseSoldier* given) {
    Cast cast(owner_, skill);
    cast.target = cast.given = given;
    cast.run(SkillEvent::attack);
}

// After its type, a part may name an animation that only shows where the caster stands: "ATTACK_skill2.1~BUFF".
void BaseSkill::dispatch(Cast& cast, std::string_view events) {
    owner_.updateZorder();
    while (!events.empty()) {
        std::string_view art = takeUpTo(events, '~');
        // The part "ATTACK_skill2.1" gives the type "ATTACK" and leaves "skill2.1" in art; the
        // part "BUFF" leaves art empty.
        const std::string_view type = takeUpTo(art, '_');
        // Kept because the event may move the owner. If he is visible afterwards the art appears
        // at his new place, if hidden at this one.
        const Point before = owner_.pos;
        if (type == "flashlight")
            owner_.flashlight.showFlashlight(bMieRunning_, bAoRunning_);
        else if (type == "earthquake")
            the<FightDirector>().getFightLayer()->showEarthQuake();
        else if (type != "shapeShift")
            cast.run(eventOf(type));
        // Tested after the event, which may have changed the owner. A "shapeShift" runs no event,
        // but its art is still shown here.
        if (!art.empty() && !cast.skill.skId.empty() && owner_.parent())
            cast.showArt(art, *owner_.parent(), (owner_.visible ? owner_.pos : before) + owner_.armNode->pos);
    }
}

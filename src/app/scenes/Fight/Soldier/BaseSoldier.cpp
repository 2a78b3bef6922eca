/*
 * Builds a unit in stages and keeps its figure, stat sheet and attachments in step. `init` makes
 * the node and figure first, because `initCardInfo` puts weapon, bar and ground on them. `equip`
 * then creates the sheet, on which hit points, weapon and leader set-up depend. `allInit` comes
 * last, since it looks for partners among the allies already listed. Whenever the figure is
 * replaced, its points, callbacks and, for the unit's own figure, its weapon are set again.
 */
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ReplaceEquip.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/WorldMap/MapPlace.h"
#include "app/scenes/Fight/Buff/BuffCheck.h"
#include "app/scenes/Fight/Effects/HpBar.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/FightCommon/Stats/FightHurtRecord.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/BeautyBuff.h"
#include "app/scenes/Fight/Skill/BossSkillAi.h"
#include "app/scenes/Fight/Skill/Leader/ShenSkillAnim.h"
#include "app/scenes/Fight/Skill/Leader/TempleSkillAnim.h"
#include "app/scenes/Fight/Skill/SkSoldierShift.h"
#include "app/scenes/Fight/Soldier/AngerGet.h"
#include "app/scenes/Fight/Soldier/Pet.h"
#include "app/scenes/Fight/Talent/BaseGift.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Particles.h"

namespace {

constexpr Color summonColor{200, 100, 255};

// A figure without the bone gives its origin, so a missing marker shifts an effect and stops
// nothing.
Point pointOf(const Figure& figure, std::string_view bone) {
    return figure.bonePoint(bone).value_or(Point{});
}

}  // namespace

BaseSoldier::BaseSoldier(std::string unitId, SoldierGroupType side, int statisticsTag)
    : initId(std::move(unitId)),
      id(HFunc::getFightCid(initId)),
      dataTag(statisticsTag),
      soldierType_(FightData::soldierTypeOf(initId)),
      soldierGroupType_(side) {}

BaseSoldier::~BaseSoldier() = default;

FightLayer& BaseSoldier::layer() {
    return *the<FightDirector>().getFightLayer();
}

std::string BaseSoldier::figureFile() const {
    return ArmatureFile::unit(id);
}

void BaseSoldier::init() {
    armNode = &add<Node>();
    // Tint and opacity set on the unit have to pass through both nodes to reach the figure.
    passesOpacity = passesTint = armNode->passesOpacity = armNode->passesTint = true;
    armature = &armNode->add<Figure>(figureFile());
    // `forward()` reads this sign: -1 means towards higher columns, 1 towards lower ones.
    armature->scaleX = isArmy() ? -1 : 1;
    // Taken here only; `replaceArmature` leaves it as it was.
    flashPosition = pointOf(*armature, "FL");
    setArmatureAllThing();
    if (soldierType_ == SoldierType::Boss) bossSkillAi_ = std::make_unique<BossSkillAi>(*this);
    // The head may be bound later or be gone, so it is looked up at each change.
    buffList.onChange = [this] {
        if (fightHead_) fightHead_->refreshBuffState();
    };
}

void BaseSoldier::equip(const CardInfo& info) {
    fightFactor_ = std::make_unique<FightFactor>(initId, soldierGroupType_, info);
    // At least 1, so that a sheet with no hit points doesn't make a unit that starts empty, and
    // `getHpPer` has something to divide by.
    hp = curHp = std::max(1.0, fightFactor_->getRealHp());
    maxAnger = AngerGet::getMaxAnger();
    atkRange = fightFactor_->getAtkRange();
    baseSkill_ = std::make_unique<BaseSkill>(*this);
    baseGift_ = std::make_unique<BaseGift>(*this);
    buffCheck_ = std::make_unique<BuffCheck>(*this);
    skSoldierShift_ = std::make_unique<SkSoldierShift>(*this);
}

void BaseSoldier::initCardInfo(const CardInfo& info) {
    the<FightDirector>().getSoldierHurtRecord().setCardInfo(soldierGroupType_, dataTag, info);
    equip(info);
    // One of the two grounds for `getBAoyi`; the other is a living partner.
    equipRelated_ = the<DICT>().getBaseEquipByEid(fightFactor_->getWid())["related_hero"].toText() == initId;
    checkWeaponChange();
    idleEv();
    const bool marked = BattleMode::current().marksSides;
    if (!isArmy() || marked) addHpBar();
    if (marked) addGround();
    // After `addHpBar`, so that a new bar shows the starting hit points.
    refreshCurrentHp();
    BeautyBuff::apply(*fightFactor_);
}

void BaseSoldier::allInit() {
    baseGift_->checkInit();
    if (soldierType_ != SoldierType::Hero) return;
    // A second call would otherwise list the same partners twice.
    togetherHeroes_.clear();
    const std::vector<Json> partners = the<DICT>().getBaseCardByCid(initId)["together_list"].items();
    for (BaseSoldier* ally : the<FightDirector>().getAlliesArr(*this))
        if (std::ranges::count(partners, Json(ally->initId)) > 0) togetherHeroes_.emplace_back(ally);
}

void BaseSoldier::retakeMaxHp() {
    if (getBFake()) return;
    // The share must be read before `hp` changes. With 300 of 600 and a new maximum of 900, it is
    // 0.5 and leaves 450. A proxy is skipped above, as its sheet is its boss's.
    const double share = getHpPer();
    hp = std::max(1.0, getFightFactor().getRealHp());
    curHp = hp * share;
}

// Needs the sheet from `equip`, which it reads for the pet; without pet data the leader has none.
void BaseSoldier::setBLeader() {
    bLeader_ = true;
    shenSkillAnim_ = std::make_unique<ShenSkillAnim>(*this);
    templeSkillAnim_ = std::make_unique<TempleSkillAnim>(*this);
    if (fightFactor_->petSkillData().empty()) return;
    pet_ = add<Pet>(*this);
    pet_->z = 100;
}

SkillRangeFunc& BaseSoldier::getSkRangeFunc() const {
    return baseSkill_->getSkRangeFunc();
}

// Reads the unit's own sheet, whereas `getFightFactor` would give a proxy its boss's.
enumCrystalType BaseSoldier::getSuperSkillType() const {
    return fightFactor_->getSuperSkillType();
}

// Validity is tested at each call, so when the first partner falls the next one takes over, and
// the bonus ends with the last.
BaseSoldier* BaseSoldier::getTogetherHero() const {
    for (const auto& partner : togetherHeroes_)
        if (HFunc::isSoldierValid(partner.get())) return partner.get();
    return nullptr;
}

void BaseSoldier::setFightHead(HeroHead& head) {
    fightHead_ = head;
}

HeroHead* BaseSoldier::getFightHead() const {
    return fightHead_.get();
}

void BaseSoldier::bindLeaderHead(HpHead& head) {
    leaderHead_ = head;
}

HpHead* BaseSoldier::getLeaderHead() const {
    return leaderHead_.get();
}

Color BaseSoldier::getDefaultColor() const {
    return bCallSoldier ? summonColor : Color::white;
}

Point BaseSoldier::getBShotPos() const {
    return pos + armNode->pos + bHitPosition;
}

Point BaseSoldier::getFirePos() const {
    const auto hand = armature->bonePoint("SHOT");
    if (!hand) return pos + Point{0, 60};
    // Mirrors the hand by the figure's sign, since the bone's point ignores it: x = -40 on a
    // figure with scale -1 becomes 40. Height stays.
    return toParent()(Point{hand->x * armature->scaleX, hand->y} + armNode->pos);
}

// Tests the whole cell it stands in, not its drawing; off the grid nothing matches.
bool BaseSoldier::getPointBInSoldier(Point point) const {
    const auto own = cell();
    return own && FightData::getRect(*own).contains(point);
}

void BaseSoldier::replaceArmature(std::string_view figure) {
    // The new figure takes the pointer before the old one goes, so `armature` is never left
    // dangling and the old look can still be copied.
    Figure& old = *std::exchange(armature, &armNode->add<Figure>(ArmatureFile::unit(figure)));
    armature->scaleX = old.scaleX;
    armature->visible = old.visible;
    armature->grey = old.grey;
    // The shift from the last hit belonged to the old figure; undoing it on the new one would
    // displace it.
    shaken_ = {};
    old.remove();
    setArmatureAllThing();
    if (figure == id) checkWeaponChange();
}

// Runs for each new figure, as bones and callbacks belong to the figure. The first run comes
// before there is a bar, hence the check.
void BaseSoldier::setArmatureAllThing() {
    bHitPosition = pointOf(*armature, "bHit");
    buffPosition = pointOf(*armature, "BUFF");
    hpBarPosition = id == "s01" ? Point{} : pointOf(*armature, "HP");
    if (hpBar_) hpBar_->pos = hpBarPosition;
    if (armature->bonePoint("lizi")) {
        // A leader's particles are named after the id that belongs to its animation, other units'
        // after `initId`.
        const std::string form = soldierType_ == SoldierType::Leader ? HFunc::getDefaultLeaderIdByAnimId(id) : initId;
        armature->bone("lizi")->add<Particles>(formatText("Img/Fight/particle/%s.plist", form)).z = 100;
    }
    armature->onStart = [this](const std::string& animation) { onAnimationStart(animation); };
    armature->onComplete = [this](const std::string& animation) { onAnimationEnd(animation); };
    armature->onFrameEvent = [this](const std::string& text) { onFrameEvent(text); };
}

// Beside the figure and not in it, so that it is neither mirrored nor reddened.
void BaseSoldier::addHpBar() {
    hpBar_ = armNode->add<HpBar>(isArmy() ? HpBar::BarTypeGreen : HpBar::BarTypeRed);
    hpBar_->pos = hpBarPosition;
    hpBar_->z = 100;
}

void BaseSoldier::addGround() {
    bottomPar = &armNode->add<Figure>(ArmatureFile::common("extra"));
    bottomPar->pos = {0, 10};
    bottomPar->z = -1;
    bottomPar->play(isArmy() ? "pvpOwnBottom" : "pvpBottom");
}

// Either may be missing: outside the modes that mark sides, the army has no bar and nobody has
// ground.
void BaseSoldier::showMarks(bool shown) {
    if (hpBar_) hpBar_->visible = shown;
    if (bottomPar) bottomPar->visible = shown;
}

void BaseSoldier::checkWeaponChange() {
    const std::string& wid = fightFactor_->getWid();
    // Without a weapon id the fashion isn't looked at either.
    if (wid.empty()) return;
    ReplaceEquip::changeWeapon(*armature, wid, initId);
    // The fashion's weapon goes on second, over the real one, unless its flag is set.
    if (const auto fashion = fightFactor_->getLeaderFashionData(); fashion && !fashion->use_fashion_lgw)
        ReplaceEquip::changeWeapon(*armature, fashion->armId + "FB", initId);
}

void BaseSoldier::showOfficePic() {
    const int office = fightFactor_->getOfficeLv();
    if (office < MapPictures::firstBadge) return;
    auto& badge = add<Sprite>(MapPictures::getPosPic(office));
    badge.pos = hpBarPosition;
    badge.z = 1000;
    // One pulse lasts 0.6 seconds, so the badge beats five times in its 3 seconds; its removal
    // also ends the endless action.
    badge.run(forever(seq(scaleTo(0.4, 1.1f), scaleTo(0.2, 0.9f))));
    badge.run(seq(delay(3), removeSelf()));
}

void BaseSoldier::setHeaderArrow() {
    // One arrow at a time, and for leaders only; the weak reference empties once the arrow is
    // gone, so it can be shown again.
    if (leaderArrow_ || !getBLeader()) return;
    auto& arrow = add<Figure>(ArmatureFile::common("touchArrow"));
    arrow.pos = hpBarPosition + Point{10, 0};
    arrow.play("zhunxin");
    leaderArrow_ = arrow;
}

void BaseSoldier::removeLeaderArrow() {
    if (leaderArrow_) leaderArrow_->remove();
}

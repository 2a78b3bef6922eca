#include "app/scenes/Fight/Talent/BaseGift.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/SkillWatch.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Talent/GiftRow.h"

namespace {

const GiftRow* getGiftById(GiftId id) {
    static const std::vector<GiftRow> rows = talents::catalogue();
    const auto found = std::ranges::find(rows, id, &GiftRow::id);
    return found == rows.end() ? nullptr : &*found;
}

template <class Hook, class... A>
auto fire(Gift& gift, Hook hook, A&&... args) {
    if (const SkillWatch* watch = theIfAny<SkillWatch>()) watch->onGift(gift.owner, gift.row.id);
    return (gift.row.*hook)(gift, args...);
}

// Until `visit` answers true. A hook may add talents, which the same walk reaches, and take them away.
template <class Hook, class Visit>
bool walk(const std::vector<std::shared_ptr<Gift>>& gifts, Hook hook, Visit visit) {
    for (size_t i = 0; i < gifts.size(); ++i)
        if (gifts[i]->row.*hook && visit(*std::shared_ptr(gifts[i]))) return true;
    return false;
}

template <class Hook, class... A>
void runAll(const std::vector<std::shared_ptr<Gift>>& gifts, Hook hook, A&&... args) {
    walk(gifts, hook, [&](Gift& gift) { return fire(gift, hook, args...), false; });
}

template <class Hook, class... A>
double sumOf(const std::vector<std::shared_ptr<Gift>>& gifts, Hook hook, A&&... args) {
    double sum = 0;
    walk(gifts, hook, [&](Gift& gift) { return sum += double(fire(gift, hook, args...)), false; });
    return sum;
}

template <class Hook>
bool firstYes(const std::vector<std::shared_ptr<Gift>>& gifts, Hook hook) {
    return walk(gifts, hook, [&](Gift& gift) { return fire(gift, hook); });
}

}  // namespace

BaseGift::BaseGift(BaseSoldier& owner) : owner_(owner) {
    if (owner.getSoldierType() == SoldierType::Hero) {
        reorgHeroGift();
        addPosGift();
    } else if (owner.getBBigBoss()) {
        addGiftByTeam("bigboss_1");
    }
}

BaseGift::~BaseGift() = default;

void BaseGift::reorgHeroGift() {
    constexpr std::pair<int, char> thresholds[]{{1, 'e'}, {3, 'a'}, {5, 'b'}, {8, 'c'}, {10, 'd'}};
    const FightFactor& sheet = owner_.getFightFactor();
    const int star = sheet.rules().firstBattle ? 1 : sheet.getStar();
    for (const auto& [needed, letter] : thresholds)
        if (star >= needed) addGiftByTeam(GiftId(owner_.id + "_" + letter));
}

void BaseGift::addPosGift() {
    if (owner_.getFightFactor().rules().firstBattle) return;
    addGiftByTeam("1_office");
    addGiftByTeam("2_office");
    if (FightDirector::getBPvpMode()) addGiftByTeam("3_office");
}

bool BaseGift::containId(GiftId id) const {
    return std::ranges::any_of(usrGiftArr_, [id](const auto& gift) { return gift->row.id == id; });
}

void BaseGift::addGiftByTeam(GiftId id) {
    if (const GiftRow* row = getGiftById(id); row && !containId(id))
        usrGiftArr_.push_back(std::make_shared<Gift>(Gift{*row, owner_}));
}

void BaseGift::removeGiftById(GiftId id) {
    std::erase_if(usrGiftArr_, [id](const auto& gift) { return gift->row.id == id; });
}

std::vector<GiftId> BaseGift::ids() const {
    std::vector<GiftId> held;
    for (const auto& gift : usrGiftArr_) held.push_back(gift->row.id);
    return held;
}

bool BaseGift::doRevive() {
    bool revived = false;
    walk(usrGiftArr_, &GiftRow::doRevive, [&](Gift& gift) { return revived = fire(gift, &GiftRow::doRevive), true; });
    return revived;
}

void BaseGift::runBySkill(GiftId id, const SkillRecord& skill, BaseSoldier* target) {
    walk(usrGiftArr_, &GiftRow::bySkill, [&](Gift& gift) {
        if (gift.row.id == id) fire(gift, &GiftRow::bySkill, skill, target);
        return gift.row.id == id;
    });
}

void BaseGift::checkInit() {
    runAll(usrGiftArr_, &GiftRow::init);
}

void BaseGift::checkStartFight() {
    runAll(usrGiftArr_, &GiftRow::startFight);
}

void BaseGift::checkHpChange() {
    runAll(usrGiftArr_, &GiftRow::hpChange);
}

void BaseGift::checkRecover() {
    runAll(usrGiftArr_, &GiftRow::recover);
}

void BaseGift::checkDead() {
    runAll(usrGiftArr_, &GiftRow::dead);
}

void BaseGift::checkKillOne() {
    runAll(usrGiftArr_, &GiftRow::killOne);
}

void BaseGift::checkVoid() {
    runAll(usrGiftArr_, &GiftRow::dodge);
}

void BaseGift::checkAttack(BaseSoldier& target) {
    runAll(usrGiftArr_, &GiftRow::attack, target);
}

void BaseGift::checkNorAtkHitHurt(double hurt, BaseSoldier& target) {
    runAll(usrGiftArr_, &GiftRow::norAtkHitHurt, target, hurt);
}

void BaseGift::checkCritical(BaseSoldier& target, double hurt) {
    runAll(usrGiftArr_, &GiftRow::critical, target, hurt);
}

void BaseGift::checkBuffTrigger(BaseBuff& buff) {
    runAll(usrGiftArr_, &GiftRow::buffTrigger, buff);
}

void BaseGift::checkBuffHarm(BaseBuff& buff, double harm) {
    runAll(usrGiftArr_, &GiftRow::buffHarm, buff, harm);
}

void BaseGift::checkSoldierDead(BaseSoldier& dead) {
    runAll(usrGiftArr_, &GiftRow::soldierDead, dead);
}

void BaseGift::checkCallSoldierDead(BaseSoldier& dead) {
    runAll(usrGiftArr_, &GiftRow::callSoldierDead, dead);
}

bool BaseGift::getCanRevive() {
    return firstYes(usrGiftArr_, &GiftRow::canRevive);
}

bool BaseGift::getIgnoreDefence() {
    return firstYes(usrGiftArr_, &GiftRow::ignoreDefence);
}

bool BaseGift::getIgnoreMDefence() {
    return firstYes(usrGiftArr_, &GiftRow::ignoreMDefence);
}

bool BaseGift::getImmuneDemension() {
    return firstYes(usrGiftArr_, &GiftRow::immuneDemension);
}

bool BaseGift::getImmuneBuff(BaseBuff& buff) {
    return sumOf(usrGiftArr_, &GiftRow::immuneBuff, buff) > 0;
}

double BaseGift::getAttackAdd(BaseSoldier& target) {
    return sumOf(usrGiftArr_, &GiftRow::attackAdd, target);
}

double BaseGift::getHurtReduce(BaseSoldier& atker, AtkType type) {
    return sumOf(usrGiftArr_, &GiftRow::hurtReduce, atker, type);
}

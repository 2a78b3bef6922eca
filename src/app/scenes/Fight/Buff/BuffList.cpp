/*
 * Keeps a unit's buffs, at most one of each id, and decides which may join and which must go.
 * addBuff() passes a new buff through the immunities before it takes a place and becomes active;
 * each removal ends in removeBuff(), which stops the buff and reports the change. The questions at
 * the end read the same array.
 */
#include "app/scenes/Fight/Buff/BuffList.h"

#include "app/scenes/Fight/Buff/BaseBuff.h"
#include "app/scenes/Fight/Buff/BuffCheck.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

void BuffList::addBuff(const BuffParams& params) {
    const BuffRow* row = CfgBuff::getCfg(params.buffId);
    if (!row || owner_.getBDead()) return;
    const auto buff = std::make_shared<BaseBuff>(owner_, *row, params);
    // The word and the allies' combo come before the immunities, so a buff that is then refused
    // still sets them off.
    buff->showFeedback();
    buff->doAlliesBuffCombo();
    if (owner_.getBaseGift().getImmuneBuff(*buff) || owner_.getBuffCheck().getImmuneBuff(row->id)) return;
    if (buff->getBDebuff()) {
        if (getBInvincible()) return;
        owner_.getBaseGift().checkBuffTrigger(*buff);
    }

    // The longer remaining time wins: 5 seconds replace a buff with 3 left, while an equal time is
    // dropped. The new buff takes the slot before the old one stops, so the old one's end already
    // meets it there.
    const auto place = std::ranges::find(buffArr_, row->id, &BaseBuff::getBuffId);
    if (place == buffArr_.end())
        buffArr_.push_back(buff);
    else if ((*place)->getRestTime() < buff->getRestTime())
        std::exchange(*place, buff)->stopActive();
    else
        return;
    // It must be in the list by now, since its start hook may remove it through the list.
    buff->active();
    onChange();
}

// It leaves the list first: what its end sets off no longer meets it.
void BuffList::removeBuff(BaseBuff& buff) {
    const auto kept = buff.shared_from_this();
    // A buff that has already left is neither stopped nor reported again.
    if (!std::erase(buffArr_, kept)) return;
    buff.stopActive();
    onChange();
}

void BuffList::removeBuffById(BuffType id) {
    if (BaseBuff* buff = getBuffById(id)) removeBuff(*buff);
}

void BuffList::removeBadBuff() {
    removeWhere(CfgBuff::isBad);
}

void BuffList::removeAllBuff() {
    removeWhere([](BuffType) { return true; });
}

void BuffList::removeWhere(bool (*picked)(BuffType)) {
    // Walks a copy, because each removal changes the array and an end hook may change it further.
    for (const auto& buff : std::vector(buffArr_))
        if (picked(buff->getBuffId())) removeBuff(*buff);
}

BaseBuff* BuffList::getBuffById(BuffType id) const {
    const auto found = std::ranges::find(buffArr_, id, &BaseBuff::getBuffId);
    return found == buffArr_.end() ? nullptr : found->get();
}

std::vector<BuffType> BuffList::getAllBuff() const {
    std::vector<BuffType> ids;
    for (const auto& buff : buffArr_) ids.push_back(buff->getBuffId());
    return ids;
}

bool BuffList::getBInPlusBuff() const {
    // False for an empty list, as all_of is true of nothing.
    return !std::ranges::all_of(buffArr_, &BaseBuff::getBDebuff);
}

bool BuffList::getBInDeBuff() const {
    return std::ranges::any_of(buffArr_, &BaseBuff::getBDebuff);
}

bool BuffList::getBInDOT() const {
    return std::ranges::any_of(buffArr_, CfgBuff::getBDOT, &BaseBuff::getBuffId);
}

bool BuffList::holds(BuffType id) {
    using enum BuffType;
    return id == Dizzy || id == StirUp || id == Frozen || id == Petrifaction;
}

bool BuffList::isHeld() const {
    return std::ranges::any_of(buffArr_, holds, &BaseBuff::getBuffId);
}

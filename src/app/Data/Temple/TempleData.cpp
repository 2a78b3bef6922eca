/*
 * Keeps the temple's gods, the battle deck and the god trial in step with the server's replies,
 * and works out the tips from them. A god block updates deck, gods and states at once but merely
 * marks the tips as due; they are computed at a later merge step, because they depend on the god
 * items too. The deck screen edits a separate copy, which is reset whenever the real deck is set.
 */
#include "app/Data/Temple/TempleData.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Temple/TempleItemData.h"
#include "app/Network/Replies.h"

TempleData::TempleData() {
    Replies& replies = the<Replies>();
    replies.take(*this, Merge::god, [this](const Json& block) { addTempleWithTab(block); });
    // Not before the god items of the same reply are merged.
    replies.take(*this, Merge::shardTips, [this](const Json&) {
        // The exchange clears the mark as it reads it, so one god block leads to one computation
        // and replies without gods skip it.
        if (std::exchange(tipsAreDue_, false)) setAllRedTip();
    });
    replies.on(*this, {Req::GodDungeonInfo, Req::GodEnd, Req::GodClear},
               [this](const Json& data) { setGodDungeonInfo(data); });
    // Of a battle that is left no reply tells the team.
    replies.on(*this, {Req::GodStart},
               [this](const Json&) { trial_ = trial_.with("deck", the<Replies>().sent()["card_deck"]); });
    // The handler above also runs for these two requests and stores the trial and the room; here
    // just the award is kept.
    replies.on(*this, {Req::GodEnd}, [this](const Json& data) { setDunAwardData(data["api_return"]); });
    replies.on(*this, {Req::GodClear}, [this](const Json& data) { setClearAwardData(data["api_return"]); });
}

Catalogue<TempleModule>& TempleData::gods() {
    return builtOnce(gods_, the<DICT>().getAllBaseTemple());
}

void TempleData::addTempleWithTab(const Json& block) {
    if (!block.exists()) return;
    if (block["god_deck"].exists()) setTempleDeck(taken<std::vector<std::string>>(block["god_deck"]));
    clearStatus_ = ClearStatus(taken<int>(block["clear_status"]));
    // Replaces the former count, so it relies on the block listing all owned gods. `setCfgRedTip`
    // compares it with the gods placed in the deck.
    ownedCount_ = block["gods"].size();
    // Has to come before `setStates`, which walks `gods_` directly and so needs the catalogue to
    // be built, and which has the last word on each state.
    updateEach(gods(), block["gods"]);
    setStates(block);
    tipsAreDue_ = true;
}

void TempleData::setStates(const Json& block) {
    constexpr int levelsPerGod = 10;
    // If the current god's number is 3, the two before it are passed, which gives (3 - 1) * 10 =
    // 20: gods that open at level 20 or lower become callable.
    const int64_t unlockLevel = (HFunc::checkCidInt(block["current_god"].toText()) - 1) * levelsPerGod;
    callRed_ = false;
    for (auto& [id, god] : gods_) {
        if (god.open_lv_ && *god.open_lv_ <= unlockLevel) god.state_ = GodState::callable;
        // Tested after the level, so that an owned god doesn't end up callable and light the call
        // tip.
        if (block["gods"][id].exists()) {
            god.state_ = GodState::owned;
            god.ugid_ = id;
        }
        callRed_ |= god.state_ == GodState::callable;
    }
}

MainStats TempleData::getAllUserTempleAdd() const {
    MainStats sum;
    for (const auto& [id, god] : gods_)
        if (god.state_ == GodState::owned) sum += god.hero_add_;
    return sum;
}

int TempleData::getTempleNum() const {
    return int(std::ranges::count_if(gods_, [](const auto& entry) { return entry.second.state_ != GodState::locked; }));
}

std::optional<TempleStarInfo> TempleData::getTempleStarInfoByGidAndStar(std::string_view godId, int star) const {
    const Json row = the<DICT>().serverBaseTempleStarUpData[godId][std::to_string(star)];
    if (!row.exists()) return {};
    const std::vector<StuffCount> cost = readAwardMap(row["cost"]);
    // A star without a cost still exists, so the caller gets the default values, with `canUp`
    // false, rather than none. Otherwise just the first cost entry counts.
    if (cost.empty()) return TempleStarInfo{};
    const TempleItemModule* item = the<TempleItemData>().getAllUserTempleItemsByItemId(cost[0].id);
    return TempleStarInfo{.gitemId = cost[0].id,
                          .num = cost[0].num,
                          .havenum = countOf(item),
                          .canUp = item && item->num_ >= cost[0].num};
}

// Resets the screen's copy as well, so a selection still being edited is lost when a reply brings
// a deck.
void TempleData::setTempleDeck(std::vector<std::string> deck) {
    deck_ = std::move(deck);
    initTempTempleDeck();
}

std::vector<DeckGod> TempleData::getTempleDeckData() {
    std::vector<DeckGod> fighting;
    for (const std::string& id : deck_) {
        const TempleModule* god = getAllUserTempleByUtid(id);
        // An id that finds no god ends the list: of "3_god", "", "5_god" just the first fights.
        if (!god) break;
        fighting.push_back({id, god->lv_, god->star_});
    }
    return fighting;
}

void TempleData::initTempTempleDeck() {
    tempDeck_ = deck_;
    std::erase(tempDeck_, "");
}

bool TempleData::addTempTempleDeck(const std::string& godId) {
    // Works on a copy so that a refused god leaves the selection as it was. `erase` returning 0
    // means the god was not in, so it is added; with two places taken of two, a third makes 3 > 2
    // and is refused.
    std::vector<std::string> toggled = tempDeck_;
    if (std::erase(toggled, godId) == 0) toggled.push_back(godId);
    if (std::ssize(toggled) > deckSize_) return false;
    tempDeck_ = std::move(toggled);
    return true;
}

int TempleData::getTempTempleDeckPos(std::string_view godId) const {
    const auto found = std::ranges::find(tempDeck_, godId);
    return found == tempDeck_.end() ? 0 : int(found - tempDeck_.begin()) + 1;
}

void TempleData::setAllRedTip() {
    setRedTip();
    setCfgRedTip();
}

void TempleData::setRedTip() {
    for (Ids* tips : {&itemRed_, &lvUpRed_, &starRed_, &itemGreen_}) tips->clear();
    for (const auto& [id, god] : gods_)
        if (god.state_ == GodState::owned) setTipsOf(god);
}

// Looks at the slots of the god's current level. An empty slot marks the god red if its item is
// held or composable, and otherwise puts the item's own id among the green ones, so one god can
// cause both.
void TempleData::setTipsOf(const TempleModule& god) {
    const std::vector<std::string>& slots = god.slots();
    bool allFilled = true;
    for (size_t slot = 0; slot < slots.size(); ++slot) {
        if (god.isFilled(slot)) continue;
        allFilled = false;
        const TempleItemModule* item = the<TempleItemData>().getAllUserTempleItemsByItemId(slots[slot]);
        if (item && (item->num_ > 0 || item->iscom_))
            itemRed_.insert(god.god_id_);
        else
            itemGreen_.insert(slots[slot]);
    }
    // A level without slots also counts as all filled. At the highest level there is nothing left
    // to raise.
    if (allFilled && god.lv_ < god.maxlv_) lvUpRed_.insert(god.god_id_);
    // Past the last star there is no row, hence no value and no tip.
    const std::optional<TempleStarInfo> nextStar = getTempleStarInfoByGidAndStar(god.god_id_, god.star_ + 1);
    if (nextStar && nextStar->canUp) starRed_.insert(god.god_id_);
}

// The tip for free deck places is not part of this one; screens ask for it through `getCfgRedTip`.
bool TempleData::getRedTip() const {
    return ComFunc::checkOpen(Feature::temple, Quiet::yes) &&
           (callRed_ || !itemRed_.empty() || !lvUpRed_.empty() || !starRed_.empty());
}

bool TempleData::getRedTip(std::string_view godId) const {
    return ComFunc::checkOpen(Feature::temple, Quiet::yes) &&
           (getLvUpRedTip(godId) || getStarRedTip(godId) || itemRed_.contains(godId));
}

void TempleData::setCfgRedTip() {
    // The size can grow here but not shrink below what `setMaxTempNum` set, up to 3. The second
    // skill's feature gives three places whether or not the first is open.
    if (ComFunc::checkOpen(Feature::templeSkill1, Quiet::yes)) deckSize_ = std::max(deckSize_, 2);
    if (ComFunc::checkOpen(Feature::templeSkill2, Quiet::yes)) deckSize_ = 3;
    if (deck_.empty()) return;
    const size_t placed = deck_.size() - size_t(std::ranges::count(deck_, ""));
    // Red while a place is free and an owned god is left to fill it: one god placed, three places
    // and two owned gives 1 < 3 and 1 < 2. With two placed of two owned it goes out.
    deckRed_ = placed < size_t(deckSize_) && placed < ownedCount_;
}

// Replaces the whole trial, including the deck that the start handler wrote into it.
void TempleData::setGodDungeonInfo(const Json& data) {
    trial_ = data["god"];
    roomInfo_ = data["room_info"];
}

// The item store's shards and hero tokens.

#include <algorithm>
#include <tuple>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Language/Language.h"

namespace {

// The hero or weapon as the bag lists its shards or tokens; none, with a line in the log, when the tables lack it.
std::optional<StuffInfo> listed(const StuffCount& entry) {
    // The tables are asked for the bare id, while the log gets the id as it came.
    const StuffId id(entry.id);
    StuffInfo info = ComFunc::getStuffInfoById(id.bare);
    if (!info.exists()) {
        logUnknownId(entry.id);
        return {};
    }
    info.becomeAward(entry);
    info.myNum_ = entry.num;
    return info;
}

// Entries that the tables lack are skipped, so the list can be shorter than `counts`. `neededKey`
// names the column with the number of shards needed. The marks stay false until markAndSort runs.
std::vector<Shards> readShards(const Json& counts, const Json& table, std::string_view neededKey) {
    std::vector<Shards> list;
    for (const StuffCount& entry : readAwardMap(counts)) {
        std::optional<StuffInfo> info = listed(entry);
        if (!info) continue;
        // The row is fetched while `info` still holds its id; the next statement moves it away.
        const Json row = table[info->id_];
        list.push_back(
            {std::move(*info), row[neededKey].toInt(), row["patch_gold"].toInt(), int(row["pinji"].toInt(1))});
    }
    return list;
}

// Without the suffix `rfind` gives `npos` and the whole id is kept, so "12_patch" and "12" both
// look for "12". The pointer leads into the list and must not be kept once the list is replaced or
// sorted.
const Shards* findShards(const std::vector<Shards>& list, std::string_view id) {
    const auto found = std::ranges::find(list, id.substr(0, id.rfind("_patch")), &Shards::id_);
    return found == list.end() ? nullptr : &*found;
}

// Marks those that can be made now, lists them first, and tells whether there are any.
bool markAndSort(std::vector<Shards>& list, int StuffInfo::*rank) {
    const int64_t gold = the<UserData>().getUserInfo().gold_;
    for (Shards& shards : list) shards.isRed_ = shards.num_ >= shards.needed_ && shards.patch_gold_ <= gold;
    // All parts sort downwards: those that can be made, then the caller's rank, the grade, the
    // count, and last the id, which settles ties. The key holds references into the entry, not
    // copies.
    const auto key = [=](const Shards& s) { return std::tie(s.isRed_, s.*rank, s.pinji_, s.num_, s.id_); };
    if (!std::ranges::is_sorted(list, std::greater{}, key)) std::ranges::sort(list, std::greater{}, key);
    // Since marked entries come first, the front alone answers for the whole list.
    return !list.empty() && list.front().isRed_;
}

}  // namespace

// A reply without this block leaves the old list, while one that has it replaces the list whole.
// The new list is unmarked and unsorted until setCardPatchItemRedTip is called.
void ItemData::addCardPatchWithTab(const Json& counts) {
    if (counts.exists()) allUserCardPatch = readShards(counts, the<DICT>().getAllBaseCard(), "card_patch");
}

void ItemData::addWeaponPatchWithTab(const Json& counts) {
    if (counts.exists()) allUserWeaponPatch = readShards(counts, the<DICT>().getAllBaseEquip(), "weapon_patch");
}

std::vector<Shards> ItemData::getAllPatch() const {
    std::vector<Shards> all = allUserCardPatch;
    all.insert(all.end(), allUserWeaponPatch.begin(), allUserWeaponPatch.end());
    return all;
}

const Shards* ItemData::getAllUserCardPatchById(std::string_view id) const {
    return findShards(allUserCardPatch, id);
}

const Shards* ItemData::getAllUserWeaponPatchById(std::string_view id) const {
    return findShards(allUserWeaponPatch, id);
}

// Compares with the gold of this moment, so it must run again after the shards or the gold change.
// Heroes of equal readiness are ranked by their stars, weapons below by quality.
void ItemData::setCardPatchItemRedTip() {
    redTipCardPatch = markAndSort(allUserCardPatch, &StuffInfo::init_star_);
}

void ItemData::setWeaponPatchItemRedTip() {
    redTipWeaponPatch = markAndSort(allUserWeaponPatch, &StuffInfo::quality_);
}

// The stored mark is as old as the last call that set it, but whether the feature is open is asked
// each time.
bool ItemData::getCardPatchItemRedTip() const {
    return redTipCardPatch && ComFunc::checkOpen(Feature::heroCompound, Quiet::yes);
}

bool ItemData::getWeaponPatchItemRedTip() const {
    return redTipWeaponPatch && ComFunc::checkOpen(Feature::heroCompound, Quiet::yes);
}

void ItemData::addCardMessageWithTab(const std::vector<StuffCount>& counts) {
    const std::string description = Language::getLanText("theSameNameCardToMessage");
    for (const StuffCount& entry : counts) {
        std::optional<StuffInfo> info = listed(entry);
        if (!info) continue;
        info->desc_ = description;
        HeroTokens& tokens = allUserCardMessage[info->id_];
        // Replaces everything but the new mark, which is carried over so that a changed count does
        // not clear it.
        tokens = {std::move(*info), tokens.isNew_};
    }
    // The list holds pointers into the catalogue and is rebuilt from all heroes, not just those in
    // `counts`; heroes whose count is 0 drop out.
    myMessageItemData.clear();
    for (const auto& [cid, tokens] : allUserCardMessage)
        if (tokens.num_ > 0) myMessageItemData.push_back(&tokens);
    std::ranges::sort(myMessageItemData, {}, [](const HeroTokens* tokens) {
        // The negated count puts larger counts first: 5 and 2 become -5 and -2. Equal counts are
        // ordered by the fight id.
        return std::pair(-tokens->num_, HFunc::getFightCid(tokens->id_));
    });
    setMessageItemRedTip();
}

// The walk must be begun before counts are noted, as each is compared with earlier ones. This call
// can raise the red dot but not lower it; that is left to the forced setter and
// getMessageItemRedTip.
void ItemData::setMessageItemRedTip() {
    messageItemNum.beginWalk();
    for (auto& [cid, tokens] : allUserCardMessage)
        if (tokens.num_ > 0 && messageItemNum.note(&tokens, tokens.num_)) tokens.isNew_ = redTipMessage = true;
}

void ItemData::setMessageNewTip(bool isNew) {
    for (auto& [cid, tokens] : allUserCardMessage)
        if (tokens.num_ > 0) tokens.isNew_ = isNew;
}

// Not const, because it also lowers the dot for good when no tokens are left.
bool ItemData::getMessageItemRedTip() {
    if (myMessageItemData.empty()) redTipMessage = false;
    return redTipMessage;
}

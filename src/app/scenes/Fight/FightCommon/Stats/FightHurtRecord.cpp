/*
 * Keeps a running damage total per side and tag, and ranks the totals when asked. Both writers go
 * through dealer(), which refuses units that are not recorded, so the queries filter by side
 * alone.
 */
#include "app/scenes/Fight/FightCommon/Stats/FightHurtRecord.h"

#include <algorithm>

namespace {

constexpr size_t listed = 5;

}  // namespace

FightHurtRecord::Dealer* FightHurtRecord::dealer(SoldierGroupType side, int tag) {
    // Looking a unit up creates it, so one with only a card is listed with a total of 0.
    return tag == 0 || side == SoldierGroupType::Hinder ? nullptr : &dealers_[{side, tag}];
}

void FightHurtRecord::setCardInfo(SoldierGroupType side, int tag, CardInfo info) {
    if (Dealer* unit = dealer(side, tag)) unit->cardInfo = std::move(info);
}

void FightHurtRecord::addData(SoldierGroupType side, int tag, double hurt) {
    if (Dealer* unit = hurt >= 0 ? dealer(side, tag) : nullptr) unit->total += hurt;
}

std::vector<FightHurtRecord::Entry> FightHurtRecord::getFinalData(SoldierGroupType side) const {
    std::vector<Entry> entries;
    for (const auto& [key, unit] : dealers_)
        if (key.first == side) entries.push_back({wholeOf(unit.total), key.second, unit.cardInfo});
    // Equal totals stay in the map's order, the lower tag first.
    std::ranges::stable_sort(entries, std::greater{}, &Entry::totalHurt);
    entries.resize(std::min(entries.size(), listed));
    const auto leader = std::find_if(entries.rbegin(), entries.rend(),
                                     [](const Entry& entry) { return entry.cardInfo && entry.cardInfo->leaderInfo; });
    // Moves the leader to the front and keeps the others in order: A, B, leader, D becomes leader,
    // A, B, D.
    if (leader != entries.rend()) std::rotate(leader, leader + 1, entries.rend());
    return entries;
}

std::optional<int64_t> FightHurtRecord::getMaxHurt() const {
    std::optional<int64_t> most;
    // An empty optional is less than any value, so the first total always replaces it.
    for (const auto& [key, unit] : dealers_) most = std::max(most, std::optional(wholeOf(unit.total)));
    return most;
}

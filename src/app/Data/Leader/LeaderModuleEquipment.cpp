// What the leader wears: decks, suits, the power of a set, and the advice on each piece in the bag.

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Leader/LeaderModule.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/LeaderRules.h"
#include "engine/base/Services.h"

namespace {

using Pieces = std::vector<const LWeaponModule*>;
using Advice = LWeaponModule::Advice;

// The positions of a piece's suit that `worn` and the piece itself fill.
std::array<bool, LWeaponModule::positions> filledPositions(const LWeaponModule& piece, Pieces worn) {
    // A flag is set for each position held by a piece of the same suit at `suitStage`. Two pieces
    // in one position count once, so it does no harm when `piece` is already in `worn`. A `pos_`
    // of 0 wraps to a huge index and fails the size test.
    std::array<bool, LWeaponModule::positions> filled{};
    worn.push_back(&piece);
    for (const LWeaponModule* member : worn) {
        const size_t index = size_t(member->pos_ - 1);
        if (member->suit_ == piece.suit_ && member->stage_ == LWeaponModule::suitStage &&
            index < piece.group_attrtext_.size())
            filled[index] = true;
    }
    return filled;
}

// Adds each piece's own bonus, and gathers the suit bonuses apart in `suits`. The caller's
// `isActive` decides which suit bonuses count: `setPowerOf` counts positions for a set that may
// only be imagined, while `getTypeAdd` reads the flag stored on each bonus.
Stats sumOf(const Pieces& worn, auto isActive) {
    Stats sum;
    LeaderRules::SuitSum suits;
    for (const LWeaponModule* piece : worn) {
        sum += piece->ownBonus();
        for (const LWeaponModule::SuitBonus& bonus : piece->group_attrnum_)
            if (isActive(*piece, bonus)) suits.add(piece->suit_, bonus._type, bonus._num);
    }
    return sum + suits.sum;
}

double setPowerOf(const Pieces& worn) {
    // `_jian` is the number of filled positions that a bonus needs. With three positions filled,
    // bonuses for 2 and 3 count and one for 5 does not.
    return powerOf(sumOf(worn, [&](const LWeaponModule& piece, const LWeaponModule::SuitBonus& bonus) {
        return bonus._jian <= std::ranges::count(filledPositions(piece, worn), true);
    }));
}

// Whether a wash could move an attribute of `spare` to `worn` with gain.
bool hasRoom(const LWeaponModule& worn, const LWeaponModule& spare) {
    std::optional<int> lowest;
    for (const auto& slot : worn.second_attr_) {
        if (!slot) return true;
        lowest = std::min(slot->_stage, lowest.value_or(slot->_stage));
    }
    // With worn stages 3 and 5, the lowest is 3, so a spare attribute of stage 4 is a gain. A worn
    // piece without slots leaves `lowest` empty and gives false.
    return lowest && worn.require_lv_ >= spare.require_lv_ &&
           std::ranges::any_of(spare.second_attr_, [&](const auto& slot) { return slot && slot->_stage > *lowest; });
}

// The first advice that fits wins: wear, then transfer, then wash. Without a worn piece to compare
// with, only the level matters.
Advice adviceOn(const LWeaponModule& spare, const LWeaponModule* worn, int level, int washLevel) {
    const bool canWear = level >= spare.require_lv_;
    if (!worn) return canWear ? Advice::wear : Advice::none;
    if (canWear && LeaderRules::isWorthWearing(spare.epPower_ - worn->epPower_, spare.stage_ - worn->stage_))
        return Advice::wear;
    if (spare.stage_ == LWeaponModule::suitStage && worn->stage_ <= spare.stage_ &&
        worn->require_lv_ < spare.require_lv_)
        return Advice::transfer;
    const bool canWash = level >= washLevel && worn->stage_ > 2 && spare.stage_ > 2;
    return canWash && hasRoom(*worn, spare) ? Advice::wash : Advice::none;
}

}  // namespace

// The bag is replaced whole, so pointers handed out earlier dangle after this.
void LeaderModule::takePieces(const Json& records) {
    leadereqlist_.clear();
    for (const auto& [uniqueId, record] : records.members()) {
        const std::string id = record["lwid"].toText();
        if (the<DICT>().getBaseLweaponById(id).exists())
            leadereqlist_.try_emplace(uniqueId, id, uniqueId).first->second.update(record);
        else
            logUnknownId(id);
    }
}

const LWeaponModule* LeaderModule::getOneLWeapon(std::string_view uniqueId) const {
    return findIn(leadereqlist_, uniqueId);
}

// Slots whose id is not in `leadereqlist_` are dropped, so the result may be shorter than the deck
// and its indexes are not slot numbers.
Pieces LeaderModule::piecesOf(const Deck& deck) const {
    Pieces pieces;
    for (const std::string& uniqueId : deck)
        if (const LWeaponModule* piece = getOneLWeapon(uniqueId)) pieces.push_back(piece);
    return pieces;
}

const LWeaponModule* LeaderModule::getEqTeamWithPos(int position) const {
    for (const LWeaponModule* piece : piecesOf(lweapondeck_))
        if (piece->pos_ == position) return piece;
    return nullptr;
}

bool LeaderModule::getEqTeamWithUid(std::string_view uniqueId) const {
    // Empty slots are "" in the deck, so without the first test an empty id would count as worn.
    return !uniqueId.empty() && std::ranges::count(lweapondeck_, uniqueId) > 0;
}

std::vector<LWeaponModule> LeaderModule::getEqTeamWithOutDeck() const {
    std::vector<LWeaponModule> bag;
    for (const auto& [uniqueId, piece] : leadereqlist_)
        if (!getEqTeamWithUid(uniqueId)) bag.push_back(piece);
    // The negated keys sort downwards by stage, power and required level, and `pos_` sorts
    // upwards. Full ties keep the map's order by unique id. The power is the one that `setEqPower`
    // stored.
    std::ranges::stable_sort(bag, {}, [](const LWeaponModule& piece) {
        return std::tuple(-piece.stage_, -piece.epPower_, -piece.require_lv_, piece.pos_);
    });
    return bag;
}

std::optional<LeaderModule::Deck> LeaderModule::AddEqTeam(std::string_view uniqueId) const {
    const LWeaponModule* piece = getOneLWeapon(uniqueId);
    if (!piece) return {};
    const LWeaponModule* replaced = getEqTeamWithPos(piece->pos_);
    Deck deck = lweapondeck_;
    // The piece goes into the slot of the worn one with its position, or else into the first empty
    // slot. A piece that is already worn replaces itself, which leaves the deck unchanged.
    const auto slot = std::ranges::find(deck, replaced ? replaced->ulweapon_ : "");
    if (slot == deck.end()) return {};
    *slot = uniqueId;
    return deck;
}

Stats LeaderModule::getTypeAdd() const {
    // Relies on the `_activate` flags of the stored pieces, so these have to match the present
    // deck.
    return sumOf(piecesOf(lweapondeck_), [](const auto&, const auto& bonus) { return bonus._activate; });
}

// `epPower_` is the power of the whole set with this piece in it, not of the piece alone. If the
// worn set has 500 and a spare would make it 530, their difference in `adviceOn` is 30. A piece
// without a place gets the present set's power.
void LeaderModule::setEqPower() {
    for (auto& [uniqueId, piece] : leadereqlist_)
        piece.epPower_ = setPowerOf(piecesOf(AddEqTeam(uniqueId).value_or(lweapondeck_)));
}

void LeaderModule::setWearSign() {
    for (auto& [uniqueId, piece] : leadereqlist_) piece.iswear_ = getEqTeamWithUid(uniqueId);
}

void LeaderModule::setEqComShow() {
    const Pieces worn = piecesOf(lweapondeck_);
    for (auto& [uniqueId, piece] : leadereqlist_) piece.showSuit(filledPositions(piece, worn));
}

// Reads `iswear_` and `epPower_`, so `setWearSign` and `setEqPower` have to run first for the same
// deck. A change of level needs a new call.
void LeaderModule::setComparisonWithWear() {
    const int level = advisedLv_ = the<UserData>().getUserInfo().lv_;
    const int washLevel = int(the<DICT>().serverMainCfg["xilian_kaiqi"].toInt(40));
    for (auto& [uniqueId, piece] : leadereqlist_)
        piece.nowearstate_ =
            piece.iswear_ ? Advice::none : adviceOn(piece, getEqTeamWithPos(piece.pos_), level, washLevel);
}

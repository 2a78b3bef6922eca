/*
 * Keeps the player's leader up to date from server replies and answers questions about equipment,
 * decorations and team power. A leader block goes into the leader module first, and the equipment
 * dot is then recomputed from the advice on its pieces. A change of the player's level renews that
 * advice as well, since it can make a waiting piece wearable. Decoration tips are worked out at
 * each call from gold, level and materials, so they need no refreshing. Suit names are gathered
 * from the table on first use.
 */
#include "app/Data/Leader/LeaderData.h"

#include <algorithm>
#include <numeric>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/StuffInfo.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"
#include "rules/leader/LeaderStats.h"

namespace {

bool decorationsAreOpen() {
    return ComFunc::checkOpen(Feature::leaderDec, Quiet::yes);
}

// A cost of 0 counts as no offer, so a decoration whose price is still unset doesn't light a tip.
bool canStrengthen(const DecorationModule& decoration) {
    return !decoration.isLvMax() && !decoration.need_break_ && decoration.costGold_ > 0 &&
           user().gold_ >= decoration.costGold_;
}

// Materials are left out on purpose of this test: it asks for level and a known cost, and
// canPayNextStep adds the check of what the player owns.
bool isDueForBreak(const DecorationModule& decoration) {
    return !decoration.isLvMax() && decoration.need_break_ && !decoration.costBreak_.empty() &&
           user().lv_ >= decoration.lead_lv_;
}

bool canPayNextStep(const DecorationModule& decoration) {
    const auto isOwned = [](const auto& material) {
        return ComFunc::getStuffInfoById(material.first).myNum_ >= material.second;
    };
    return canStrengthen(decoration) ||
           (isDueForBreak(decoration) && std::ranges::all_of(decoration.costBreak_, isOwned));
}

// These requests name the pieces that they used up in their own result.
void moveDeletedPieces(Json& data) {
    if (!data["api_return"].exists()) return;
    // LeaderModule::update erases pieces by the leader block's "del_ulwids", so the list is copied
    // there. When the result names none, an empty array takes its place and nothing is erased.
    data =
        data.with("leader", data["leader"].with("del_ulwids", data["api_return"]["del_ulwids"].orElse(Json::array())));
}

}  // namespace

LeaderData::LeaderData() {
    the<Replies>().take(*this, Merge::leader, [this](const Json& block) { setLeaderInfo(block); });
    the<Replies>().take(*this, Merge::userInfoEvent, [this](const Json&) {
        // User info arrives for many reasons, so the advice is renewed just when the level differs
        // from the one it was made for.
        if (leaderInfo.advisedLv_ != user().lv_) adviseAnew();
    });
    the<Replies>().on(*this, {Req::LeaderSellLWeapons, Req::LeaderChooseSecondAttr}, moveDeletedPieces);
    the<Replies>().on(*this, {Req::LeaderSellLWeapons}, [](const Json& data) {
        // The ids of the sold pieces are no award, so they are blanked before the alert reads the
        // result.
        ComFunc::showAwardAlert(Json::array({data["api_return"].with("del_ulwids", Json())}));
    });
}

const LeaderModule& LeaderData::getLeaderInfo() {
    // Other stores may have asked before the player had a leader.
    if (leaderInfo.leader_id_ != user().leader_id_ || form_ != user().shaper_) setShaperLeaderInfo();
    return leaderInfo;
}

void LeaderData::setShaperLeaderInfo() {
    // The form is noted here so that getLeaderInfo can tell a later change and take the rows
    // again.
    form_ = user().shaper_;
    leaderInfo.setShaperLeaderInfo();
}

void LeaderData::setLeaderInfo(const Json& block) {
    if (!block.exists()) return;
    leaderInfo.update(block);
    lightRedTip();
}

// A new level allows what has waited in the bag.
void LeaderData::adviseAnew() {
    leaderInfo.setComparisonWithWear();
    lightRedTip();
}

void LeaderData::lightRedTip() {
    // The result replaces whatever setRedTip stored, so a dot that was switched off returns with
    // the next leader block if a piece still waits.
    redTip = std::ranges::any_of(leaderInfo.leadereqlist_, [](const auto& entry) {
        return entry.second.nowearstate_ == LWeaponModule::Advice::wear;
    });
}

bool LeaderData::getRedTip() const {
    return redTip && ComFunc::checkOpen(Feature::leaderEquip, Quiet::yes);
}

int64_t LeaderData::getNumByLwid(std::string_view lwid) const {
    return std::ranges::count(leaderInfo.leadereqlist_, lwid, [](const auto& entry) { return entry.second.lwid_; });
}

std::map<int, const LWeaponModule*> LeaderData::getWillEqArray(const std::set<int>& positions) const {
    const auto rank = [](const LWeaponModule& piece) {
        // Fields are compared in this order: a piece for level 40 at stage 3 beats one for level
        // 30 at stage 5, and the summed amounts decide between pieces equal in both.
        return std::tie(piece.require_lv_, piece.stage_, piece.allAdd_);
    };
    std::map<int, const LWeaponModule*> chosen;
    for (const auto& [uniqueId, piece] : leaderInfo.leadereqlist_) {
        if (!positions.contains(piece.pos_) || piece.nowearstate_ != LWeaponModule::Advice::wear) continue;
        // The lookup creates a null entry that is filled at once, so the returned map holds no
        // null pointers. They point into the leader's own list and shouldn't be kept across an
        // update.
        const LWeaponModule*& best = chosen[piece.pos_];
        // On a full tie the piece met first stays.
        if (!best || rank(piece) > rank(*best)) best = &piece;
    }
    return chosen;
}

void LeaderData::setSuitCommName() {
    for (const Json& row : the<DICT>().getAllBaseLweapon().items())
        if (row["stage"].toInt() == LWeaponModule::suitStage)
            suitNames_[{taken<int>(row["suit"]), taken<int>(row["pos"])}] = row["name"].toText();
}

std::string LeaderData::getSuitCommName(int suit, int position) {
    if (suitNames_.empty()) setSuitCommName();
    const auto found = suitNames_.find({suit, position});
    return found == suitNames_.end() ? "None" : found->second;
}

bool LeaderData::anyDecoration(bool (*test)(const DecorationModule&), std::optional<int> position) const {
    return std::ranges::any_of(leaderInfo.decorations_, [&](const auto& entry) {
        // Without a position the entry is compared with itself, so all decorations are tested.
        return position.value_or(entry.first) == entry.first && test(entry.second);
    });
}

bool LeaderData::checkRedTipDec() const {
    return decorationsAreOpen() && anyDecoration(canPayNextStep);
}

bool LeaderData::checkRedTipDecById(int position) const {
    return decorationsAreOpen() && anyDecoration(canPayNextStep, position);
}

bool LeaderData::checkGreenTipDec() const {
    return decorationsAreOpen() && anyDecoration(isDueForBreak);
}

bool LeaderData::checkGreenTipDecById(int position) const {
    return decorationsAreOpen() && anyDecoration(isDueForBreak, position);
}

bool LeaderData::checkDecAllUp() const {
    return anyDecoration(canStrengthen);
}

int64_t LeaderData::getBestTeamPower() {
    // Going through getLeaderInfo makes sure that the leader's rows match the current form before
    // the power is computed.
    return getLeaderInfo().getHeroAddInfo().fightPower + getBestTeamCardPower(LeaderRules::bestTeamHeroes);
}

int64_t LeaderData::getBestTeamCardPower(size_t heroes) {
    std::vector<int64_t> powers;
    for (const auto& [ucid, hero] : the<CardData>().getAllUserCards()) powers.push_back(hero.attributes_.fightPower);
    std::ranges::sort(powers, std::greater{});
    // Sorted from the strongest down, the list is cut to the wanted number; a player with three
    // heroes has all three counted.
    powers.resize(std::min(powers.size(), heroes));
    return std::accumulate(powers.begin(), powers.end(), int64_t{0});
}

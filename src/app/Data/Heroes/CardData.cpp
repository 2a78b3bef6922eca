/*
 * Maintains the player's heroes and a catalogue of hero templates built on demand. Blocks from
 * replies go to addCardWithTab, which copies a template for a new hero, applies the record over it
 * and, after the login, recomputes stats. The list getters share sorted, which filters and orders
 * copies, so changing a returned hero doesn't touch the owned one.
 */
#include "app/Data/Heroes/CardData.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Network/Replies.h"
#include "app/Openers/Awards.h"
#include "app/Session.h"
#include "engine/base/Log.h"

CardData::CardData() {
    Replies& replies = the<Replies>();
    replies.take(*this, Merge::cards, [this](const Json& block) { addCardWithTab(block); });
    // For armour tips and attributes the block's arrival is merely the signal; its content is
    // ignored.
    replies.take(*this, Merge::armorTips, [this](const Json&) { setArmorRedTip(); });
    replies.take(*this, Merge::heroAttributes, [this](const Json&) { updateCardAttributes(); });
    replies.on(*this, {Req::CardMakeCardsByPatch}, [](const Json& data) { showAwardsOneByOne(data["award_show"]); });
}

void CardData::addCardWithTab(const Json& block) {
    if (block.empty()) return;
    std::vector<StuffCount> tokens;
    for (const auto& [ucid, record] : block.members()) {
        // Caught per hero, so one bad record is logged and the others still get in.
        try {
            if (!allUserCard_.contains(ucid)) allUserCard_.emplace(ucid, getBaseCardByCid(record["cid"].toText(ucid)));
            allUserCard_.at(ucid).update(record).ucid_ = ucid;
            // Tokens are stored as items under a derived id: 30 for hero "21_card" become 30 of
            // "21_card_message".
            if (record["message"].exists()) tokens.push_back({ucid + "_message", record["message"].toInt()});
        } catch (const DataError& error) {
            logWarning(error.what());
        }
    }
    the<ItemData>().addCardMessageWithTab(tokens);
    if (the<Session>().HASLOGIN) updateCardAttributes();
}

void CardData::updateCardAttributes() {
    // Taken once before the loop, so every hero is computed with the same bonus.
    const ArmyBonus army = ArmyBonus::current();
    for (auto& [ucid, hero] : allUserCard_) hero.updateAttributes(army);
}

std::vector<CardModule> CardData::getAllUserCardsSort(HeroPins pins) const {
    return sorted([](const CardModule&) { return true; }, pins);
}

std::vector<CardModule> CardData::getAllUserCardsRebornSort(HeroPins pins) const {
    // Lists heroes with any growth to take back: a level or stage above 1, or more stars than they
    // began with.
    return sorted(
        [](const CardModule& hero) { return hero.lv_ > 1 || hero.stage_ > 1 || hero.star_ > hero.init_star_; }, pins);
}

std::vector<CardModule> CardData::getAllUserCardsKG() const {
    return sorted([](const CardModule& hero) { return hero.lv_ >= 20; }, {});
}

std::vector<CardModule> CardData::sorted(bool (*isListed)(const CardModule&), HeroPins pins) const {
    std::vector<CardModule> heroes;
    for (const auto& [ucid, hero] : allUserCard_)
        if (isListed(hero)) heroes.push_back(hero);
    std::ranges::stable_sort(heroes, std::greater{}, [&](const CardModule& hero) {
        // Compared from left to right, greatest first, so a pinned hero precedes stronger ones.
        // The id number is negated to put the lower first in a full tie: -5 is greater than -9, so
        // 5 precedes 9.
        return std::tuple(pins.first && hero.cid_ == "21_card", pins.second && hero.cid_ == "20_card",
                          hero.attributes_.fightPower, hero.star_, hero.stage_, hero.lv_,
                          -HFunc::checkCidInt(hero.cid_));
    });
    return heroes;
}

const std::vector<const CardModule*>& CardData::getAllBaseCards() const {
    constexpr std::string_view onlyInTheFirstBattle = "31_card";
    if (!baseCard_.empty()) return baseCard_;
    for (const auto& [cid, row] : the<DICT>().getAllBaseCard().members()) {
        try {
            // These pointers lead into base_, whose entries must therefore stay in place while
            // later lookups add more.
            if (cid != onlyInTheFirstBattle) baseCard_.push_back(&getBaseCardByCid(cid));
        } catch (const DataError& error) {
            logWarning(error.what());
        }
    }
    return baseCard_;
}

const CardModule& CardData::getBaseCardByCid(std::string_view cid) const {
    // Builds the template on the first request for an id; later calls return the stored one.
    return base_.try_emplace(std::string(cid), cid).first->second;
}

// How the diligent player spends what he wins on his heroes, his leader and his gods.

#include <ranges>

#include "Diligent.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Temple/TempleData.h"
#include "rules/heroes/GearGrowth.h"
#include "rules/trade/Bag.h"

namespace {

bool isOpen(Feature feature) {
    return ComFunc::checkOpen(feature, Quiet::yes);
}

// Looks the hero up anew at each call, so that values read after a request are those its reply has
// left. He must own the hero, as the result is used unchecked.
const CardModule& heroOf(std::string_view cid) {
    return *the<CardData>().getAllUserCardsByUcid(cid);
}

std::vector<const CardModule*> bestHeroes(size_t count, const std::function<int64_t(const CardModule&)>& worthOf) {
    // A multimap, so that heroes of equal worth all keep a place. Fewer than count come back if he
    // owns fewer.
    std::multimap<int64_t, const CardModule*, std::greater<>> ranked;
    for (const auto& [cid, hero] : the<CardData>().getAllUserCards()) ranked.emplace(worthOf(hero), &hero);
    std::vector<const CardModule*> heroes;
    for (const auto& [worth, hero] : ranked)
        if (heroes.size() < count) heroes.push_back(hero);
    return heroes;
}

}  // namespace

// Heroes beside the leader: two at first, and one more with each of the two features.
size_t Diligent::placesInTheTeam() {
    return isOpen(Feature::heroPos2) ? 4 : isOpen(Feature::heroPos1) ? 3 : 2;
}

std::vector<const CardModule*> Diligent::strongest(size_t count) {
    return bestHeroes(count, [](const CardModule& hero) { return hero.attributes_.fightPower; });
}

// Those whom he raises: the strongest, were they of his level and halfway to the stage of his best.
std::vector<std::string> Diligent::favourites() {
    // He must own a hero by now, or at() throws.
    const int highestStage = strongest(1).at(0)->stage_;
    const auto promiseOf = [&](const CardModule& hero) {
        // Halfway, rounded up: if the strongest is at stage 6, a hero of stage 1 is judged as if
        // at 4. The maximum keeps a hero who is already beyond the strongest's stage from being
        // judged below his own.
        const int stage = std::max(hero.stage_, (hero.stage_ + highestStage + 1) / 2);
        return hero.getAttributes({.stage = stage, .level = user().lv_}).fightPower;
    };
    std::vector<std::string> cids;
    for (const CardModule* hero : bestHeroes(placesInTheTeam(), promiseOf)) cids.push_back(hero->cid_);
    return cids;
}

// For the promotions that their levels allow.
Cost Diligent::lackingMaterials(const std::vector<std::string>& cids) {
    Cost lacking;
    for (const std::string& cid : cids)
        if (const CardModule& hero = heroOf(cid); hero.need_card_lv_ <= user().lv_)
            for (const auto& [id, count] : hero.stageCostGoods_) lacking[id] += count;
    // What he holds is taken off after all needs are summed, so that one stock doesn't serve two
    // heroes. With needs of 5 and 3 and a stock of 6, 2 are lacking.
    for (auto& [id, count] : lacking) count -= ComFunc::getNumById(id);
    std::erase_if(lacking, [](const auto& entry) { return entry.second <= 0; });
    return lacking;
}

// Beyond what the dearest of those promotions takes.
int64_t Diligent::spareGold() {
    // The dearest single promotion is kept back, not their sum: with 1000 gold and promotions at
    // 300 and 700, 300 are spare. Below that reserve the result is negative, and callers that
    // compare a price with it then refuse.
    int64_t kept = 0;
    for (const CardModule* hero : strongest(placesInTheTeam()))
        if (const int64_t* gold = findIn(hero->stageCostGoods_, "gold"); gold && hero->need_card_lv_ <= user().lv_)
            kept = std::max(kept, *gold);
    return user().gold_ - kept;
}

std::string Diligent::whatHeLacks() const {
    std::string words;
    const Cost lacking = lackingMaterials();
    for (const auto& [id, count] : lacking) words += " " + std::to_string(count) + " " + id + ",";
    const auto anyone = [](auto test) { return std::ranges::any_of(favourites(), test, heroOf); };
    // A gap of up to two levels is let pass: at level 20 a hero of 18 is well enough, one of 17
    // needs wine.
    if (anyone([](const CardModule& hero) { return hero.lv_ < user().lv_ - 2; })) words += " wine,";
    // Gold is named for weapons that lag behind in the same way, unless the promotions have
    // already named it.
    if (!lacking.contains("gold") && anyone([](const CardModule& hero) {
            return the<EquipData>().getAllUserEquipsByUcid(hero.cid_)->lv_ < user().lv_ - 2;
        }))
        words += " gold,";
    return words + " stamina";
}

// Of materials that no promotion needs any more.
void Diligent::composeMaterials() {
    // So many of the lower grade stay in the bag. If one of the next grade took 4, he would
    // compose only while he had at least 14.
    constexpr int64_t kept = 10;
    // Taken once, it shields what was lacking at the start from being used up. The loop also asks
    // for the needs as they are now, and so stops as soon as the next grade is no longer short.
    const Cost lacking = lackingMaterials();
    // Walks a copy, since each reply may change the items while the loop is still on them.
    for (const auto& [id, item] : std::map(the<ItemData>().getAllUserItems()))
        while (!lacking.contains(id) && lacking.contains(Bag::nextGradeId(id)) &&
               ComFunc::getNumById(id) >= Bag::stageItemsForOne + kept &&
               lackingMaterials().contains(Bag::nextGradeId(id)))
            if (!ask(Req::CardMakeStageItem, {{"use_item", id}})) return;
}

// What brings most for its gold comes first.
void Diligent::raiseAll() {
    // Comes first, so that the promotions in raiseHero find what has been composed.
    composeMaterials();
    const std::vector<std::string> team = favourites();
    for (const std::string& cid : team | std::views::reverse) raiseHero(cid);
    // Asked again after the favourites were raised. The other heroes get drinks and materials only
    // once the favourites lack nothing for a promotion.
    if (lackingMaterials(team).empty())
        for (const CardModule* hero : strongest(Deck::slots))
            raiseHero(std::string(hero->cid_));  // for map and warlords
    // Weapons are handed out before they are strengthened, so that the gold goes into the one that
    // the hero will carry.
    for (const std::string& cid : team) armHero(cid);
    for (const std::string& cid : team | std::views::reverse) strengthenGear(cid);
    raiseGods();
    raiseLeader();
    raiseSkills();
}

void Diligent::raiseHero(const std::string& cid) {
    const Json curve = the<ConfigFunc>().getConfig("cardlvtypeconfig")[heroOf(cid).card_lv_type_];
    for (const HeroGrowth::ExpItem& item : HeroGrowth::expItems) {
        const ItemModule& drink = *the<ItemData>().getAllUserItemsByItemId(item.id);
        // From the experience he has now to that listed for the player's own level, beyond which
        // he is not raised.
        const int64_t missing = curve[std::to_string(user().lv_)]["exp"].toInt() - heroOf(cid).exp_;
        // One cup more than the division gives covers the remainder: 250 missing at 100 a cup
        // makes 3. It is never more than he holds.
        const int64_t cups = std::min(drink.num_, missing / drink.offer_["card_exp"].toInt() + 1);
        // The level is read again for each kind of drink, as the one before may already have
        // brought the hero up.
        if (heroOf(cid).lv_ < user().lv_ && cups > 0) ask(Req::CardEatItem, {{"ucid", cid}, {drink.item_id_, cups}});
    }
    // Follows the drinks, because a promotion may depend on the level they have just given.
    if (the<CardData>().checkRedTipStageById(cid)) ask(Req::CardStageUp, {{"ucid", cid}});
    if (the<CardData>().checkRedTipStarById(cid)) ask(Req::CardStarUp, {{"ucid", cid}});
}

void Diligent::armHero(const std::string& cid) {
    const EquipData& weapons = the<EquipData>();
    // The weapon he has now is the measure to beat, and he must have one.
    const EquipModule* best = weapons.getAllUserEquipsByUcid(cid);
    // Only a weapon that is free, not born with a hero, of the same hands as this one and not tied
    // to someone else may replace it.
    for (const auto& [uwid, weapon] : weapons.getAllUserEquips())
        if (weapon.used_by_.empty() && !weapon.bornequip_ && weapon.power_ > best->power_ &&
            weapon.left_weapon_ == heroOf(cid).left_weapon_ && weapon.right_weapon_ == heroOf(cid).right_weapon_ &&
            (weapon.related_hero_.empty() || weapon.related_hero_ == cid))
            best = &weapon;
    // A weapon chosen in the loop has no user yet, so this tells a new choice from the weapon he
    // already wears.
    if (best->used_by_.empty()) ask(Req::WeaponUsedBy, {{"ucid", cid}, {"uwid", best->uwid_}});

    for (int pos = 1; pos <= CardModule::armorSlots; ++pos) {
        const ArmorModule *piece = heroOf(cid).getCanEquipArmor(pos), *worn = heroOf(cid).armorData(pos);
        // Only a higher stage is worth a change; a piece of equal stage would gain nothing and
        // cost a request each time.
        if (piece && (!worn || worn->stage_ < piece->stage_))
            ask(Req::ArmorsUsedBy, {{"ucid", cid}, {"user_armor_id", piece->uaid_}, {"pos", pos}});
    }

    const WeaponBabyData& treasures = the<WeaponBabyData>();
    if (heroOf(cid).stage_ < GearGrowth::treasureHeroStage) return;
    // A hero with a treasure keeps it and has it polished. One without takes the first that is
    // free, and its polishing waits for a later call.
    if (treasures.getAllUserWeaponBabyByUcid(cid)) return polishTreasureOf(cid);
    // Returns right after the request, so the loop doesn't go on over treasures that the reply has
    // changed.
    for (const auto& [utid, treasure] : treasures.getAllUserWeaponBaby())
        if (treasure.used_by_.empty()) return void(ask(Req::WeaponTreasureUse, {{"ucid", cid}, {"utid", utid}}));
}

// Each reply rebuilds the treasures.
void Diligent::polishTreasureOf(const std::string& cid) {
    const auto treasure = [&]() -> const WeaponBabyModule& {
        return *the<WeaponBabyData>().getAllUserWeaponBabyByUcid(cid);
    };
    const std::string utid = treasure().utid_;
    for (const std::string_view id : GearGrowth::treasureExpItems) {
        const auto& polish = *the<ItemData>().getAllUserItemsByItemId(id);
        // One polish at a time, while the experience it gives is no more than a fifth of the spare
        // gold: 2000 at most with 10000 to spare. A refusal must end it, or the same request would
        // be sent forever.
        while (treasure().lv_ < user().lv_ && polish.num_ > 0 &&
               polish.offer_["treasure_exp"].toInt() <= spareGold() / 5)
            if (!ask(Req::TreasureLvUp, {{"costs", Json::array({id})}, {"treasure", utid}})) return;
    }
}

void Diligent::strengthenGear(const std::string& cid) {
    const EquipData& weapons = the<EquipData>();
    // A copy, because the refining below still reads it after the reply to the level request.
    const EquipModule weapon = *weapons.getAllUserEquipsByUcid(cid);
    int level = weapon.lv_;
    // Pays for the levels in thought, one by one, and stops before the gold falls below zero. With
    // 100 gold and prices of 30, 40 and 50 it gets two levels, which then go out as one request.
    for (int64_t gold = spareGold(); level < user().lv_ && (gold -= weapon.uplvcostgoldcfg_.at(size_t(level))) >= 0;)
        ++level;
    if (level > weapon.lv_) ask(Req::WeaponUpLv, {{"uwid", weapon.uwid_}, {"num", level - weapon.lv_}});

    if (the<CardData>().checkRedTipWeaponRefineById(cid)) {
        // The number of further weapons of the same kind that the refining consumes; without such
        // an entry none are looked for.
        const int64_t* spares = findIn(weapon.refineCost_, weapon.wid_);
        std::vector<Json> used;
        const auto ids = weapons.getRefineUwidById(weapon.wid_, weapon.uwid_, spares ? size_t(*spares) : 0);
        if (ids) used.assign(ids->begin(), ids->end());
        ask(Req::WeaponUpRefine, {{"uwid", weapon.uwid_}, {"cost_uwids", Json::array(used)}});
    }

    for (int pos = 1; pos <= CardModule::armorSlots; ++pos) {
        const ArmorModule* piece = heroOf(cid).armorData(pos);
        // Armour goes no further than half the player's level, rounded down, so 15 at level 31,
        // nor beyond the piece's own limit.
        if (!piece || piece->lv_ >= std::min(piece->top_lv_, user().lv_ / 2)) continue;
        const GearGrowth::LevelPrices prices{the<ConfigFunc>().getConfig("armorlvconfig"), piece->stage_};
        // Each piece gains one level at most in a call, and the spare gold is counted anew before
        // each.
        if (prices.of(piece->lv_ + 1).toInt() <= spareGold())
            ask(Req::ArmorsUpLv, {{"user_armor_id", piece->uaid_}, {"bonus_type", piece->bonus_type_}, {"num", 1}});
    }
}

// The lowest first.
void Diligent::raiseSkills() {
    const std::vector<std::string> team = favourites();
    // The search starts afresh after each point, so the points spread evenly. It ends when they
    // run out, when no skill can rise, when the gold falls short or when the server refuses.
    while (isOpen(Feature::skillUp) && user().skill_point_ > 0) {
        std::optional<std::tuple<int, int, std::string>> lowest;
        for (const std::string& cid : team)
            for (int slot = 1; slot <= 3; ++slot) {
                const SkillModule* skill = heroOf(cid).skill(slot);
                // A skill may not pass its hero's own level, and one still locked by his stage is
                // left out.
                if (!skill || heroOf(cid).stage_ < CardData::getSkillUnlockStage(slot) || skill->lv_ >= heroOf(cid).lv_)
                    continue;
                // Tuples compare by level first, then by slot, then by hero, so equal levels are
                // settled in the same way each time.
                if (const std::tuple next{skill->lv_, slot, cid}; !lowest || next < *lowest) lowest = next;
            }
        if (!lowest) return;
        const auto& [level, slot, cid] = *lowest;
        const int64_t gold = the<DICT>().serverCardLvGoldCfg[std::to_string(level)][std::to_string(slot)].toInt();
        // If the lowest skill is too dear he stops, rather than turn to another.
        if (gold > spareGold() || !ask(Req::CardSkillUp, {{"ucid", cid}, {"skill", slot}, {"num", 1}})) return;
    }
}

void Diligent::raiseLeader() {
    const LeaderModule& leader = the<LeaderData>().getLeaderInfo();
    for (const LWeaponModule& piece : leader.getEqTeamWithOutDeck()) {
        // The advice is looked up again for each piece, since one put on before it may have
        // changed it.
        if (leader.getOneLWeapon(piece.ulweapon_)->nowearstate_ != LWeaponModule::Advice::wear ||
            piece.require_lv_ > user().lv_)
            continue;
        // The server is sent the whole deck with the piece in it, not the piece alone. Without
        // such a deck nothing is asked.
        if (const auto deck = leader.AddEqTeam(piece.ulweapon_))
            ask(Req::LeaderUseLWeapon, {{"l_weapon_deck", Json::array(std::vector<Json>(deck->begin(), deck->end()))}});
    }

    for (int position = 1; position <= std::ssize(leader.decorations_) && isOpen(Feature::leaderDec); ++position) {
        const DecorationModule& decoration = leader.decorations_.at(position);
        // Only a step that needs a break is bound to the leader's level here.
        const bool allowed = !decoration.need_break_ || decoration.lead_lv_ <= user().lv_;
        // A decoration may take no more than a fifth of the spare gold, so that one of them
        // doesn't swallow what the others could use.
        if (allowed && the<LeaderData>().checkRedTipDecById(position) && decoration.costGold_ <= spareGold() / 5)
            ask(Req::LeaderDecorationUp, {{"decoration", position}, {"all", decoration.need_break_}});
    }

    if (!isOpen(Feature::godWeapon)) return;
    const LeaderGodModule& rack = the<LeaderGodData>().getLeaderGInfo();
    // The carried weapon is read anew for each candidate, so a later one has to beat the one just
    // taken up. Equal quality changes nothing.
    for (const LGWeaponModule& weapon : rack.getEqTeamWithOutDeck())
        if (weapon.need_lv_ <= user().lv_ && weapon.quality_ > rack.lgw_deck_data()->quality_)
            ask(Req::GWUseulgw, {{"ulgw_id", weapon.ulgwid_}});
    // Fetched after the exchange, so that the materials go into the weapon he carries now.
    const LGWeaponModule& carried = *rack.lgw_deck_data();
    const LeaderGodData::Materials held = LeaderGodData::getUseItemNum();
    if (!carried.isLvMax_ && held.iron >= carried.ironnum_ && held.stone >= carried.stonenum_)
        ask(Req::GWdUpulgw, {{"ulgw_id", carried.ulgwid_}, {"use_stone", false}});
}

void Diligent::raiseGods() {
    TempleData& temple = the<TempleData>();
    std::vector<std::string> ids;
    // The ids are gathered first, so that the loop below doesn't walk the temple's own table while
    // requests change it.
    for (const auto& [id, god] : temple.getAllUserTemple()) ids.push_back(id);
    // Each open feature adds 1, which gives one to three places.
    const size_t places = 1u + isOpen(Feature::templeSkill1) + isOpen(Feature::templeSkill2);
    std::vector<std::string> deck;
    for (const std::string& id : ids) {
        // Looks the god up at each use, so that every step sees what the one before has changed.
        const auto god = [&]() -> const TempleModule& { return *temple.getAllUserTempleByUtid(id); };
        const Json named{{"god_id", id}};
        // Measured by all his gold and not by the spare part: calling a god may take what was kept
        // for a promotion. If the reply makes the god his, the steps below serve him in the same
        // round.
        if (god().state_ == GodState::callable && god().call_cost_gold_ <= user().gold_) ask(Req::GodCallGod, named);
        if (god().state_ != GodState::owned) continue;
        // Slots count from 0 here and from 1 in the request.
        for (size_t slot = 0; slot < god().slots().size(); ++slot)
            if (!god().isFilled(slot) && ComFunc::getNumById(god().slots()[slot]) > 0)
                ask(Req::GodSetGodItem, named.with("index", slot + 1));
        // Comes after the slots are filled, so that a level made possible by the last item is
        // taken at once.
        if (temple.getLvUpRedTip(id)) ask(Req::GodLvUp, named);
        if (temple.getStarRedTip(id)) ask(Req::GodStarUp, named);
        if (deck.size() < places) deck.push_back(id);
    }
    // Filled up with empty places to three, so that it can be compared with the temple's deck.
    // Nothing is cut off, as it never holds more than three gods.
    deck.resize(3);
    // Sent only when it differs, so a call that changes nothing costs no request.
    if (deck != temple.getTempleDeck())
        ask(Req::GodGodDeck, {{"god_deck", Json::array(std::vector<Json>(deck.begin(), deck.end()))}});
}

// What is used, opened and composed in the bag, and the rebirth of heroes.

#include "rules/trade/Bag.h"

#include <algorithm>
#include <ranges>

#include "rules/heroes/HeroGrowth.h"
#include "server/Events.h"
#include "server/families/draws/Pools.h"
#include "server/families/heroes/Bonds.h"
#include "server/families/leader/LeaderLooks.h"
#include "server/families/trade/ExpItems.h"

namespace {

// The most that one request may use or open. It also bounds the factor in awardTimes, where the
// product fits into int64_t for amounts up to about nine trillion.
constexpr int64_t mostAtOnce = 1'000'000;

// Multiplies each amount and awards the lot in one go: 500 gold in the table, taken three times,
// becomes 1500.
void awardTimes(Call& call, const Json& stuff, int64_t times) {
    std::vector<Json::Member> all = stuff.members();
    for (auto& [id, count] : all) count = count.toInt() * times;
    call.award(Json::object(all));
}

void useItems(Call& call) {
    const Json item = call.rowNamedBy("item_id", call.table("itemconfig"));
    const std::string id = call.text("item_id");
    // Clothes are put on rather than used up, so they leave before the check for an offer, the
    // count and the payment.
    if (StuffId::typeWordOf(id) == "fashion") return wearFashion(call, id, item);
    require(StuffId::typeWordOf(id) == "item" && !item["type"].exists() && item["offer"].exists(),
            "That can't be used here.");
    const int64_t count = call.count("num", 1, mostAtOnce);
    call.pay(id, count);
    awardTimes(call, item["offer"], count);
}

void openBox(Call& call) {
    const Json box = call.rowNamedBy("box_id", call.table("itemconfig"));
    require(StuffId::typeWordOf(call.text("box_id")) == "box", "That is no box.");
    require(call.account.property.lv >= box["min_user_lv"].toInt(), "Your level is too low to open that.");
    // A request without box_num opens one box.
    const int64_t count = call.fields["box_num"].exists() ? call.count("box_num", 1, mostAtOnce) : 1;
    call.pay(call.text("box_id"), count);
    if (box["box_type"].toText() != "player_choice") return awardTimes(call, box["offer"], count);
    // The choice is looked up in this box's own list, so nothing outside it can be asked for. What
    // stands there is the amount for one box.
    awardTimes(call, {{call.text("player_choice"), call.rowNamedBy("player_choice", box["choice"])}}, count);
}

void makeStageItem(Call& call) {
    const std::string id = call.text("use_item"), next = Bag::nextGradeId(id);
    // Both grades must be stage items. The last grade is refused here, as its next one has no such
    // row in the table.
    for (const std::string& each : {id, next})
        require(call.table("itemconfig")[each]["type"].toText() == Bag::stageItemType, "That can't be combined.");
    call.pay(id, Bag::stageItemsForOne);
    call.award({{next, 1}});
}

void makeWeapon(Call& call) {
    // The request names the shards, but the weapon's row and the award go by the bare id. The
    // shards are then paid under that id with "_patch" after it.
    const StuffId shards(call.text("weapon_patch"));
    const Json row = call.table("weaponconfig")[shards.bare];
    require(shards.isPatch && row.exists(), "Those are no weapon's shards.");
    call.pay(shards.bare + "_patch", row["weapon_patch"].needInt());
    call.pay("gold", row["patch_gold"].toInt());
    call.award({{shards.bare, 1}});
}

// Makes a handler bound to one event, so that both crafting events share the same steps. The
// event's name is copied into the handler, which outlives this call.
Routes::Handler composeTokens(std::string event) {
    return [event](Call& call) {
        require(Events::running(call, event).exists(), "That event is over.");
        const std::vector<Json> cids = call.fields["message"].items();
        require(std::ssize(cids) == Bag::tokensForOne, "It takes three tokens.");
        const auto qualificationOf = [&](const Json& cid) {
            return call.table("cardconfig")[cid.toText()]["qualification"];
        };
        // The first token sets the qualification that the others must share; it also chooses the
        // gold price and the pool to draw from.
        const Json qualification = qualificationOf(cids[0]);
        for (const Json& cid : cids) {
            require(Bag::canBeComposed(qualification.toInt()) && qualificationOf(cid) == qualification,
                    "Those tokens don't go together.");
            // Paid one at a time, so the same hero's token may be named more than once and costs
            // one each time.
            call.pay(cid.toText() + "_message", 1);
        }
        call.pay("gold", call.own("events")["card_craft_open"]["cost_gold"][qualification.toText()].toInt());
        const StuffCount drawn = drawFrom(call, call.own("draws")["tokens"][qualification.toText()]);
        call.award({{drawn.id, drawn.num}});
    };
}

// All that has gone into a hero since it was recruited, with `percent` of each given back.
Amounts refundFor(const Call& call, const std::string& cid, const Army::Hero& hero, int64_t percent) {
    Amounts spent;
    // Adds up the costs of the steps after `first` up to and including `reached`: from 1 to 4 it
    // reads rows 2, 3 and 4. If both are equal, nothing is added.
    const auto addSteps = [&](const Json& steps, int64_t first, int reached) {
        for (int64_t step = first + 1; step <= reached; ++step)
            for (const StuffCount& cost : readAwardMap(steps[std::to_string(step)]["cost"]))
                spent[HeroGrowth::stuffIdOf(cost.id, cid)] += cost.num;
    };
    addSteps(call.table("cardstageconfig"), 1, hero.stage);
    // Stars count from those the hero came with: a hero recruited with 3 and now at 5 gets back
    // rows 4 and 5.
    addSteps(call.own("heroes")["stars"], call.table("cardconfig")[cid]["init_star"].toInt(1), hero.star);
    // Here a row holds the price of leaving its level, unlike the steps above: a skill at level 4
    // has cost rows 1, 2 and 3. The columns are slots counted from 1.
    for (size_t slot = 0; slot < hero.skills.size(); ++slot)
        for (int level = 1; level < hero.skills[slot]; ++level)
            spent["gold"] += call.table("cardlvgoldconfig")[std::to_string(level)][std::to_string(slot + 1)].toInt();

    Amounts back;
    // Tokens come back whole, other stuff rounded down: 80 percent of 7 is 5. A share of 0 leaves
    // no entry, so that an empty result means nothing to give back.
    for (const auto& [id, count] : spent)
        if (const int64_t share = StuffId(id).isMessage ? count : count * percent / 100) back[id] = share;
    const auto itemIds = HeroGrowth::expItems | std::views::transform(&HeroGrowth::ExpItem::id);
    // Experience returns as items worth its share. They are added on, since the same item may
    // already be in the refund.
    for (const auto& [id, count] : expAsItems(call, hero.exp * percent / 100, itemIds, "card_exp")) back[id] += count;
    return back;
}

// A pill that the player lacks is bought on the spot, if it has a price.
void rebirth(Call& call) {
    const std::string cid = call.text("cid"), pill = call.text("use_item");
    const Json rules = call.rowNamedBy("use_item", call.own("heroes")["rebirth"]);
    auto& heroes = call.account.state<Army>().heroes;
    require(heroes.contains(cid), "You don't have that hero.");
    Army::Hero& hero = heroes[cid];

    // Must come before the hero is reset, because the refund is worked out from its present stage,
    // stars, skills and experience.
    const Amounts back = refundFor(call, cid, hero, rules["percent"].needInt());
    // Also 0 when the pill is lacking and has no price, which is why the check further down asks
    // for the pill again.
    const int64_t price = call.account.countOf(pill) > 0 ? 0 : rules["coin"].toInt();
    // Set before the return, so a preview with `show` gets the same answer without changing or
    // costing anything. The hero itself is listed in it but is not part of what is given at the
    // end.
    call.result({{"init_back", toJson(back).with(cid, 1)}, {"cost_coin", price}});
    if (call.fields["show"].toBool()) return;

    require(!back.empty(), "Nothing has been spent on this hero.");
    require(price > 0 || call.account.countOf(pill) > 0, "That takes a Rebirth Pill. The market sells them.");
    price > 0 ? call.pay("coin", price) : call.pay(pill, 1);
    // Back to the values from which refundFor counts, so that a second rebirth doesn't pay out the
    // same steps again.
    hero.lv = hero.stage = 1;
    hero.exp = 0;
    hero.star = int(call.table("cardconfig")[cid]["init_star"].toInt(1));
    std::ranges::fill(hero.skills, 1);
    call.account.state<Army>().takeOffHiddenTreasures();
    call.account.give(toJson(back), call.content());
}

}  // namespace

void addBag(Routes& routes) {
    routes.on(Req::BuyUseItems, useItems);
    routes.on(Req::PackOpenBox, openBox);
    routes.on(Req::CardMakeStageItem, makeStageItem);
    routes.on(Req::WeaponMakeWeaponByPatch, makeWeapon);
    routes.on(Req::CardCardCraft, composeTokens("card_craft_open"));
    routes.on(Req::CardCardCraft2, composeTokens("card_craft2"));
    routes.on(Req::CardCardInit, tellingBonds(rebirth));
}

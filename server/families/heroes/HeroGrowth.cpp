// Raising heroes: levels, stages, stars and skills, what diamonds buy for that, and recruiting from shards.

#include "rules/heroes/HeroGrowth.h"

#include <algorithm>

#include "rules/StuffId.h"
#include "server/Purchases.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Bonds.h"

namespace {

// With counts held to a billion, a count times a unit price or experience value stays inside
// int64_t as long as that value is below about nine billion.
constexpr int64_t mostAtOnce = 1'000'000'000;
constexpr int goldStage = 10, awakenedStar = 6;
enum GuideNumber { heroUp = 5, heroCompound = 6, heroStage = 8, heroSkills = 10 };

// Hands out a reference into the account's own map, so what callers change on the hero is changed
// in the account. An id that isn't owned is refused instead of creating an entry.
Army::Hero& heroOf(Call& call) {
    auto& heroes = call.account.state<Army>().heroes;
    const auto found = heroes.find(call.text("ucid"));
    require(found != heroes.end(), "You don't have that hero.");
    return found->second;
}

Json rowOf(const Call& call) {
    return call.rowNamedBy("ucid", call.table("cardconfig"));
}

void announce(Call& call, const std::string& deed) {
    call.announce({call.account.property.username + "|yellow", deed, rowOf(call)["name"].toText() + "|yellow", "!"});
}

// What exceeds the player's level stays with the hero, and counts when it next gains any.
void eatItem(Call& call) {
    requireFeature(call.account, heroUp, call.content());
    Army::Hero& hero = heroOf(call);
    const LevelCurve curve(call.table("cardlvtypeconfig")[rowOf(call)["card_lv_type"].toText()], "exp");
    const int highest = std::min(call.account.property.lv, curve.top());
    require(hero.lv < highest, "A hero's level can't pass your own.");

    // The request names the item by using its id as a field, whose value is the count. The first
    // entry of expItems that is present wins, so one request feeds one kind of item.
    const auto* item =
        std::ranges::find_if(HeroGrowth::expItems, [&](const auto& item) { return call.fields[item.id].exists(); });
    require(item != std::end(HeroGrowth::expItems), "That gives no experience.");
    const int64_t each = call.table("itemconfig")[item->id]["offer"]["card_exp"].needInt();
    // The count is cut down before paying, so items beyond what the level limit can use are not
    // taken. If 50 are offered and 7 are needed, 7 are paid and 7 * each is added.
    const int64_t needed = HeroGrowth::itemsUpTo(curve, highest, hero.exp, each);
    const int64_t count = std::min(call.count(item->id, 1, mostAtOnce), needed);
    call.pay(item->id, count);
    hero.exp += count * each;
    // The exchange stores the new level and returns the old one, so a rise from 10 to 12 counts as
    // a deed of 2. The max keeps a hero from falling when its experience alone answers to a lower
    // level.
    const int before = std::exchange(hero.lv, std::max(hero.lv, curve.levelAt(hero.exp, highest)));
    call.deed("hero_level_up", hero.lv - before);
}

void buyExpItems(Call& call) {
    const HeroGrowth::ExpItem* item = HeroGrowth::expItem(call.text("item"));
    require(item, "That is not for sale.");
    require(call.account.property.lv >= item->buyLevel, "Your level is too low to buy that.");
    const int64_t count = call.count("num", 1, mostAtOnce);
    call.pay("coin", count * item->price);
    call.award({{std::string(item->id), count}});
}

// Rows are keyed by the step they lead to: a hero at stage 4 reads row "5". No such row means that
// the top is reached.
Json nextStep(const Json& steps, int reached) {
    const Json next = steps[std::to_string(reached + 1)];
    require(next.exists(), "This hero can rise no higher.");
    return next;
}

// Shared by stages and stars: reached refers to the hero's own field, so raising it here raises
// the hero. It goes up last, after the level check and every payment.
void takeStep(Call& call, const Json& steps, int& reached) {
    const Json next = nextStep(steps, reached);
    require(heroOf(call).lv >= next["need_card_lv"].toInt(), "This hero's level is too low.");
    // The rows are the same for all heroes, so each cost id goes through stuffIdOf together with
    // this hero's id before it is paid.
    for (const StuffCount& cost : readAwardMap(next["cost"]))
        call.pay(HeroGrowth::stuffIdOf(cost.id, call.text("ucid")), cost.num);
    ++reached;
}

void stageUp(Call& call) {
    requireFeature(call.account, heroStage, call.content());
    Army::Hero& hero = heroOf(call);
    takeStep(call, call.table("cardstageconfig"), hero.stage);
    call.deed("hero_stage_up");
    // Compared after the rise and for equality, so it is told on reaching the stage and not again
    // at higher ones.
    if (hero.stage == goldStage) announce(call, " has won the golden stage for ");
}

void starUp(Call& call) {
    Army::Hero& hero = heroOf(call);
    takeStep(call, call.own("heroes")["stars"], hero.star);
    call.deed("hero_star_up");
    if (hero.star == awakenedStar) announce(call, " has awakened ");
}

// Sells what is lacking for the next stage but doesn't raise the hero; stageUp still has to be
// asked for and then takes the materials.
void fillUpStage(Call& call) {
    const int stage = heroOf(call).stage;
    // The bound is exclusive: with a bound of 6, a hero at stage 5 can be filled up and one at
    // stage 6 can't.
    require(stage < HeroGrowth::fillUpBound(call.table("cardstagefillconfig"), call.account.property.lv),
            "The materials of this stage are not for sale.");
    HeroGrowth::Materials cost;
    fromJson(nextStep(call.table("cardstageconfig"), stage)["cost"], cost);
    // The same list is priced and given, so the coins paid match the goods received.
    const auto missing =
        HeroGrowth::shortfall(cost, call.text("ucid"), [&](std::string_view id) { return call.account.countOf(id); });
    require(!missing.empty(), "Nothing is missing.");
    call.pay("coin", HeroGrowth::fillUpPrice(missing));
    call.account.give(toJson(missing), call.content());
}

void skillUp(Call& call) {
    requireFeature(call.account, heroSkills, call.content());
    constexpr int lastRaised = 3;  // the joint skill rises with it
    Army::Hero& hero = heroOf(call);
    const int slot = int(call.count("skill", 1, std::min<int64_t>(lastRaised, std::ssize(hero.skills))));
    const int64_t count = call.count("num", 1, mostAtOnce);
    // A reference into the hero, so the loop below raises the skill itself. Slots count from 1,
    // hence the index one lower.
    int& level = hero.skills[slot - 1];
    require(hero.stage >= HeroGrowth::skillUnlockStage(slot), "That skill is still locked.");
    require(level + count <= hero.lv, "A skill's level can't pass its hero's.");

    call.pay("skill_point", count);
    // Each step costs the gold in the row of the level being left: three steps from level 10 read
    // rows 10, 11 and 12. The check against the hero's level has already bounded the number of
    // rounds.
    for (int64_t step = 0; step < count; ++step, ++level) {
        const Json gold = call.table("cardlvgoldconfig")[std::to_string(level)][std::to_string(slot)];
        require(gold.exists(), "That skill can rise no higher.");
        call.pay("gold", gold.toInt());
    }
    // Raising slot 3 copies its new level to whatever follows it, from index 3 on. A hero with
    // just three skills has nothing there, and the fill does nothing.
    if (slot == lastRaised) std::fill(hero.skills.begin() + lastRaised, hero.skills.end(), level);
    call.deed("hero_skill_up", count);
}

void buySkillPoints(Call& call) {
    buyDaily(call, PurchaseKind::of("skill"));
    call.account.amountOf("skill_point") += HeroGrowth::skillPointsOfAPurchase;
}

void recruit(Call& call) {
    requireFeature(call.account, heroCompound, call.content());
    // The bare id is the hero's own and keys its row. For a bare id of "1_card", the payment is in
    // "1_card_patch" and the award is one "1_card".
    const StuffId shards(call.text("card_patch"));
    const Json row = call.table("cardconfig")[shards.bare];
    require(shards.isPatch && row.exists(), "Those are no hero's shards.");
    call.pay(shards.bare + "_patch", row["card_patch"].needInt());
    call.pay("gold", row["patch_gold"].toInt());
    call.award({{shards.bare, 1}});
}

}  // namespace

void addHeroGrowth(Routes& routes) {
    routes.on(Req::CardEatItem, eatItem);
    routes.on(Req::BuyBuyCardExpItems, buyExpItems);
    routes.on(Req::CardStageUp, stageUp);
    routes.on(Req::CardFillUpStageDemand, fillUpStage);
    routes.on(Req::CardStarUp, tellingBonds(starUp));
    routes.on(Req::CardSkillUp, skillUp);
    routes.on(Req::BuyBuySkillPoint, buySkillPoints);
    routes.on(Req::CardMakeCardsByPatch, recruit);
}

// What the battles of all modes share: decks, waves, the one that is running, and its paid revives.

#include "server/families/battles/Battles.h"

#include "server/Routes.h"
#include "server/families/heroes/Army.h"

namespace {

constexpr int slots = 9;
constexpr int64_t revivePriceStep = 20;

std::string slotKey(int slot) {
    return "pos_" + std::to_string(slot);
}

// Each monster carries one of the drops, for as long as there are any.
Json stepOf(Json wave, std::vector<std::string>& drops) {
    // Each monster becomes a pair of its text and the list of what it carries. An empty place gets
    // a pair too but takes no drop, so none is spent where nobody stands.
    const auto entry = [&](const Json& monster) {
        std::vector<Json> carried;
        if (monster.exists() && !drops.empty()) {
            carried.push_back(drops.back());
            drops.pop_back();
        }
        return Json::array({monster.toText(), Json::array(carried)});
    };
    // The nine main places are served before the "succor" groups, which carry only what is still
    // left.
    for (int slot = 1; slot <= slots; ++slot) wave = wave.with(slotKey(slot), entry(wave[slotKey(slot)]));
    std::vector<Json> groups;
    for (const Json& group : wave["succor"].items()) {
        std::vector<Json> entries;
        for (const Json& monster : group.items()) entries.push_back(entry(monster));
        groups.push_back(Json::array(entries));
    }
    return wave.with("succor", Json::array(groups));
}

Json stepsOf(const Call& call, const RunningBattle& battle, const std::string& room) {
    std::vector<Json> steps;
    // Waves are numbered from 1 without gaps: room "1_6" reads rows "1_6_1", "1_6_2" and so on,
    // and the first missing row ends the list.
    for (Json wave;
         (wave = call.table("dungeonstepmonsterconfig")[room + "_" + std::to_string(steps.size() + 1)]).exists();)
        steps.push_back(wave);
    require(!steps.empty(), "Nobody waits for you there.");
    std::vector<std::string> drops;
    // Only the ids are dealt out, not the counts: a stuff that dropped three times is still
    // carried by one monster. The award comes from `battle.drops`, which stays as it is.
    for (const auto& [stuffId, count] : battle.drops.members()) drops.push_back(stuffId);
    // The last wave is dealt first, and what it can't carry passes to the wave before it. Two
    // drops and a last wave of three monsters leave the earlier waves with none.
    for (Json& step : steps | std::views::reverse) step = stepOf(step, drops);
    return Json::array(steps);
}

void revive(Call& call) {
    RunningBattle& battle = call.account.state<RunningBattle>();
    // This is false by default, and again after `endBattle`, so it also refuses when no battle
    // runs.
    require(battle.canRevive, "Nobody can be revived in this battle.");
    // The count rises before it is multiplied: the first revive costs 20, the second 40, the third
    // 60.
    call.pay("coin", ++battle.revives * revivePriceStep);
}

}  // namespace

Json deckNamedBy(const Call& call, std::string_view field, size_t largestTeam) {
    return deckOf(call.account, call.fields[field], largestTeam);
}

Json deckOf(const Account& account, const Json& written, size_t largestTeam) {
    std::vector<Json::Member> deck;
    std::set<std::string> team;
    for (int slot = 1; slot <= slots; ++slot) {
        const std::string unit = written[slotKey(slot)].toText();
        // All nine places are written, the empty ones too, and any other key of `written` is
        // dropped.
        deck.push_back({slotKey(slot), unit});
        if (unit.empty()) continue;
        require(unit == "leader" || account.state<Army>().heroes.contains(unit), "That hero isn't with you.");
        // Empty places were skipped above, so they never count as the same unit standing twice.
        require(team.insert(unit).second, "Nobody can stand in two places.");
    }
    require(team.size() <= largestTeam, "That team is too large.");
    return Json::object(deck);
}

const RunningBattle& replaceBattle(Call& call, RunningBattle battle) {
    RunningBattle& running = call.account.state<RunningBattle>();
    // Who leaves a battle is paid back like a loser. `endBattle` resets this to 0, so a battle
    // that was ended adds nothing here.
    call.account.amountOf("stamina") += running.staminaBack;
    // The id goes up from the one before, whatever the caller has set, so an end sent for the
    // battle left behind no longer matches.
    battle.id = running.id + 1;
    return running = std::move(battle);
}

void startBattle(Call& call, RunningBattle battle, const std::string& wavesOf) {
    const RunningBattle& running = replaceBattle(call, std::move(battle));
    call.result({{"dungeon_id", running.id},
                 {"steps", stepsOf(call, running, wavesOf.empty() ? running.room : wavesOf)},
                 {"crystal_type", 1}});
}

RunningBattle endBattle(Call& call, std::string_view mode) {
    RunningBattle& running = call.account.state<RunningBattle>();
    require(running.mode == mode && call.fields["dungeon_id"].toInt() == running.id, "That battle is over.",
            ReturnCode::toast);
    // The mode becomes empty, so a second end is refused even with the right id. The id itself
    // stays, or the next battle would be numbered 1 again.
    return std::exchange(running, {.id = running.id});
}

// The leader comes first: no hero outgrows his level.
void gainBattleExp(Call& call, const Json& deck, int64_t leaderExp, int64_t cardExp) {
    call.gainExp(leaderExp);
    Army& army = call.account.state<Army>();
    // The leader and the empty places are in the deck too; the check for a hero passes over them.
    for (const auto& [slot, unit] : deck.members())
        if (army.heroes.contains(unit.toText()))
            call.deed("hero_level_up", army.gainExp(unit.toText(), cardExp, call.account.property.lv, call.content()));
}

Json rewardForStamina(Call& call, const Json& deck) {
    // The row is read before any experience is given, so a level gained here doesn't change this
    // battle's gold or lessons.
    const Json offer = call.table("normaldungeonoffer")[std::to_string(call.account.property.lv)];
    call.account.give({{"gold", offer["gold"]}}, call.content());
    gainBattleExp(call, deck, offer["leader_exp"].toInt(), offer["card_exp"].toInt());
    return offer;
}

void addBattles(Routes& routes) {
    routes.on(Req::MainRevive, revive);
}

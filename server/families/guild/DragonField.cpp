/*
 * Keeps a guild's monster field current without a timer: fieldOf brings the saved state up to
 * call.now whenever somebody asks for it. It settles the fights whose time has run out, empties
 * the field when it is closed or a new raid begins, and then lets the next wave onto an empty
 * field. Victories pass through beat, which removes the monster and credits points and
 * contribution. Fights per day are counted apart, in the members' own records, so whoever starts a
 * fight has to call useDragonFight for it.
 */
#include "server/families/guild/DragonField.h"

#include <algorithm>
#include <numeric>

#include "rules/Calendar.h"
#include "rules/guild/DragonPulse.h"
#include "server/WorkedOut.h"

namespace {

constexpr char fought[] = "dragon";  // in a member's `today`

// Days turn at the closing hour here, not at midnight.
int64_t raidOf(int64_t now) {
    return Calendar::dayOf(now, DragonPulse::closingHour);
}

// What is asked for each fight of each member.
struct FieldRules {
    struct Kind {
        Json row;
        int64_t points = 0, tokens = 0;
        std::vector<std::string> monsters{};  // rows of the monsters' table; all of them when none is of that kind
    };

    FieldRules(const Json& rules, const Json& monsters) {
        waves = rules.need("waves").items();
        std::vector<std::string> all;
        for (const auto& [id, monster] : monsters.members()) all.push_back(id);
        for (const auto& [kind, row] : rules.need("kinds").members()) {
            std::vector<std::string> ofKind;
            for (const std::string& id : all)
                if (monsters[id]["kind"].toText() == kind) ofKind.push_back(id);
            kinds[kind] = {row, row["jifen"].toInt(), row["award"]["guildToken"].toInt(),
                           ofKind.empty() ? all : ofKind};
        }
    }

    std::vector<Json> waves;
    std::map<std::string, Kind> kinds;
};

const FieldRules& fieldRules(const Call& call) {
    return workedOut<FieldRules>(call.own("dragon"), call.table("loongmonsterconfig"));
}

// By the guild's id and the wave's number: whoever looks first sees the same.
uint64_t seedOf(const Guild& guild, const DragonField& field) {
    // Guild 7, raid 100 and wave 1 give 7000021 + 10100 + 1 = 7010122.
    return Json(guild.guid).toInt() * 1'000'003 + field.raid * 101 + field.wave;
}

}  // namespace

int64_t DragonField::score() const {
    return std::accumulate(points.begin(), points.end(), int64_t(0),
                           [](int64_t sum, const auto& one) { return sum + one.second; });
}

void placeWave(const Call& call, const Guild& guild, DragonField& field, const Json& wave) {
    Random random(seedOf(guild, field));
    std::vector<int> free;
    // Monsters that already stand keep their places, since a hidden wave can join them.
    for (int pos = 1; pos <= DragonPulse::places; ++pos)
        if (std::ranges::count(field.monsters, pos, &DragonField::Monster::pos) == 0) free.push_back(pos);
    random.shuffle(free);
    for (const auto& [kind, count] : wave.members()) {
        const std::vector<std::string>& monsters = fieldRules(call).kinds.at(kind).monsters;
        // Once the places run out, the rest of the wave is dropped.
        for (int64_t i = 0; i < count.toInt() && !free.empty(); ++i) {
            field.monsters.push_back({.pos = free.back(), .kind = std::stoi(kind), .id = random.pick(monsters)});
            free.pop_back();
        }
    }
}

DragonField& fieldOf(Call& call, Guild& guild) {
    DragonField& field = guild.state<DragonField>();
    // This has to come first, because beat looks the kind up with at(), which throws for an
    // unknown one.
    std::erase_if(field.monsters, [&](const DragonField::Monster& monster) {  // an older content had that kind
        return !fieldRules(call).kinds.contains(std::to_string(monster.kind));
    });
    // A fight lasts a while; only then has it been won.
    for (size_t i = 0; i < field.monsters.size();) {
        // Beat erases the monster, so the fighter's name is copied beforehand and i stays put for
        // the one that moves up. If the fighter has left the guild, the monster is free again.
        const DragonField::Monster& monster = field.monsters[i];
        if (monster.until == 0 || monster.until > call.now)
            ++i;
        else if (const std::string fighter = monster.fighter; guild.find(fighter))
            beat(call, guild, fighter, i);
        else
            field.monsters[i++] = {.pos = monster.pos, .kind = monster.kind, .id = monster.id};
    }
    // Finished fights were settled above, so closing costs nobody those points.
    if (!DragonPulse::isOpen(guild.lv, Calendar::dateOf(call.now).hour) || guild.lv < DragonPulse::lowestGuildLevel) {
        field.monsters.clear();
        return field;
    }
    if (std::exchange(field.raid, raidOf(call.now)) != raidOf(call.now)) {
        field.monsters.clear();
        field.wave = 0;
    }
    const std::vector<Json>& waves = fieldRules(call).waves;
    // The count of waves doubles as the index of the next. It rises before placeWave runs, so the
    // first wave is seeded with 1.
    if (field.monsters.empty() && field.wave < std::ssize(waves))
        placeWave(call, guild, field, waves[size_t(field.wave++)]);
    return field;
}

Json beat(Call& call, Guild& guild, const std::string& uid, size_t index) {
    DragonField& field = guild.state<DragonField>();
    // Looked up before the erasure, after which the index means another monster.
    const auto& kind = fieldRules(call).kinds.at(std::to_string(field.monsters.at(index).kind));
    field.monsters.erase(field.monsters.begin() + std::ptrdiff_t(index));
    field.points[uid] += kind.points;
    guild.members[uid].contribution += kind.tokens;
    return kind.row;
}

int64_t dragonFightsLeft(const Call& call, const Guild& guild, std::string_view uid) {
    const Guild::Member* member = guild.find(uid);
    // Bought fights are known only for the caller's own account; for others they count as 0.
    const int64_t bought = uid == call.account.uid ? amountIn(call.account.today, "buy_loong_times") : 0;
    return call.table("mainconfig")["loong_init_times"][std::to_string(guild.lv)].toInt() + bought -
           (member ? amountIn(member->today, fought) : 0);
}

// The uid must be a member's, as the result of find is used unchecked.
void useDragonFight(const Call& call, Guild& guild, std::string_view uid) {
    require(dragonFightsLeft(call, guild, uid) > 0, "You have fought all your battles for today.");
    ++guild.find(uid)->today[fought];
}

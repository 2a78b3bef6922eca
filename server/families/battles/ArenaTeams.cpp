/*
 * Holds the rules for teams in the three arenas and the view of a player as a defender. ArenaForm
 * checks what a request proposes and gives back teams that can be stored. Defence takes the stored
 * teams, or makes some up from the most grown heroes when none are stored, and works out their
 * power, portraits and battle records through Fighters. Its shapes depend on the arena: one team
 * is written bare, several are keyed by number.
 */
#include "server/families/battles/ArenaTeams.h"

#include <algorithm>

#include "server/Content.h"
#include "server/Refusal.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/Campaign.h"

namespace {

constexpr int fullTeamGuide = 32, fullTeamVip = 4;
constexpr int longestMeleeRange = 2;

// Tries the places in order of preference and takes the first free one, since emplace fails on a
// taken key. The first melee unit gets pos_6, the next pos_3. With all nine places taken the unit
// is left out.
void place(Team& team, std::string_view unit, int64_t range) {
    constexpr std::string_view fromTheFront = "639528417", fromTheRear = "417528639";
    for (const char digit : range <= longestMeleeRange ? fromTheFront : fromTheRear)
        if (team.emplace(std::string("pos_") + digit, unit).second) return;
}

std::vector<Team> mostGrownTeams(const Account& account, const Content& content, const ArenaForm& form) {
    const Json rows = content.table("cardconfig");
    std::vector<std::pair<std::array<int64_t, 4>, std::string>> heroes;
    // The values are negated so that an ascending sort puts the highest level first, then stage,
    // star and qualification. The cid settles ties, so the same heroes give the same teams each
    // time.
    for (const auto& [cid, hero] : account.state<Army>().heroes)
        heroes.push_back({{-hero.lv, -hero.stage, -hero.star, -rows[cid]["qualification"].toInt()}, cid});
    std::ranges::sort(heroes);

    std::vector<Team> teams(form.teams);
    // The leader goes in before the heroes and so gets the first choice of place. He takes none of
    // the places counted for heroes.
    if (form.withLeader) place(teams.front(), Fighters::leader, 1);
    const size_t places = form.placesOf(account);
    // Fills one team before the next: with five places, heroes 0 to 4 form the first team and 5 to
    // 9 the second. With too few heroes the later teams stay short or empty.
    for (size_t i = 0; i < std::min(heroes.size(), places * form.teams); ++i)
        place(teams[i / places], heroes[i].second, rows[heroes[i].second]["range"].toInt());
    return teams;
}

std::vector<Team> teamsOf(const Account& account, const Content& content, Arena arena) {
    const auto& standings = account.state<ArenaStandings>().of;
    const auto standing = standings.find(ArenaTraits::of(arena).word);
    // A defence that the player has set wins over the automatic one, which is worked out anew on
    // each call and so follows the growth of his heroes.
    if (standing != standings.end() && !standing->second.defence.empty()) return standing->second.defence;
    return mostGrownTeams(account, content, ArenaForm::of(arena));
}

}  // namespace

const ArenaForm& ArenaForm::of(Arena arena) {
    // The rows stand in the order of Arena, whose numbers start at 1, hence the subtraction below.
    // A new arena needs its row at the matching position.
    static const ArenaForm all[] = {
        {{}, 1, 0, 4, true, "pvp_fight_info"},
        {warlordsEntry, 1, 5, 9, false, "war_fight_info"},
        {fuzionEntry, 3, 1, 5, false, "chaos_fight_info"},
    };
    return all[int(arena) - 1];
}

bool ArenaForm::admits(const Account& account) const {
    return hasFeature(account, guideNumber) && account.property.lv >= entry.needLv &&
           std::ssize(account.state<Army>().heroes) >= entry.needHeroNum;
}

// A team of up to five has its last place only once the campaign's has.
size_t ArenaForm::placesOf(const Account& account) const {
    // An arena for nine heroes is open in full at once. One for four gives three places, and one
    // for five gives four, until the guide step or the VIP level is reached.
    const bool isFull = mostHeroes > 5 || hasFeature(account, fullTeamGuide) || account.vipLv >= fullTeamVip;
    return isFull ? mostHeroes : mostHeroes - 1;
}

Team ArenaForm::teamFrom(const Json& written, const Account& account) const {
    Team team;
    bool hasLeader = false;
    // The leader takes a place in the written deck too, so the limit is one higher where he
    // fights.
    for (const auto& [key, unit] : deckOf(account, written, placesOf(account) + withLeader).members()) {
        if (unit != "") team[key] = unit.toText();
        hasLeader |= unit == Fighters::leader;
    }
    require(hasLeader == withLeader, withLeader ? "Your leader must be with the team." : "No leader fights here.");
    // withLeader counts as one here: where fewestHeroes is 0 the leader alone is enough.
    require(team.size() >= fewestHeroes + withLeader, "That team is too small.");
    return team;
}

std::vector<Team> ArenaForm::defenceFrom(const Json& written, const Account& account) const {
    std::vector<Team> defence;
    std::set<std::string> placed;
    for (size_t number = 1; number <= teams; ++number) {
        // A single team is written as the field itself, several under "1", "2" and so on.
        defence.push_back(teamFrom(teams == 1 ? written : written[std::to_string(number)], account));
        for (const auto& [key, unit] : defence.back())
            require(placed.insert(unit).second, "Nobody can stand in two teams.");
    }
    return defence;
}

Json allPlacesOf(const Team& team) {
    Team all = team;
    // try_emplace leaves filled places alone and gives the others an empty string.
    for (const char digit : std::string_view("123456789")) all.try_emplace(std::string("pos_") + digit);
    return toJson(all);
}

Defence::Defence(const Account& account, const Content& content, Arena arena)
    : arena_(arena), teams_(teamsOf(account, content, arena)), fighters_(account, content) {}

int64_t Defence::power() {
    int64_t sum = 0;
    for (const Team& team : teams_)
        for (const auto& [key, unit] : team) sum += fighters_.powerOf(unit);
    return sum;
}

Json Defence::powerByPlace() {
    Amounts powers;
    // Covers the first team, which is the whole defence where an arena has one team.
    for (const auto& [key, unit] : teams_.front()) powers[key] = fighters_.powerOf(unit);
    return toJson(powers);
}

// One team stands for itself; several are keyed by their numbers.
Json Defence::eachTeam(const std::function<Json(const Team&)>& shapeOf) const {
    if (teams_.size() == 1) return shapeOf(teams_.front());
    std::vector<Json::Member> shapes;
    for (const Team& team : teams_) shapes.push_back({std::to_string(shapes.size() + 1), shapeOf(team)});
    return Json::object(shapes);
}

Json Defence::places() const {
    return eachTeam(allPlacesOf);
}

Json Defence::portraits() const {
    // The warlords' portraits are keyed by place; the other arenas get plain lists, from which the
    // leader is left out.
    if (arena_ != Arena::warlords) return eachTeam([this](const Team& team) { return portraitList(team); });
    std::vector<Json::Member> byPlace;
    for (const auto& [key, cid] : teams_.front()) byPlace.push_back({key, fighters_.portrait(cid)});
    return Json::object(byPlace);
}

Json Defence::portraitList(const Team& team) const {
    std::vector<Json> heroes;
    for (const auto& [key, unit] : team)
        if (unit != Fighters::leader) heroes.push_back(fighters_.portrait(unit));
    return Json::array(heroes);
}

Json Defence::battleRecords() {
    return eachTeam([this](const Team& team) { return battleRecords(team); });
}

Json Defence::battleRecords(const Team& team) {
    std::vector<Json::Member> records;
    for (const auto& [key, unit] : team) records.push_back({key, fighters_.battleRecord(unit)});
    return Json::object(records);
}

#pragma once

#include "server/families/battles/Arenas.h"
#include "server/people/Fighters.h"

// What an arena asks of its players and their teams.
struct ArenaForm {
    static constexpr int guideNumber = 17;  // of all three

    static const ArenaForm& of(Arena);

    ArenaEntry entry;
    size_t teams, fewestHeroes, mostHeroes;  // in each team
    bool withLeader;
    std::string battleField;  // of a start's result: the opponent's units

    bool admits(const Account&) const;
    size_t placesOf(const Account&) const;  // for heroes
    // From a request's field. Refuses what the player couldn't have set up.
    Team teamFrom(const Json& written, const Account&) const;
    std::vector<Team> defenceFrom(const Json& written, const Account&) const;
};

Json allPlacesOf(const Team&);  // as the client writes it: "" for an empty place

// The teams with which someone defends a rank, in the shapes that replies have for them.
class Defence {
public:
    Defence(const Account&, const Content&, Arena);

    const std::vector<Team>& teams() const { return teams_; }

    int64_t power();
    Json powerByPlace();
    Json places() const;
    Json portraits() const;
    Json portraitList(const Team&) const;
    Json battleRecords();
    Json battleRecords(const Team&);
    Json withCompanions(const Json& records) { return records.with("beauty", fighters_.companions()); }

private:
    Json eachTeam(const std::function<Json(const Team&)>&) const;

    Arena arena_;
    std::vector<Team> teams_;
    Fighters fighters_;
};

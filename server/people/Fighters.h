#pragma once

#include <optional>

#include "rules/Levels.h"
#include "rules/heroes/HeroRules.h"
#include "server/Account.h"
#include "server/families/heroes/Army.h"

// A player's leader and heroes with the very stats that the player's own client works out, for other players to look
// at and fight. A unit is "leader", or the card id of a hero that the account has. The account must outlive this,
// unchanged.
class Fighters {
public:
    static constexpr std::string_view leader = "leader";

    Fighters(const Account&, const Content&);

    // Finished: a hero's holds what gems add, so the leader's names no gems for the battle to add again.
    Json battleRecord(const std::string& unit);
    int64_t powerOf(const std::string& unit);
    Json portrait(const std::string& cid) const;  // "cid_", "lv_", "stage_", "star_" and the names
    Json companions();                            // the "beauty" of a team

private:
    struct LeaderTotals {
        Stats stats;
        int64_t fightPower;
    };

    Json table(std::string_view name) const;
    Json block(const std::string& key);
    std::vector<Json> wornGems() const;

    HeroAttributes attributesOf(const std::string& cid);
    HeroRules::Makings makingsOf(const std::string& cid, const Json& row);
    bool hasOffices() const;
    Stats bondsOf(const std::string& cid, const Json& row) const;
    void wear(HeroRules::Makings&, const std::vector<const Army::Gear*>& armor) const;
    Stats treasureAdd(const Army::Gear&);
    void arm(HeroAttributes&, const Army::Gear& weapon);
    Json heroRecord(const std::string& cid);

    Json leaderRow() const;
    LeaderTotals leaderTotals();
    Stats equipmentAdd() const;
    Stats decorationAdd() const;
    Stats godWeaponAdd();
    MainStats starFaces();
    Json fashionPower() const;
    Json leaderRecord();

    struct Outfit {
        const Army::Gear *weapon = nullptr, *treasure = nullptr;
        std::vector<const Army::Gear*> armor;
    };

    const Account& account_;
    const Content& content_;
    const Army& army_;
    std::map<std::string, Outfit, std::less<>> outfits_;  // by wearer
    std::map<int64_t, Stats> gemShares_;                  // by the crystal colour of those who gain them
    std::map<std::string, Json> blocks_;
    std::map<std::string, LevelCurve> treasureCurves_;  // by quality
};

#pragma once

#include "app/Data/Leader/DecorationModule.h"
#include "app/Data/Leader/LWeaponModule.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Data/Module/Catalogue.h"
#include "rules/leader/LeaderStats.h"

// The player's leader with its decorations and equipment. Its stats are worked out whenever they are asked for, so
// they follow the player's level and the other stores. `LeaderData` owns the one there is.
struct LeaderModule {
    using Deck = std::vector<std::string>;  // unique ids of pieces; "" is an empty slot

    LeaderModule& update(const Json& block);
    void setShaperLeaderInfo();  // takes the row of the form in use, else the leader's own

    Stats getDecorationAdd() const;
    Stats getAttributes() const;                     // its own: level, equipment and decorations
    Stats getLeaderAttributesByLv(int level) const;  // with every bonus, in whole numbers
    LeaderInfo getHeroAddInfo() const;

    // Equipment. Pointers are null for none, and last until the next reply.
    const LWeaponModule* getOneLWeapon(std::string_view uniqueId) const;
    const LWeaponModule* getEqTeamWithPos(int position) const;  // the worn one
    bool getEqTeamWithUid(std::string_view uniqueId) const;     // whether it is worn
    std::vector<LWeaponModule> getEqTeamWithOutDeck() const;    // the bag, the best first
    // The deck with that piece worn; none when there is no place for it.
    std::optional<Deck> AddEqTeam(std::string_view uniqueId) const;
    Stats getTypeAdd() const;      // what the worn pieces and their suits give
    void setComparisonWithWear();  // the advice on each piece in the bag, by the player's level

    std::string leader_id_;  // the player's own, whatever the form
    std::string name_;
    int sex_ = 0, ctype_ = 0, range_ = 0, left_weapon_ = 0;
    double move_speed_ = 100, attack_speed_ = 99;
    Stats growth_;     // of the main stats
    Stats secondary_;  // these don't grow

    std::map<int, DecorationModule> decorations_;  // by position
    Catalogue<LWeaponModule> leadereqlist_;        // by unique id
    Deck lweapondeck_;
    int advisedLv_ = 0;  // the player's level for which the advice on the pieces holds

private:
    void takeRow(std::string_view id);
    LeaderRules::Makings makings(int level) const;

    void takePieces(const Json& records);
    std::vector<const LWeaponModule*> piecesOf(const Deck&) const;
    void setEqPower();
    void setWearSign();
    void setEqComShow();
};

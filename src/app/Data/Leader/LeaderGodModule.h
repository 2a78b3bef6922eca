#pragma once

#include "app/Data/Leader/LGWeaponModule.h"
#include "app/Data/Module/Catalogue.h"

// The god weapons that the player owns. `LeaderGodData` owns the one there is.
struct LeaderGodModule {
    // While a guide opens a feature, the weapons that a beginner can carry come first.
    enum class Order { bestFirst, forGuide };

    LeaderGodModule& update(const Json& block);

    const LGWeaponModule* find(std::string_view uniqueId) const { return findIn(lgweaponlist_, uniqueId); }
    const LGWeaponModule* lgw_deck_data() const { return find(lgw_deck_); }  // the equipped one, if any
    bool getEqTeamWithUid(std::string_view uniqueId) const { return uniqueId == lgw_deck_; }
    // Those that are neither equipped nor the default one.
    std::vector<LGWeaponModule> getEqTeamWithOutDeck(Order = Order::bestFirst) const;
    bool isCanUnfix() const { return lgw_deck_ != ord_deck_data_; }
    Stats getAttributes() const;  // what the equipped one gives the leader

    Catalogue<LGWeaponModule> lgweaponlist_;  // by unique id
    std::string lgw_deck_;                    // the equipped one
    std::string ord_deck_data_;               // the default one
};

#pragma once

#include <set>

#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Module/Catalogue.h"
#include "engine/base/Weak.h"
#include "rules/heroes/HeroGrowth.h"
#include "rules/heroes/HeroRules.h"

// The heroes that the tutorial points at, and that its lists therefore show first.
struct HeroPins {
    bool first = false;   // "21_card"
    bool second = false;  // "20_card"
};

// The player's heroes, the catalogue of all heroes, and the red tips that say where a hero can grow. An owned hero's
// unique id is its card id. The session owns it.
class CardData : public virtual Mortal {
public:
    CardData();

    // Adds and refreshes heroes, and never removes one. After the login it recomputes the stats of all.
    void addCardWithTab(const Json& block);
    void updateCardAttributes();

    const auto& getAllUserCards() const { return allUserCard_; }
    const CardModule* getAllUserCardsByUcid(std::string_view ucid) const { return findIn(allUserCard_, ucid); }

    // Copies, the strongest first: all, those that a rebirth would take back, and those who may fight generals.
    std::vector<CardModule> getAllUserCardsSort(HeroPins = {}) const;
    std::vector<CardModule> getAllUserCardsRebornSort(HeroPins = {}) const;
    std::vector<CardModule> getAllUserCardsKG() const;

    // The catalogue: every hero that a player can have, as the tables describe it.
    const std::vector<const CardModule*>& getAllBaseCards() const;
    const CardModule& getBaseCardByCid(std::string_view cid) const;  // of any hero; throws for an unknown id

    static int getStageAdd(int stage) { return HeroRules::stageAdd(stage); }
    static int getStageNew(int stage) { return HeroRules::stageNew(stage); }
    static int getSkillUnlockStage(int slot) { return HeroGrowth::skillUnlockStage(slot); }

    // Red tips. `checkRedTip` is that of any hero for anything but skills and armour.
    bool checkRedTip() const;
    bool checkRedTipStageById(std::string_view ucid) const;
    bool checkRedTipStarById(std::string_view ucid) const;
    static bool checkRedTipPraticeById(std::string_view) { return false; }  // potential shows no tip
    bool checkRedTipTalentById(std::string_view ucid) const { return talentList_.contains(ucid); }
    void setRedTipTalentById(std::string_view ucid, bool tip);
    bool checkRedTipSkillById(std::string_view ucid) const;
    bool checkRedTipWeaponRefineById(std::string_view ucid) const;
    void setArmorRedTip();
    bool getArmorRedTip() const;
    bool getArmorRedTip(std::string_view ucid) const;
    // Whether the heroes' next stages together need more of this item than the player has.
    bool getGreenTip(std::string_view itemId) const;

private:
    std::vector<CardModule> sorted(bool (*isListed)(const CardModule&), HeroPins) const;

    Catalogue<CardModule> allUserCard_;
    std::set<std::string, std::less<>> talentList_;
    // Built when they are first asked for.
    mutable Catalogue<CardModule> base_;
    mutable std::vector<const CardModule*> baseCard_;
};

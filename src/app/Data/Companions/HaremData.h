#pragma once

#include <optional>

#include "app/Data/Companions/HaremBonuses.h"
#include "app/Data/Companions/HaremModule.h"
#include "app/Data/Module/Catalogue.h"
#include "engine/base/Weak.h"

// Every companion and food that the tables know, with the player's progress and the tips of the companion screen.
// They are built when first needed, and stay where they are from then on. The session owns it.
class HaremData : public virtual Mortal {
public:
    HaremData();

    void addHaremWithTab(const Json& companions);
    void addHaremItemWithTab(const Json& foodCounts);  // foods that it doesn't name keep their counts

    std::vector<const HaremModule*> getAllUserHarems() const;  // by id as text
    const HaremModule* getAllUserHaremsById(std::string_view id) const { return findIn(allUserHaremKV, id); }
    std::vector<const HaremItemModule*> getAllUserHaremsItem(const std::set<std::string>& favouritesFirst = {}) const;
    const HaremItemModule* getHaremItemById(std::string_view id) const { return findIn(allHaremItemKV, id); }

    int openLv();  // the player level of the first companion
    bool getOpenState();
    bool getCanNew() const { return isNew; }  // none has been fed yet

    std::optional<std::string> getMyPetId() const;
    const Json& getMyHarem() const { return serverHarmData; }  // as stat records carry it into battle
    static HaremBonuses getOppositeADD(const Json& companions);

    void setAllRedTip(bool on) { allRed = on; }
    bool getRedTip() const { return allRed; }
    bool getRedTip(std::string_view id) const { return harmRed.contains(id); }  // a favourite food is at hand

    // Hints at companions that the player could unlock and hasn't looked at on this device.
    void setFindBeautiy();
    bool getFindBeautiy() const { return !tabTip.empty(); }
    bool getFindBeautiy(std::string_view id) const { return tabTip.contains(id); }
    void setLookBeautiy(const HaremModule&);
    static bool getLookBeautiy(std::string_view id);

private:
    void harmCtor();
    void setLevelUpTips();

    Catalogue<HaremModule> allUserHaremKV;
    Catalogue<HaremItemModule> allHaremItemKV;
    Json serverHarmData = Json::object();
    bool isNew = true;
    bool allRed = false;
    std::set<std::string, std::less<>> harmRed, tabTip;
};

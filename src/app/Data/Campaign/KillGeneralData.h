#pragma once

#include <map>

#include "app/Data/Campaign/Deck.h"
#include "engine/base/Weak.h"
#include "rules/battles/GeneralsPass.h"

// The player's course on the generals' pass, and the battle there. The session owns it.
class KillGeneralData final : public virtual Mortal {
public:
    // What is left of each unit's health, from 0 to 1, by card or leader id.
    class Health {
    public:
        void update(const Json& told);
        double of(std::string_view unit) const;  // 1 for one who was never hurt

    private:
        std::map<std::string, double, std::less<>> left_;
    };

    struct Box {
        enum State { notEarned, earned, taken };

        void update(const Json& record);

        int can_get = notEarned;
        Json award;  // without what the opening adds
    };

    KillGeneralData();

    int getBarrierId() const { return barrierId_; }  // to fight next, or `GeneralsPass::allBeaten`
    bool isBeaten(int barrier) const { return barrierId_ == GeneralsPass::allBeaten || barrier < barrierId_; }
    bool canSweep() const;                 // somebody whom he has beaten on an earlier course stands ahead
    const Box* getBoxData(int box) const;  // null when there is none
    int openableBox() const;               // the first; 0 when none waits
    int takenBoxes() const;
    const Json& getEnemyInfo() const { return enemyInfo_; }
    const Health& getBattleCard() const { return battleCard_; }
    const Health& getEnemyCard() const { return enemyCard_; }
    int64_t getHasReset() const { return hasReset_; }
    int64_t getGoldBoxCount() const { return goldBox_; }     // that the last sweep has found
    const Json& getAwardShow() const { return awardShow_; }  // of the last box or sweep
    const Json& getGoldBoxData() const { return goldBoxData_; }
    bool getKillGeneralRed() const { return red_; }

    // The morning has manned the pass anew, and the map still shows the old course.
    bool getRefreshFiveAm() const { return refresh5am_; }
    void setRefreshFiveAm() { refresh5am_ = false; }

    const Deck& getMyDeck() const { return myDeck_; }
    void initMyDeck(const Deck& deck) { myDeck_ = deck; }
    void setMyDeck(const std::string& unit, int slot) { myDeck_[slot] = unit; }

    // The battle that was started last.
    const Json& getStartInfo() const { return startInfo_; }
    const BattleTeam& getOppDeckInfo() const { return enemyDeck_; }
    const Health& getArmyRestHpDic() const { return armyRestHp_; }
    const Health& getEnemyRestHpDic() const { return enemyRestHp_; }
    const std::vector<int>& getInheritEneryData() const {
        return inheritEnergy_;
    }  // crystals by colour, the oldest first
    void setInheritEnergyData(std::vector<int> crystals) { inheritEnergy_ = std::move(crystals); }
    double getBaseAnger() const { return baseAnger_; }

private:
    enum class WithDeck { no, yes };
    void setKGInfo(const Json& data, WithDeck);
    void setStartInfo(const Json& start);

    int barrierId_ = 1, farthest_ = GeneralsPass::barriers;
    std::map<std::string, Box, std::less<>> boxes_;
    Json enemyInfo_, awardShow_, goldBoxData_;
    Health battleCard_, enemyCard_;
    int64_t hasReset_ = 0, goldBox_ = 0;
    bool refresh5am_ = false, red_ = false;
    Deck myDeck_;

    Json startInfo_;
    BattleTeam enemyDeck_;
    Health armyRestHp_, enemyRestHp_;
    std::vector<int> inheritEnergy_;
    double baseAnger_ = 0;
};

#pragma once

#include <set>

#include "app/Data/Leader/LeaderModule.h"
#include "engine/base/Weak.h"

// The player's leader, and what the city and the leader screens ask about it. The session owns it.
class LeaderData : public virtual Mortal {
public:
    LeaderData();

    const LeaderModule& getLeaderInfo();
    void setLeaderInfo(const Json& block);
    void setShaperLeaderInfo();  // after the login; a change of form is noticed without it

    // Equipment. The dot says that a piece in the bag should be worn.
    void setRedTip(bool on) { redTip = on; }
    bool getRedTip() const;
    int64_t getNumByLwid(std::string_view lwid) const;
    std::map<int, const LWeaponModule*> getWillEqArray(const std::set<int>& positions) const;  // what to wear there
    std::string getSuitCommName(int suit, int position);  // of the suit's member there

    // Decorations. Red: its next step can be paid. Green: the player's level allows the break-through it waits for.
    bool checkRedTipDec() const;
    bool checkRedTipDecById(int position) const;
    bool checkGreenTipDec() const;
    bool checkGreenTipDecById(int position) const;
    bool checkDecAllUp() const;  // gold alone would raise one

    int64_t getBestTeamPower();  // the leader and the four strongest heroes
    static int64_t getBestTeamCardPower(size_t heroes);

private:
    void adviseAnew();
    void lightRedTip();
    void setSuitCommName();
    bool anyDecoration(bool (*test)(const DecorationModule&), std::optional<int> position = {}) const;

    LeaderModule leaderInfo;
    std::string form_;  // whose row it has taken
    bool redTip = false;
    std::map<std::pair<int, int>, std::string> suitNames_;  // by suit and position
};

#pragma once

#include "app/scenes/Fight/Crystals/ComCrystalData.h"
#include "app/scenes/Fight/Soldier/Soldiers.h"

class CrystalBoard;
struct CrystalTimetable;

// Runs the crystals of an arena battle for both sides. It hands them out by the timetables, the lucky side's earlier,
// and once a second spends one on the strongest hero who can release: the player's before the opponent's. Its time
// stands while the battle isn't fought. The HUD owns it, and the tray on which the player's crystals show.
class PvpCrystalNode final : public Node {
public:
    explicit PvpCrystalNode(CrystalBoard& tray) : tray_(tray) {}

    // As the fight begins: makes both stores, and finds the stronger side and the lucky one.
    void setTwoSideCystalData();

    static double luckOf(const Soldiers& side);  // without its leader's

private:
    void update();
    void handOut(const CrystalTimetable&, ComCrystalData&) const;
    static bool releaseOneOf(Soldiers side, ComCrystalData&);

    CrystalBoard& tray_;
    enumCrystalType firstColour_ = enumCrystalType::blue;
    bool armyIsLucky_ = true;
    int upCnt_ = 0;
    Handle tick_;
};

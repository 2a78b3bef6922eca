/*
 * Gives each opposing unit an extra animated figure on its armature node, which deadEv hides and
 * reviveEv shows again.
 */
#include "app/scenes/Fight/PVP/PvpEnemy.h"

#include "app/Common/Figures/ArmatureFile.h"

void PvpEnemy::init() {
    PvpSoldier::init();
    bottomPar = &armNode->add<Figure>(ArmatureFile::common("extra"));
    bottomPar->pos = {0, 10};
    bottomPar->z = -1;
    bottomPar->play("pvpBottom");
}

void PvpEnemy::deadEv() {
    bottomPar->visible = false;
    PvpSoldier::deadEv();
}

void PvpEnemy::reviveEv() {
    bottomPar->visible = true;
    PvpSoldier::reviveEv();
}

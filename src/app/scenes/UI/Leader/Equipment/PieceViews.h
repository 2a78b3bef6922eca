#pragma once

#include "app/Common/Toolkit.h"
#include "app/Data/Leader/LeaderModule.h"

// What the screens of the leader's equipment read and draw alike.
namespace PieceViews {

const LeaderModule& leader();

// Sends the deck with that piece worn.
void wear(RequestTarget& sender, const std::string& uniqueId);

int64_t starGainOf(const LWeaponModule&, double value);
void showStars(const Ui&, int stars);  // on "star1" to "star9"

// "CSB/MainCity/MainHero/PieceFace.csb": icon, name, a quality and the base attribute with what its stars add.
void showFace(const Ui&, const LWeaponModule&, int quality);
// "CSB/MainCity/MainHero/PieceColumn.csb": the head, and the secondary attributes in their slots.
void showColumnHead(const Ui&, const LWeaponModule&);
void showColumnRows(const Ui&, const LWeaponModule&);
Ui rowOf(const Ui& column, size_t index);

}  // namespace PieceViews

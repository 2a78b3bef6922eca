#pragma once

class CLayerBase;
class Mortal;

// The gem inlay screen. Tab 1 is the worn god weapon, tabs 2 to 7 are the decorations; one that the player's level
// doesn't show yet gives way to the first. The opener has checked `Feature::gemDig`.
CLayerBase& openGemLayer(Mortal& opener, int tab = 1);

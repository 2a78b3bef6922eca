#pragma once

#include "engine/scene/Scene.h"

// What an eye would find wrong with a scene as it stands, a line for each:
// - a picture that is shown but missing, a text that is a bare language key;
// - a text that leaves its box, the panel or button that it lies on, or the window;
// - two texts of one screen that overlap;
// - a "Cancel" left of the other answers;
// - a control of the front-most screen that is shown, but that no finger can hit;
// - a control that the window's edge cuts, unless it lies on a map that the player drags about.
// What a list or a clip cuts off doesn't count.
std::vector<std::string> blemishesOf(Scene&);

bool reachable(Scene&, const Node&);  // a finger at its middle would get to it, or to something in it

#pragma once

#include "app/Common/Screens/Ui.h"

// For buttons that spend, or lead away, and appear where the player may still be tapping: for a second from now on they
// ignore touches, and look as always. A guide's hand clicks them all the same.
void ignoreLateTaps(const Ui&, std::initializer_list<std::string_view> buttons);

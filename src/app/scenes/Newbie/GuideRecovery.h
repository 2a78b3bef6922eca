#pragma once

#include "engine/scene/Scene.h"

class CLayerBase;

// How a guide goes on when a pointed tap has come to nothing. Only the machine's own files use it.
namespace NewbieDialog {

bool guideGoesOn();  // a pointer, story or picture is shown, or a request is under way

// After a pointed tap: calls when for a while neither the guide nor the screens have moved on, as after a refusal.
void watchTap(Callback<> cameToNothing);

// The city's screen in which a lesson has just ended, from where the player has to find back; mostly none.
CLayerBase* screenOfTheLesson();

// Begins the tutorial's step anew in the city, as after a login.
void startStepAnew();

}  // namespace NewbieDialog

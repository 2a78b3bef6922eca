#pragma once

#include <optional>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Geometry.h"
#include "engine/base/Weak.h"

// The phone's camera, whose picture the host application shows behind the running scene, and the marker pictures that
// it recognises there.
namespace Host {

struct Marker {
    float rotationX = 0, rotationY = 0, rotationZ = 0;  // degrees
    Point offset;                                       // from the screen's middle, downwards
    float scale = 1;
    std::optional<std::string> name;  // a whole number; none when the marker is lost
};

// `onMarker` hears of each look at a marker. False: this host has no camera for it, and no call will come.
bool beginCamera(std::string_view userId, Owner, Callback<const Marker&> onMarker, Callback<> onEnd);
void endCamera();  // `onEnd` follows

}  // namespace Host

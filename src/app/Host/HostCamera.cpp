/*
 * Starts the host's camera tracking and turns the list of values it sends for a marker into a
 * Marker. The end handler is registered at the start, and endCamera only asks the host to finish.
 */
#include "app/Host/HostCamera.h"

#include "engine/base/Services.h"
#include "engine/device/HostBridge.h"

namespace {

// The values are known by position alone: three rotations, two offsets, the scale, then the name
// at 6. An empty name becomes nullopt, the sign of a lost marker.
Host::Marker markerOf(const Json& values) {
    const auto value = [&](size_t index) { return float(values[index].toReal()); };
    const std::string name = values[6].toText();
    return {value(0), value(1),
            value(2), {value(3), value(4)},
            value(5), name.empty() ? std::nullopt : std::optional(name)};
}

}  // namespace

bool Host::beginCamera(std::string_view userId, Owner owner, Callback<const Marker&> onMarker, Callback<> onEnd) {
    HostBridge& host = the<HostBridge>();
    // This first call is also the test for support: without an answer no handler is registered.
    if (host.isDesktop() || !host.call("AriBridge.beginTarckerCtrl", Json::array({0}))) return false;
    host.call("AriBridge.setID", Json::array({userId}));
    host.call("ARScene.create");
    host.call("ARScene.setARResultCallFunc", {}, owner,
              {{"callback", [onMarker](const Json& values) { onMarker(markerOf(values)); }}});
    host.call("ARScene.setEndCallFunc", {}, owner, {{"callback", [onEnd](const Json&) { onEnd(); }}});
    return true;
}

void Host::endCamera() {
    the<HostBridge>().call("ARScene.endBene");
}

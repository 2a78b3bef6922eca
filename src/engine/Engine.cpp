#include "engine/Engine.h"

#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/device/Clock.h"
#include "engine/device/DesktopHost.h"
#include "engine/device/MixerAudio.h"
#include "engine/net/Http.h"
#include "engine/scene/Director.h"
#include "engine/scene/Input.h"

// Services are destroyed last to first. The director comes early, since others post to it until their end.
Engine::Engine(const Options& options) {
    if (options.standIns) options.standIns(services_);
    addUnlessStoodIn<Clock>();
    services_.add<Random>(options.seed ? Random(*options.seed) : Random());
    services_.add<Files>(options.writable);
    services_.add<Settings>(options.writable / "settings.json");
    services_.add<Passwords>(options.writable / "passwords.json");
    services_.add<Director>();
    services_.add<Http>();
    addUnlessStoodIn<HostBridge, DesktopHost>();
    options.headless ? addUnlessStoodIn<Audio>() : addUnlessStoodIn<Audio, MixerAudio>();
    services_.add<Input>();
}

Engine::~Engine() {
    the<Director>().clear();
}

void Engine::step(double dt) {
    the<Http>().step();
    the<Director>().frame(dt);
}

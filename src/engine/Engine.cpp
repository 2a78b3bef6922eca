/*
 * Sets up the platform services in a fixed order and drives the frames that use them. A turn of
 * the loop in run() takes input, steps the network and the director, saves now and then, draws,
 * shows the picture and sleeps until the next frame is due. The stepping and the drawing are
 * public as well, so a caller can advance the game or take a picture without that loop. The
 * renderer joins the services at the first drawing.
 */
#include "engine/Engine.h"

#include <thread>

#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/device/Clock.h"
#include "engine/device/DesktopHost.h"
#include "engine/device/MixerAudio.h"
#include "engine/device/Window.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Renderer.h"
#include "engine/figure/Figures.h"
#include "engine/figure/ParticleStyle.h"
#include "engine/net/Http.h"
#include "engine/scene/Director.h"
#include "engine/scene/Input.h"
#include "engine/widgets/Layout.h"

// Services are destroyed last to first. The director comes early, since others post to it until their end.
Engine::Engine(const Options& options) {
    // These must be in place before the lines below, which look for an existing service before
    // making their own.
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
    services_.add<Window>(Window::Options{options.title, options.icon, options.window, options.headless});
    services_.add<Pictures>();
    services_.add<Figures>();
    services_.add<ParticleStyles>();
    services_.add<Fonts>(options.fonts);
    services_.add<Layouts>();
}

Engine::~Engine() {
    // The scenes go while the services still live; services_ itself is destroyed after this body.
    the<Director>().clear();
}

Result<int> Engine::run() {
    using Time = std::chrono::steady_clock;
    constexpr std::chrono::nanoseconds frameTime(1'000'000'000 / 60);
    Window& window = the<Window>();
    if (const Status opened = window.open(); !opened) return Failure{opened.error()};

    for (Time::time_point last = Time::now(), due = last; !window.exitCode();) {
        const Time::time_point now = Time::now();
        the<Director>().beginFrame();
        window.pollEvents();
        // The step gets the time between the starts of two frames, which is close to zero in the
        // first turn.
        step(std::chrono::duration<double>(now - std::exchange(last, now)).count());
        // In the background the game still steps but draws nothing. A failed drawing skips the
        // showing and does not end the loop.
        if (!window.inBackground() && draw()) window.present();
        // With a frame due at 100 ms, the next is due at about 117 ms. If the clock already shows
        // 130 ms, due becomes 130 and the next frame starts at once, without a burst of short ones
        // after it.
        due = std::max(due + frameTime, Time::now());  // late frames are not made up for
        std::this_thread::sleep_until(due);
    }
    return *window.exitCode();
}

Status Engine::draw() {
    if (Status opened = the<Window>().open(); !opened) return opened;
    // Made once the window is open. As the latest service it is also destroyed before the window
    // and the pictures.
    if (!theIfAny<Renderer>()) services_.add<Renderer>();
    the<Renderer>().drawFrame(the<Director>().running(), the<Window>().visible(), the<Window>().pixels());
    return Done{};
}

Result<Image> Engine::shot() {
    if (const Status drawn = draw(); !drawn) return Failure{drawn.error()};
    Renderer& renderer = the<Renderer>();
    // The first pass may leave things out; the second waits for them, so the picture doesn't
    // depend on how fast they arrive.
    if (renderer.leftSomeOut())
        renderer.drawFrame(the<Director>().running(), the<Window>().visible(), the<Window>().pixels(),
                           Renderer::Latecomers::waitedFor);
    return renderer.readFrame();
}

void Engine::step(double dt) {
    the<Http>().step();
    the<Director>().frame(dt);
    saveNowAndThen(dt);
}

// A crash or a kill gives no notice.
void Engine::saveNowAndThen(double dt) {
    constexpr double secondsBetweenSaves = 1;
    if ((sinceSave_ += dt) < secondsBetweenSaves) return;
    // Set to zero, not reduced by a second: after a frame of five seconds one save follows, not
    // five.
    sinceSave_ = 0;
    the<Settings>().flush();
    the<Passwords>().flush();
}

void Engine::forgetLoadedFiles() {
    the<Audio>().dropAll();
    the<Layouts>().dropAll();
    the<ParticleStyles>().dropAll();
    the<Figures>().dropAll();
    the<Pictures>().dropAll();
}

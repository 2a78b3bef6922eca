#include "engine/device/Window.h"

#include <SDL.h>

#include "engine/base/Settings.h"
#include "engine/base/Utf8.h"
#include "engine/device/Audio.h"
#include "engine/draw/Image.h"
#include "engine/scene/Director.h"
#include "engine/scene/Input.h"
#include "engine/widgets/Wheel.h"

#ifdef SANITIZED
// Graphics drivers keep a few tables for good. Once they are unloaded nothing points there, and the leak checker
// would report them; so they stay loaded, and no report needs to be suppressed.
extern "C" int dlclose(void*) noexcept {
    return 0;
}

// When a driver's thread-local block happens to start 16 bytes into a page, the sanitizer reads the bytes before it as
// its place and size, and the leak checker crashes on those at exit. It finds the blocks without that guess as well.
extern "C" const char* __lsan_default_options() {
    return "intercept_tls_get_addr=0";
}
#endif

namespace {

constexpr int smallestWidth = 320, smallestHeight = 180;

// Screens keep all they need within a window twice as wide as high. Phones are flatter still, and would cut it off.
constexpr float leastHeight = designSize.width / 2;

Failure sdlFailure(const std::string& what) {
    return {what + ": " + SDL_GetError()};
}

// Without a display SDL falls back on a driver that shows nothing.
bool showsNothingUnasked() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return (driver == "offscreen" || driver == "dummy") && !SDL_GetHint(SDL_HINT_VIDEODRIVER);
}

void askForContext() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (const SDL_GLattr bits : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_STENCIL_SIZE})
        SDL_GL_SetAttribute(bits, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
}

// A window of the design's size keeps its shape on a smaller screen, where its title bar needs room as well.
SDL_Rect placeFor(const Window::Options& options) {
    SDL_Rect screen;
    if (options.headless || options.size != designSize || SDL_GetDisplayUsableBounds(0, &screen) != 0 ||
        SDL_RectEmpty(&screen))  // some window managers don't say what they leave free
        return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(options.size.width), int(options.size.height)};
    const double scale = std::min({1.0, 0.98 * screen.w / designSize.width, 0.9 * screen.h / designSize.height});
    const int width = int(scale * designSize.width), height = int(scale * designSize.height);
    return {screen.x + (screen.w - width) / 2, screen.y + (screen.h - height) / 2, width, height};
}

void showIcon(SDL_Window* window, std::string_view name) {
    Result<Image> icon = Image::decode(the<Files>().read(name).value_or(""));
    if (!icon) return;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon->pixels.data(), icon->width, icon->height, 32,
                                                              icon->width * int(sizeof(Color)), SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

SDL_Sensor* openAccelerometer() {
    for (int index = 0; index < SDL_NumSensors(); ++index)
        if (SDL_SensorGetDeviceType(index) == SDL_SENSOR_ACCEL) return SDL_SensorOpen(index);
    return nullptr;
}

// From shares of the window, counted from its top left.
Point toWorld(float x, float y) {
    const Rect visible = the<Window>().visible();
    return visible.origin + Point{x * visible.size.width, (1 - y) * visible.size.height};
}

std::optional<Key> editingKey(SDL_Keycode code) {
    switch (code) {
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::enter;
    case SDLK_BACKSPACE: return Key::backspace;
    case SDLK_DELETE: return Key::del;
    case SDLK_LEFT: return Key::left;
    case SDLK_RIGHT: return Key::right;
    case SDLK_HOME: return Key::home;
    case SDLK_END: return Key::end;
    default: return {};
    }
}

// Locks such as Num Lock don't count.
bool holdsOnly(const SDL_Keysym& key, int modifier) {
    const int held = key.mod & (KMOD_CTRL | KMOD_SHIFT | KMOD_ALT | KMOD_GUI);
    return held != 0 && (held & ~modifier) == 0;
}

bool pastes(const SDL_Keysym& key) {
    if (key.sym == SDLK_INSERT) return holdsOnly(key, KMOD_SHIFT);
    // Where it writes no Latin letter at all, the key's place counts.
    constexpr SDL_Keycode firstBeyondLatin = U'\u0370';
    const bool isV = key.sym == SDLK_v || (key.scancode == SDL_SCANCODE_V && key.sym >= firstBeyondLatin);
    return isV && (holdsOnly(key, KMOD_CTRL) || holdsOnly(key, KMOD_GUI));
}

// A field checks each letter by itself, and the clipboard may hold a book.
void paste() {
    constexpr size_t mostLetters = 1000;
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    if (text) the<Input>().typed(Utf8::prefix(text.get(), mostLetters));
}

}  // namespace

// What SDL has given us; exists while its video part is started.
struct Window::Native {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    SDL_Sensor* accelerometer = nullptr;
    bool hasSensors = SDL_InitSubSystem(SDL_INIT_SENSOR) == 0;
    Point mouse;  // in world space
    Wheel wheel;

    ~Native() {
        if (accelerometer) SDL_SensorClose(accelerometer);
        if (hasSensors) SDL_QuitSubSystem(SDL_INIT_SENSOR);
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    // In the system's units, which on a dense display are not pixels.
    Size size() const { return measure(SDL_GetWindowSize); }
    Size pixels() const { return measure(SDL_GL_GetDrawableSize); }
    Size measure(void (*ask)(SDL_Window*, int*, int*)) const {
        int width = 0, height = 0;
        ask(window, &width, &height);
        return {std::max(1, width), std::max(1, height)};
    }
};

Window::Window(Options options) : options_(std::move(options)) {
    fit(options_.size);
}

Window::~Window() = default;

Status Window::open() {
    if (native_) return Done{};
    if (options_.headless)
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    else
        SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return sdlFailure("there is no display");
    auto native = std::make_unique<Native>();
    if (showsNothingUnasked()) return Failure{"there is no display"};

    askForContext();
    const SDL_Rect place = placeFor(options_);
    native->window = SDL_CreateWindow(options_.title.c_str(), place.x, place.y, place.w, place.h,
                                      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!native->window) return sdlFailure("can't open a window");
    native->context = SDL_GL_CreateContext(native->window);
    if (!native->context) return sdlFailure("can't draw with OpenGL ES 2");
    showIcon(native->window, options_.icon);
    if (!options_.headless) SDL_SetWindowMinimumSize(native->window, smallestWidth, smallestHeight);
    SDL_GL_SetSwapInterval(1);

    native_ = std::move(native);
    fit(native_->pixels());
    if (takesText_) startTextInput();
    setAccelerometer(accelerometerOn_);
    keepScreenOn(keepsScreenOn_);
    return Done{};
}

void Window::fit(Size pixels) {
    pixels_ = pixels;
    const float height = designSize.width * pixels.height / pixels.width;
    the<Director>().setVisibleSize({designSize.width, std::max(height, leastHeight)});
}

Rect Window::visible() const {
    const Size size = the<Director>().visibleSize();
    const float margins = std::max(0.f, size.height * pixels_.width / pixels_.height - size.width);
    return size.height > leastHeight ? Rect{{}, size} : Rect{{-margins / 2, 0}, {size.width + margins, size.height}};
}

void Window::present() {
    if (native_) SDL_GL_SwapWindow(native_->window);
}

void Window::startTextInput(Rect field) {
    takesText_ = true;
    if (!native_) return;
    const Size size = native_->size();
    const Rect seen = visible();
    const float scale = size.width / seen.size.width;
    const Rect box = Affine{.a = scale, .d = -scale, .tx = -seen.left() * scale, .ty = size.height}(field);
    const SDL_Rect clear{int(box.origin.x), int(box.origin.y), int(box.size.width), int(box.size.height)};
    SDL_SetTextInputRect(&clear);
    SDL_StartTextInput();
}

// Only once all letters that have come are read: the next field, or the same one, may begin with them.
void Window::stopTextInput() {
    takesText_ = false;
}

void Window::setAccelerometer(bool on) {
    accelerometerOn_ = on;
    if (!native_) return;
    if (on && !native_->accelerometer) native_->accelerometer = openAccelerometer();
    if (!on && native_->accelerometer) SDL_SensorClose(std::exchange(native_->accelerometer, nullptr));
}

void Window::keepScreenOn(bool on) {
    keepsScreenOn_ = on;
    if (native_) on && !inBackground_ ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void Window::setInBackground(bool inBackground) {
    if (std::exchange(inBackground_, inBackground) == inBackground) return;
    the<Audio>().setMuted(inBackground);
    keepScreenOn(keepsScreenOn_);
    if (!inBackground) return enteredForeground();
    finger_.reset();
    the<Input>().fingerCancelled();
    enteredBackground();
    the<Settings>().flush();  // the system may now end the game without another word
    the<Passwords>().flush();
}

void Window::pollEvents() {
    for (SDL_Event event; native_ && SDL_PollEvent(&event);) handle(event);
    if (native_ && !takesText_ && SDL_IsTextInputActive()) SDL_StopTextInput();
}

void Window::handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT: return quit();
    case SDL_APP_WILLENTERBACKGROUND: return setInBackground(true);
    case SDL_APP_DIDENTERFOREGROUND: return setInBackground(false);
    case SDL_WINDOWEVENT: return handleWindow(event);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEMOTION:
    case SDL_MOUSEBUTTONUP: return handleMouse(event);
    case SDL_MOUSEWHEEL: return native_->wheel.turn(native_->mouse, event.wheel.preciseY);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: return handleFinger(event);
    case SDL_KEYDOWN: return handleKey(event);
    case SDL_TEXTINPUT: return the<Input>().typed(event.text.text);
    case SDL_SENSORUPDATE: {
        const auto g = [&](int axis) { return event.sensor.data[axis] / SDL_STANDARD_GRAVITY; };
        return the<Input>().accelerated({g(0), g(1), g(2), event.sensor.timestamp / 1000.0});
    }
    }
}

void Window::handleWindow(const SDL_Event& event) {
    switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: return fit(native_->pixels());
    case SDL_WINDOWEVENT_MINIMIZED: return setInBackground(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: return setInBackground(false);
    }
}

void Window::handleMouse(const SDL_Event& event) {
    if (finger_) return;
    const Size size = native_->size();
    const auto at = [size](int x, int y) { return toWorld(float(x) / size.width, float(y) / size.height); };
    if (event.type == SDL_MOUSEMOTION) {
        native_->mouse = at(event.motion.x, event.motion.y);
        return the<Input>().fingerMoved(native_->mouse);
    }
    if (event.button.button != SDL_BUTTON_LEFT) return;
    const Point point = native_->mouse = at(event.button.x, event.button.y);
    event.type == SDL_MOUSEBUTTONDOWN ? the<Input>().fingerDown(point) : the<Input>().fingerUp(point);
}

void Window::handleFinger(const SDL_Event& event) {
    const Point point = toWorld(event.tfinger.x, event.tfinger.y);
    if (event.type == SDL_FINGERDOWN && !finger_) {
        finger_ = event.tfinger.fingerId;
        return the<Input>().fingerDown(point);
    }
    if (finger_ != event.tfinger.fingerId) return;
    if (event.type != SDL_FINGERUP) return the<Input>().fingerMoved(point);
    finger_.reset();
    the<Input>().fingerUp(point);
}

void Window::handleKey(const SDL_Event& event) {
    const SDL_Keycode code = event.key.keysym.sym;
    if (pastes(event.key.keysym)) {
        SDL_FlushEvent(SDL_TEXTINPUT);  // on some systems the letter comes as well
        return event.key.repeat ? void() : paste();
    }
    if (const auto key = editingKey(code)) return the<Input>().keyPressed(*key);
    if ((code == SDLK_ESCAPE || code == SDLK_AC_BACK) && !event.key.repeat) the<Input>().backKey();
}

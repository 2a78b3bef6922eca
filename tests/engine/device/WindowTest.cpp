/*
 * Feeds SDL events to the Window and checks what arrives in the scene, and checks how windows of
 * different shapes show it. Most tests go through send, which opens the window, queues events,
 * polls once and returns what the Witness wrote down. The Witness covers the whole view and
 * swallows touches, so its text is the record of order and coordinates. Window pixels count down
 * from the top and scene points up from the bottom, so each expected position is both scaled and
 * turned over.
 */
#include <SDL.h>

#include "engine/base/Settings.h"
#include "engine/device/Window.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Pixels.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextField.h"

namespace {

// Writes down what reaches it.
struct Witness : Node {
    std::string heard;

    void init() override {
        // Larger than the visible area of each window used here, so no touch misses it.
        size = {2000, 2000};
        touch = TouchMode::swallows;
        the<Input>().typed.listen(*this, [this](std::string_view text) { heard += std::string(text) + " "; });
        the<Input>().keyPressed.listen(*this, [this](Key key) { heard += key == Key::backspace ? "erase " : "key "; });
    }
    void note(std::string_view what, const Touch& at) {
        heard += std::string(what) + std::to_string(std::lround(at.point.x)) + "," +
                 std::to_string(std::lround(at.point.y)) + " ";
    }
    // The comma makes the result true, which claims the touch, so that its moves and its end come
    // here too.
    bool touchBegan(const Touch& at) override { return note("down", at), true; }
    void touchMoved(const Touch& at) override { note("move", at); }
    void touchEnded(const Touch& at) override { note("up", at); }
    void touchCancelled(const Touch&) override { heard += "cancel "; }
    bool backKeyPressed() override { return heard += "back ", true; }
};

SDL_Event mouse(Uint32 type, int x, int y, Uint8 button = SDL_BUTTON_LEFT) {
    // Motion and button events are different members of SDL's union, so each type has to fill its
    // own.
    if (type == SDL_MOUSEMOTION) return {.motion = {.type = type, .x = x, .y = y}};
    return {.button = {.type = type, .button = button, .x = x, .y = y}};
}

SDL_Event finger(Uint32 type, SDL_FingerID id, float x, float y) {
    return {.tfinger = {.type = type, .fingerId = id, .x = x, .y = y}};
}

SDL_Event key(SDL_Keycode code, Uint8 repeat = 0) {
    return {.key = {.type = SDL_KEYDOWN, .repeat = repeat, .keysym = {.sym = code}}};
}

// Half the design width, and taller than the design.
struct WindowTest : testing::Test {
    Stage stage{{.window = {667, 500}}};
    Window& window = the<Window>();
    Witness& witness = stage.scene().add<Witness>();

    // Opening comes first because SDL queues no events before it is started. The text is taken out
    // and cleared, so each call reports only its own events.
    std::string send(std::vector<SDL_Event> events) {
        *window.open();
        for (SDL_Event& event : events) SDL_PushEvent(&event);
        window.pollEvents();
        return std::exchange(witness.heard, {});
    }
};

TEST_F(WindowTest, OpensOnlyToDrawAndFitsTheDesignWidth) {
    stage.add<ColorLayer>(red).clips = true;
    stage.frames(3);
    EXPECT_EQ(the<Director>().visibleSize(), Size(1334, 1000));
    // Frames that are only counted, not drawn, must not start SDL's video; the shot below is the
    // first to draw.
    EXPECT_FALSE(SDL_WasInit(SDL_INIT_VIDEO));
    const Image shot = stage.shot();
    EXPECT_EQ(shot.height, 500);
    // The red area is 375 pixels high, 750 points, and centred in 500 rows. That leaves 62.5 rows
    // above and below, so row 61 is black and row 63 red.
    expectPixels(shot, {{{0, 61}, Color::black}, {{0, 63}, red}, {{666, 436}, red}, {{666, 438}, Color::black}});
}

TEST_F(WindowTest, MouseFirstFingerAndKeysReachTheScene) {
    // A pixel is two points wide and high: (10, 100) becomes x 20 and y 1000 - 200 = 800. Motion
    // without a pressed button and the right button leave no trace.
    EXPECT_EQ(
        send({mouse(SDL_MOUSEMOTION, 1, 1), mouse(SDL_MOUSEBUTTONDOWN, 1, 1, SDL_BUTTON_RIGHT),
              mouse(SDL_MOUSEBUTTONDOWN, 10, 100), mouse(SDL_MOUSEMOTION, 20, 400), mouse(SDL_MOUSEBUTTONUP, 20, 400)}),
        "down20,800 move40,200 up40,200 ");
    // Fingers come in fractions of the window: 0.25 from the top is y 1000 - 250 = 750. The second
    // finger is ignored while the first is down.
    EXPECT_EQ(
        send({finger(SDL_FINGERDOWN, 7, 0.5, 0.25), finger(SDL_FINGERDOWN, 8, 0, 0), finger(SDL_FINGERUP, 8, 0, 0),
              finger(SDL_FINGERMOTION, 7, 0.5, 0.5), finger(SDL_FINGERUP, 7, 0.5, 0.5)}),
        "down667,750 move667,500 up667,500 ");
    // Holding a key repeats backspace but not the back key. The A key itself is silent, since
    // letters come as text events.
    EXPECT_EQ(send({key(SDLK_ESCAPE),
                    key(SDLK_ESCAPE, 1),
                    key(SDLK_BACKSPACE, 1),
                    key(SDLK_a),
                    {.text = {.type = SDL_TEXTINPUT, .text = "曹"}}}),
              "back erase 曹 ");
}

TEST_F(WindowTest, PastesIntoAFieldByEachOfTheKeys) {
    auto& field = stage.add<TextField>(Size{200, 40});
    struct Press {
        SDL_Keycode code;
        int modifiers;
        const char* text;
        Uint8 repeat = 0;
    };
    constexpr SDL_Keycode cyrillic = U'м', turkish = U'ç', dvorak = SDLK_k;  // in the place of the V
    // Sent after each key press, as a keyboard would. The field then shows whether the press was
    // taken as a paste, which must swallow the letter, or left alone, which lets the letter in.
    const SDL_Event letter{.text = {.type = SDL_TEXTINPUT, .text = "v"}};
    *window.open();
    SDL_SetClipboardText("RED\nHARE");
    // The line break is lost in pasting. With Ctrl, the V's place counts only if the key there
    // gives no Latin letter: the Cyrillic one pastes, ç and k don't. A repeated press neither
    // pastes nor types, and Ctrl with Alt, which some keyboards send for AltGr, types.
    for (const Press& press : {Press{SDLK_v, KMOD_LCTRL, "REDHARE"},
                               {SDLK_v, KMOD_RGUI | KMOD_CAPS, "REDHARE"},
                               {cyrillic, KMOD_RCTRL, "REDHARE"},
                               {cyrillic, 0, "v"},
                               {turkish, KMOD_LCTRL, "v"},
                               {dvorak, KMOD_LCTRL, "v"},
                               {SDLK_INSERT, KMOD_RSHIFT, "REDHARE"},
                               {SDLK_v, KMOD_LCTRL, "", 1},
                               {SDLK_v, KMOD_LCTRL | KMOD_RALT, "v"},
                               {SDLK_v, KMOD_NUM, "v"}}) {
        field.setText("");
        field.beginEditing();
        SDL_Event event = key(press.code, press.repeat);
        event.key.keysym.mod = Uint16(press.modifiers);
        event.key.keysym.scancode = SDL_SCANCODE_V;
        send({event, letter});
        EXPECT_EQ(field.text(), press.text) << SDL_GetKeyName(press.code) << " with " << press.modifiers;
    }
}

TEST_F(WindowTest, LosesNoLetterThatComesWithTheReturnKey) {
    auto &field = stage.add<TextField>(Size{200, 40}), &next = stage.add<TextField>(Size{200, 40});
    const SDL_Event letter{.text = {.type = SDL_TEXTINPUT, .text = "s"}};
    // Return either keeps the same field or moves on to the next. The letter comes in the same
    // poll, so it must already find the follower editing.
    for (TextField* follower : {&field, &next}) {
        field.onReturn = [&] { follower->beginEditing(); };
        *window.open();
        field.beginEditing();
        send({key(SDLK_RETURN), letter});
        EXPECT_EQ(follower->text(), "s");
    }
    EXPECT_TRUE(SDL_IsTextInputActive());
    // Removing the field that is being edited has to end text input as well, at the latest by the
    // next poll.
    next.remove();
    send({});
    EXPECT_FALSE(SDL_IsTextInputActive()) << "a phone's keyboard would stay";
}

TEST_F(WindowTest, TheWheelTurnsTheListUnderThePointer) {
    const auto wheel = [](float notches) { return SDL_Event{.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = notches}}; };
    auto& list = stage.scene().add<ScrollView>(Size{400, 500});
    list.setContentSize({400, 900});
    auto& row = list.content().add<Witness>();
    // Three notches make 300 points, so one is worth 100. The later nine stop at 400, which is the
    // content's 900 less the list's 500.
    send({mouse(SDL_MOUSEMOTION, 100, 400), wheel(-1), wheel(-2)});
    stage.wait(0.3);
    EXPECT_EQ(list.offset(), Point(0, 300));
    // The wheel must not reach the rows as a touch.
    EXPECT_EQ(row.heard, "");
    send({wheel(-9)});
    stage.wait(0.3);
    EXPECT_EQ(list.offset(), Point(0, 400));

    stage.scene().add<Witness>();  // a popup over it
    send({wheel(3)});
    stage.wait(0.3);
    EXPECT_EQ(list.offset(), Point(0, 400));
}

TEST(VeryFlatWindow, ShowsScreensWholeBetweenMargins) {
    Stage stage{{.window = {1600, 667}}};
    EXPECT_EQ(the<Director>().visibleSize(), Size(1334, 667));
    auto& clipped = stage.scene().add<Node>();
    clipped.size = {1334, 2000};
    clipped.clips = true;
    clipped.add<ColorLayer>(red, Size{2000, 2000}).pos.x = -300;
    const Image picture = stage.shot();
    // The scale is 1 here, and (1600 - 1334) / 2 leaves 133 columns on each side. The red layer
    // reaches beyond the clipped node, so a clip that forgot the margin would show.
    expectPixels(picture,
                 {{{132, 300}, Color::black}, {{133, 300}, red}, {{1466, 300}, red}, {{1467, 300}, Color::black}});

    auto& witness = stage.scene().add<Witness>();
    // Column 233 less the margin of 133 is x 100. Half of 667 is 333.5, which the Witness rounds
    // to 334.
    SDL_Event touch = finger(SDL_FINGERDOWN, 1, 233.0f / 1600, 0.5f);
    SDL_PushEvent(&touch);
    the<Window>().pollEvents();
    EXPECT_EQ(witness.heard, "down100,334 ");
}

TEST_F(WindowTest, GoingToTheBackgroundCancelsTheTouchSavesTheSettingsAndIsSilent) {
    // The first is whether the sound is muted, the second whether the screen may lock. Both have
    // changed before the listeners are told.
    const auto quietAndMayLock = [] { return std::pair(the<Audio>().muted(), SDL_IsScreenSaverEnabled() == SDL_TRUE); };
    window.keepScreenOn(true);
    window.enteredBackground.listen(witness, [&] {
        witness.heard += "away ";
        // Set only while leaving, so it is in the file at the end only if saving comes after the
        // listeners.
        the<Settings>().set("left", 5);
        EXPECT_EQ(quietAndMayLock(), std::pair(true, true));
    });
    window.enteredForeground.listen(witness, [&] {
        witness.heard += "here ";
        EXPECT_EQ(quietAndMayLock(), std::pair(false, false));
    });
    // Minimizing after the app's own event must not announce the background twice. Finger 7 never
    // lifts, yet finger 8 is accepted, because the first touch was cancelled.
    EXPECT_EQ(send({finger(SDL_FINGERDOWN, 7, 0, 1),
                    {SDL_APP_WILLENTERBACKGROUND},
                    {.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}},
                    {SDL_APP_DIDENTERFOREGROUND},
                    finger(SDL_FINGERDOWN, 8, 0, 0)}),
              "down0,0 cancel away here down0,1000 ");
    EXPECT_EQ(Settings(the<Files>().writable() / "settings.json").getInt("left"), 5);
}

TEST_F(WindowTest, RunsNoFasterThanSixtyFramesASecondUntilItQuits) {
    int frames = 0;
    witness.everyFrame([&](double) { ++frames; });
    witness.after(0.2, [&] { window.quit(3); });
    EXPECT_EQ(*stage.engine().run(), 3);
    // Sixty frames a second make 12 in 0.2 seconds; the rest is leeway.
    EXPECT_LE(frames, 15);
    send({{SDL_QUIT}});
    EXPECT_EQ(window.exitCode(), 0);
}

TEST_F(WindowTest, WithoutADisplayOpeningFailsClearly) {
    // Runs in the child process of EXPECT_EXIT, so the variables stay set for the other tests. The
    // error goes to standard error because that is where the expected text is looked for.
    const auto openWithoutDisplay = [] {
        for (const char* name : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY", "XDG_RUNTIME_DIR"}) unsetenv(name);
        std::cerr << Window({}).open().error();
        std::_Exit(0);
    };
    EXPECT_EXIT(openWithoutDisplay(), testing::ExitedWithCode(0), "there is no display");
}

}  // namespace

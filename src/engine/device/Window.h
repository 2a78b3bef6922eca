#pragma once

#include <memory>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/base/Result.h"
#include "engine/scene/Signal.h"

union SDL_Event;

// The game's window: it feeds `the<Input>()` and keeps the director's visible size in step with its shape. It opens
// with the first frame that is drawn; whatever is set before then holds all the same.
class Window {
public:
    struct Options {
        std::string title;
        std::string icon;  // a picture's name
        Size size = designSize;
        bool headless = false;  // draws off the screen
    };

    explicit Window(Options);
    ~Window();

    Status open();  // harmless when it is open
    Size pixels() const { return pixels_; }
    // What it shows of the world: the director's visible size, and in a very flat window a margin on either side.
    Rect visible() const;
    void pollEvents();
    void present();

    // While text input is on, a phone shows its keyboard, clear of `field` (in world space).
    void startTextInput(Rect field = {});
    void stopTextInput();
    bool takesText() const { return takesText_; }

    void setAccelerometer(bool on);
    void keepScreenOn(bool);  // while the game is in the foreground

    // There the game goes on in silence.
    bool inBackground() const { return inBackground_; }
    void setInBackground(bool);  // the system's events do this, and tests
    Signal<> enteredBackground, enteredForeground;

    // Ends `Engine::run` after this frame. Closing the window quits with 0.
    void quit(int exitCode = 0) { exitCode_ = exitCode; }
    std::optional<int> exitCode() const { return exitCode_; }

private:
    struct Native;

    void handle(const SDL_Event&);
    void handleMouse(const SDL_Event&);
    void handleFinger(const SDL_Event&);
    void handleKey(const SDL_Event&);
    void handleWindow(const SDL_Event&);
    void fit(Size pixels);

    Options options_;
    Size pixels_;
    std::unique_ptr<Native> native_;
    std::optional<int64_t> finger_;  // the one that counts
    std::optional<int> exitCode_;
    bool takesText_ = false;
    bool accelerometerOn_ = false;
    bool keepsScreenOn_ = false;
    bool inBackground_ = false;
};

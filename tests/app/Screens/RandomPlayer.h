#pragma once

#include "app/Screens/Targets.h"
#include "app/TestStage.h"

std::string fromEnvironment(const char* name);  // empty when it isn't set

// Where the random player is let loose: one row of screens, or the whole game.
class Playground {
public:
    virtual ~Playground() = default;

    virtual TestStage& stage() = 0;
    virtual bool atHome() = 0;
    virtual bool isOut() = 0;  // he has been thrown out, or has logged out
    virtual void comeBack() = 0;
    virtual void beginVisit() {}
    virtual void setOut() {}                             // before each tap
    virtual bool lures(const Target&) { return false; }  // it leads on to where chance seldom does
    virtual void look() {}                               // after each touch

    std::string name;
    std::set<std::string> waysOut{"Btn5",        "back",       "backBtn",  "backBtnNode", "btnBack",      "btnClose",
                                  "btnConfirm",  "btnLeave",   "btnSure",  "closeBtn",    "closeBtnNode", "closeNode",
                                  "leftBtnNode", "midBtnNode", "netClose", "netConfirm",  "showUI",       "surBtnNode"};
    int64_t longestVisit = 100;  // taps
    double worstLine = 0.2;      // the share of requests that it spoils
};

// Plays without sense or patience, on a line that spoils up to a fifth of all requests, with every return code. Nothing
// may throw or warn, darkening never adds up, and whatever he has opened, there is a way home.
class RandomPlayer {
public:
    RandomPlayer(Playground&, uint64_t seed);
    ~RandomPlayer();

    // Visit after visit, each of which ends at home. He stops at the test's first failure.
    void play(int64_t taps);
    int64_t taps() const { return taps_; }  // without those of his ways home

private:
    // Lasts for a visit.
    struct Mood {
        double line = 0;
        double haste = 0;    // how often he doesn't wait for what he has started
        bool brave = false;  // never pauses or skips a battle
        bool eager = false;  // follows the lures
    };

    void visit(int64_t lastTap);
    void setLine(double spoiltShare);
    bool inBattle();
    Point within(Rect);
    Point pointOn(const Target&);
    std::optional<Point> guidedPoint();
    std::vector<Target> choices();
    void act();
    void touch(Point);
    void hold();
    void swipe(Point from);
    void type();
    void idle();
    void check();
    void goHome();
    void tapWayOut();

    Playground& ground_;
    TestStage& stage_;
    Random dice_;
    Curiosity curiosity_;
    Mood mood_;
    int64_t taps_ = 0;
    LogSink stagesLog_;
};

#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Weak.h"

// Plays the running game as a finger would, by the names of its nodes: for smoke tests, and for a picture of a screen
// that lies some taps away. It logs how long it waited for each node.
class Autopilot final : public virtual Mortal {
public:
    struct Step {
        enum class Kind { tap, await, wait } kind;
        std::string node{};  // "a/b" is b inside a
        int seconds = 0;
    };

    // `onEnd` hears whether all steps were done; one whose node doesn't come within `patience` seconds is the last.
    Autopilot(std::vector<Step>, Callback<bool> onEnd, double patience = 30);

private:
    void nextFrame();
    void play();
    void goOn();

    std::vector<Step> steps_;
    Callback<bool> onEnd_;
    double patience_;
    size_t next_ = 0;
    double waitingSince_;
    std::optional<double> readySince_;
};

#pragma once

#include <optional>

#include "engine/scene/Action.h"

class BaseSoldier;

// One hero sings before her super skill, and the longer she has sung, the harder it strikes. Any other animation ends
// the song. The unit owns it.
class Song {
public:
    explicit Song(BaseSoldier& owner) : owner_(owner) {}

    bool checkReadyMieSing();  // true: it begins to sing instead of releasing the skill
    void released();           // the skill strikes now
    void end();

    bool getBSing() const { return bSing_; }
    std::optional<double> getSingTime() const { return singTime_; }  // of the last release, if that was sung

private:
    BaseSoldier& owner_;
    Handle timer_;
    double sung_ = 0;
    std::optional<double> singTime_;
    bool bSing_ = false;
};

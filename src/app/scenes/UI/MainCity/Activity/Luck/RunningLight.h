#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Random.h"
#include "engine/scene/Node.h"

// One hop of a light that runs over the prizes of a draw: it waits, and then stands on the next place, counted from 0.
struct LightHop {
    int place = 0;
    double wait = 0;

    bool operator==(const LightHop&) const = default;
};
using LightPath = std::vector<LightHop>;

namespace LightPaths {

// Three times round a ring and on to the won place, slower and slower.
LightPath spin(int from, int to, int places);
// Twice round it at full speed, back to where it was.
LightPath twoRounds(int from, int places);
// From one to another of those that are left, never to the same one twice running, and then to the won one. Where there
// is no choice it goes there at once.
LightPath roam(const std::vector<int>& left, int won, Random&);

}  // namespace LightPaths

// That light, on the places of its parent. It is unseen until it runs.
class RunningLight final : public Node {
public:
    explicit RunningLight(std::vector<Point> places) : places_(std::move(places)) {}

    void standOn(int place);
    int place() const { return place_; }
    // `atRest` comes so long after the last hop.
    void go(const LightPath&, double pause, Callback<> atRest);

private:
    void init() override;

    std::vector<Point> places_;
    int place_ = 0;
};

/*
 * Works out paths of timed hops over numbered places, and plays such a path as one sequence of
 * actions on a light. The functions of LightPaths only compute, so a path can be made and compared
 * without a scene; go() then turns each hop into a delay and a standOn().
 */
#include "app/scenes/UI/MainCity/Activity/Luck/RunningLight.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Sound/MusicDirector.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Figure.h"

namespace {

constexpr double slowEnoughToHear = 0.05;

}  // namespace

LightPath LightPaths::spin(int from, int to, int places) {
    constexpr double quick = 0.02, slowdown = 0.4;
    // The added `places` keeps the remainder from being negative. From 10 to 3 of 12 it is 5, so
    // the way is 41 hops: 24 at 0.02 seconds, then 17 that slow evenly to 0.42.
    const int way = 3 * places + ((to - from) % places + places) % places, even = 2 * places;
    LightPath path;
    for (int step = 1; step <= way; ++step)
        path.push_back({(from + step) % places, quick + std::max(step - even, 0) * slowdown / (way - even)});
    return path;
}

LightPath LightPaths::twoRounds(int from, int places) {
    LightPath path;
    for (int step = 1; step <= 2 * places; ++step) path.push_back({(from + step) % places, 0.02});
    return path;
}

LightPath LightPaths::roam(const std::vector<int>& left, int won, Random& dice) {
    // The loop below ends only if `left` holds two different places, since it never adds the same
    // one twice running.
    if (left.size() < 2) return {{won, 0}};
    constexpr int picks = 11;
    std::vector<int> places;
    while (places.size() < picks)
        if (const int place = dice.pick(left); places.empty() || places.back() != place) places.push_back(place);
    if (places.back() != won) places.push_back(won);
    LightPath path;
    for (const int place : places) path.push_back({place, 0.15 + 0.01 * double(path.size())});
    return path;
}

void RunningLight::init() {
    visible = false;
    add<Sprite>("IMGUI/Common/c_selectShaCase.png").setScale(0.8f);
    auto& glints = add<Figure>(ArmatureFile::ui("redbag"));
    glints.setScale(1.1f);
    glints.play("redbag", Figure::Loop::forever);
}

void RunningLight::standOn(int place) {
    // A place outside the list is ignored, and the light stays as it was.
    if (place < 0 || place >= std::ssize(places_)) return;
    place_ = place;
    pos = places_[size_t(place)];
    visible = true;
}

void RunningLight::go(const LightPath& path, double pause, Callback<> atRest) {
    // A new run cancels the one under way, whose `atRest` then never comes.
    stopAllActions();
    // An empty path hides the light, yet `atRest` still follows after the pause.
    visible = visible && !path.empty();
    std::vector<Action> steps;
    for (const LightHop& hop : path) {
        steps.push_back(delay(hop.wait));
        steps.push_back(call([this, hop] {
            standOn(hop.place);
            if (hop.wait >= slowEnoughToHear) MusicDirector::playUIEffect("luckTick");
        }));
    }
    steps.push_back(delay(pause));
    steps.push_back(call([atRest] { atRest(); }));
    run(seq(std::move(steps)));
}

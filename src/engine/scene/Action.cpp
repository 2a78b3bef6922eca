/*
 * Plays animations as trees of steps. A step gets the time since the last frame and answers
 * nothing while it goes on; when it ends it answers the time it didn't use, which a sequence hands
 * to the next step, so that no time is lost in between. An ending step also resets itself, so
 * `Repeat` can play it again. A tween calls its `start` when it begins, not when it is built, so a
 * move counts from where the node is then. `Performance` ties an action to its node and lets it be
 * stopped from within.
 */
#include "engine/scene/Action.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Director.h"
#include "engine/scene/Guard.h"
#include "engine/scene/Performance.h"

// A step may stop its own performance, say from a callback. Destroying the action then would pull
// the running step away, so `stop` only sets the mark and the action goes after `play` has
// returned.
void Performance::play(double dt) {
    playing = true;
    const bool ended = action->play(*this, dt).has_value();
    playing = false;
    if (ended || stopped) stop();
}

void Performance::stop() {
    stopped = true;
    // Taken out first and destroyed afterwards: if destroying its captures leads back here,
    // `action` is empty already.
    if (!playing) std::exchange(action, std::nullopt);
}

// Asked again between steps, since any of them may have stopped the performance or paused or
// removed the node.
bool Performance::goesOn() const {
    return !stopped && node.running() && !node.paused();
}

void Handle::stop() {
    if (const auto performance = performance_.lock()) performance->stop();
}

bool Handle::running() const {
    const auto performance = performance_.lock();
    return performance && !performance->stopped;
}

namespace {

using LeftOver = std::optional<double>;

// Thirty steps of 1/60 s must end half a second, although their sum falls just short of it.
constexpr double slack = 1e-9;

template <class S, class... A>
Action actionOf(A&&... args) {
    return Action(std::make_unique<S>(std::forward<A>(args)...));
}

struct Instant final : Action::Step {
    std::function<void(Node&)> act;

    explicit Instant(std::function<void(Node&)> what) : act(std::move(what)) {}
    LeftOver play(Performance& performance, double dt) override {
        guarded([&] { act(performance.node); });
        // Takes no time, so the whole step is left for what follows.
        return dt;
    }
};

struct Tween final : Action::Step {
    double seconds;
    std::function<Change(Node&)> start;  // none: a delay
    Ease ease;
    Change apply;
    double elapsed = 0;

    Tween(double length, std::function<Change(Node&)> starter, Ease curve)
        : seconds(std::max(0.0, length)), start(std::move(starter)), ease(curve) {}
    // With a length of 0.5, 0.48 elapsed and a step of 0.1, the tween ends and answers 0.08.
    LeftOver play(Performance& performance, double dt) override {
        elapsed += dt;
        const bool ends = elapsed >= seconds - slack;
        if (start)
            guarded([&] {
                if (!apply) apply = start(performance.node);
                // The last call gets exactly 1 whatever the curve gives, so the target is hit. A
                // length of 0 ends at once and never divides.
                apply(ends ? 1 : ease(elapsed / seconds));
            });
        if (!ends) return {};
        // Makes the next round call `start` again, from the node's values at that time.
        apply = nullptr;
        // An end reached through the slack would leave slightly less than nothing, which is raised
        // to 0.
        return std::clamp(std::exchange(elapsed, 0) - seconds, 0.0, dt);
    }
};

struct Sequence final : Action::Step {
    std::vector<Action> steps;
    size_t next = 0;

    explicit Sequence(std::vector<Action> all) : steps(std::move(all)) {}
    LeftOver play(Performance& performance, double dt) override {
        for (; next < steps.size(); ++next) {
            // A frame of 0.1 s that finds 0.04 s of a delay to go gives the remaining 0.06 s to
            // the next step. When the performance no longer goes on, `next` keeps the place.
            const LeftOver left = performance.goesOn() ? steps[next].play(performance, dt) : LeftOver();
            if (!left) return {};
            dt = *left;
        }
        next = 0;
        return dt;
    }
};

// Ends with its longest part. Parts that ended in an earlier frame are skipped until all have.
struct Together final : Action::Step {
    std::vector<Action> parts;
    std::vector<bool> ended;

    explicit Together(std::vector<Action> all) : parts(std::move(all)), ended(parts.size()) {}
    LeftOver play(Performance& performance, double dt) override {
        double leastLeft = dt;
        for (size_t i = 0; i < parts.size() && performance.goesOn(); ++i) {
            if (ended[i]) continue;
            const LeftOver left = parts[i].play(performance, dt);
            ended[i] = left.has_value();
            // The part that ends last decides: if two end in this frame with 0.08 and 0.02 left,
            // 0.02 is passed on. A part still running leaves 0.
            leastLeft = std::min(leastLeft, left.value_or(0));
        }
        if (std::find(ended.begin(), ended.end(), false) != ended.end()) return {};
        ended.assign(parts.size(), false);
        return leastLeft;
    }
};

struct Repeat final : Action::Step {
    int64_t times;  // negative: for ever
    Action round;
    int64_t played = 0;
    double spent = 0;  // on the present round
    std::optional<uint64_t> restingFrame;

    Repeat(int count, Action action) : times(count), round(std::move(action)) {}
    LeftOver play(Performance& performance, double dt) override {
        while (played != times) {
            // A round that took no time could go on for ever within one frame, so the next one
            // waits for a new frame. Three rounds of a mere `call` thus take three frames.
            if (!performance.goesOn() || (restingFrame && restingFrame == the<Director>().frameCount())) return {};
            const LeftOver left = round.play(performance, dt);
            // Summed over frames, since a round can begin in one and end in another.
            spent += dt - left.value_or(0);
            if (!left) return {};
            if (std::exchange(spent, 0) <= slack) restingFrame = the<Director>().frameCount();
            dt = *left;
            ++played;
        }
        played = 0;
        // With `times` at 0 the loop is never entered, and all the time is passed on.
        return dt;
    }
};

// Moves a node along `offset(share)`, counted from its start, by differences: other moves may run beside it.
template <class Offset>
Change moveAlong(Node& node, Offset offset) {
    return [&node, offset, start = node.pos, last = node.pos](double share) mutable {
        // Whatever differs from `last` was done by another move and shifts the start. If this one
        // went from 0 to 10 and another added 5, the start becomes 5, and an offset of 20 leads to
        // 25.
        start += node.pos - last;
        last = node.pos = start + offset(share);
    };
}

Change changeTo(float& value, float target) {
    // Exact at both ends: a share of 1 gives `target` itself, without a rounding error.
    return
        [&value, from = value, target](double share) { value = float(std::lerp(double(from), double(target), share)); };
}

Change jump(Node& node, Point way, float height, int jumps) {
    return moveAlong(node, [=](double share) {
        // Each jump is a parabola that peaks at its middle: with two jumps, a share of 0.25 gives
        // an `arc` of 0.5 and the full height. At 1 the arc is 0 again, so the node lands on the
        // end.
        const double arc = std::fmod(share * jumps, 1.0);
        return way * share + Point{0, height * 4 * arc * (1 - arc)};
    });
}

// All points are offsets from the start. The start's own term would be zero and is left out.
Change bezier(Node& node, Point control1, Point control2, Point end) {
    return moveAlong(node, [=](double t) {
        const double u = 1 - t;
        return control1 * (3 * u * u * t) + control2 * (3 * u * t * t) + end * (t * t * t);
    });
}

Change scale(Node& node, float x, float y) {
    return [&node, from = Point{node.scaleX, node.scaleY}, x, y](double share) {
        node.scaleX = float(std::lerp(double(from.x), double(x), share));
        node.scaleY = float(std::lerp(double(from.y), double(y), share));
    };
}

Point catmullRom(const std::vector<Point>& points, double share) {
    const int last = int(points.size()) - 1;
    // Four points make three segments: a share of 0.5 is 1.5 segments, so segment 1 with `t` at
    // 0.5. A share of 1 gives the last point with `t` at 0.
    const int segment = std::clamp(int(share * last), 0, last);
    const double t = share * last - segment;
    // Beyond either end the outermost point is repeated, so the first and last segments have
    // neighbours too.
    const auto at = [&](int offset) { return points[size_t(std::clamp(segment + offset, 0, last))]; };
    const Point a = at(-1), b = at(0), c = at(1), d = at(2);
    return b + ((c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + ((b - c) * 3 + d - a) * (t * t * t)) / 2;
}

}  // namespace

Action tweenFrom(double seconds, std::function<Change(Node&)> start, Ease ease) {
    return actionOf<Tween>(seconds, std::move(start), ease);
}

Action tween(double seconds, Change apply, Ease ease) {
    // Hands out a fresh copy for each round, so state inside `apply` starts anew when the tween is
    // repeated.
    return tweenFrom(
        seconds, [apply = std::move(apply)](Node&) { return apply; }, ease);
}

Action delay(double seconds) {
    // Without a `start` the tween only counts time.
    return tweenFrom(seconds, nullptr);
}

Action call(std::function<void()> function) {
    return actionOf<Instant>([function = std::move(function)](Node&) { function(); });
}

Action place(Point point) {
    return actionOf<Instant>([point](Node& node) { node.pos = point; });
}
Action show() {
    return actionOf<Instant>([](Node& node) { node.visible = true; });
}
Action hide() {
    return actionOf<Instant>([](Node& node) { node.visible = false; });
}
Action removeSelf() {
    return actionOf<Instant>([](Node& node) { node.remove(); });
}

Action moveTo(double seconds, Point end, Ease ease) {
    // A jump of no height is a straight move, and other moves can run beside it.
    return jumpTo(seconds, end, 0, 0, ease);
}
Action moveBy(double seconds, Point way, Ease ease) {
    return jumpBy(seconds, way, 0, 0, ease);
}

Action jumpTo(double seconds, Point end, float height, int jumps, Ease ease) {
    // The way is measured once, at the start. Another move running beside it therefore shifts the
    // end as well.
    const auto start = [=](Node& node) { return jump(node, end - node.pos, height, jumps); };
    return tweenFrom(seconds, start, ease);
}

Action jumpBy(double seconds, Point way, float height, int jumps, Ease ease) {
    const auto start = [=](Node& node) { return jump(node, way, height, jumps); };
    return tweenFrom(seconds, start, ease);
}

Action bezierTo(double seconds, Point control1, Point control2, Point end, Ease ease) {
    const auto start = [=](Node& n) { return bezier(n, control1 - n.pos, control2 - n.pos, end - n.pos); };
    return tweenFrom(seconds, start, ease);
}

Action bezierBy(double seconds, Point control1, Point control2, Point end, Ease ease) {
    const auto start = [=](Node& node) { return bezier(node, control1, control2, end); };
    return tweenFrom(seconds, start, ease);
}

Action catmullRomTo(double seconds, std::vector<Point> through, Ease ease) {
    // Keeps its length even without points, so what follows in a sequence comes no sooner.
    if (through.empty()) return delay(seconds);
    const auto start = [through = std::move(through)](Node& node) -> Change {
        // Refers to the points inside `start`, which the tween holds longer than this change. It
        // sets the place outright: the path begins at its first point, wherever the node was, and
        // overrides other moves.
        return [&node, &through](double share) { node.pos = catmullRom(through, share); };
    };
    return tweenFrom(seconds, start, ease);
}

Action scaleTo(double seconds, float both, Ease ease) {
    return scaleTo(seconds, both, both, ease);
}

Action scaleTo(double seconds, float x, float y, Ease ease) {
    const auto start = [=](Node& node) { return scale(node, x, y); };
    return tweenFrom(seconds, start, ease);
}

Action scaleBy(double seconds, float factor, Ease ease) {
    // Multiplies the scale found at the start, so repeated rounds build up: a factor of 2 played
    // twice gives 4.
    const auto start = [=](Node& node) { return scale(node, node.scaleX * factor, node.scaleY * factor); };
    return tweenFrom(seconds, start, ease);
}

Action rotateTo(double seconds, float degrees, Ease ease) {
    const auto start = [=](Node& node) {
        // Takes the shorter way round by moving the start by full turns: from 350 to 10 the
        // remainder is 20, so the rotation begins at -10, which looks the same.
        node.rotation = degrees - std::remainder(degrees - node.rotation, 360.f);
        return changeTo(node.rotation, degrees);
    };
    return tweenFrom(seconds, start, ease);
}

Action rotateBy(double seconds, float degrees, Ease ease) {
    // Not shortened, so 720 makes two full turns.
    const auto start = [=](Node& node) { return changeTo(node.rotation, node.rotation + degrees); };
    return tweenFrom(seconds, start, ease);
}

Action turnTo(double seconds, float degrees, Ease ease) {
    const auto start = [=](Node& node) { return changeTo(node.turn, degrees); };
    return tweenFrom(seconds, start, ease);
}

Action fadeTo(double seconds, uint8_t opacity, Ease ease) {
    const auto start = [=](Node& node) -> Change {
        // Only alpha is used; the colours are there to let `Color::mix` blend it.
        return [&node, from = Color{.a = node.opacity}, to = Color{.a = opacity}](double share) {
            node.opacity = Color::mix(from, to, share).a;
        };
    };
    return tweenFrom(seconds, start, ease);
}

Action fadeIn(double seconds, Ease ease) {
    return fadeTo(seconds, 255, ease);
}
Action fadeOut(double seconds, Ease ease) {
    return fadeTo(seconds, 0, ease);
}

Action tintTo(double seconds, Color tint, Ease ease) {
    const auto start = [=](Node& node) -> Change {
        return [&node, from = node.tint, tint](double share) { node.tint = Color::mix(from, tint, share); };
    };
    return tweenFrom(seconds, start, ease);
}

Action seq(std::vector<Action> steps) {
    return actionOf<Sequence>(std::move(steps));
}
Action together(std::vector<Action> parts) {
    return actionOf<Together>(std::move(parts));
}
Action repeat(int times, Action round) {
    return actionOf<Repeat>(times, std::move(round));
}
Action forever(Action round) {
    // The count of rounds played starts at 0 and only rises, so it never meets -1.
    return repeat(-1, std::move(round));
}

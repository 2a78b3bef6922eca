#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"
#include "engine/scene/Ease.h"

class Node;
struct Performance;

// Something that a node does over time: `node.run(seq(moveBy(0.3, {0, 40}, ease::sineOut), removeSelf()))`.
// Times are seconds. A change starts from where the node is when its turn comes.
class Action {
public:
    struct Step {
        virtual ~Step() = default;
        // Plays up to `dt` seconds. When that ends the step, answers the time left over and is ready to play again.
        virtual std::optional<double> play(Performance&, double dt) = 0;
    };

    explicit Action(std::unique_ptr<Step> step) : step_(std::move(step)) {}
    std::optional<double> play(Performance& performance, double dt) { return step_->play(performance, dt); }

private:
    std::unique_ptr<Step> step_;
};

// Names a running action or timer. Stopping is allowed at any time: from its own callback, twice, or after its end.
class Handle {
public:
    Handle() = default;
    void stop();
    bool running() const;

private:
    friend class Node;
    explicit Handle(std::weak_ptr<Performance> performance) : performance_(std::move(performance)) {}

    std::weak_ptr<Performance> performance_;
};

Action delay(double seconds);
Action call(std::function<void()>);
Action place(Point);
Action show();
Action hide();
Action removeSelf();

Action moveTo(double seconds, Point, Ease = {});
Action moveBy(double seconds, Point, Ease = {});  // moves add up with others that run beside them
Action jumpTo(double seconds, Point, float height, int jumps = 1, Ease = {});
Action jumpBy(double seconds, Point, float height, int jumps = 1, Ease = {});
Action bezierTo(double seconds, Point control1, Point control2, Point end, Ease = {});
Action bezierBy(double seconds, Point control1, Point control2, Point end, Ease = {});
Action catmullRomTo(double seconds, std::vector<Point> through, Ease = {});  // starts at the first point
Action scaleTo(double seconds, float scale, Ease = {});
Action scaleTo(double seconds, float x, float y, Ease = {});
Action scaleBy(double seconds, float factor, Ease = {});
Action rotateTo(double seconds, float degrees, Ease = {});  // the shorter way round
Action rotateBy(double seconds, float degrees, Ease = {});
Action turnTo(double seconds, float degrees, Ease = {});  // about the vertical axis, like a card
Action fadeTo(double seconds, uint8_t opacity, Ease = {});
Action fadeIn(double seconds, Ease = {});
Action fadeOut(double seconds, Ease = {});
Action tintTo(double seconds, Color, Ease = {});

// Any other change. `apply` gets the eased share of the way, which ends at exactly 1.
using Change = std::function<void(double share)>;
Action tween(double seconds, Change apply, Ease = {});
// The same for a change that looks at its node each time it starts.
Action tweenFrom(double seconds, std::function<Change(Node&)> start, Ease = {});

Action seq(std::vector<Action>);       // one after the other; left-over time goes to the next
Action together(std::vector<Action>);  // ends with the longest
Action repeat(int times, Action);      // a round that takes no time is played once a frame
Action forever(Action);

template <std::same_as<Action>... A>
std::vector<Action> actionList(A... actions) {
    std::vector<Action> list;
    (list.push_back(std::move(actions)), ...);
    return list;
}
template <std::same_as<Action>... A>
Action seq(A... actions) {
    return seq(actionList(std::move(actions)...));
}
template <std::same_as<Action>... A>
Action together(A... actions) {
    return together(actionList(std::move(actions)...));
}

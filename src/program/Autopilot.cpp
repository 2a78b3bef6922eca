#include "program/Autopilot.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/device/Clock.h"
#include "engine/scene/Director.h"
#include "engine/scene/Input.h"
#include "engine/widgets/Button.h"

namespace {

constexpr double beforeTap = 0.6;  // seconds; whatever has just appeared is deaf for up to half of one

double now() {
    return the<Clock>().steady();
}

const Node* readyNode(std::string_view path) {
    Scene& scene = the<Director>().running();
    const Node* node = scene.seek(path);
    const auto* button = dynamic_cast<const Button*>(node);
    return node && node->shown() && (!button || button->enabled()) ? node : nullptr;
}

void tap(const Node& node) {
    the<Input>().tap(node.toWorld({node.size.width / 2, node.size.height / 2}));
}

}  // namespace

Autopilot::Autopilot(std::vector<Step> steps, Callback<bool> onEnd, double patience)
    : steps_(std::move(steps)), onEnd_(std::move(onEnd)), patience_(patience), waitingSince_(now()) {
    nextFrame();
}

// Posted tasks, since a restart ends every timer.
void Autopilot::nextFrame() {
    the<Director>().post(whileAlive([this] { play(); }));
}

void Autopilot::play() {
    if (next_ == steps_.size()) return onEnd_(true);
    const Step& step = steps_[next_];
    if (step.kind == Step::Kind::wait) {
        if (now() - waitingSince_ >= step.seconds) goOn();
        return nextFrame();
    }
    const Node* node = readyNode(step.node);
    if (!node && now() - waitingSince_ > patience_) {
        logError("waited in vain for " + step.node);
        return onEnd_(false);
    }
    nextFrame();
    readySince_ = node ? readySince_.value_or(now()) : std::optional<double>();
    if (!node || (step.kind == Step::Kind::tap && now() - *readySince_ < beforeTap)) return;

    logInfo(formatText("%s came after %.2f s", step.node, *readySince_ - waitingSince_));
    if (step.kind == Step::Kind::tap) tap(*node);
    goOn();
}

void Autopilot::goOn() {
    ++next_;
    waitingSince_ = now();
    readySince_.reset();
}

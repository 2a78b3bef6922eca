#include "engine/figure/Figure.h"

#include <algorithm>
#include <cmath>

#include "engine/figure/Figures.h"
#include "engine/scene/Director.h"
#include "engine/scene/Guard.h"

namespace {

using Pose = FigureData::Pose;

constexpr double topSpeed = 1000;
// Times in files are floats, and a sum of frames is not exact either: what is due at a frame must not slip to the next.
constexpr double timeTolerance = 1e-5;

Pose inside(const Pose& parent, const Pose& own) {
    Point shift{own.pos.x * parent.scale.x, own.pos.y * parent.scale.y};
    if (parent.rotation != 0) {
        const float angle = radians(parent.rotation), cos = std::cos(angle), sin = std::sin(angle);
        shift = {shift.x * cos + shift.y * sin, shift.y * cos - shift.x * sin};
    }
    const bool mirrored = (parent.scale.x < 0) != (parent.scale.y < 0);
    return {.pos = parent.pos + shift,
            .rotation = parent.rotation + (mirrored ? -own.rotation : own.rotation),
            .scale = {parent.scale.x * own.scale.x, parent.scale.y * own.scale.y},
            .opacity = parent.opacity * own.opacity / 255};
}

void place(Node& bone, const Pose& pose) {
    bone.pos = pose.pos;
    bone.rotation = pose.rotation;
    bone.scaleX = pose.scale.x;
    bone.scaleY = pose.scale.y;
    bone.opacity = uint8_t(pose.opacity + 0.5f);
    bone.visible = bone.opacity > 0;  // the stone look would show it otherwise
}

}  // namespace

Figure::Figure(std::string_view figure) : source_(figure), id_(Figures::bareName(figure)) {
    passesOpacity = passesTint = true;
}

void Figure::init() {
    data_ = the<Figures>().get(source_);
    for (const FigureData::Bone& bone : data_->bones)
        bones_.emplace_back(add<Bone>(std::shared_ptr<const FigureData::Bone>(data_, &bone)));
    poses_.resize(bones_.size());
    pose();
}

void Figure::play(std::string_view animation, Loop loop) {
    const auto found = data_->animations.find(animation);
    animation_ = found == data_->animations.end() ? nullptr : &found->second;
    animationName_ = animation;
    loops_ = animation_ && (loop == Loop::asInFile ? animation_->loops : loop == Loop::forever);
    time_ = 0;
    nextEvent_ = 0;
    startFrame_ = the<Director>().frameCount();
    ++run_;
    playing_ = true;
    started_ = false;
    setAnimating(true);
    if (animation_) pose();
}

void Figure::stop() {
    ++run_;
    playing_ = false;
    setAnimating(false);
}

double Figure::lengthOf(std::string_view animation) const {
    const auto found = data_->animations.find(animation);
    return found == data_->animations.end() ? 0 : found->second.length;
}

Bone* Figure::bone(std::string_view boneName) const {
    const int index = data_->boneIndex(boneName);
    return index < 0 ? nullptr : bones_[index].get();
}

Rect Figure::bounds() const {
    Rect all;
    for (const Weak<Bone>& bone : bones_)
        if (bone && bone->visible) all = all.united(bone->wholeBox());
    return all;
}

void Figure::animate(double dt) {
    if (startFrame_ == the<Director>().frameCount()) return;
    if (!std::exchange(started_, true) && !tell(onStart, animationName_)) return;
    for (double until = time_ + dt * std::clamp(speed, 0.0, topSpeed); animation_;) {
        const double length = animation_->length;
        if (!passEventsUntil(until)) return;
        time_ = std::min(until, length);
        pose();
        if (until < length - timeTolerance) return;
        if (!loops_) break;
        until = std::max(0.0, until - length);
        time_ = 0;
        nextEvent_ = 0;
        if (!tell(onLoopComplete, animationName_)) return;
    }
    stop();
    tell(onComplete, animationName_);
}

// False: the handler has ended or interrupted this run of the animation.
bool Figure::tell(const Callback<const std::string&>& handler, std::string text) {
    const uint64_t before = run_;
    guarded([&] { handler(text); });
    return run_ == before && running() && !paused();
}

bool Figure::passEventsUntil(double time) {
    const auto& events = animation_->events;
    while (nextEvent_ < events.size() && events[nextEvent_].time - timeTolerance <= time) {
        const FigureData::Event& event = events[nextEvent_++];
        time_ = event.time;
        pose();
        if (!tell(onFrameEvent, event.text)) return false;
    }
    return true;
}

void Figure::pose() {
    const FigureData::Tracks still;
    const auto time = float(time_);
    for (size_t i = 0; i < bones_.size(); ++i) {
        const FigureData::Bone& data = data_->bones[i];
        const FigureData::Tracks& tracks = animation_ ? animation_->tracks[i] : still;
        const Pose own = tracks.poseAt(time, data.rest);
        poses_[i] = data.parent < 0 ? own : inside(poses_[data.parent], own);
        Bone* bone = bones_[i].get();
        if (!bone) continue;
        place(*bone, poses_[i]);
        bone->setKeyed(tracks.display.keys.empty() ? std::nullopt : std::optional(int(tracks.display.at(time, {}).x)));
    }
}

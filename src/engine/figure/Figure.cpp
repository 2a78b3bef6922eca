/*
 * Plays a figure's animations. `animate` moves the time on and calls the handlers, while `catchUp`
 * makes bones and poses from that time only when they are needed. `setTime` links the two by
 * marking the pose as out of date. Handlers may play or stop animations in the middle of
 * `animate`, so they are called through `tell`, which sees by `run_` whether the old run still
 * holds.
 */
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

// Scales, then turns clockwise, then shifts: in a parent turned by 90 degrees, a bone at (0, 10)
// lies at (10, 0) from it. Opacity stays a fraction, so 128 within 128 is 64.25.
Pose inside(const Pose& parent, const Pose& own) {
    Point shift{own.pos.x * parent.scale.x, own.pos.y * parent.scale.y};
    if (parent.rotation != 0) {
        const float angle = radians(parent.rotation), cos = std::cos(angle), sin = std::sin(angle);
        shift = {shift.x * cos + shift.y * sin, shift.y * cos - shift.x * sin};
    }
    // Mirroring one axis reverses the sense of turning: 10 degrees in a mirrored parent at 30 give
    // 20. Mirroring both is a half turn and reverses nothing.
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
    // The cast cuts off, so the half makes it round: 127.6 becomes 128.
    bone.opacity = uint8_t(pose.opacity + 0.5f);
    bone.visible = bone.opacity > 0;  // the stone look would show it otherwise
}

}  // namespace

Figure::Figure(std::string_view figure) : source_(figure), id_(Figures::bareName(figure)) {
    passesOpacity = passesTint = true;
}

void Figure::init() {
    data_ = the<Figures>().get(source_);
}

void Figure::play(std::string_view animation, Loop loop) {
    const auto found = data_->animations.find(animation);
    animation_ = found == data_->animations.end() ? nullptr : &found->second;
    animationName_ = animation;
    loops_ = animation_ && (loop == Loop::asInFile ? animation_->loops : loop == Loop::forever);
    nextEvent_ = 0;
    startFrame_ = the<Director>().frameCount();
    // Tells a handler's caller further up that its run is over.
    ++run_;
    playing_ = true;
    started_ = false;
    setAnimating(true);
    // An unknown name keeps the last pose, and the next `animate` reports start and completion at
    // once.
    if (!animation_) return;
    shown_ = animation_;
    setTime(0);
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
    if (index < 0) return nullptr;
    // The bones are first made here, so without it there might be none to return yet.
    const_cast<Figure*>(this)->catchUp();
    return bones_[index].get();
}

std::optional<Point> Figure::bonePoint(std::string_view boneName) const {
    const int index = data_->boneIndex(boneName);
    return index < 0 ? std::nullopt : std::optional(poseOf(index).pos);
}

Rect Figure::bounds() const {
    const_cast<Figure*>(this)->catchUp();
    Rect all;
    for (const Weak<Bone>& bone : bones_)
        if (bone && bone->visible) all = all.united(bone->wholeBox());
    return all;
}

void Figure::animate(double dt) {
    // Nothing moves in the frame that called `play`, so the first pose is not skipped.
    if (startFrame_ == the<Director>().frameCount()) return;
    if (!std::exchange(started_, true) && !tell(onStart, animationName_)) return;
    // One pass for each time through. With a length of 1, a looping animation at 0.9 that gets 0.3
    // more runs to 1, starts again at 0 and goes on to 0.2.
    for (double until = time_ + dt * std::clamp(speed, 0.0, topSpeed); animation_;) {
        const double length = animation_->length;
        if (!passEventsUntil(until)) return;
        setTime(std::min(until, length));
        if (until < length - timeTolerance) return;
        if (!loops_) break;
        // `until` may be short of the length by the tolerance, which must not give a negative
        // time.
        until = std::max(0.0, until - length);
        setTime(0);
        nextEvent_ = 0;
        if (!tell(onLoopComplete, animationName_)) return;
    }
    // Before the handler, so that an animation it plays is not stopped again.
    stop();
    tell(onComplete, animationName_);
}

// False: the handler has ended or interrupted this run of the animation.
bool Figure::tell(const Callback<const std::string&>& handler, std::string text) {
    // `text` is a copy, since the handler may call `play` and so overwrite the name it was given.
    const uint64_t before = run_;
    guarded([&] { handler(text); });
    return run_ == before && running() && !paused();
}

bool Figure::passEventsUntil(double time) {
    const auto& events = animation_->events;
    // Counts on events sorted by time. One due at 0.5 is passed at 0.499995 already.
    while (nextEvent_ < events.size() && events[nextEvent_].time - timeTolerance <= time) {
        const FigureData::Event& event = events[nextEvent_++];
        // Lets the handler find the bones where they are at the event, not at the end of the
        // frame.
        setTime(event.time);
        if (!tell(onFrameEvent, event.text)) return false;
    }
    return true;
}

void Figure::setTime(double time) {
    time_ = time;
    posed_ = false;
}

// In the space of the bone's parent.
Pose Figure::ownPose(size_t bone) const {
    const Pose& rest = data_->bones[bone].rest;
    return shown_ ? shown_->tracks[bone].poseAt(float(time_), rest) : rest;
}

Pose Figure::poseOf(int bone) const {
    const int parent = data_->bones[bone].parent;
    return parent < 0 ? ownPose(bone) : inside(poseOf(parent), ownPose(bone));
}

void Figure::catchUp() {
    // Marked before the work starts, so that a bone which calls back here returns at once.
    if (std::exchange(posed_, true)) return;
    // Each pointer shares ownership of the whole data, which thus lives as long as any of its
    // bones.
    while (bones_.size() < data_->bones.size())
        bones_.emplace_back(add<Bone>(std::shared_ptr<const FigureData::Bone>(data_, &data_->bones[bones_.size()])));
    poses_.resize(bones_.size());
    for (size_t i = 0; i < bones_.size(); ++i) {
        const int parent = data_->bones[i].parent;
        // Reads the parent's pose from this same pass, so parents must come before their children
        // in the data.
        poses_[i] = parent < 0 ? ownPose(i) : inside(poses_[parent], ownPose(i));
        Bone* bone = bones_[i].get();
        // A bone that is gone is skipped only after its pose is known, as its children's poses
        // build on it.
        if (!bone) continue;
        place(*bone, poses_[i]);
        const FigureData::Track* display = shown_ ? &shown_->tracks[i].display : nullptr;
        const bool keyed = display && !display->keys.empty();
        bone->setKeyed(keyed ? std::optional(int(display->at(float(time_), {}).x)) : std::nullopt);
    }
}

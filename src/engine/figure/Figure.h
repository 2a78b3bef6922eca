#pragma once

#include "engine/figure/Bone.h"

// A skeletal figure, with the skeleton's origin at its `pos`. It stands in its rest pose until it plays, and keeps
// the last pose of an animation that has ended. Its opacity, tint and grey look reach all that it holds.
//
// Playing costs next to nothing: its bones are made and posed only when it is drawn, measured or asked for a bone.
//
// No handler is called from inside `play`. Any of them may play another animation, or pause or remove the figure.
class Figure : public Node {
public:
    enum class Loop : uint8_t { asInFile, once, forever };

    // A file or a bare name, as `Figures` knows them. A missing one shows nothing.
    explicit Figure(std::string_view figure);

    double speed = 1;

    // These three are given the animation's name.
    Callback<const std::string&> onStart, onComplete, onLoopComplete;
    // Each frame event that time passes, with its text: once, in order, with the bones posed for that very moment.
    Callback<const std::string&> onFrameEvent;

    // From its start. One that the figure lacks completes at the next frame.
    void play(std::string_view animation, Loop = Loop::asInFile);
    void stop();  // where it is, without a call
    bool playing() const { return playing_; }
    const std::string& animation() const { return animationName_; }  // the one last asked for
    bool hasAnimation(std::string_view animation) const { return data_->animations.contains(animation); }
    double lengthOf(std::string_view animation) const;  // at speed 1; 0 when it lacks it

    const std::string& id() const { return id_; }  // its bare name
    // Nothing when it has none of that name. Ask anew for its place at a later moment.
    Bone* bone(std::string_view boneName) const;
    std::optional<Point> bonePoint(std::string_view boneName) const;  // the same place, for less work
    Rect bounds() const;  // around what its bones show now, in its own space
    bool hits(Point world) const override { return bounds().contains(fromWorld(world)); }
    void catchUp() override;

protected:
    void init() override;
    void animate(double dt) override;

private:
    bool tell(const Callback<const std::string&>&, std::string text);
    bool passEventsUntil(double time);
    void setTime(double time);
    FigureData::Pose ownPose(size_t bone) const;
    FigureData::Pose poseOf(int bone) const;

    std::string source_, id_;
    std::shared_ptr<const FigureData> data_;
    std::vector<Weak<Bone>> bones_;
    std::vector<FigureData::Pose> poses_;  // of the bones, in the figure's space

    std::string animationName_;
    const FigureData::Animation* animation_ = nullptr;
    const FigureData::Animation* shown_ = nullptr;  // the last that it had: one that it lacks leaves the pose alone
    double time_ = 0;                               // in that one
    size_t nextEvent_ = 0;
    uint64_t startFrame_ = 0;
    uint64_t run_ = 0;  // changes with each `play` and `stop`
    bool playing_ = false, started_ = false, loops_ = false;
    bool posed_ = false;  // the bones stand as that time says
};

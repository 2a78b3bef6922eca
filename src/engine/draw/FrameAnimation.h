#pragma once

#include "engine/draw/Sprite.h"

// Shows the files on a sprite one after the other, each for `secondsEach`, and stays on the last.
Action playFrames(const std::vector<std::string>& files, double secondsEach);

// A sprite that plays a row of pictures over and over, until its actions are stopped.
class FrameAnimation : public Sprite {
public:
    FrameAnimation(std::vector<std::string> files, double secondsEach)
        : files_(std::move(files)), secondsEach_(secondsEach) {}

protected:
    void init() override;

private:
    std::vector<std::string> files_;
    double secondsEach_;
};

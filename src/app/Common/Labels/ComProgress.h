#pragma once

#include "engine/draw/ProgressBar.h"

// A bar that fills from the left, centred on its background picture. It is full at first.
class ComProgress : public Sprite {
public:
    ComProgress(std::string_view background, std::string_view fillImage) : Sprite(background), fillImage_(fillImage) {}

    void setProgress(double percent) { fill_->setPercent(percent); }
    ProgressBar& fill() const { return *fill_; }

private:
    void init() override {
        fill_ = &add<ProgressBar>(fillImage_);
        fill_->pos = size.center();
    }

    std::string fillImage_;
    ProgressBar* fill_ = nullptr;
};

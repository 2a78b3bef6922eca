#pragma once

#include "engine/scene/Node.h"

class Sprite;

// A thumb on a horizontal bar, anchored at its middle. The thumb goes to where the finger is.
class Slider : public Node {
public:
    struct Options {
        std::string bar, thumb;  // pictures; the bar is stretched as a nine-patch
        Size size;               // none: the bar picture's
        double least = 0, most = 100;
    };

    explicit Slider(Options options) : options_(std::move(options)), value_(options_.least) {}

    Callback<double> onChange;  // by the finger only; its handler may set another value

    double value() const { return value_; }
    void setValue(double);  // brought into the range

    bool hits(Point world) const override;

protected:
    void init() override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;

private:
    void follow(Point world);

    Options options_;
    double value_;
    Sprite* thumb_ = nullptr;
};

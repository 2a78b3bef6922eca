#pragma once

// Bends the share of time gone (0 to 1) into the share of the way made. The default is an even pace.
struct Ease {
    double (*curve)(double share, double parameter) = nullptr;
    double parameter = 0;

    double operator()(double share) const { return curve && share > 0 && share < 1 ? curve(share, parameter) : share; }
};

namespace ease {
extern const Ease sineIn, sineOut, sineInOut;
extern const Ease backIn, backOut, backInOut;  // overshoot a little
Ease elasticIn(double period = 0.3);
Ease elasticOut(double period = 0.3);
Ease in(double rate);   // share ^ rate
Ease out(double rate);  // share ^ (1 / rate)
Ease inOut(double rate);
}  // namespace ease

#pragma once

// How a list moves along one direction: it follows the finger, resists beyond its ends, glides and springs back.
// Motion is solved exactly, so it takes the same course at any frame rate.
struct ScrollAxis {
    double offset = 0;  // at rest between 0 and `limit`
    double speed = 0;   // points a second
    double limit = 0;
    double view = 0;  // the length that shows; no pull takes the list further than this beyond an end
    bool bounces = true;

    double nearestRest() const;
    bool moving() const { return speed != 0 || offset != nearestRest(); }
    void drag(double step);
    void play(double dt);

private:
    double glide(double dt);
    void spring(double dt);
};

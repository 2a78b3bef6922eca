#pragma once

// The device's time. Tests put a hand-driven one in its place.
class Clock {
public:
    virtual ~Clock() = default;

    // Seconds since 1970 in UTC, with their fraction. The player can set it, so it may jump.
    virtual double now() const;
    // Seconds from some fixed moment; never jumps.
    virtual double steady() const;
};

#pragma once

#include "engine/text/Label.h"

// A purse's number, which runs to its new value in three quarters of a second.
struct Counter {
    Label* label = nullptr;
    int64_t shown = 0;
    Handle counting;

    void countTo(int64_t target) {
        constexpr int steps = 30;
        counting.stop();
        if (shown == target) return;
        counting = label->every(0.025, [this, from = shown, target, step = 0]() mutable {
            shown = ++step >= steps - 1 ? target : from + (target - from) * step / steps;
            label->setText(std::to_string(shown));
            if (shown == target) counting.stop();
        });
    }
};

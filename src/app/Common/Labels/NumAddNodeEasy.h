#pragma once

#include "app/Common/Buttons/NumPicker.h"

// A quantity picker without a range. It proposes each step's number to its owner, who checks it against prices and
// stock and writes back what is allowed with `setMyNum`.
class NumAddNodeEasy : public NumPicker {
public:
    explicit NumAddNodeEasy(Callback<int64_t> func) : func_(std::move(func)) {}

    void setMyNum(int64_t num = 0) { showNum(num); }  // proposes nothing

private:
    void stepTo(int64_t proposed) override {
        showNum(proposed);
        func_(proposed);
    }

    Callback<int64_t> func_;
};

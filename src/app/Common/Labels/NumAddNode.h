#pragma once

#include "app/Common/Buttons/NumPicker.h"

// A quantity picker that keeps its number within a range; with a maximum below the minimum, the maximum wins. It
// reports after every step and every setter, changed or not, and once while it is being made.
class NumAddNode : public NumPicker {
public:
    NumAddNode(int64_t min, int64_t max, Callback<int64_t> func = {}) : min_(min), max_(max), func_(std::move(func)) {}

    void setMin(int64_t min) { setAllNum(min, max_, getNum()); }
    void setMax(int64_t max) { setAllNum(min_, max, getNum()); }
    void setMyNum(int64_t num = 0) { stepTo(num); }
    void setAllNum(std::optional<int64_t> min, std::optional<int64_t> max, int64_t num = 0);  // nothing keeps a bound

private:
    void init() override;
    void stepTo(int64_t proposed) override;

    int64_t min_, max_;
    Callback<int64_t> func_;
};

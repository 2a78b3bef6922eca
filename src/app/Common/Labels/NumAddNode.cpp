/*
 * Sends each change of range or number through stepTo, which limits and reports it. init proposes
 * 0, so a range of 1 to 9 starts at 1.
 */
#include "app/Common/Labels/NumAddNode.h"

#include <algorithm>

void NumAddNode::init() {
    NumPicker::init();
    stepTo(0);
}

void NumAddNode::setAllNum(std::optional<int64_t> min, std::optional<int64_t> max, int64_t num) {
    min_ = min.value_or(min_);
    max_ = max.value_or(max_);
    stepTo(num);
}

void NumAddNode::stepTo(int64_t proposed) {
    // The maximum is applied last; std::clamp would be undefined for a minimum above it.
    showNum(std::min(std::max(proposed, min_), max_));
    func_(getNum());
}

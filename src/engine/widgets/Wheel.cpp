#include "engine/widgets/Wheel.h"

#include "engine/scene/TouchOrder.h"

void Wheel::turn(Point pointer, double notches) {
    constexpr float notch = 100;  // points
    constexpr double seconds = 0.15;
    for (Node* node : touchOrder(pointer)) {
        auto* list = dynamic_cast<ScrollView*>(node);
        if (!list || list->touchLock.held() || list->maxOffset() == Point()) continue;
        const Point most = list->maxOffset();
        if (list_.get() != list || !list->scrolling()) goal_ = list->offset();
        list_ = *list;
        (most.y > 0 ? goal_.y : goal_.x) -= notch * float(notches);
        goal_ = {std::clamp(goal_.x, 0.f, most.x), std::clamp(goal_.y, 0.f, most.y)};
        return list->scrollTo(goal_, seconds);
    }
}

/*
 * Rolls a digit with just two labels: the column moves up by one pitch a step, and the label that
 * has left the view goes below the other with the next digit. `onDone` comes after the last step.
 */
#include "app/scenes/UI/MainCity/ZhaoCai/ZhaoCaiRoll.h"

namespace {

constexpr float pitch = 120;

}  // namespace

void ZhaoCaiRoll::init() {
    column_ = &add<Node>();
    for (DigitLabel*& label : labels_)
        label = &column_->add<DigitLabel>("IMGUI/MainCityRes/ZhaoCaiRes/zhCaiNum.png", Size{84, 98});
}

void ZhaoCaiRoll::goToRoll(int digit, std::function<void()> onDone) {
    column_->stopAllActions();
    column_->pos = {};
    for (int i = 0; i < 2; ++i) {
        labels_[size_t(i)]->pos = {0, -pitch * float(i)};
        labels_[size_t(i)]->setText(std::to_string(i + 1));
    }
    // One list, so that quick steps share a frame.
    std::vector<Action> steps;
    for (int step = 1; step <= 10 + digit; ++step) {
        // Step 1 takes 0.01 seconds and step 13 takes 0.25. Digit 3 needs 13 steps, 1.69 seconds
        // in all.
        steps.push_back(moveBy(0.02 * step - 0.01, {0, pitch}));
        steps.push_back(call([this, step] {
            // This label has just gone out at the top; two pitches down it waits for the next
            // step. For digit 3, step 12 writes 13 % 10 = 3, which step 13 brings into view.
            DigitLabel& above = *labels_[size_t(step + 1) % 2];
            above.pos.y -= 2 * pitch;
            above.setText(std::to_string((step + 1) % 10));
        }));
    }
    steps.push_back(call(std::move(onDone)));
    column_->run(seq(std::move(steps)));
}

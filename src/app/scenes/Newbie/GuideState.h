#pragma once

#include <map>

#include "app/scenes/Newbie/NewbieDialog.h"

// What the guide machine remembers. The session owns it; only the machine's own files use it.
struct GuideState {
    // The sub-step of exactly one step: asked for another, it starts anew at 0.
    template <class Step>
    class SubStep {
    public:
        int& of(const Step& step) {
            if (std::exchange(step_, step) != step) value_ = 0;
            return value_;
        }

    private:
        Step step_{};
        int value_ = 0;
    };

    SubStep<int> myStep;
    SubStep<int> begunAnew;  // how often the tutorial's step has been
    std::string openStep = NewbieDialog::noGuide;
    SubStep<std::string> myOpenStep;

    Weak<Node> view;      // the pointer or the story
    Weak<Node> pictures;  // the unlock pictures, while they play
    Weak<Node> freeStep;  // the target of the last step that has left the player free
    std::map<NewbieDialog::Parked, Weak<Node>> newBieBtn;
    bool cleanCity = false;

    std::string stalledAt;  // the open guide's step at which its blocker last had to give way

    bool showsPictures() const { return pictures && pictures->running(); }
};

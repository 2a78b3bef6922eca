#pragma once

#include <optional>

#include "engine/base/Json.h"
#include "engine/scene/Node.h"

class ScrollView;

// The picture of a feature that has just opened, and the buttons or buildings that it flies to.
struct UnlockPicture {
    struct Target {
        Weak<Node> node;
        Point offset;
    };

    int id;  // 1001 to 1030
    std::vector<Target> targets;
};
using UnlockPictureSet = std::vector<UnlockPicture>;  // `{{1007, {{templeBtn}}}, {1017, {{guild, {10, 10}}}}}`

// One guided step, as a screen offers it. Its callbacks fall silent with the screen.
struct GuideStepParams {
    Json serverStep;  // a number: the tutorial's step. A text: the id of an open guide
    int myStep = -2;
    // The target: a control, a node that holds one (a layout's holder, a cell), or one that handles touches itself.
    Weak<Node> touchNode;
    std::string text;         // of the box beside the hand; looked up already
    Callback<> callback;      // the completion: before a control's click, after any other target's handler
    Callback<> openCallback;  // in place of both the target's action and the completion
    int addstep = 1;          // tutorial: how far `myStep` lies beyond the stored sub-step
    bool stopNext = false;    // tutorial: only a hand on the target, and the player stays free

    UnlockPictureSet openNewId;       // shown first
    ScrollView* tableView = nullptr;  // can't be scrolled until the step is done
    Callback<> cityMapScroll;         // as the step fires
    Point deltaPt;                    // moves ring and hand

    bool myEnd = false;                // open guide: it ends with this step
    bool myPotEnd = false;             // open guide: this scene's blocker goes, and the guide runs on
    std::optional<double> deleteTime;  // no hand, and the pointer goes by itself after so many seconds
    bool bSwallow = true;              // touches beside the target are held back, with a toast
    Point suitPos;                     // moves the text box
};

#pragma once

#include "app/scenes/Newbie/GuideStepParams.h"

// Shows the features that have just opened, one after the other: each glows in the middle of a darkened screen and
// then flies to the buttons that lead to it. It takes no touches. The guide machine shows it.
class UnlockPictures final : public Layer {
public:
    explicit UnlockPictures(UnlockPictureSet pictures) : pictures_(std::move(pictures)) {}

    static std::string fileOf(int id);  // empty for an unknown one

    Callback<> onEnd;  // when it has gone, unless its scene was left

private:
    void init() override;
    void onExit() override { remove(); }  // or they would hold up the step that is due on the player's return
    void showNext();
    void fly(const UnlockPicture&);
    Node& addPicture(int id);

    UnlockPictureSet pictures_;
    size_t shown_ = 0;
};

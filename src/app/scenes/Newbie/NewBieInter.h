#pragma once

#include "engine/widgets/Layout.h"

// The card that opens a new player's story: a title with a first line, then a second line that waits for a tap. It
// keeps all touches from what lies beneath, and removes itself.
class NewBieInter final : public Layer {
public:
    struct Texts {
        std::string title, first, second;
    };

    explicit NewBieInter(Texts texts) : texts_(std::move(texts)) {}

    Callback<> onEnd;  // once, when it has faded after the tap

    bool hits(Point) const override { return true; }

private:
    void init() override;
    void turnPage();
    void invite();
    bool touchBegan(const Touch&) override;

    Texts texts_;
    Layout ui_;
    bool canExit = false;
};

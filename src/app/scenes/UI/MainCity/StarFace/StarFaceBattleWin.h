#pragma once

#include "app/scenes/Fight/Result/AwardWindow.h"

// What a beaten star boss has left. Some can be fought again at once, for diamonds, and the window then shows the new
// spoils.
class StarFaceBattleWin final : public AwardWindow {
public:
    explicit StarFaceBattleWin(Json result, Of of = Of::sweep)
        : AwardWindow(of, {.bDark = true, .animType = LBAnimType::SCALEOUT}), result_(std::move(result)) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;
    void again();

    Json result_;
};

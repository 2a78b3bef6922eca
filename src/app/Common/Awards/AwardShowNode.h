#pragma once

#include "app/Data/Rules/StuffInfo.h"
#include "engine/scene/Node.h"

// Announces awards one after the other: a hero by its reveal, which waits for the player, and anything else in toasts.
// It removes itself after the last.
class AwardShowNode final : public Node {
public:
    explicit AwardShowNode(std::vector<StuffInfo> awards) : awards_(std::move(awards)) {}

    static bool isRevealed(const StuffInfo& award) { return award.isCard() && !award.exPatch_; }

    void updateUI();  // shows the next ones; the first call starts it

private:
    void reveal(const StuffInfo& hero);

    std::vector<StuffInfo> awards_;
    size_t next_ = 0;
};

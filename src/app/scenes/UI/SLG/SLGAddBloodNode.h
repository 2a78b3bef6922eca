#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Offers to heal the heroes of a deck with herbs. It sends nothing: whoever opens it asks for `RestoreDeckHp`.
class SLGAddBloodNode final : public CLayerBase {
public:
    enum class Answer { closed, refused, heals };

    // `onAnswer` comes once the dialog is gone.
    SLGAddBloodNode(std::vector<std::string> deck, Callback<Answer> onAnswer)
        : CLayerBase{{.bDark = true}}, deck_(std::move(deck)), onAnswer_(std::move(onAnswer)) {}

private:
    void initUI() override;
    void answer(Answer);
    void tellOpener() override { onAnswer_(answer_); }

    std::vector<std::string> deck_;
    Callback<Answer> onAnswer_;
    Answer answer_ = Answer::closed;
};

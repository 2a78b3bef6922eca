#pragma once

#include "app/Common/Dialogs/DetailCard.h"

// The popup of one card, or of two side by side with what is worn on the left. A subclass adds them in `initUI`, left
// to right; they are centred with their tops level, and shrink when the window is too low for them. A dialog that
// takes the cards' place is opened by `goOn`, one that lies over them by `openOver`.
class CardPopup : public CLayerBase {
public:
    // Which lifted finger closes it. It keeps all touches from what lies beneath from the start.
    struct Closing {
        double deafFor = 0;      // seconds from its opening in which a finger that comes down doesn't count
        bool onCardToo = false;  // anywhere but on a button
    };

protected:
    enum class Cover { dark, clear };

    explicit CardPopup(Closing rule, Cover cover = Cover::dark)
        : CLayerBase{{.bDark = cover == Cover::dark}}, rule_(rule) {}

    template <class Card = DetailCard, class... A>
    Card& addCard(A&&... args) {
        Card& card = holder_->add<Card>(std::forward<A>(args)...);
        card.name = "card" + std::to_string(cards_.size() + 1);
        cards_.push_back(&card);
        return card;
    }
    // When that dialog closes, this popup does, and passes on what it has heard.
    template <class Dialog, class... A>
    Dialog& openOver(A&&... args) {
        Dialog& dialog = open<Dialog>(*this, std::forward<A>(args)...);
        dialog.onClose = [this](Changed changed) { deleteMe(changed); };
        return dialog;
    }

private:
    void init() final;
    void initFrame() final;
    bool touchBegan(const Touch&) final;
    void touchEnded(const Touch&) final;
    void arrange();

    Closing rule_;
    Node* holder_ = nullptr;
    std::vector<DetailCard*> cards_;
    bool listens_ = false, fingerCounts_ = false;
};

/*
 * Opens a popup of two cards and checks which taps close it, by place and by time since opening,
 * and that the button of an overlong card stays within reach.
 */
#include <gtest/gtest.h>

#include "app/Common/Dialogs/CardPopup.h"
#include "app/TestStage.h"

namespace {

// The number of text lines sets the height of the second card, which also carries the button.
class TwoCards final : public CardPopup {
public:
    TwoCards(Closing rule, int lines) : CardPopup(rule), lines_(lines) {}

    int presses = 0;

private:
    void initUI() override {
        addCard().setHeader("Worn", 3, 10);
        DetailCard& card = addCard();
        card.setHeader("Loose", 5, 20);
        for (int line = 0; line < lines_; ++line) card.addText("ATK:+12");
        card.addButtons({{"btnWear", {anniu(1), "Wear"}, [this] { ++presses; }, true}});
    }

    int lines_;
};

constexpr Point beside{40, 375};

}  // namespace

TEST(CardPopup, ClosesByItsOwnRule) {
    struct Case {
        CardPopup::Closing rule;
        double after;
        bool onCard, closes;
    };
    // With deafFor at 0.5 a tap after 0.3 s is ignored and one after 0.6 s closes. Without it a
    // tap beside the cards closes already after 0.05 s, while one on a card needs onCardToo.
    for (const Case& one :
         {Case{{}, 0.05, false, true}, Case{{}, 0.05, true, false}, Case{{.deafFor = 0.5}, 0.3, false, false},
          Case{{.deafFor = 0.5}, 0.6, false, true}, Case{{.onCardToo = true}, 0.3, true, true}}) {
        TestStage stage;
        open<TwoCards>(stage.scene(), one.rule, 3);
        stage.wait(one.after);
        stage.tap(one.onCard ? stage.get("card1/cardGround").worldBox().center() : beside);
        EXPECT_EQ(stage.isOpen<TwoCards>(), !one.closes) << one.rule.deafFor << " " << one.after << " " << one.onCard;
    }
}

TEST(CardPopup, KeepsTheButtonsOfATallCardInTheWindow) {
    TestStage stage;
    // As a tap on the card would close this popup, its staying open shows that the button kept the
    // tap for itself.
    TwoCards& popup = stage.open<TwoCards>(CardPopup::Closing{.onCardToo = true}, 30);
    stage.tap("btnWear");
    EXPECT_EQ(popup.presses, 1);
    EXPECT_TRUE(stage.isOpen<TwoCards>());
    EXPECT_EQ(stage.blemishes(), std::vector<std::string>{});
}

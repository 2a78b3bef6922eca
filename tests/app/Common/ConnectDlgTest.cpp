/*
 * Opens the connection dialog in its states and checks text, button, width and place, as well as
 * the isHttpConn flag that lasts as long as the dialog does. The dialog doesn't close itself, so
 * tests that need it gone call remove().
 */
#include <gtest/gtest.h>

#include "app/Language/Language.h"
#include "app/Network/HttpComm.h"
#include "app/Network/NetDialog.h"
#include "app/Openers.h"
#include "app/TestStage.h"

using Language::getLanText;
using State = NetDialog::State;

TEST(ConnectDlg, StateAndStatusChooseItsForm) {
    TestStage stage{{.stage = {.window = {1024, 768}}}};
    const std::string message = getLanText("exceptMsg1");
    // In the error state the status decides: 20 and 502 keep the caller's message, while 15 and
    // 500 replace it with ConnectDlgTip1 in a wider box. Of these, 502 alone offers Retry. While
    // tables are updated, status 500 changes nothing.
    const struct {
        State state;
        int status;
        std::string text, button;
        float width;
    } cases[] = {
        {State::connecting, 0, getLanText("netWorking"), "", 280},
        {State::updatingTables, 500, getLanText("theSameToSame"), "", 340},
        {State::error, 20, message, "OK", 410},
        {State::error, 502, message, "Retry", 410},
        {State::error, 15, getLanText("ConnectDlgTip1"), "OK", 870},
        {State::error, 500, getLanText("ConnectDlgTip1"), "OK", 870},
    };
    for (const auto& [state, status, text, button, width] : cases) {
        Node& dialog = openConnectDlg({state, message, status, {}, [] {}});
        stage.settle();
        EXPECT_EQ(stage.text("netText"), text);
        // A hidden button counts as an empty caption.
        EXPECT_EQ(stage.shows("netConfirm") ? stage.text("netConfirm") : "", button);
        EXPECT_EQ(stage.get("netBox").size.width, width);
        EXPECT_NEAR(Stage::middleOf(stage.get("netBox")).y, stage.scene().size.height / 2, 1);
        stage.shot(formatText("ConnectDlg-%d-%d", int(state), status));
        dialog.remove();
    }
}

TEST(ConnectDlg, TheSpinnerShowsLateButTheFlagIsUpAtOnce) {
    TestStage stage;
    Node& dialog = openConnectDlg({});
    EXPECT_TRUE(the<HttpComm>().isHttpConn);
    // Nothing is drawn after 0.25 s, but the box is there at 0.35 s, so short requests pass
    // without a flicker.
    EXPECT_FALSE(stage.wait(0.25).shows("netBox"));
    EXPECT_TRUE(stage.wait(0.1).shows("netBox"));
    dialog.remove();
    EXPECT_FALSE(the<HttpComm>().isHttpConn);
}

TEST(ConnectDlg, ALongMessageMakesTheBoxTallerAndItNeverClosesItself) {
    TestStage stage;
    // Each sentence has 20 characters, so the loop stops at exactly 300, after 15 of them.
    std::string message;
    while (message.size() < 300) message += "The gates are shut. ";
    openConnectDlg({State::error, message});
    const Rect box = stage.get("netBox").worldBox(), text = stage.get("netText").worldBox();
    EXPECT_GT(text.size.height, 150);
    // Of the 180 around the text, 140 lie below it, where the button is, and 40 above.
    EXPECT_NEAR(box.size.height, text.size.height + 180, 0.1);
    EXPECT_NEAR(text.origin.y - box.origin.y, 140, 0.1);
    // A tap on the button leaves the box standing; taking it away is up to the opener.
    EXPECT_TRUE(stage.settle().tap("netConfirm").shows("netBox"));
}

TEST(ConnectDlg, AnEndlessMessageLeavesTheButtonOnScreen) {
    TestStage stage;
    std::string message;
    while (message.size() < 1500) message += "The gates are shut. ";
    bool confirmed = false;
    openConnectDlg({State::error, message, 0, [&] { confirmed = true; }});
    // The 1500 characters would make the box taller than the screen if it grew without limit. Its
    // lower edge must stay above 0 so that the button can be reached.
    EXPECT_GT(stage.get("netBox").worldBox().origin.y, 0);
    stage.settle().shot("ConnectDlg-endless");
    stage.tap("netConfirm");
    EXPECT_TRUE(confirmed);
}

/*
 * Plays the mailbox from its list to a single letter, on accounts whose letters are written
 * straight into the server's state. The helpers open the list and then its first letter, and the
 * screen rows and the tests share them. Since the account starts without gold, a claimed award can
 * be read off as the full saved amount. After each tap the tests settle and mostly wait a moment
 * longer, so that the next tap meets a screen that stands still.
 */
#include "app/Common/Awards/PackOpenResult.h"
#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Social/EmailData.h"
#include "app/Language/Language.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/UI/MainCity/Email/EmailContentNode.h"
#include "app/scenes/UI/MainCity/Email/EmailLayer.h"
#include "server/families/player/Mailbox.h"

using Language::getLanText;

namespace {

// The time of expiry lies far beyond the time of sending, so a letter doesn't run out during a
// test. Without an award it can only be read and deleted.
Letter letter(int64_t id, std::vector<Json> award = {}) {
    return {.title = "Mail " + std::to_string(id),
            .from = "Xun Yu",
            .text = "My lord, the granaries are full.",
            .award = std::move(award),
            .id = id,
            .sent = 1'700'000'000,
            .until = 10'000'000'000};
}

// The last id equals the number of letters, so callers should number theirs from 1 without gaps.
// The list is captured by value, as the account may be set up after this call has returned.
TestAccount mailed(std::vector<Letter> letters) {
    return account().gold(0).with(
        [=](Account& account) { account.state<Mailbox>() = {.letters = letters, .lastId = std::ssize(letters)}; });
}

void openMailbox(TestStage& stage) {
    open<EmailLayer>(stage.scene());
    stage.settle().wait(0.2);
}

void openFirst(TestStage& stage) {
    stage.tap("list/mail").settle().wait(0.2);
}

}  // namespace

SCREENS(Mail) {
    return {
        {.name = "Mailbox", .reach = openMailbox, .player = account().full()},
        {.name = "EmptyMailbox", .reach = openMailbox},
        {.name = "MailWithAwards",
         .reach =
             [](TestStage& stage) {
                 openMailbox(stage);
                 openFirst(stage);
             },
         .player =
             mailed({letter(1, {{{"coin", 100}, {"gold", 5000}}, {{"1_item", 5}, {"5_item", 20}, {"21_card", 1}}})})},
        {.name = "LongMail",
         .reach =
             [](TestStage& stage) {
                 openMailbox(stage);
                 openFirst(stage);
             },
         .player = account().with([](Account& account) {
             Letter letter{.title = "The battle of the Red Cliffs",
                           .from = "Captain of the Scouts",
                           .id = 1,
                           .until = 10'000'000'000};
             // Twelve repeats make the text long enough to show how the content node deals with
             // more than a few lines.
             for (int line = 0; line < 12; ++line)
                 letter.text += "The fire leapt from ship to ship, and the river shone like day. ";
             account.state<Mailbox>() = {.letters = {letter}, .lastId = 1};
         })},
    };
}

TEST(Mailbox, AMailIsClaimedAndThenDeleted) {
    // The same btnNode first claims the award and, once the letter is opened again, deletes it.
    // Gold goes from 0 to 700, so a claim that counted twice on the bad line would show as 1400.
    walkOnABadLine({.player = mailed({letter(1, {{{"gold", 700}}})}),
                    .steps = {{openMailbox},
                              {openFirst},
                              {[](TestStage& stage) { stage.tap("btnNode").settle().wait(0.5); }},
                              {[](TestStage& stage) { stage.tap("btnSure").settle().wait(0.5); }},
                              {openFirst},
                              {[](TestStage& stage) { stage.tap("btnNode").settle().wait(0.5); }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_EQ(stage.savedCount("gold"), 700);
                        EXPECT_EQ(stage.text("eHaveNum"), "0");
                        EXPECT_FALSE(stage.isOpen<EmailContentNode>());
                    }});
}

TEST(Mailbox, OffersToClaimOrDeleteAllOnlyWhereItCan) {
    const struct {
        std::vector<Letter> letters;
        std::string claim, remove;  // the toasts that refuse
    } cases[] = {
        {{}, "youNotCanGetAward", "EmailLayerTip2"},
        {{letter(1, {{{"gold", 1}}})}, "", "EmailLayerTip2"},
        {{letter(1)}, "youNotCanGetAward", ""},
    };
    // With no letters both buttons refuse. A letter with unclaimed gold can't be deleted but can
    // be claimed, and a letter without an award is the other way round. An empty string therefore
    // means that the button does its work.
    for (const auto& [letters, claim, remove] : cases) {
        TestStage stage{mailed(letters)};
        openMailbox(stage);
        // Deleting comes first: claiming beforehand would make the letter with gold deletable and
        // spoil the second case.
        stage.tap("delteAllNode").settle().wait(0.3);
        EXPECT_EQ(stage.isOpen<TipNode>(), remove.empty());
        if (!remove.empty()) EXPECT_TRUE(stage.toasted(getLanText(remove)));
        // Deleting asks back in a TipNode, which has to be confirmed before the count falls to 0.
        if (remove.empty()) stage.tap("rightBtnNode").settle().wait(0.3);
        if (remove.empty()) EXPECT_EQ(stage.text("eHaveNum"), "0");
        stage.tap("getAllNode").settle();
        EXPECT_EQ(stage.isOpen<PackOpenResult>(), claim.empty());
        if (!claim.empty()) EXPECT_TRUE(stage.toasted(getLanText(claim)));
    }
}

TEST(Mailbox, TheCityTellsOfNewMailUntilItWasSeen) {
    CityStage stage{mailed({letter(1)})};
    EXPECT_TRUE(stage.shows("emailBtn/redTip"));
    stage.tap("emailBtn").settle().wait(0.5);
    ASSERT_TRUE(stage.isOpen<EmailLayer>());
    // The letter was neither opened nor deleted; seeing the list is enough to put out the red tip.
    stage.tap("closeBtnNode").settle().wait(0.2);
    EXPECT_FALSE(stage.shows("emailBtn/redTip"));
}

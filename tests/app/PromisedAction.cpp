/*
 * Plays a PromisedAction in all its variants and compares the saved account with what the screen
 * has promised. keepsItsPromise plays it undisturbed first, keeps the fields of the request that
 * went out, and derives further hindrances from the costs. Those fields are then sent again behind
 * the screen's back in each hindered play. Each play has a stage of its own, so no account carries
 * over to the next.
 */
#include "app/PromisedAction.h"

#include "app/Language/Language.h"
#include "app/Network/Sender.h"
#include "app/Road.h"
#include "engine/text/DigitLabel.h"
#include "engine/text/Label.h"

namespace {

// Works on a copy of the account. If purse and stuff had the same key, merge would keep the count
// of the purse.
Amounts holdings(TestStage& stage) {
    Account saved = stage.savedAccount();
    saved.purse.merge(saved.stuff);
    return saved.purse;
}

// Settles first, so that what is still under way counts as well.
Json wholeAccount(TestStage& stage) {
    stage.settle();
    const Account saved = stage.savedAccount();
    return saved.savedStates().with("holdings", toJson(holdings(stage))).with("property", toJson(saved.property));
}

// Looks at the node's own text, then depth first through its visible children in drawing order.
// The text is cut only in front: "x25 left" gives "25 left".
std::string firstNumberIn(const Node& node) {
    std::string text;
    if (const auto* label = dynamic_cast<const Label*>(&node)) text = label->text();
    if (const auto* digits = dynamic_cast<const DigitLabel*>(&node)) text = digits->text();
    if (const size_t first = text.find_first_of("0123456789"); first != text.npos) return text.substr(first);
    for (const auto& child : node.drawOrder())
        if (std::string found = child->visible ? firstNumberIn(*child) : ""; !found.empty()) return found;
    return {};
}

Amounts reachOffer(TestStage& stage, const PromisedAction& action) {
    action.reach(stage);
    stage.settle();
    Amounts promised = action.promise ? action.promise(stage) : Amounts{};
    // expectKept drops the changes that are 0, so a promised 0 would never find its match.
    std::erase_if(promised, [](const auto& entry) { return entry.second == 0; });
    return promised;
}

// The holdings before must be read before the act. Gold that goes from 100 to 70 gives -30, and a
// thing that is used up still shows as a loss, since the subtraction creates its missing entry.
void expectKept(TestStage& stage, const PromisedAction& action, const Amounts& before, const Amounts& promised) {
    Amounts changes = holdings(stage);
    for (const auto& [id, count] : before) changes[id] -= count;
    // Chance excuses only gains that the promise doesn't name; a loss that it doesn't name still
    // fails.
    std::erase_if(changes, [&](const auto& change) {
        return change.second == 0 || (action.alsoWinsByChance && change.second > 0 && !promised.contains(change.first));
    });
    EXPECT_EQ(changes, promised);
    if (action.outcome) action.outcome(stage);
}

void playHindered(const PromisedAction& action, const PromisedAction::Hindrance& hindrance, const Json& fields) {
    SCOPED_TRACE(hindrance.name);
    TestStage stage{TestAccount(action.player).with(hindrance.change)};
    std::optional<Json> before;
    try {
        action.reach(stage);
        before = wholeAccount(stage);
        action.act(stage);
    } catch (const Stage::NotThere&) {
        // If reach has already failed, the account is read here for the first time. If act fails,
        // the earlier reading must stay, or a change made by act would go unnoticed.
        if (!before) before = wholeAccount(stage);
    }
    EXPECT_EQ(wholeAccount(stage), *before);
    if (!hindrance.toast.empty()) {
        EXPECT_TRUE(stage.toasted(Language::getLanText(hindrance.toast))) << hindrance.toast;
    }

    // Sends the request past the screen with the fields of the undisturbed play, so that the
    // server itself has to refuse it.
    Sender cheat;
    cheat.send(action.request, fields, anyPrice);
    stage.settle();
    EXPECT_TRUE(cheat.succeeded.empty()) << "the server lets it through";
    EXPECT_EQ(wholeAccount(stage), *before);
}

void playRefused(const PromisedAction& action) {
    SCOPED_TRACE("refused");
    constexpr double toastLife = 3;
    TestStage stage{action.player};
    const Amounts promised = reachOffer(stage, action), before = holdings(stage);
    const Json untouched = wholeAccount(stage);
    stage.fail(action.request, Fault::refuse(5));
    action.act(stage);
    if (stage.settle().shows("netClose")) stage.tap("netClose");
    // Lets the toast of the refusal run out before the second try.
    stage.wait(toastLife);
    EXPECT_EQ(wholeAccount(stage), untouched);
    (action.again ? action.again : action.act)(stage);
    stage.settle();
    expectKept(stage, action, before, promised);
}

}  // namespace

// stoll stops at the first character that isn't a digit, so "25/30" gives 25. The search starts at
// a digit, so a minus sign in front is lost.
int64_t shownNumber(TestStage& stage, std::string_view path) {
    const std::string text = firstNumberIn(stage.get(path));
    if (text.empty()) throw Stage::NotThere(std::string(path) + " shows no number");
    return std::stoll(text);
}

void keepsItsPromise(const PromisedAction& action) {
    std::vector<PromisedAction::Hindrance> hindrances = action.hindrances;
    Json fields;
    {
        TestStage stage{action.player};
        const Amounts promised = reachOffer(stage, action), before = holdings(stage);
        action.act(stage);
        stage.settle();
        fields = stage.lastSent(action.request);
        // A failure leaves the whole function here, as the hindered plays need these fields.
        ASSERT_TRUE(fields.exists()) << "the request has not gone out";
        expectKept(stage, action, before, promised);
        // Each cost becomes a hindrance with one too few: a change of -30 leaves 29, and a change
        // of -1 leaves 0.
        for (const auto& [id, change] : promised)
            if (change < 0 && !action.madeUpFor.contains(id))
                hindrances.push_back({"too little " + id, [id = id, left = -change - 1](Account& poor, const Content&) {
                                          poor.amountOf(id) = left;
                                      }});
    }
    if (fields["shown_coin"].exists()) {
        SCOPED_TRACE("given up, and the state moved on");
        // Reaching the offer is step 0 and the act step 1, which is the step to be spoilt.
        const std::vector<Road::Step> steps{{.take = action.reach}, {.take = action.act, .again = action.again}};
        payWhenTheStateHasMovedOn({.player = action.player, .steps = steps}, 1, action.request);
    }
    for (const PromisedAction::Hindrance& hindrance : hindrances) playHindered(action, hindrance, fields);
    playRefused(action);
}

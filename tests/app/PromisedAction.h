#pragma once

#include <gtest/gtest.h>

#include "app/TestStage.h"
#include "server/Account.h"

// Something that a screen offers to do for a price. Each is played on a prepared account:
// - once undisturbed: purse and counted stuff change by just what the screen has promised, and `outcome` holds;
// - with one too few of each thing that it costs, and with each `hindrance`: the taps change nothing, and the server
//   refuses the same request when it is sent all the same;
// - refused by the server: nothing changes, and a second try keeps the promise;
// - given up without an answer, when it costs diamonds or is called free: later taps take none that no screen has said.
struct PromisedAction {
    using Play = std::function<void(TestStage&)>;

    // What stands in the way, such as the cap. The controls that `reach` and `act` tap may be missing then.
    struct Hindrance {
        std::string name;
        TestAccount::Change change;  // on top of `player`
        std::string toast;           // the key of what the player is told, if anything
    };

    std::string name;
    TestAccount player;
    Play reach;  // from an empty scene up to the screen that makes the offer
    // Read off that screen: what the player gains, and below 0 what he pays. `{{"gold", -shownNumber(stage, "price")}}`
    std::function<Amounts(TestStage&)> promise;
    Play act;  // the taps, and the wait for an animation that comes before the request
    Request request;
    Play outcome;  // the rest of the promise, on the screen and in `savedAccount()`
    std::vector<Hindrance> hindrances;
    Play again;                       // after a refusal, where that is not `act` once more
    bool alsoWinsByChance = false;    // stuff that the promise doesn't name may grow
    std::set<std::string> madeUpFor;  // costs whose lack is no hindrance, as diamonds stand in for them
};

void keepsItsPromise(const PromisedAction&);

// The first number that the node of that name, or anything in it, shows.
int64_t shownNumber(TestStage&, std::string_view path);

// A feature's rows, in a test file of its own; each becomes a test of `GemActions`:
//     ACTIONS(Gem) { return {{.name = "Combine", .player = account().stuff("1_gem", 3), ...}}; }
#define ACTIONS(Feature)                                                                     \
    static std::vector<PromisedAction> actionsOf##Feature();                                 \
    struct Feature##Actions : testing::TestWithParam<PromisedAction> {};                     \
    TEST_P(Feature##Actions, KeepThePromise) {                                               \
        keepsItsPromise(GetParam());                                                         \
    }                                                                                        \
    INSTANTIATE_TEST_SUITE_P(All, Feature##Actions, testing::ValuesIn(actionsOf##Feature()), \
                             [](const auto& row) { return row.param.name; });                \
    static std::vector<PromisedAction> actionsOf##Feature()

inline void PrintTo(const PromisedAction& action, std::ostream* out) {
    *out << action.name;
}

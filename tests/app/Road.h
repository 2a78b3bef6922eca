#pragma once

#include "app/TestStage.h"

// Something that a player sets out to do, step by step. `walkOnABadLine` walks it once undisturbed, and then again for
// each of its requests refused, late, dropped and given up in turn, after the state has moved on, and over midnight:
//
//     walkOnABadLine({.player = account().coin(100),
//                     .steps = {{[](TestStage& stage) { stage.open<BuyTicketLayer>(); }},
//                               {[](TestStage& stage) { stage.tap("btnBuy"); }}},
//                     .arrived = [](TestStage& stage) { EXPECT_EQ(stage.savedCount("coin"), 60); }});
//
// - Refused: the player waits for the toast to go and takes the step again.
// - Late: for three seconds, in which he taps the same control once more, and then the way out. The request must not go
//   out twice, and whoever sent it must still be there to say what came of it.
// - Dropped: the server acts, but no reply arrives until he has pressed the network dialog's button.
// - Given up: the same, but he closes the dialog, on a line that is dead by then, and takes the step again. That pays
//   once, too.
// - Moved on: a request that says what it has shown is given up. He looks at something else, which brings the whole
//   state, and after the next poll he takes the step again. If that costs more than before, the screen has said so.
// - Midnight: the new day begins just before a step, which must take no more diamonds than it does by day.
// - After a paid step that was refused or given up, he can also leave the screen.
// Each walk has a stage of its own. Those that are refused, late, dropped or given up must end as `arrived` says.
struct Road {
    using Play = std::function<void(TestStage&)>;

    // Ends with what sends, if anything does; the walker then lets all come to rest.
    struct Step {
        Play take;
        Play again;    // after a refusal, where that is not the same once more
        Play refused;  // looks at the screen just after a refusal
    };

    TestAccount player;
    std::vector<Step> steps;
    Play arrived;
    int refusalCode = 5;
    TestStage::Options options;
};

void walkOnABadLine(const Road&);

// The walk "moved on" alone, for one request of that step.
void payWhenTheStateHasMovedOn(const Road&, size_t step, Request payment);

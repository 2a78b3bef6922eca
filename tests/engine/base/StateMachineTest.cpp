/*
 * Drives a small state machine through allowed and refused events. The handlers append to a story,
 * which records which of them ran, in what order and in which state.
 */
#include <gtest/gtest.h>

#include "engine/base/StateMachine.h"

namespace {

enum class State { idle, attack, dead };
enum class Event { toidle, toattack, todead };

struct StateMachineTest : testing::Test {
    std::string story;
    // Each rule names the event, the states it may start from, the state it leads to and,
    // optionally, a handler.
    StateMachine<State, Event> machine{State::idle,
                                       {{Event::toidle, {State::idle}, State::idle, [this] { story += "rest "; }},
                                        {Event::toattack, {State::idle}, State::attack, [this] { attack(); }},
                                        {Event::todead, {State::attack}, State::dead}}};

    void attack() {
        // The handler runs after the state has changed.
        story += machine.state() == State::attack ? "strike " : "too early ";
        // This nested event takes effect before fire returns, and the outer call must not put the
        // state back to attack.
        machine.fire(Event::todead);
        story += machine.state() == State::dead ? "fallen" : "still standing";
    }
};

TEST_F(StateMachineTest, ARefusedEventChangesNothingAndAnAllowedOneEntersAgain) {
    EXPECT_FALSE(machine.allows(Event::todead));
    EXPECT_FALSE(machine.fire(Event::todead));
    EXPECT_TRUE(machine.fire(Event::toidle));
    EXPECT_TRUE(machine.fire(Event::toidle));
    EXPECT_EQ(story, "rest rest ");
}

TEST_F(StateMachineTest, EventsOfAHandlerActAtOnceAndStay) {
    EXPECT_TRUE(machine.fire(Event::toattack));
    // Idle can be entered from idle only, so dead is final here.
    EXPECT_FALSE(machine.fire(Event::toidle));
    EXPECT_EQ(story, "strike fallen");
    EXPECT_EQ(machine.state(), State::dead);
}

}  // namespace

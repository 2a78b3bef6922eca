#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Callback.h"

// A state and the events that change it, as a table:
//     StateMachine<State, Event> fsm_{State::start, {
//         {Event::tofight, {State::newro, State::revive}, State::fight, [this] { fightEv(); }},
//     }};
// A handler runs after the state has changed, also when it has changed to itself; events that it fires act at once.
template <class State, class Event>
class StateMachine {
public:
    struct Row {
        Event event;
        std::vector<State> from;
        State to;
        Callback<> handler;
    };

    StateMachine(State initial, std::vector<Row> rows) : state_(initial), rows_(std::move(rows)) {}

    State state() const { return state_; }
    bool allows(Event event) const { return rowFor(event) != nullptr; }

    // False when no row lets the event leave the present state: then nothing changes.
    bool fire(Event event) {
        const Row* row = rowFor(event);
        if (!row) return false;
        state_ = row->to;
        row->handler();
        return true;
    }

private:
    const Row* rowFor(Event event) const {
        for (const Row& row : rows_)
            if (row.event == event && std::ranges::count(row.from, state_) > 0) return &row;
        return nullptr;
    }

    State state_;
    std::vector<Row> rows_;
};

#pragma once

#include "server/records/Rows.h"

// Makes a record the state of a feature, saved under that key with the account or area that has it.
#define SAVED_AS(key) static constexpr std::string_view savedAs = key;

// The states of an account or area, one of each type. A feature declares its own in its own file, and nothing else:
//     struct Arena { SAVED_AS("arena") int wins = 0; RECORD(wins) };
//     ++call.account.state<Arena>().wins;
// One that was never changed is as its type begins. Copies share their states until one of them asks for one that it
// may change; who only reads had better ask a const account. A reference to a state is of no use to change it by after
// its account was copied: ask anew.
class States {
public:
    template <class T>
    T& state() {
        std::shared_ptr<void>& held = held_[kind<T>];
        if (!held)
            held = std::make_shared<T>();
        else if (held.use_count() > 1)
            held = std::make_shared<T>(*static_cast<const T*>(held.get()));
        return *static_cast<T*>(held.get());
    }
    template <class T>
    const T& state() const {
        static const T untouched{};
        const auto held = held_.find(kind<T>);
        return held == held_.end() ? untouched : *static_cast<const T*>(held->second.get());
    }

    bool hasStatesLike(const States& other) const;
    Json savedStates() const;
    void readStates(const Json& saved);  // those of its members that some feature knows

    // Rows are named as in Rows.h, by the key of their state.
    void writeChangedStates(const States& before, const RowWriter&) const;
    bool readStateRow(std::string_view name, const Json& saved);  // false when not all of it is understood

private:
    struct Kind {
        Json (*toJson)(const States&);
        void (*fromJson)(States&, const Json&);
        bool (*same)(const States&, const States&);
        void (*writeChanges)(const States& now, const States& before, const RowWriter&);
        bool (*readRow)(States&, std::string_view entry, const Json&);
    };

    static std::map<std::string_view, Kind>& kinds();
    static std::string_view enrol(std::string_view key, Kind);  // throws when another type has the key

    template <class T>
    static constexpr Kind kindOf() {
        return {
            .toJson = [](const States& states) { return ::toJson(states.state<T>()); },
            .fromJson = [](States& states, const Json& saved) { ::fromJson(saved, states.state<T>()); },
            .same = [](const States& a, const States& b) { return alike(a.state<T>(), b.state<T>()); },
            .writeChanges =
                [](const States& now, const States& before, const RowWriter& write) {
                    ::writeChanges(std::string(T::savedAs), now.state<T>(), before.state<T>(), write);
                },
            .readRow = [](States& states, std::string_view entry,
                          const Json& saved) { return ::readRow(states.state<T>(), entry, saved); },
        };
    }
    // Every type that any code asks for is known from the program's start on, before a file is read.
    template <class T>
    static inline const std::string_view kind = enrol(T::savedAs, kindOf<T>());

    // Calls `visit` with the kind of each state that both don't share.
    void eachUnshared(const States& other, const std::function<void(const Kind&)>& visit) const;

    std::map<std::string_view, std::shared_ptr<void>> held_;
};

#pragma once

#include <any>

#include "server/Record.h"

// Makes a record the state of a feature, kept under that key in the file of the account or area that has it.
#define SAVED_AS(key) static constexpr std::string_view savedAs = key;

// The states of an account or area, one of each type. A feature declares its own in its own file, and nothing else:
//     struct Arena { SAVED_AS("arena") int wins = 0; RECORD(wins) };
//     ++call.account.state<Arena>().wins;
// One that was never changed is as its type begins.
class States {
public:
    template <class T>
    T& state() {
        std::any& held = held_[kind<T>];
        return held.has_value() ? std::any_cast<T&>(held) : held.emplace<T>();
    }
    template <class T>
    const T& state() const {
        static const T untouched{};
        const auto held = held_.find(kind<T>);
        return held == held_.end() ? untouched : std::any_cast<const T&>(held->second);
    }

    bool hasStatesLike(const States& other) const;
    Json savedStates() const;
    void readStates(const Json& saved);  // those of its members that some feature knows

private:
    struct Kind {
        Json (*write)(const std::any&);
        std::any (*read)(const Json&);
        bool (*same)(const States&, const States&);
    };

    static std::map<std::string_view, Kind>& kinds();
    static std::string_view enrol(std::string_view key, Kind);  // throws when another type has the key

    template <class T>
    static Json write(const std::any& held) {
        return toJson(std::any_cast<const T&>(held));
    }
    template <class T>
    static std::any read(const Json& saved) {
        T state{};
        fromJson(saved, state);
        return state;
    }
    template <class T>
    static bool same(const States& a, const States& b) {
        return alike(a.state<T>(), b.state<T>());
    }
    // Every type that any code asks for is known from the program's start on, before a file is read.
    template <class T>
    static inline const std::string_view kind = enrol(T::savedAs, {write<T>, read<T>, same<T>});

    std::map<std::string_view, std::any> held_;
};

#pragma once

#include <map>
#include <set>

#include "app/TestStage.h"

// What each feature yields and takes: whatever a reply has changed of the account is booked under its request, and so
// is the time that has passed since the one before.
class Ledger : public virtual Mortal {
public:
    explicit Ledger(TestStage& stage) : stage_(stage) {}

    void open();            // once he is logged in
    void skipTime();        // while he is away
    void turnTo(int day);   // of his first day on
    void printIncome();     // a line for each feature, by the day on which it was played
    void printLeftovers();  // what he has won, used and still holds of each thing

private:
    struct Entry {
        std::set<int> days;
        double seconds = 0;
        std::map<std::string, int64_t> won, used;
    };

    std::map<std::string, int64_t> holdings();
    void book(Request);

    TestStage& stage_;
    std::map<std::string, int64_t> held_;
    double bookedUntil_ = 0;
    int day_ = 0;
    std::map<std::string_view, Entry> features_;
};

#pragma once

#include "app/Network/RequestTarget.h"
#include "app/TestStage.h"
#include "rules/Calendar.h"

// Days that a player lives on the stage's clock, without any screen: he sends what screens send, and sleeps.
//     Days days(stage);
//     for (int day = 0; day < 40; ++day) {
//         days.sleepUntil(12);
//         EXPECT_TRUE(days.claim("month_award", days.date().day));
//     }
class Days final : public RequestTarget {
public:
    explicit Days(TestStage& stage) : stage_(stage) {}

    // Lets the clock run on to the next such hour of a game day; 0 is midnight.
    void sleepUntil(int hour);
    void sleepUntil(std::string_view event);  // of the calendar that he heard of at the login; not when it runs
    void sleep(double seconds);
    void logIn() { stage_.logInAgain(); }  // as after a restart of the game

    int64_t now() const;
    int64_t day() const;  // a number for each game day
    DateTable date() const;

    // Whether the server has agreed. After a refusal he logs in anew, past its dialog.
    bool ask(Request, const Json& data = {});
    const Json& reply() const { return reply_; }  // the data of the last that it agreed to
    // A row of the award hub.
    bool claim(std::string_view type, const Json& id, const Json& replenish = {});

private:
    void cbRequest(Request, const Json& data) override;

    TestStage& stage_;
    bool agreed_ = false;
    Json reply_;
};

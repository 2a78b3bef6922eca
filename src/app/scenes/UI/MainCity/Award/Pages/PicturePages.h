#pragma once

#include "app/Common/Hub/ActivityPage.h"

// The player's sweep tickets: how many he has, what they are for, and the ways to buy and to use them.
class DuduTicketLayer final : public ActivityPage {
public:
    explicit DuduTicketLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Award/DuduTicket.csb") {}

private:
    void initUI() override;
    void tick();
};

// Invites the player to rate the game. Coming back from the store after a while earns its one award.
class FiveStarAssessLayer final : public ActivityPage {
public:
    explicit FiveStarAssessLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Award/FiveStarAssess.csb") {}

private:
    void initUI() override;
    void showEntry() override;
    void onExit() override;
    void rate();
};

// One picture, named after its entry.
class OnePictureLayer final : public ActivityPage {
public:
    explicit OnePictureLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Award/OnePicture.csb") {}

private:
    void showEntry() override;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Campaign/Room.h"

struct Sweep {
    int times = 1;
    bool withTickets = false;
};

// What a room's detail and its sweep result share: the room, its fights of today, and the ways to sweep and reset it.
class RoomPopup : public CLayerBase {
protected:
    RoomPopup(std::string roomId, LBAnimType entry)
        : CLayerBase{{.bDark = true, .animType = entry}}, roomId_(std::move(roomId)) {}

    const std::string& roomId() const { return roomId_; }
    Json row() const;
    bool isNormal() const;
    RoomRecord record() const;  // empty while the room is new
    int64_t fightsLeft() const;
    bool needsReset() const { return !isNormal() && fightsLeft() <= 0; }

    void loadRoom(std::string_view layout);  // a dialog that stays while a sweep is under way, whose result it shows
    void showNameAndFights();                // on "title" and "timesLabel"

    // Each says what is in the way, or offers to buy it.
    static bool bagHasRoom();
    bool hasStamina();
    void sweepIfPaidFor(Sweep);  // only one sweep's cost is tested: the server does as many as can be paid
    void askReset();

    void cbRequest(Request, const Json&) final;
    virtual void swept(Sweep) = 0;

private:
    std::string roomId_;
};

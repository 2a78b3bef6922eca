#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "app/Common/Screens/Ui.h"

struct Room;

// A room's card on the map's lower strip, as it is when it is made: locked, new, or with its stars. It is named "room"
// and its id. A tap on a locked one says what opens it.
class RoomCell final : public TapControl {
public:
    RoomCell(std::string roomId, Callback<> onOpen)
        : TapControl({.wakeSeconds = 0.1, .travel = 10, .touch = TouchMode::shares}),
          roomId_(std::move(roomId)),
          onOpen_(std::move(onOpen)) {}

private:
    void init() override;
    void pressChanged() override { ui_.root().setScale(pressed() ? 1.03f : 1); }
    void showName(const Room&, bool isLocked);

    std::string roomId_;
    Callback<> onOpen_;
    Ui ui_;
};

// The "New" mark in that node, made when it is first shown.
void showNewMark(Node& holder, bool shown);

#pragma once

#include <cstdint>

class Accounts;

// Whose hours the realm keeps: those of the wall clock where its folder was made, so that whoever plays after work
// finds its evening. The rules know only the days of UTC+8 (`Calendar`); the server's clock is shifted instead, by as
// much for as long as the folder lives: neither summer time nor a journey may turn its time back.
namespace RealmHours {

// How many seconds the device's wall clock is ahead of UTC at present.
int64_t devicesZone();
// The shift in seconds that is saved with the accounts. If there is nothing yet, it is chosen for a wall clock that is
// `zone` seconds ahead of UTC, and saved. Folders from before there was a shift have none.
int64_t shiftIn(Accounts&, int64_t zone);

}  // namespace RealmHours

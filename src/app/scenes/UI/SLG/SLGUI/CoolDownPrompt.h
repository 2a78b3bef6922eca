#pragma once

#include "app/Network/RequestTarget.h"

// Offers to end a waiting time at once, for so many diamonds for each minute that has begun. The price in the dialog
// falls with the time. `go` sends the request; a time that is over by then costs and sends nothing.
void offerToEndWaiting(RequestTarget& host, int64_t until, int64_t aMinute, Callback<Shown> go);

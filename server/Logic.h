#pragma once

#include "server/Incoming.h"
#include "server/Routes.h"

// Answers one request, as the info server or an area's logic server would: with the envelope around its data. It
// checks the signature and whose character it is, never acts twice on one retry number, and saves what has changed.
// Throws when the content or the disk fails it; nothing has changed then.
Json answerRequest(World&, const Routes&, const Incoming&, int64_t now);

Json envelope(int returnCode, const Json& data, int64_t now);

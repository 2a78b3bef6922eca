#pragma once

#include "server/families/social/Popularity.h"

// What a made-up player does after a real one has given him something: he thanks him by mail, and returns it in kind
// when he plays next.
void planAnswer(Call&, const GiftGiven&);

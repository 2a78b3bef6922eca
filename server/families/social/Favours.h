#pragma once

#include "server/families/social/Popularity.h"

// What a made-up player does after a real one has given him something: he thanks him by mail, and returns it in kind
// when he plays next.
void planAnswer(Call&, const GiftGiven&);
// A letter of thanks to the sender from a made-up player, for what "thanks" of content/server/gifts.json names.
void planThanks(Call&, const std::string& from, const std::string& thanksFor);

#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "rules/Requests.h"

class Node;

// Values of stores, and widgets of features, that don't exist yet. Each answers what holds without its feature. Who
// builds the feature makes the callers ask it, and deletes the lines here and in NotBuilt.cpp.
namespace NotBuilt {

// The banner that counts down to the next red gift: in the content of every scene at `Over::redGift`, afresh at each
// entry.
void refreshRedGiftBanner(Node& content);

bool lacksScreenOf(Request);  // of the city's; a toast says so

}  // namespace NotBuilt

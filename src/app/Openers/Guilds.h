#pragma once

#include <string>

#include "engine/base/Callback.h"

class Json;
class Mortal;

// A guild's read-only card, with its members.
void openGuildCard(Mortal& opener, const std::string& guildId);
// Asks whether to apply to a guild, given by its record in a list or by an advertisement's "gContent".
void openGuildApplication(Mortal& opener, const Json& guild, Callback<> onClose = {});

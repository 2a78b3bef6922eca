#pragma once

#include <string_view>

#include "engine/base/Callback.h"

namespace ComFunc {

// Leads into the feature that a jump word of the tables or the server names: "pvp", "shopItem". `done` comes inside
// this call, once the jump has started; not when the feature is closed, which a toast says, nor for an unknown word.
// `kind` names what the arena, the guild or the god palace then opens by itself: `JumpFunc::KindDoGo`.
void jumpFunction(std::string_view jumpType, const Callback<>& done = {}, std::string_view kind = {});

}  // namespace ComFunc

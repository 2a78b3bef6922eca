#pragma once

#include <string_view>

#include "engine/base/WeakCallback.h"

// A line of text that rises and fades by itself; `onFinished` hears of its end.
void showToast(std::string_view text, WeakCallback<> onFinished = {});

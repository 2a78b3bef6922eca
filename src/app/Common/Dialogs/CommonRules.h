#pragma once

#include <string_view>

#include "engine/base/WeakCallback.h"

// The help box of a feature, above the running scene's screens. A touch outside it closes it, and `callback` comes just
// before. Titles and texts are the language's "CommonRulesTip1" and "CommonRulesTip2", by type.
namespace CommonRules {

// As high as its text. `customStr` stands in for a type without a text.
void showDlg(std::string_view type, WeakCallback<> callback = {}, std::string_view customStr = {});
// Of a fixed height, for long rules.
void showDlgScroll(std::string_view type, WeakCallback<> callback = {});

}  // namespace CommonRules

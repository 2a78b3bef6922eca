#pragma once

#include <array>

#include "engine/base/Callback.h"

class Layout;
class QVButtonEx;

enum class enHeroBackgroundType { StageUp, StarUp, TeamConfirm };

namespace ComFunc {

// Puts the tabs of a hero box into the layout's "btn1" to "btn3", with that of `page` (from 1) chosen; `onTab` is given
// a tab's number. With an `onClose`, the node "btnClose" gets the close button.
std::array<QVButtonEx*, 3> initCommonBox1(const Layout& box, enHeroBackgroundType, int page, Callback<int> onTab,
                                          Callback<> onClose = {});

}  // namespace ComFunc

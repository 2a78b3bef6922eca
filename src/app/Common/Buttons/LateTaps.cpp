/*
 * Puts each named `StandardButton` to sleep for one second; a press under way no longer clicks.
 */
#include "app/Common/Buttons/LateTaps.h"

void ignoreLateTaps(const Ui& ui, std::initializer_list<std::string_view> buttons) {
    for (const std::string_view name : buttons) ui.made<StandardButton>(name).sleep(1);
}

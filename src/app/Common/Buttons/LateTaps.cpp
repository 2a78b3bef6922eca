#include "app/Common/Buttons/LateTaps.h"

void ignoreLateTaps(const Ui& ui, std::initializer_list<std::string_view> buttons) {
    for (const std::string_view name : buttons) {
        auto& button = ui.made<StandardButton>(name);
        button.setBtnDisable(true);
        button.after(1, [&button] { button.setBtnDisable(false); });
    }
}

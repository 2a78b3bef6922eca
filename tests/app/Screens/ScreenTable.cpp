#include "app/Screens/ScreenTable.h"

ScreenRows allScreens() {
    ScreenRows all;
    for (const auto rowsOf : {
             toolkitScreens,
             networkScreens,
             sampleScreens,
             loginScreens,
         })
        std::ranges::move(rowsOf(), std::back_inserter(all));
    return all;
}

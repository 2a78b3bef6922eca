#include <gmock/gmock.h>

#include "app/Data/Activities/ActivityData.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Activity/Running.h"
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"

using namespace testing;

SCREENS(ActivityHub) {
    ScreenRows rows;
    for (const char* id :
         {"first_7_award", "firest_30_award", "login", "continue_7_login", "cir_8_award", "growth_fund", "placeholder",
          "concern_gift", "charge", "vip_week", "variant_sale", "iron_ore_sale", "festival_sale", "pure_text_1"})
        rows.push_back({.name = std::string("Activity-") + id,
                        .reach =
                            [id](TestStage& stage) {
                                stage.open<ActivityLayer>(id);
                                stage.wait(0.3);
                            },
                        .wayOut = "closeNode",
                        .player = ScreenRow::wellOff().vip(4).with(running(id))});
    return rows;
}

/*
 * Shows a button and a lock for each palace, and opens the floor's screen if the player's level is
 * high enough. The levels come from the dictionary. The hall's callback isn't used here but handed
 * on, until the room calls it.
 */
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceAlleyNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceFloorNode.h"
#include "rules/battles/GodPalace.h"

namespace {

// A palace without a level in the dictionary counts as needing 99, which locks it for everyone
// below that.
int64_t levelOf(int palace) {
    constexpr int64_t never = 99;
    return the<DICT>().sepcialDungeonWorldConfig[formatText("god%d", palace)]["need_lv"].toInt(never);
}

std::string lockText(int palace) {
    return getLanText("HeroLv") + std::to_string(levelOf(palace)) + getLanText("TLvOpen");
}

}  // namespace

void GodWeaponPlaceAlleyNode::initUI() {
    loadCsbFile("CSB/MainCity/GodWeaponPalace/GodWeaponPlaceAlleyNode.csb");
    leavesBy(ui_.button("backBtn", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
                        [this] { dismiss(); }));
    for (int palace = 1; palace <= GodPalace::palaces; ++palace) {
        const std::string place = formatText("floor%d", palace);
        const std::string picture = formatText("IMGUI/MainCityRes/GodWeaponPalaceRes/mapRes/ggNong%d.png", palace);
        ui_.button(place, {picture}, [this, palace] { choose(palace); }).setSelectSacle(0.99f);
        // A locked palace can still be tapped, and answers with the level it needs.
        const bool isLocked = user().lv_ < levelOf(palace);
        ui_.show(formatText("lock%d", palace), isLocked);
        ui_.text(formatText("lockText%d", palace), lockText(palace));
    }
    NewbieDialog::offer(
        *this, [this] { return GuideSteps{{.serverStep = "4__2", .myStep = 2, .touchNode = ui_.get("floor1")}}; });
}

void GodWeaponPlaceAlleyNode::choose(int palace) {
    // Tested against the present level, as the locks were drawn once when the screen was built.
    if (user().lv_ < levelOf(palace)) return showToast(lockText(palace));
    open<GodWeaponPlaceFloorNode>(*this, palace, toHall_);
}

/*
 * Joins the shared arena screen to the nine-position fight: the defence is drawn by position, and
 * a tapped card opens either the player's details or the bans. When the bans close, the screen
 * redraws itself.
 */
#include "app/scenes/UI/Arena/WarlordsLayer.h"

#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/scenes/UI/Arena/ArenaChooseLayer.h"
#include "app/scenes/UI/Arena/ArenaViews.h"
#include "app/scenes/UI/Arena/PlayerCards.h"
#include "app/scenes/UI/Arena/WarlordsSelectLayer.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

void WarlordsLayer::initUI() {
    ArenaLayer::initUI();
    editDefenceBy<WarlordsChooseLayer>("defence");
}

void WarlordsLayer::onEnter() {
    // The exchange lets the first entry through whatever is pending; from the second on, a waiting
    // jump removes this screen instead of entering it.
    if (std::exchange(enterAgain_, true) && the<JumpFunc>().willJump())
        after(0.1, [this] { deleteMe(); });
    else
        ArenaLayer::onEnter();
}

void WarlordsLayer::showDefence() {
    ArenaViews::showHeroesByPosition(ui_.part("defence"), store().getBaseInfo().defend_deck);
}

void WarlordsLayer::cbCard(const Json& player, int place, Purpose) {
    // Place 0 is no challenge, so that card only opens the details.
    if (place == 0)
        open<WarlordsInfo>(*this, player);
    else
        open<WarlordsSelectLayer>(*this, place, player).onClose = [this](Changed) { updateUI(); };
}

CLayerBase* FromCity::warlordsArena(Node& city) {
    return &open<WarlordsLayer>(city);
}

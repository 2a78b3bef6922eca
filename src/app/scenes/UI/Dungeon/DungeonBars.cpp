/*
 * Redraws both bars five times a second from the player's record, after the calls that bring the
 * stamina and ticket times up to date. The ticket bar shows only while its feature is open, with a
 * mark while tickets are held and a pulsing button while more can be bought. pulses_ remembers
 * that last state between redraws.
 */
#include "app/scenes/UI/Dungeon/DungeonBars.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Data/Rules/Timers.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Host/Channels.h"
#include "app/Openers/Shops.h"
#include "engine/figure/Particles.h"

namespace {

// The limit itself is excluded: at 999 the purchase still opens, at 1000 there is only a toast.
constexpr int64_t staminaTooHighToBuy = 1000;
constexpr Color fullColor{162, 255, 0};

}  // namespace

void DungeonBars::initUI() {
    const ButtonLook plus{"IMGUI/MainCityRes/City/addBtn.png"};
    ui_.button("staminaBar/btnAdd", plus,
               [this] {
                   if (the<UserData>().getUserInfo().stamina_ < staminaTooHighToBuy) return openBuyStamina(*this);
                   showToast(getLanText("DungeonSceneTip1"));
               })
        .zoomRectByType(QVButton::ZoomType::bar);
    ui_.button("ticketBar/btnAdd", plus, [this] { openBuyTicket(*this); }).zoomRectByType(QVButton::ZoomType::bar);
    if (!Channel::current().isAndroid()) {
        const Size frame = ui_.get("ticketBar").size;
        // Circles the frame in 2 seconds, 0.2 for each upright side and 0.8 for each long one.
        ui_.put<Particles>("sparks", "Particle/dian.plist")
            .run(forever(seq(moveTo(0.2, {0, frame.height}), moveTo(0.8, {frame.width, frame.height}),
                             moveTo(0.2, {frame.width, 0}), moveTo(0.8, {}))));
    }
    every(0.2, [this] { update(); });
}

void DungeonBars::showAmount(const Ui& bar, int64_t held, std::string_view capKey) const {
    const int64_t cap = the<DICT>().serverMainCfg[capKey].toInt();
    // Holding more than the cap is possible: 120 with a cap of 100 reads 120/100 in the full
    // colour.
    bar.text("held", held, held >= cap ? fullColor : Color{});
    bar.text("cap", formatText("/%d", cap));
}

void DungeonBars::update() {
    ComFunc::updateStamTime();
    ComFunc::updateTicketTime();
    const UserModule& user = the<UserData>().getUserInfo();
    showAmount(ui_.part("staminaBar"), user.stamina_, "max_stamina");
    showAmount(ui_.part("ticketBar"), user.ticket_, "max_ticket");
    ui_.show("ticketBar", ComFunc::checkOpen(Feature::ticket, Quiet::yes));
    ui_.show("sparks", user.ticket_ > 0);
    UIRedTipEx::extend(ui_.get("ticketBar"), {10, 44}, user.ticket_ > 0, 0.6f);

    const bool canBuy = ComFunc::getNeedCoinByVip("ticket").left() > 0;
    // Goes on only when the answer changes; restarting the pulse at each redraw, every 0.2
    // seconds, would never let its half-second loop finish. The scale is reset below because a
    // stopped pulse may leave the button small.
    if (std::exchange(pulses_, canBuy) == canBuy) return;
    Node& add = ui_.get("ticketBar/btnAdd");
    add.stopAllActions();
    add.setScale(1);
    if (canBuy) add.run(forever(seq(scaleTo(0.25, 1), scaleTo(0.25, 0.8f))));
}

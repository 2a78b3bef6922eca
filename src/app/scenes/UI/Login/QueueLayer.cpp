/*
 * Lowers the shown number by one every 5 seconds, from 999 on, and asks for a new login every 60,
 * about twelve steps apart.
 */
#include "app/scenes/UI/Login/QueueLayer.h"

#include "app/Common/Toolkit.h"

void QueueLayer::init() {
    const Ui ui = Ui::load(*this, "CSB/Logon/QueueLayer.csb");
    ui.button("queueBtn", {.picture = anniu(2), .text = getLanText("QueueLayerTip3"), .size = 32, .scale = 0.8f},
              [this] { onChooseArea(); });
    every(5, [this, ui] { ui.text("queueText", getLanText("QueueLayerTip4", --num_)); });
    every(60, [this] { onRetry(); });
}

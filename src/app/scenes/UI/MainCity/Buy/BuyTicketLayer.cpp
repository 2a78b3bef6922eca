/*
 * Draws the ticket dialog over DailyPurchaseLayer, which keeps the chosen number, its limits and
 * the request, while the code here adds the icon, the price line and the countdown.
 */
#include "app/scenes/UI/MainCity/Buy/BuyTicketLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/Timers.h"
#include "app/Openers/Shops.h"

// Goes into the icon's award and not into the request: picking 2 sends 2 purchases.
constexpr int64_t ticketsPerPurchase = 3;

void openBuyTicket(Mortal& opener) {
    open<BuyTicketLayer>(opener);
}

void BuyTicketLayer::initUI() {
    loadDialog("CSB/MainCity/BuyTicket/BuyTicketLayer.csb");
    ui_.put<ComStuffHead>("itemNode", ComFunc::getAwardInfo({"ticket", ticketsPerPurchase}))
        .showNum()
        .setNumScale(1.25f);
    ui_.button("btnBuy", {anniu(5), getLanText("buyText")}, [this] { buy(); });
    addPicker("numNode");
    showTime();
    every(0.2, [this] { showTime(); });
}

void BuyTicketLayer::showQuote(const Quote& quote, int64_t) {
    ui_.amount("costNode", "coin", quote.price);
    showCountLine(ui_, "leftNode", getLanText("BuyStaminaTip3"), quote.left());
}

// A negative time has no countdown and gets a fixed text; zero is still shown as a time.
void BuyTicketLayer::showTime() {
    const int64_t seconds = ComFunc::updateTicketTime();
    ui_.text("timeLb", seconds < 0 ? getLanText("BuyTicketTip1")
                                   : ComFunc::getMinSec(seconds).text() + getLanText("BuyTicketTip2"));
}

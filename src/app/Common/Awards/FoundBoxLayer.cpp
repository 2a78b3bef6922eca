/*
 * Runs a chest through offer, payment and award. The subclass names the offer, `openBox` pays for
 * it and hides the buttons, and the reply plays the opening before the award appears. After that a
 * new offer is taken, so the chest can be opened again for as long as the subclass has one.
 */
#include "app/Common/Awards/FoundBoxLayer.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Awards.h"
#include "engine/figure/Figure.h"

void FoundBoxLayer::initUI() {
    loadCsbFile(layout_);
    chest_ = &ui_.get("chest").add<Figure>(ArmatureFile::ui("longmaibaoxiang"));
    // The opening movement passes into "box3" by itself when it ends.
    chest_->onComplete = [this](const std::string& movement) {
        if (movement == "box2") chest_->play("box3");
    };
    chest_->play("box1");
    ui_.button("btnOpen", {anniu(5), getLanText("UnLoongTip2")}, [this] { openBox(); });
    ui_.button("btnLeave", {anniu(2), getLanText("UnLoongTip3")}, [this] { leave(); });
    leavesBy(ui_.get("btnLeave"));
    takeOffer();
    ignoreLateTaps(ui_, {"btnOpen", "btnLeave"});
    whenOutdated(*this, [this] {
        // A hidden leave button means that an opening is under way. Its offer stays as it is until
        // `showAward` takes the next one.
        if (ui_.get("btnLeave").visible) takeOffer();
    });
}

// What costs nothing is opened first, once: he may have meant another window.
void FoundBoxLayer::leave() {
    // The flag is spent only on a free offer, so the next tap on the button really leaves.
    if (offer_ && offer_->price == 0 && std::exchange(opensFree_, false)) return openBox();
    dismiss();
}

void FoundBoxLayer::takeOffer() {
    offer_ = offer();
    showOffer();
}

void FoundBoxLayer::showOffer() {
    ui_.show("price", offer_.has_value());
    ui_.show("btnOpen", offer_.has_value());
    ui_.show("btnLeave");
    // Without an offer the leave button stands alone and moves to the middle.
    if (offer_)
        ui_.amount("price", "coin", offer_->price, {}, 28);
    else
        ui_.get("btnLeave").pos.x = ui_.root().size.width / 2;
}

void FoundBoxLayer::openBox() {
    if (!offer_) return;
    const auto [price, request, plainPrompt] = *offer_;
    pay(*this, {.price = price, .plainPrompt = plainPrompt, .request = request, .then = [this](Shown) {
                    chest_->play("box1");
                    ui_.show("price", false);
                    ui_.show("btnOpen", false);
                    ui_.show("btnLeave", false);  // until he has seen what he pays for
                    ui_.get("award").removeChildren();
                    MusicDirector::playEffect("sound/ui/arGold.mp3");
                }});
}

void FoundBoxLayer::cbRefused(Request) {
    // The buttons were hidden when the payment went out, so the offer is drawn again, unchanged.
    showOffer();
}

void FoundBoxLayer::cbRequest(Request, const Json&) {
    chest_->play("box2");
    // The award waits until the chest has had time to open.
    after(0.8, [this] { showAward(); });
}

void FoundBoxLayer::showAward() {
    Node& holder = ui_.get("award");
    holder.removeChildren();
    for (ComStuffHead* icon : ComFunc::showItem(holder, ComFunc::getAwardData(content()), 30))
        icon->showNum().showName({}, ComStuffHead::Outlined::yes).addLongCall();
    holder.setScale(0.2f);
    holder.run(scaleTo(0.2, 1));
    // The subclass hears of the opening before it is asked for the next offer, so it can count
    // this one first.
    opened();
    takeOffer();
    // The buttons are back, perhaps with another price, and a tap that comes late must not buy
    // again.
    ignoreLateTaps(ui_, {"btnOpen", "btnLeave"});
}

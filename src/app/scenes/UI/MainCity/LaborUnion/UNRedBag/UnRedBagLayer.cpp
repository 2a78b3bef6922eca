/*
 * Switches between the sending and the grabbing page and redraws the shown one when the packets
 * change. No page is shown until the first reply selects a tab. From then on a tap draws its page
 * from the store at once and asks for fresh data, whose reply draws it again, as does guild news
 * of the envelopes.
 */
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/RedBagData.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagSendNode.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagSnatchNode.h"

CLayerBase* FromHall::redPackets(Node& hall) {
    return &open<UnRedBagLayer>(hall);
}

void UnRedBagLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/RedBag/UnRedBagLayer.csb");
    const auto tab = [this](Tab tag, Point place, const char* picture) {
        const auto file = [&](const char* state) {
            return formatText("IMGUI/MainCityRes/LaborUnionRes/UnRedBagRes/%sTab_%s.png", picture, state);
        };
        return BtnListNode::Item{
            .spOn = file("on"), .spOff = file("off"), .itag = tag, .pt = place, .fucb = [this](int chosen) {
                showTab(chosen);
                if (isFilled_) send(Req::GuildMyRedEnvelope);
            }};
    };
    tabs_ = &ui_.get("tabs").add<BtnListNode>(
        BtnListNode::Items{tab(sending, {}, "send"), tab(grabbing, {0, -146}, "get")});
    send(Req::GuildMyRedEnvelope);
    whenOutdated(*this, [this] { send(Req::GuildMyRedEnvelope); });
    the<TeamHttpComm>().watchGuild("envelope_data", {*this, [this] {
                                                         if (isFilled_) showTab(shown_);
                                                     }});
}

void UnRedBagLayer::cbRequest(Request, const Json&) {
    if (isFilled_) return showTab(shown_);
    // The flag is raised after the tab is set, so that the tab's callback, if this runs it,
    // doesn't send the same request again.
    tabs_->setState(shown_);
    isFilled_ = true;
}

void UnRedBagLayer::showTab(int tab) {
    shown_ = tab;
    // Tabs count from 1 and pages_ from 0: grabbing is 2 and its page is pages_[1]. A page not yet
    // made, or gone, is skipped.
    for (int each : {sending, grabbing})
        if (Node* page = pages_[each - 1].get()) page->visible = each == tab;
    if (tab == sending) {
        auto& page = ui_.keep<UnRedBagSendNode>("body");
        page.updateUI();
        pages_[0] = page;
    } else {
        auto& page = ui_.keep<UnRedBagSnatchNode>("body");
        page.updateUI();
        pages_[1] = page;
    }
    // The grabbing page also asks for this in its own updateUI; the sending page doesn't, so the
    // tip is refreshed here for both.
    setRedBag();
}

void UnRedBagLayer::setRedBag() {
    UIRedTipEx::extend(*tabs_->myBtnList()[grabbing - 1], {40, 48}, the<RedBagData>().getMyRedEnvelopeRed());
}

/*
 * Turns hero tokens of one qualification into a prize. The chosen card ids lie in slots_, and
 * updateUI draws the list, the slots and the price from them after each change. compose checks,
 * asks and sends; busy_ then holds the slots still until the icons have flown together and
 * showPrize has cleared them. The dialog around the composer hides its close button meanwhile and
 * shows the time left.
 */
#include "app/scenes/UI/MainCity/Pack/MessageCompositionNode.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Openers/TokenCrafting.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

namespace {

int qualificationOf(std::string_view cid) {
    return int(the<DICT>().getBaseCardByCid(cid)["qualification"].toInt());
}

std::string slotName(size_t index) {
    return "slot" + std::to_string(index + 1);
}

}  // namespace

CLayerBase* FromCity::tokenCrafting(Node& city) {
    return &open<MessageCompositionNode>(city);
}

CLayerBase* openServerCrafting(Node& city) {
    return &open<MessageCompositionNode>(city, TokenEvent::openServer);
}

void TokenComposer::initUI() {
    list_ = &ui_.grid("list", {125, 160}, "CSB/MainCity/Pack/NamedIcon.csb", eligible_,
                      [this](const Ui& cell, const StuffInfo& tokens) {
                          auto& icon = cell.keep<ComStuffHead>("icon").updateUI(tokens).showName().showNum();
                          icon.setNumScale(1.25f).setNameScale(0.8f).setDarkEx(!fits(tokens.id_));
                          icon.onClick = [this, cid = tokens.id_] { putOn(cid); };
                      });
    ui_.button("btnCompose", {anniu(1), getLanText("Text_HeroTemplePathNode1")}, [this] { compose(); });
    ui_.button("btnHelp", {"IMGUI/Common/helpIcon.png"},
               [this] { CommonRules::showDlg(event_ == TokenEvent::normal ? "comMessge" : "comMessgeEx"); });
    updateUI();
}

int TokenComposer::filled() const {
    return int(std::ranges::count_if(slots_, [](const std::string& cid) { return !cid.empty(); }));
}

// The first filled slot speaks for the rest, because fits lets no other qualification join it.
// With no token laid it is 0.
int TokenComposer::qualification() const {
    for (const std::string& cid : slots_)
        if (!cid.empty()) return qualificationOf(cid);
    return 0;
}

int64_t TokenComposer::price() const {
    // The prices are keyed by the qualification as text, so 12 looks up "12".
    return the<UserData>().getActiveTime()["card_craft_open"]["cost_gold"][std::to_string(qualification())].toInt();
}

bool TokenComposer::fits(const std::string& cid) const {
    // The first token is free to choose; later ones must match it and find room. putOn relies on
    // this for a free slot to write to.
    return filled() == 0 || (filled() < Bag::tokensForOne && qualificationOf(cid) == qualification());
}

void TokenComposer::updateUI() {
    eligible_.clear();
    for (const HeroTokens* held : the<ItemData>().getMessageItem()) {
        StuffInfo left = *held;
        // Laid tokens still count as held, so they are taken off here: of five with two laid,
        // three are listed. At none left the entry disappears.
        left.num_ -= std::ranges::count(slots_, left.id_);
        if (left.num_ > 0 && Bag::canBeComposed(qualificationOf(left.id_))) eligible_.push_back(left);
    }
    // The negated qualification under a falling order puts the lowest first, 12 before 13; among
    // equals the greater id leads.
    std::ranges::sort(eligible_, std::greater{}, [](const StuffInfo& tokens) {
        return std::pair{-qualificationOf(tokens.id_), tokens.id_};
    });
    list_->refresh();
    ComFunc::shwNoTip(ui_.get("empty"), {}, eligible_.size());

    for (size_t i = 0; i < slots_.size(); ++i) {
        ui_.get(slotName(i)).removeChildren();
        if (slots_[i].empty()) continue;
        ui_.put<ComStuffHead>(slotName(i), ComFunc::getAwardInfo({slots_[i] + "_message", 1})).onClick = [this, i] {
            // Tokens already sent to the server can't be taken back.
            if (busy_) return;
            MusicDirector::playUISure();
            slots_[i].clear();
            updateUI();
        };
    }
    ui_.amount("price", "gold", price());
}

void TokenComposer::putOn(const std::string& cid) {
    MusicDirector::playUISure();
    // A darkened icon still takes taps, so what doesn't fit is turned away here.
    if (busy_ || !fits(cid)) return;
    *std::ranges::find(slots_, "") = cid;
    // The last prize makes way for the new choice.
    ui_.get("result").removeChildren();
    updateUI();
}

void TokenComposer::compose() {
    if (price() > ComFunc::getNumById("gold")) return showToast(getLanText("T_noGold"));
    if (filled() < Bag::tokensForOne) return showToast(getLanText("notEnough"));
    open<TipNode>(*this, TipNode::okCancel(getLanText("TokensQuestion"), [this] {
        // Locks the slots once the request has really gone out; if send refuses, they stay open to
        // change.
        if (send(event_ == TokenEvent::normal ? Req::CardCardCraft : Req::CardCardCraft2,
                 {{"message", Json::array({slots_.begin(), slots_.end()})}}))
            setBusy(true);
    }));
}

void TokenComposer::setBusy(bool busy) {
    busy_ = busy;
    ui_.show("btnCompose", !busy);
    onBusy(busy);
}

void TokenComposer::cbRequest(Request, const Json&) {
    constexpr double flight = 0.4;
    for (size_t i = 0; i < slots_.size(); ++i) {
        Node& slot = ui_.get(slotName(i));
        // Moves count in the slot's own space, so the place of the result is converted for each
        // slot.
        for (Node* icon : slot.children())
            icon->run(together(moveTo(flight, ui_.get("result").toNode(slot, {})), scaleTo(flight, 0)));
    }
    // Waits out the flight, because showPrize redraws the slots and would remove the icons on
    // their way.
    after(flight, [this] { showPrize(); });
}

void TokenComposer::showPrize() {
    const std::vector<StuffInfo> prizes = ComFunc::getAwardData(the<ItemData>().getComMessageData());
    AwardShowInstance::packShowWard(prizes);
    // Emptied before updateUI, which would otherwise take the spent tokens off the stock and draw
    // them again.
    slots_ = {};
    updateUI();
    setBusy(false);
    // The first prize is copied, as the list is gone when the delay ends. Without prizes the place
    // stays blank.
    if (!prizes.empty()) after(0.2, [this, first = prizes.front()] { ui_.put<ComStuffHead>("result", first); });
}

void MessageCompositionNode::initUI() {
    loadDialog("CSB/MainCity/Pack/MessageCompositionNode.csb", Outside::never);
    // onBusy is set after the composer is made, which is early enough: its initUI doesn't call it.
    ui_.put<TokenComposer>("body", event_).onBusy = [this](bool busy) { ui_.show("closeBtnNode", !busy); };
    showDownTime();
    every(1, [this] { showDownTime(); });
}

void MessageCompositionNode::showDownTime() {
    const UserData& player = the<UserData>();
    // The two events run on separate clocks; no value means that the event is over.
    const auto left =
        event_ == TokenEvent::normal ? player.checkShowMessageCome() : player.checkShowServerMessageCome();
    ui_.text("timeLeft", left ? getLanText("timeDown") + *left : getLanText("EventIsOver"));
}

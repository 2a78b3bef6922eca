/*
 * Sells weapon draws on one screen and plays their results out of a chest on a second, which
 * offers the same draw again. Both get price and payment from Offer, which reads the shared
 * WeaponGachaData at the moment it is shown. On the first screen the info reply fills the page and
 * any other reply opens the second; there, a reply starts the chest anew. Closing the second
 * refreshes the first, because draws made in between change what can be paid.
 */
#include "app/scenes/UI/MainCity/PrayGod/WeaponGachaLayer.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Draws/WeaponGachaData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/PrayGod/DrawSequence.h"
#include "app/scenes/UI/MainCity/PrayGod/PayGodAwardListLayer.h"
#include "engine/figure/Bone.h"
#include "engine/figure/Figure.h"
#include "rules/trade/Draws.h"

namespace {

// Both screens play this figure, so the animation and bone names used below have to exist in it.
constexpr char chestFile[] = "Img/UiSpine/chouwuqi/chouwuqi.ExportJson";
constexpr int places = 10;

// One of the two draws, as the player can pay for it now.
struct Offer {
    bool ten;

    // Only the single draw can be free; for ten the server's flag is not even looked at.
    bool isFree() const { return !ten && the<WeaponGachaData>().getGachaInfo()["is_free"].toBool(); }
    int64_t orders() const { return ComFunc::getNumById(Draws::forgeOrder(ten)); }
    int64_t diamonds() const { return the<WeaponGachaData>().getGachaInfo()[ten ? "ten_cost" : "single_cost"].toInt(); }

    // Its button takes what the price beside it says, until this is called again.
    void show(const Ui& box, std::string_view button, CLayerBase& screen) const {
        // The order of preference is the same for icon, price and payment: free first, then a
        // forge order, then diamonds. With 3 orders in hand the price reads "3/1" and no diamonds
        // are charged, whatever the draw would cost in them.
        box.show("icon", !isFree());
        box.picture("icon", orders() > 0 ? "IMGUI/Stuff/small/" + std::string(Draws::forgeOrder(ten)) + ".png"
                                         : "IMGUI/Common/diamond.png");
        box.text("price", isFree()       ? getLanText("isFree")
                          : orders() > 0 ? std::to_string(orders()) + "/1"
                                         : std::to_string(diamonds()));
        // Stays 0 for a free draw and for one paid by an order. The request itself carries only
        // is_ten, not which way of paying was shown.
        const int64_t price = isFree() || orders() > 0 ? 0 : diamonds();
        // Price and size are copied into the callback because the callers use a temporary Offer,
        // which is gone by the time of a tap. The screen is held by reference.
        box.button(button, {anniu(2), getLanText(ten ? "WeaponGachaTip1" : "UnLoongTip2")},
                   [&screen, price, is_ten = ten] {
                       pay(screen, {.price = price, .request = Req::WeaponGacha, .data = {{"is_ten", is_ten}}});
                   });
    }
};

std::vector<StuffInfo> results() {
    return ComFunc::getAwardData(the<WeaponGachaData>().getAwardShow());
}

}  // namespace

CLayerBase* FromCity::weaponDraw(Node& city) {
    return &open<WeaponGachaLayer>(city);
}

void WeaponGachaLayer::initUI() {
    loadDialog("CSB/MainCity/WeaponGacha/Layer.csb", Outside::never);
    Figure& chest = ui_.get("chest").add<Figure>(chestFile);
    // The idle animation is started again whenever it completes, which keeps the chest moving.
    chest.onComplete = [&chest](const std::string&) { chest.play("chouwuqiIdle"); };
    chest.play("chouwuqiIdle");
    send(Req::WeaponGachaInfo);
    whenOutdated(*this, [this] { send(Req::WeaponGachaInfo); });
}

void WeaponGachaLayer::refresh() {
    ui_.show("body");
    ui_.button("poolBtnNode", {"IMGUI/MainCityRes/PrayGodRes/GachaAwardIist/showGaBtn.png"},
               [this] { open<PayGodAwardListLayer>(*this, DrawPool::weapon); });
    ui_.text("oreNum", ComFunc::getNumById("7_item"));
    ui_.text("coinNum", ComFunc::getNumById("coin"));
    Offer{false}.show(ui_.part("one"), "btnDraw", *this);
    Offer{true}.show(ui_.part("ten"), "btnDraw", *this);
    UIRedTipEx::extend(ui_.get("one/btnDraw"), {88, 26}, the<WeaponGachaData>().getRed());

    // The server lists bare ids, while the award list is built from pairs of id and count. The 1
    // only fills the second place.
    std::vector<Json::Member> featured;
    for (const Json& id : the<WeaponGachaData>().getGachaInfo()["can_get"].items())
        featured.push_back({id.toText(), 1});
    // refresh runs again after an info reply and after the result screen closes; without this the
    // lists would pile up.
    ui_.get("canGet").removeChildren();
    ui_.get("canGet").add<AwardListNode>(
        ComFunc::NotCloneTidyAwardData(Json::object(featured), AwardOrder::bestFirst),
        AwardListNode::Params{.width = 900, .isShow = false, .force = true, .centred = true});
}

void WeaponGachaLayer::cbRequest(Request request, const Json&) {
    if (request == Req::WeaponGachaInfo) return refresh();
    open<WeaponGachaShow>(*this).onClose = [this](Changed) { refresh(); };
}

void WeaponGachaShow::initUI() {
    loadCsbFile("CSB/MainCity/WeaponGacha/Show.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));
    // Taken from the results and not from the button tapped: 10 results make it true, a single one
    // leaves it false. It then decides the ore count and which draw is offered again.
    isTen = results().size() > 1;
    ui_.text("countLine", getLanText("WeaponGachaTip2", Draws::oreOfAWeaponDraw * (isTen ? 10 : 1)));
    showOffer();
    leavesBy(ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); }));
    armature_ = &ui_.get("chest").add<Figure>(chestFile);
    // Has to be set before initArmature, whose animation ends the waiting through this callback.
    armature_->onComplete = [this](const std::string&) { ended(); };
    afterMerge(*this, {Req::WeaponGachaInfo}, [this] { showOffer(); });
    initArmature();
}

void WeaponGachaShow::showOffer() {
    Offer{isTen}.show(ui_.part("again"), "btnAgain", *this);
}

// Starts the show from the beginning, on opening and after each further draw. Count line and offer
// are hidden until ended brings them back.
void WeaponGachaShow::initArmature() {
    lock = true;
    // A touch during the previous run may have left the speed at 15.
    armature_->speed = 1;
    armature_->play("chouwuqiIdle");
    ui_.show("countLine", false);
    ui_.show("again", false);
    after(0.3, [this] {
        replaceBone();
        // Without icons no draw animation is started, so the end is called directly; it lifts the
        // lock and shows the buttons.
        if (icons_.empty()) return ended();
        armature_->play(icons_.size() == 1 ? "chouwuqi01" : "chouwuqi02");
        MusicDirector::playEffect("sound/ui/arGold.mp3");
    });
}

// Puts the results into the chest's weapon bones. Places beyond the results get an empty carrier,
// so that weapons of an earlier draw don't stay: a single result fills the first bone and empties
// the other nine.
void WeaponGachaShow::replaceBone() {
    const std::vector<StuffInfo> records = results();
    icons_.clear();
    for (int i = 0; i < places; ++i) {
        // Numbers have three digits: i = 0 gives "wuqi001", i = 9 gives "wuqi010". A bone that the
        // figure lacks is skipped, and so is its result.
        Bone* bone = armature_->bone((i < 9 ? "wuqi00" : "wuqi0") + std::to_string(i + 1));
        if (!bone) continue;
        Owned<Node> carrier = make<Node>();
        carrier->passesOpacity = true;
        if (i < std::ssize(records)) icons_.emplace_back(showNameOnInk(carrier->add<ComStuffHead>(records[size_t(i)])));
        bone->setDisplay(1, std::move(carrier));
        bone->force(1);
    }
}

void WeaponGachaShow::ended() {
    lock = false;
    // The pointers are weak, as the icons belong to the carriers in the bones; one that has gone
    // is passed over.
    for (const auto& icon : icons_)
        if (icon) icon->showNum();
    showOffer();
    ui_.show("again");
    ignoreLateTaps(ui_, {"btnAgain", "btnSure"});
    ui_.show("countLine");
}

// While the chest is playing a touch hurries it to its end instead of skipping it, so ended still
// runs in the usual way. The touch is handed on in either case.
bool WeaponGachaShow::touchBegan(const Touch& finger) {
    if (lock) armature_->speed = 15;
    return CLayerBase::touchBegan(finger);
}

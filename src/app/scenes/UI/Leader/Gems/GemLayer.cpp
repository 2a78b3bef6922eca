/*
 * Shows the gems set in one bearer, the leader's weapon or a decoration, with the list of owned
 * gems, and sends the requests that unload, open holes or compose in bulk. bearer_ is the shared
 * state: the tabs change its index, and updateUI redraws the holes, the list and the red tips. A
 * tap on a gem opens a GemDetailLayer, which sends for itself; its item changes come back through
 * the merge hooks set in initUI. The first step of the gem guide also starts here and goes on in
 * that popup.
 */
#include "app/scenes/UI/Leader/Gems/GemLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/DecorationModule.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Player/User.h"
#include "app/Openers/Gems.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Leader/Gems/GemComLayer.h"
#include "app/scenes/UI/Leader/Gems/GemDetailLayer.h"
#include "app/scenes/UI/Leader/Gems/GemHoleIcon.h"
#include "app/scenes/UI/Leader/Looks/MainHeroDecorationNode.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Particles.h"
#include "rules/leader/Gems.h"

namespace {

constexpr int tabCount = 7, guideLevel = 30;

// The guide points at the first gem, which must have a place on what the screen shows.
bool isGuideDue(const GemBearer& bearer) {
    if (user().has_put_gem_ || user().lv_ < guideLevel) return false;
    const auto gems = the<ItemData>().getMyGem();
    // The front gem is read only if there is one. Its level must be reached, and the bearer must
    // have a hole for its type.
    return !gems.empty() && gems.front()->min_user_lv_ <= user().lv_ && bearer.holeFor(gems.front()->type_);
}

std::string pictureOf(const GemBearer& bearer) {
    if (const DecorationModule* decoration = bearer.decoration()) return bigPictureOf(*decoration);
    const LGWeaponModule* weapon = the<LeaderGodData>().getLeaderGInfo().lgw_deck_data();
    if (!weapon || !bearer.isGodWeapon()) return {};
    return "Img/Fight/weaponChange/" + ComFunc::getGodWeaponShowId(weapon->lg_id_, user().shaper_) + "/wuqi.png";
}

void tellWhyLocked(const GemBearer& bearer, int hole) {
    if (bearer.isGodWeapon()) return showToast(getLanText("GetLayerTip6"));
    // The hole's row names the decoration level that opens it, and that level's entry has the
    // stage name for this decoration. Without such an entry nothing is said.
    const Json row = bearer.rowOf(hole);
    const Json stage = the<DICT>().serverBaseDecorationCost[row["decoration_lv"].toText()];
    if (stage.exists())
        showToast(getLanText("GetLayerTip7", row["user_lv"].toInt(), stage["name"][bearer.id().toText()].toText()));
}

}  // namespace

CLayerBase& openGemLayer(Mortal& opener, int tab) {
    // Callers such as the mine get the base class, which is enough to set onClose, and needn't
    // know GemLayer.
    return open<GemLayer>(opener, tab);
}

void GemLayer::initUI() {
    // This comes first because the guide check below and the tabs depend on the bearer: one that
    // isn't offered gives way to the default.
    if (!bearer_.isOffered()) bearer_ = {};
    if (isGuideDue(bearer_)) NewbieDialog::setOpenStep(guide);

    loadDialog("CSB/MainCity/Gem/GemLayer.csb", Outside::never);
    ui_.button("btnUnload", {"IMGUI/MainCityRes/GemRes/oneUnload.png"}, [this] { unloadAll(); });
    ui_.button("btnComposeAll", {"IMGUI/MainCityRes/GemRes/oneCom.png"}, [this] { composeAll(); });
    ui_.keep<Particles>("particleNode", "Particle/shipin.plist");
    ui_.get("bigNode").run(forever(seq(moveBy(1, {0, 30}), moveBy(0.5, {0, -30}))));
    list_ = &ui_.grid("list", {115, 120}, "CSB/MainCity/Gem/GemCell.csb", gemIds_,
                      [this](const Ui& cell, const std::string& id) { fillCell(cell, id); });
    // GemDetailLayer fetches the list from here for step 2 of the guide.
    NewbieDialog::newBieBtn(NewbieDialog::Parked::GemList) = *list_;
    addTabs();

    // The popups send for themselves.
    the<Replies>().take(*this, Merge::item, [this](const Json&) { markChanged(); });
    // The reply alone only marks a change; the redraw waits for the merge, so that updateUI reads
    // the new items.
    afterMerge(*this, Merge::item, [this] { updateUI(); });
}

void GemLayer::addTabs() {
    const auto choose = [this](int tab) {
        // Tabs count from 1 and bearers from 0. Tapping the current tab changes nothing and skips
        // the redraw.
        if (std::exchange(bearer_.index, tab - 1) != tab - 1) updateUI();
    };
    BtnListNode::Items items;
    float y = 0;
    for (int tab = 1; tab <= tabCount; ++tab) {
        const bool shown = GemBearer{tab - 1}.isOffered();
        items.push_back({.spOn = formatText("IMGUI/MainCityRes/GemRes/tab%d_on.png", tab),
                         .spOff = formatText("IMGUI/MainCityRes/GemRes/tab%d_off.png", tab),
                         .itag = tab,
                         .pt = {0, y},
                         .visible = shown,
                         .fucb = choose});
        // A hidden tab takes no room: with tab 2 hidden, tab 1 stands at 0 and tab 3 at -73.
        if (shown) y -= 73;
    }
    tabs_ = &ui_.put<BtnListNode>("tabs", std::move(items));
    tabs_->setState(bearer_.index + 1);
}

void GemLayer::updateUI() {
    const ItemData& items = the<ItemData>();
    showBearer();

    // The grid draws from gemIds_, so the ids must be complete before refresh.
    gemIds_.clear();
    for (const ItemModule* gem : items.getMyGem()) gemIds_.push_back(gem->item_id_);
    list_->refresh();
    ComFunc::shwNoTip(ui_.get("listWell"), ui_.get("listWell").size.center(), gemIds_.size());

    // Index 0 is the weapon's tab; the others pass their index on as the decoration's.
    for (int index = 0; QVButton * tab : tabs_->myBtnList()) {
        UIRedTipEx::extend(*tab, {30, 24}, index == 0 ? items.checkGemRedLgw() : items.checkGemRedDec(index), 0.8f);
        ++index;
    }
    // Comes after the refresh, as the guide seeks the first gem's cell in the list.
    if (isGuideDue(bearer_)) myNewBie();
}

void GemLayer::showBearer() {
    ui_.picture("bigPic", pictureOf(bearer_));
    ui_.get("bigPic").rotation = bearer_.isGodWeapon() ? 220 : 0;

    // Weapon and decoration use different layouts, and each updateUI comes through here, so the
    // old holes must go first.
    ui_.get("holeNode").removeChildren();
    const Ui places = Ui::load(ui_.get("holeNode"), bearer_.isGodWeapon() ? "CSB/MainCity/Gem/GodWeaponHoles.csb"
                                                                          : "CSB/MainCity/Gem/DecorationHoles.csb");
    for (int number = 1; const GemHole& hole : bearer_.holes()) {
        if (Node* place = places.root().seek("hole" + std::to_string(number))) showHole(*place, number, hole);
        // Counts on even where the layout has no place for the hole, so that number stays the
        // hole's own.
        ++number;
    }
}

void GemLayer::showHole(Node& place, int number, const GemHole& hole) {
    const Ui ui = Ui::load(place, "CSB/MainCity/Gem/GemHole.csb");
    ui.put<GemHoleIcon>("icon", hole);
    ui.onTap("hole", [this, number] { holeTapped(number); });
    if (hole.isEmpty()) ui.text("colour", Language::getLanTable("gemType")[bearer_.rowOf(number)["type"].toText()]);

    if (hole.locked && bearer_.canOpen(number)) {
        UIRedTipEx::extend(ui.get("hole"), {94, 94}, true);
        ui.show("canOpen");
        ui.get("canOpen").run(forever(seq(scaleTo(0.5, 0.7f), scaleTo(0.3, 1))));
    }
    if (const ItemModule* gem = bearer_.gemIn(number)) {
        ui.put<Figure>("glow", ArmatureFile::ui("redbag")).play("redbag", Figure::Loop::forever);
        ui.show("canUp", the<ItemData>().hasBetterGem(*gem));
    }
}

void GemLayer::fillCell(const Ui& cell, const std::string& gemId) {
    const ItemModule* gem = the<ItemData>().getAllUserItemsByItemId(gemId);
    if (!gem) return;
    auto& icon = cell.keep<ComStuffHead>("icon").updateUI(*gem).showNum().setNumScale(1.25f);
    // myNewBie finds the cell by this name.
    icon.name = gemId;
    icon.onClick = [this, gemId] { open<GemDetailLayer>(*this, gemId, 0, bearer_); };
    cell.text("gemLv", formatText("Lv.%d", gem->gem_lv_));

    // On the weapon's tab the mark never shows. For a decoration it needs a vacant hole for the
    // gem's type and a high enough player level.
    const std::optional<int> hole = bearer_.isGodWeapon() ? std::nullopt : bearer_.holeFor(gem->type_);
    cell.show("canEmbed", hole && !bearer_.gemIn(*hole) && gem->min_user_lv_ <= user().lv_);
}

void GemLayer::myNewBie() {
    const auto steps = [this] {
        Node* first = gemIds_.empty() ? nullptr : list_->seek(gemIds_.front());
        // The steps stay empty when the first gem has no cell to point at.
        if (!first) return GuideSteps{};
        return GuideSteps{{.serverStep = guide,
                           .myStep = 1,
                           .touchNode = *first,
                           .text = getLanText("GetLayerTip9"),
                           .tableView = list_}};
    };
    NewbieDialog::offer(*this, steps, 0.3);
}

void GemLayer::holeTapped(int number) {
    const GemHoles holes = bearer_.holes();
    if (number > std::ssize(holes)) return;
    const GemHole& hole = holes[size_t(number - 1)];
    if (hole.isEmpty()) return showToast(getLanText(gemIds_.empty() ? "GetLayerTip2" : "GetLayerTip5"));
    if (!hole.locked)
        open<GemDetailLayer>(*this, hole.gem, number, bearer_);
    else if (bearer_.canOpen(number))
        askToOpen(number);
    else
        tellWhyLocked(bearer_, number);
}

void GemLayer::askToOpen(int number) {
    // pay calls this with the price and the action for a yes; the question shows the price beside
    // a diamond.
    const auto ask = [this](int64_t price, Callback<> yes) {
        TipNode::Params question = TipNode::okCancel("", std::move(yes));
        question.colorLabel = make<ColorLabel>();
        question.colorLabel->addString(getLanText("HeroSkNodeTip7"));
        question.colorLabel->addSprite("IMGUI/Common/diamond.png");
        question.colorLabel->addString(std::to_string(price), Palette::goldLight);
        question.colorLabel->addString(getLanText("GetLayerTip8"));
        open<TipNode>(*this, std::move(question));
    };
    const bool ofWeapon = bearer_.isGodWeapon();
    pay(*this, {.price = Gems::holePrice,
                .ask = ask,
                .request = ofWeapon ? Req::GemLgwOpenHole : Req::GemDecorationOpenHole,
                .data = {{"pos", number}, {ofWeapon ? "ulgw_id" : "decoration_pos", bearer_.id()}}});
}

void GemLayer::unloadAll() {
    if (std::ranges::all_of(bearer_.holes(), [](const GemHole& hole) { return hole.gem.empty(); }))
        return showToast(getLanText("GetLayerTip1"));
    // "all" stands where GemDetailLayer sends the number of one hole.
    send(Req::GemGemOut, {{"change_id", bearer_.id()}, {"change_hole", "all"}});
}

void GemLayer::composeAll() {
    if (gemIds_.empty()) return showToast(getLanText("GetLayerTip2"));
    if (isSending(Req::GemTotalGemLvUp)) return;
    open<GemComConfirm>(*this, [this] {
        // Checked only after the confirmation, against the stacks of that moment. A single stack
        // with enough gems for one and a level below the allowed one suffices to send.
        const int allowed = the<ItemData>().getGemMaxLv().allowed;
        const auto canCompose = [&](const ItemModule* gem) {
            return gem->num_ >= Gems::forOne && gem->gem_lv_ < allowed;
        };
        if (std::ranges::any_of(the<ItemData>().getMyGem(), canCompose))
            send(Req::GemTotalGemLvUp);
        else
            showToast(getLanText("GetLayerTip3"));
    });
}

void GemLayer::cbRequest(Request request, const Json&) {
    // What falls to the last toast is the reply to askToOpen, for the weapon or a decoration.
    if (request == Req::GemGemOut)
        showToast(getLanText("GemDetailTip8"));
    else
        showToast(getLanText(request == Req::GemTotalGemLvUp ? "GemTip1" : "GetLayerTip4"));
    markChanged();
    updateUI();
}

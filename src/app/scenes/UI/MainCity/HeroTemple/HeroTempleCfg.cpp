/*
 * Lets the player arrange the god deck on a temporary copy kept in TempleData. HeroTempleCfg draws
 * that copy, and HeroTempleCfgSelect changes it through addTempTempleDeck and sends it with
 * GodGodDeck. Both screens share the copy through TempleData rather than pass it to each other, so
 * the first redraws whenever the second closes.
 */
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleCfg.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Openers/LeaderSkills.h"
#include "app/scenes/UI/MainCity/HeroTemple/TempleViews.h"

using namespace TempleViews;

namespace {

constexpr int deckPlaces = 3;

}  // namespace

void openHeroTempleCfg(Mortal& opener, Callback<> onClose) {
    open<HeroTempleCfg>(opener).onClose = [onClose](Changed) { onClose(); };
}

void HeroTempleCfg::initUI() {
    loadDialog("CSB/MainCity/HeroTemple/HeroTempleCfg.csb");
    the<TempleData>().setCfgRedTip();
    // The temporary deck is set up before it is drawn, so that nothing from an earlier visit
    // shows.
    the<TempleData>().initTempTempleDeck();
    for (int place = 1; place <= deckPlaces; ++place)
        ui_.onTap(formatText("slot%d", place), [this, place] { choose(place); });
    ui_.button("btnOk", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
    afterMerge(*this, Merge::god, [this] { updateUI(); });
}

void HeroTempleCfg::updateUI() {
    TempleData& temple = the<TempleData>();
    const std::vector<std::string>& deck = temple.getTempTempleDeck();
    for (int place = 1; place <= deckPlaces; ++place) {
        const Ui slot = ui_.part(formatText("slot%d", place));
        const bool locked = place > temple.getMaxTempNum();
        // The deck may hold fewer gods than there are places, so place 3 of a deck of two stays
        // empty instead of reading deck[2].
        const TempleModule* one =
            locked || place > std::ssize(deck) ? nullptr : temple.getAllUserTempleByUtid(deck[size_t(place - 1)]);
        slot.show("lock", locked);
        slot.show("add", !locked && !one);
        slot.show("skill", one != nullptr);
        if (one) showSkillName(slot, *one);
    }
}

void HeroTempleCfg::choose(int place) {
    // Place 1 needs no unlock; places 2 and 3 each have a feature of their own to check.
    if (place > 1 && !ComFunc::checkOpen(place == 2 ? Feature::templeSkill1 : Feature::templeSkill2)) return;
    open<HeroTempleCfgSelect>(*this).onClose = [this](Changed) { updateUI(); };
}

void HeroTempleCfg::tellOpener() {
    // The reset comes before the opener is told, so the opener's callback already finds the
    // temporary deck without the dropped choice.
    the<TempleData>().initTempTempleDeck();
    CLayerBase::tellOpener();
}

void HeroTempleCfgSelect::initUI() {
    closeOnTouchOutside(loadCsbFile("CSB/MainCity/HeroTemple/HeroTempleCfgSelect.csb").root());
    ui_.button("closeBtnNode", {.picture = "IMGUI/Common/close.png", .sound = Click::close}, [this] {
        // The choice is dropped only if dismiss reports success.
        if (dismiss()) the<TempleData>().initTempTempleDeck();
    });
    ui_.button("btnSave", {anniu(1), getLanText("saveCfg")}, [this] { save(); });
    gods_ = ownedGods();
    // Highest level first. Gods of equal level go by id, compared as text and also descending, so
    // "7" comes before "12".
    std::ranges::sort(gods_, std::greater{}, [](const std::string& id) { return std::pair(god(id).lv_, id); });
    grid_ = &ui_.grid("list", {132, 144}, "CSB/MainCity/HeroTemple/HeroTempleCfgSelectCellNode.csb", gods_,
                      [this](const Ui& cell, const std::string& id) { fill(cell, id); });
    grid_->refresh();
    ComFunc::shwNoTip(ui_.get("empty"), {}, gods_.size());
}

void HeroTempleCfgSelect::fill(const Ui& cell, const std::string& godId) {
    cell.root().name = "head" + godId;
    showHead(cell, god(godId));
    // showDeckPlace both draws the place number and reports whether the god is in the deck, which
    // dims his head.
    UISpriteEx::setDimmed(cell.get("templeHeadSp"), showDeckPlace(cell, "place", godId));
    cell.onTap("touch", [this, godId] {
        if (!the<TempleData>().addTempTempleDeck(godId)) return showToast(getLanText("Text_HTCfgCellNode1"));
        // The whole grid is redrawn, since one tap can change the place numbers of other gods too.
        grid_->refresh();
    });
    cell.made<TapArea>("touch").isSwitch = true;
}

void HeroTempleCfgSelect::save() {
    std::vector<std::string> deck = the<TempleData>().getTempTempleDeck();
    // Fills a short deck up with empty ids, so that the three reads below are valid: a deck of
    // just "5" is sent as "5", "", "". A second tap while the request is under way sends nothing.
    deck.resize(deckPlaces);
    if (!isSending(Req::GodGodDeck)) send(Req::GodGodDeck, {{"god_deck", Json::array({deck[0], deck[1], deck[2]})}});
}

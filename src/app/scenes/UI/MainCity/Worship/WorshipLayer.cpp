/*
 * Shows the first lord of the worship order with his heroes, and lets the player kneel to him for
 * the day's box. load() gathers the figures, and addPage() draws the page once they are ready. A
 * new day runs the same path again, so each step has to replace what the last run drew. The lord
 * is looked up afresh by each method and may be absent, which hides his name plate and the
 * kneeling part.
 */
#include "app/scenes/UI/MainCity/Worship/WorshipLayer.h"

#include "app/Common/Awards/AwardLine.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Figures/LordFigure.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Events/WorshipData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Worship/WorshopAwardNode.h"

namespace {

struct Stand {
    std::string_view node;
    bool mirrored;
};
// Heroes fill these in order, and the mirrored ones are flipped to face the other way.
constexpr Stand heroStands[]{{"hero1", true}, {"hero2", false}, {"hero3", true}, {"hero4", false}};

Json firstLord() {
    const std::vector<Json>& greatest = the<WorshipData>().getOrderInfo();
    return greatest.empty() ? Json() : greatest.front();
}

}  // namespace

CLayerBase* FromCity::worship(Node& city) {
    return &open<WorshipLayer>(city);
}

void WorshipLayer::initUI() {
    loadCsbFile("CSB/MainCity/Worship/WorshipLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));
    addCloseButton(ui_.get("closeNode"));
    ui_.button("btnRules", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("worship"); });
    // Hidden until the figures are loaded, so that no half-filled page is seen.
    ui_.show("page", false);
    load();
    // A new day brings its own box, and perhaps another lord.
    afterMerge(*this, {Req::NewDayInfo}, [this] { load(); });
}

void WorshipLayer::load() {
    std::vector<std::string> figures;
    if (const Json lord = firstLord(); lord.exists()) {
        figures.push_back(lordArmatureId(lord));
        // Each entry of "cards" is a pair: the card's id first, then its details.
        for (const Json& pair : lord["cards"].items()) figures.push_back(pair[size_t(0)].toText());
    }
    // Called even without a lord, with an empty list, since addPage() must still show the page and
    // the week's button.
    ComHeroArmature::proLoad(
        figures, *this, [this] { addPage(); }, ComHeroArmature::WithTitle::yes);
}

void WorshipLayer::addPage() {
    ui_.show("page");
    const Json lord = firstLord();
    ui_.show("namePlate", lord.exists());
    if (lord.exists()) addLineUp(lord);
    showKneeling();
    ui_.button("btnWeek", {"IMGUI/MainCityRes/WorshipRes/worshipBagBtn.png"}, [this] { openWeek(); });
}

void WorshipLayer::addLineUp(const Json& lord) {
    Node& place = ui_.get("lord");
    place.removeChildren();
    addLord(place, lord, {0, 235}, {.isload = false});
    ui_.text("lordName", lord["name"]);

    // All stands are cleared before the first is filled, as a new lord may bring fewer heroes than
    // the last.
    for (const Stand& hero : heroStands) ui_.get(hero.node).removeChildren();
    size_t stand = 0;
    for (const Json& pair : lord["cards"].items()) {
        // Heroes beyond the fourth have no stand and are left out.
        if (stand == std::size(heroStands)) break;
        const auto [node, mirrored] = heroStands[stand++];
        auto& hero =
            ui_.get(node).add<ComHeroArmature>(pair[size_t(0)].toText(), ComHeroArmature::Options{.isload = false});
        if (mirrored) hero.scaleX = -1;
        // A hero without a weapon in his details keeps the figure's own.
        if (const Json weapon = pair[size_t(1)]["weapon_system"]["wid"]; weapon.exists())
            hero.changeWeapon(weapon.toText());
    }
}

void WorshipLayer::showKneeling() {
    const WorshipData& worship = the<WorshipData>();
    const Json lord = firstLord();
    // The player can't kneel to himself, nor twice on one day. Without a lord the first test fails
    // and the rest isn't read.
    const bool mayKneel =
        lord.exists() && lord["uid"].toText() != user().uid_ && !worship.getInfo()["has_worship"].toBool();
    ui_.show("kneeling", mayKneel);
    if (!mayKneel) return;
    auto& line = ui_.keep<ColorLabel>("todaysBox");
    // The line is kept between calls, so the former box is wiped before the new one is written.
    line.cleanUp();
    line.addString(getLanText("WorshipTip1"), Palette::aside, 24);
    addAwards(line, worship.getWorshipDayData().box);
    line.setCenter();
    ui_.button("btnKneel", {anniu(2), getLanText("WorshipTip2")}, [this] { send(Req::WorshipKneelOther); });
}

void WorshipLayer::cbRequest(Request, const Json&) {
    // The part is hidden on the answer, not on the tap, so a request that fails leaves the button
    // in place.
    ui_.show("kneeling", false);
}

void WorshipLayer::openWeek() {
    const Json lord = firstLord();
    // The award window needs the lord's uid, so without a lord there is only a toast.
    if (!lord.exists()) return showToast(getLanText("WorshipTip3"));
    open<WorshopAwardNode>(*this, lord["uid"].toText());
}

/*
 * Draws the three doors of the expedition and opens the screen behind the one that is tapped.
 * doorOf gathers a door's state from the tables, the player and AcheronData, and both show and
 * enter ask it afresh, so picture and tap follow the same rule. enter sends a request first, and
 * cbRequest opens the screen when the reply is there. When that screen reports back, the doors are
 * drawn again.
 */
#include "app/scenes/UI/MainCity/Acheron/AcheronLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Openers/Expedition.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/Acheron/AcheroCellNode.h"
#include "app/scenes/UI/MainCity/Acheron/AcheroDifficulty.h"
#include "app/scenes/UI/MainCity/Acheron/WarcraftComeLayer.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "rules/battles/NightStrikeRules.h"

// What show and enter need to know of one door, made anew by doorOf on each call and never kept.
struct AcheronLayer::Door {
    bool shown;  // in this edition
    int64_t needLv;
    std::string offer;
    bool red;
    std::string_view event;  // its double awards

    // Both must hold: a door that isn't shown stays shut at any level.
    bool open() const { return shown && user().lv_ >= needLv; }
};

CLayerBase* FromCity::expedition(Node& city) {
    return &open<AcheronLayer>(city);
}

bool CityTips::expedition() {
    const AcheronData& store = the<AcheronData>();
    // The night strike's tip counts only from its lowest level, so that a door still shut doesn't
    // light the city's badge.
    return store.getHTRedTip() || store.getWarcraftRed() ||
           (user().lv_ >= NightStrikeRules::lowestLv && store.getCrowRedTip());
}

AcheronLayer::Door AcheronLayer::doorOf(Place place) const {
    const AcheronData& store = the<AcheronData>();
    const Json worlds = the<DICT>().sepcialDungeonWorldConfig;
    switch (place) {
    case stand:
        return {UserData::getShowFeaturesEN(3), worlds["who"]["need_lv"].toInt(), worlds["who"]["can_get"].toText(),
                store.getHTRedTip(), "who"};
    case lair:
        return {UserData::getShowFeaturesEN(4), worlds["mon"]["need_lv"].toInt(), getLanText("moshouTip1"),
                store.getWarcraftRed(), "mon"};
    default:
        // The strike is in every edition, and its level comes from the rules, not from the table
        // of worlds.
        return {true, NightStrikeRules::lowestLv, getLanText("AcheronTip10"), store.getCrowRedTip(), "night_strike"};
    }
}

void AcheronLayer::initUI() {
    loadDialog("CSB/MainCity/Acheron/AcheronLayer.csb", Outside::never);
    afterMerge(*this, {Req::NewDayInfo}, [this] { updateUI(); });
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{.serverStep = "10_1", .myStep = 3, .touchNode = ui_.get("AcherCell3/door"), .myEnd = true}};
    });
}

void AcheronLayer::updateUI() {
    // The numbers of the places, 1 to 3, also name the layout's cells and the door pictures.
    for (const Place place : {stand, lair, strike}) show(place);
}

void AcheronLayer::show(Place place) {
    const Door door = doorOf(place);
    const Ui cell = ui_.part(formatText("AcherCell%d", int(place)));
    cell.button("door", {formatText("IMGUI/MainCityRes/AcheronRes/door%d.png", int(place))},
                [this, place] { enter(place); })
        .setSelectSacle(1);
    // A door that isn't shown has its cover but neither lock nor text. One that is shown but above
    // the player's level names the level it needs, in the bad colour.
    cell.show("cover", !door.open());
    cell.show("lock", door.shown);
    cell.text("text",
              !door.shown   ? ""
              : door.open() ? door.offer
                            : getLanText("TimeComeTip2", door.needLv),
              door.open() ? QualityColor::yellow : Palette::bad);
    // A red tip is held back while the door is shut.
    UIRedTipEx::extend(cell.get("badge"), {}, door.open() && door.red);
    // Double awards are marked on a shown door even below its level; a door that isn't shown gets
    // 0.
    const std::optional<int> doubled = door.shown ? the<UserData>().checkDouble(door.event) : std::nullopt;
    UIRedTipEx::extendDouble(cell.get("double"), {}, doubled.value_or(0));
}

void AcheronLayer::enter(Place place) {
    const Door door = doorOf(place);
    if (!door.shown) return;
    if (!door.open()) return showToast(getLanText("TimeComeTip2", door.needLv));
    // The strike has a request of its own, so its reply needs no note of the place.
    if (place == strike) return void(send(Req::NightStrikeInfo));
    // The stand and the lair share one request, and entered_ tells cbRequest which was meant. It
    // changes only when send reports success.
    if (send(Req::DungeonInfo)) entered_ = place;
}

void AcheronLayer::cbRequest(Request request, const Json&) {
    const auto redraw = [this](Changed) { updateUI(); };
    if (request == Req::NightStrikeInfo) return openNightStrike(*this, [this] { updateUI(); });
    if (entered_ == lair) return void(open<WarcraftComeLayer>(*this).onClose = redraw);
    // The choice comes back after this method has ended, so the callback is tied to this layer.
    // Closing the chosen room redraws the doors.
    open<AcheroDifficulty>(*this, WeakCallback<int>{*this, [this, redraw](int difficulty) {
                                                        open<AcheroCellNode>(*this, difficulty).onClose = redraw;
                                                    }});
}

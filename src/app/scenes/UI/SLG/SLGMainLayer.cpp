/*
 * Connects the buttons over the map with the scene's actions, and keeps the red dots, the stores
 * and the list of events up to date. Each second `showEventTime` takes a fresh copy of the events
 * into `shown_` and fits the rows to it by place. A tap on a row looks its event up there and goes
 * to `showTip`, which picks what can be done about it. Screens opened through `freeze` stop the
 * map's refresh until they close.
 */
#include "app/scenes/UI/SLG/SLGMainLayer.h"

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Social/EmailData.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/MyApp.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/City/CityLeaderNode.h"
#include "app/scenes/UI/PlayerInfo/PlayerInfoLayer.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/SLGMessage.h"
#include "app/scenes/UI/SLG/SLGScene.h"
#include "app/scenes/UI/SLG/SLGUI/ResourceBar.h"

namespace {

constexpr float rowHeight = 40, iconSize = 34;

SLGData& map() {
    return the<SLGData>();
}

std::string iconOf(const EventLine& line) {
    // There is no default, so that a compiler can warn about a new kind. A line of kind `liveIn`
    // shows the picture of the place itself, and `defence` has none.
    switch (line.eventType) {
    case EventLine::Kind::attack: return "IMGUI/SLGRes/attackbg.png";
    case EventLine::Kind::back: return "IMGUI/SLGRes/defbg.png";
    case EventLine::Kind::look: return "IMGUI/SLGRes/findbg.png";
    case EventLine::Kind::marshaling: return "IMGUI/SLGRes/maricon.png";
    case EventLine::Kind::help: return "IMGUI/SLGRes/helpicon.png";
    case EventLine::Kind::liveIn: return MapPictures::getOrePic(line.farCell.building_type, line.farCell.city_fashion);
    case EventLine::Kind::defence: break;
    }
    return {};
}

}  // namespace

void SLGMainLayer::initUI() {
    name = "hud";
    pos = {designSize.width / 2, designSize.height / 2};
    diamonds_.label = &ui_.get<Label>("userDiamond");
    addButton("back", "IMGUI/BattleField/Mission/back.png", [] { leaveScene(); });
    // Must exist before `refreshDiamond` is called below, which updates it too.
    leader_ = &ui_.get("leaderNode").add<CityLeaderNode>();
    leader_->updateUI();
    leader_->onClick = [this] {
        MusicDirector::playUISure();
        freeze(&open<PlayerInfoLayer>(*this, PlayerInfoLayer::Context::SLG));
    };
    ui_.onTap("place", [this] { scene_.openSearch(); });
    ui_.onTap("home", [this] { scene_.goHome(); });
    addButton("find", "IMGUI/SLGRes/findPerson.png", [this] { scene_.findOpponent(); });
    addButton("mail", "IMGUI/MainCityRes/City/leftBtn1.png", [this] { freeze(FromCity::mail(*this)); });
    ui_.keep<ResourceBar>("resources");
    ui_.onTap("btnCoin", [this] { freeze(FromCity::topUp(*this, {})); });

    // The number names both the holder in the layout and its picture, so 4 stands for `btnCity4`
    // and `btnCity4.png`.
    const std::pair<int, void (SLGScene::*)()> bottom[]{{5, &SLGScene::openReinforcements},
                                                        {4, &SLGScene::openRallies},
                                                        {1, &SLGScene::chooseSite},
                                                        {2, &SLGScene::openWall},
                                                        {3, &SLGScene::openOverview}};
    for (const auto& [number, action] : bottom)
        addButton(formatText("btnCity%d", number), formatText("IMGUI/SLGRes/btnCity%d.png", number),
                  [this, action = action] { (scene_.*action)(); });
    ui_.made<StandardButton>("btnCity1").isSwitch = true;
    ui_.keep<SLGMessage>("reports");
    // The arrows of all rows hang under this one node, so they sway together: 8 points to the
    // right and back.
    ui_.get("arrows").run(forever(seq(moveBy(0.5, {8, 0}), moveBy(0.3, {-8, 0}))));

    the<MyApp>().UserInfo.listen(*this, [this] { refreshDiamond(); });
    // Fills the labels at once instead of waiting for the first change or the next second.
    refreshDiamond();
    update();
}

void SLGMainLayer::addButton(std::string_view holder, std::string_view picture, Callback<> onClick) {
    ui_.button(holder, {.picture = std::string(picture)}, std::move(onClick));
}

// The corners follow a flat or a tall window.
void SLGMainLayer::fit(Size visibleSize) {
    // This node is centred on the design, so each edge takes half of the difference: a window 100
    // taller moves the top up by 50 and the bottom down by 50. A flatter one draws both in.
    const float above = (visibleSize.height - designSize.height) / 2;
    ui_.get("top").pos.y = designSize.height + above;
    ui_.get("bottom").pos.y = -above;
}

void SLGMainLayer::update() {
    setRedTip();
    showEventTime();
}

void SLGMainLayer::showWorldPos(MapCell middle) {
    ui_.text("showx", formatText("x = %d", middle.x));
    ui_.text("showy", formatText("y = %d", middle.y));
    // The time of the way from the player's own city to the middle of the window.
    ui_.text("timeShow", ComFunc::getHourMinSec(map().sPosBySPosTime(map().getMySPos(), middle)).text());
}

void SLGMainLayer::refreshDiamond() {
    diamonds_.countTo(user().coin_);
    leader_->updateUI();
}

void SLGMainLayer::freeze(CLayerBase* screen) {
    // An opener may give back nothing. The refresh must go on then, for no screen would be there
    // to start it again.
    if (!screen) return;
    map().refresh.setNoReq(true);
    // Takes the place of any handler the screen had, so callers shouldn't set their own. It holds
    // `this`, so the layer has to outlive the screen.
    screen->onClose = [this](Changed) {
        map().refresh.setNoReq(false);
        // What was done on that screen may have changed the dots, so they are set without waiting
        // for the next second.
        setRedTip();
    };
}

void SLGMainLayer::setRedTip() {
    const std::pair<const char*, bool> tips[]{{"mail", the<EmailData>().getRedTip()},
                                              {"btnCity2", map().getSLGRed()},
                                              {"btnCity4", map().getMarshalRed()},
                                              {"btnCity5", map().getHelpRed()}};
    for (const auto& [button, red] : tips) UIRedTipEx::extend(ui_.get(button), {34, 34}, red);
}

// ---- What is on its way ----

void SLGMainLayer::showEventTime() {
    shown_ = map().getBtnEvent();
    // Rows are only ever added, and each gets its arrow in the same turn. That keeps child `i` of
    // "arrows" beside `rows_[i]`, as long as nothing else is put under that node. The third row
    // lies at -80.
    while (rows_.size() < shown_.size()) {
        const size_t i = rows_.size();
        Node& row = ui_.get("events").add<Node>();
        row.pos.y = -rowHeight * float(i);
        ui_.get("arrows").add<Sprite>("IMGUI/SLGRes/arrowTip.png").pos.y = row.pos.y;
        rows_.push_back(Ui::load(row, "CSB/SLG/EventRow.csb"));
        rows_.back().onTap("touch", [this, i] {
            // The row holds its place and not its event, as another one may have moved up since.
            // The event is copied because the next update replaces `shown_`, while `showTip` works
            // on a reference.
            if (i < shown_.size()) showTip(EventLine(shown_[i]));
        });
    }
    for (size_t i = 0; i < rows_.size(); ++i) {
        const Ui& row = rows_[i];
        // Spare rows stay for later and are hidden together with their arrows.
        row.root().visible = ui_.get("arrows").children()[i]->visible = i < shown_.size();
        if (i >= shown_.size()) continue;
        row.picture("icon", iconOf(shown_[i]));
        const Size icon = row.get("icon").size;
        // The longer side becomes 34 points: a picture of 68 by 51 is scaled by 0.5. Without a
        // height, as when there is no picture, the scale stays 1 and nothing is divided by zero.
        row.get("icon").setScale(icon.height > 0 ? iconSize / std::max(icon.width, icon.height) : 1);
        row.text("time", ComFunc::getHourMinSec(shown_[i].endTime - the<ServerClock>().getTimeStamp()).text());
    }
}

void SLGMainLayer::showTip(const EventLine& line) {
    // Four kinds do nothing on a tap while the far cell is unknown, since their texts or actions
    // build on it; `marshaling` and `help` go ahead without asking.
    const bool isKnown = line.farCell.isKnown();
    switch (line.eventType) {
    case EventLine::Kind::attack:
    case EventLine::Kind::back:
        if (isKnown) MapActions::speedUp(*this, line);
        break;
    case EventLine::Kind::liveIn:
        if (isKnown) MapActions::withdraw(*this, line, getLanText("SLGEightTop1", MapActions::nameOf(line.farCell)));
        break;
    case EventLine::Kind::look:
        if (isKnown)
            open<TipNode>(*this,
                          TipNode::Params{.mytype = TipNode::typeOne,
                                          .myContent = getLanText("SLGEightTop2", MapActions::nameOf(line.farCell)),
                                          .btnTextOne = getLanText("T_sure")});
        break;
    case EventLine::Kind::marshaling: MapActions::showOnMap(line); break;
    case EventLine::Kind::help: MapActions::withdraw(*this, line, getLanText("SLGEleveTip6")); break;
    case EventLine::Kind::defence: break;
    }
}

/*
 * Moves a window over the map and draws the cells that the store knows in it. Dragging only shifts
 * `field_` as a whole; once the finger lets go, `doRequireMapInfo` lays the field out anew, takes
 * the window's cells into `requestData_`, draws what is already known and asks for the rest.
 * Replies lead back to `showCity`, which reads the store again. A tap on a cell goes through
 * `touchCell`, which leaves the map, moves the city or opens a message, often only after the
 * holder's details have come.
 */
#include "app/scenes/UI/SLG/SLGLayer.h"

#include <cmath>

#include "app/Common/Prompts/GetWayNode.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/MapFeatures.h"
#include "app/scenes/UI/SLG/SLGEventLineLayer.h"
#include "app/scenes/UI/SLG/SLGMap.h"
#include "app/scenes/UI/SLG/SLGMapCityNode.h"
#include "engine/scene/Input.h"

namespace {

constexpr int groundZ = -2, piecesZ = -1, middleZ = 1000, linesZ = 2000;  // cells lie about the middle one
constexpr float tapTravel = 10;

SLGData& map() {
    return the<SLGData>();
}

Json keysOf(const std::vector<MapCell>& cells) {
    // The player's own cell goes along even when it is out of sight, and is left out below so that
    // it isn't sent twice. An empty list thus asks for that cell alone.
    std::vector<Json> keys{map().getMySPos().key()};
    for (const MapCell cell : cells)
        if (cell != map().getMySPos()) keys.push_back(cell.key());
    return Json::array(keys);
}

}  // namespace

void SLGLayer::init() {
    name = "map";
    size = designSize;
    touch = TouchMode::follows;
    ground_ = &add<Sprite>("IMGUI/SLGRes/myBg.jpg");
    ground_->repeats = true;
    ground_->anchor = {};
    ground_->z = groundZ;
    field_ = &add<Node>();
    armyLines_ = &field_->add<SLGEventLineLayer>([this](MapCell cell) { return toField(MapView::placeOf(cell)); });
    armyLines_->z = linesZ;
    setHeight(designSize.height);
    // A refusal brings no cells, though somebody may have been quicker there.
    whenOutdated(*this, [this] {
        // Empty until the window has been asked for once; before that there is nothing to renew.
        if (!requestData_.empty()) doRequireMapInfo();
    });
    afterMerge(*this, {Req::SlgWithdraw}, [this] { showCity(); });  // also from the list of marches
}

void SLGLayer::setHeight(float ofWindow) {
    view_.height = ofWindow;
    // The window grows evenly both ways: one 160 points taller than the design begins 80 below it.
    // This must be set before `layGround`, since `moved` reads the ground's place to find the
    // map's corner.
    ground_->pos.y = (designSize.height - ofWindow) / 2;
    layGround();
    if (!requestData_.empty()) doRequireMapInfo();
}

void SLGLayer::update() {
    armyLines_->updateUI();
    map().refresh.doReqNum();
    if (map().refresh.getCanReq() && map().getMySPos().isOnMap())
        map().sendRequest(*this, Req::SlgSlgInfo, {{"target_pos", keysOf({})}});
}

// ---- Moving ----

Point SLGLayer::toField(MapView::Place place) const {
    // Subtracted before the cast to float, so that large places on the map lose no precision.
    return {float(place.x - anchor_.x), float(place.y - anchor_.y)};
}

void SLGLayer::goToPosBysPos(MapCell cell) {
    if (!view_.goTo(cell)) return;
    moved();
    doRequireMapInfo();
}

bool SLGLayer::touchBegan(const Touch&) {
    drags_ = false;
    rest_ = {};
    return true;
}

void SLGLayer::touchMoved(const Touch& finger) {
    if (!drags_) {
        // Up to this distance the touch may still be a tap on a cell. The way before it isn't made
        // up for: the map follows from this move on.
        if (finger.travel().length() <= tapTravel) return;
        drags_ = true;
        the<Input>().claimTouch(*this);
    }
    // Whole points, so that pictures keep sharp; the rest is carried on.
    rest_ = rest_ + MapView::Place{finger.delta().x, finger.delta().y};
    // Two moves of 0.6 give a step of 0 and then of 1, with 0.2 left over. The view goes against
    // the finger, hence the minus below.
    const MapView::Place step{std::trunc(rest_.x), std::trunc(rest_.y)};
    rest_ = rest_ - step;
    if (!view_.moveBy(MapView::Place{} - step)) return;
    touchMove_ = true;
    moved();
}

void SLGLayer::touchEnded(const Touch&) {
    // Asks once per drag, at its end, and not at all if the map never moved.
    if (std::exchange(touchMove_, false)) doRequireMapInfo();
}

void SLGLayer::moved() {
    field_->pos = view_.onScreen(anchor_);
    const Size tile = ground_->picture().size();
    // A picture without a size would make `fmod` divide by zero.
    if (tile.width > 0 && tile.height > 0) {
        const MapView::Place corner = view_.under(ground_->pos);
        // The ground's picture repeats, so only the offset within one tile matters: with a tile
        // 256 wide, a corner at 1000 gives 232.
        const double x = std::fmod(corner.x, tile.width), y = std::fmod(corner.y + view_.height, tile.height);
        ground_->setRegion({{float(x), float(-y)}, {designSize.width, float(view_.height)}});
    }
    tellMiddle();
}

// The field is laid out anew about the window, so that places on it are small numbers.
void SLGLayer::layGround() {
    // A new anchor makes every earlier result of `toField` stale. The pieces are laid again here;
    // cities and marches need `showCity` and `updateUI` afterwards, as in `doRequireMapInfo`.
    anchor_ = view_.under({});
    moved();
    size_t used = 0;
    for (const SLGMap::Spot& spot : SLGMap::spotsAbout(view_.middle(), view_.height)) {
        // Pieces are kept and used again; the list grows to the largest number needed, and the
        // spare ones are hidden below.
        if (used == pieces_.size()) pieces_.push_back(&field_->add<SLGMap>());
        SLGMap& piece = *pieces_[used++];
        piece.z = piecesZ;
        piece.pos = toField(spot.middle);
        piece.show(spot);
    }
    for (size_t i = 0; i < pieces_.size(); ++i) pieces_[i]->visible = i < used;
}

void SLGLayer::doRequireMapInfo() {
    // Goes first, as the cities and marches below are placed by the new anchor, and the cities are
    // ordered about the new middle.
    layGround();
    requestData_ = view_.cells();
    showCity();
    armyLines_->updateUI();
    map().sendRequest(*this, Req::SlgBlockInfo, {{"target_pos", keysOf(requestData_)}});
}

void SLGLayer::tellMiddle() {
    const MapCell middle = MapView::cellAt(view_.middle());
    if (std::exchange(middle_, middle) != middle) onMiddle(middle);
}

// ---- Cells ----

void SLGLayer::showCity() {
    const int nearest = middle_.x - middle_.y;
    size_t used = 0;
    for (const MapCell cell : requestData_) {
        const MapPlace* place = map().getMapPosInfo(cell);
        if (!place) continue;
        if (used == cityArray_.size())
            cityArray_.push_back(&field_->add<SLGMapCityNode>([this](MapCell touched) { touchCell(touched); }));
        SLGMapCityNode& node = *cityArray_[used++];
        node.pos = toField(MapView::placeOf(cell));
        // With the middle at (10, 4), `nearest` is 6, and the cell (12, 3) gets 1000 + 9 - 6 =
        // 1003. Counting from the middle keeps the cells near 1000, above the ground's pieces and
        // below the marches.
        node.z = middleZ + cell.x - cell.y - nearest;  // what lies lower on the screen stands in front
        node.updateUI(*place);
    }
    for (size_t i = used; i < cityArray_.size(); ++i) cityArray_[i]->visible = false;
}

bool SLGLayer::showsSite() const {
    return std::ranges::any_of(requestData_, [](MapCell cell) {
        const MapPlace* place = map().getMapPosInfo(cell);
        return place && map().canMoveCategory(*place);
    });
}

void SLGLayer::openArrived() {
    // Cleared before it opens, so it opens once; a cell that the store doesn't know yet goes on
    // waiting for a later reply.
    if (map().getMapPosInfo(opens_)) openCell(std::exchange(opens_, {}));
}

void SLGLayer::openCell(MapCell cell) {
    const MapPlace* place = map().getMapPosInfo(cell);
    if (place && (place->isCity() || place->isMonster() || MapRules::isOre(place->building_type))) touchCell(cell);
}

void SLGLayer::touchCell(MapCell cell) {
    const MapPlace* place = map().getMapPosInfo(cell);
    if (!place) return;
    if (cell == map().getMySPos()) return void(leaveScene());
    // Asked before the kind of place matters, so while a site is chosen a tap on a fitting cell
    // moves the city, whatever lies there.
    if (map().canMoveCategory(*place)) return moveCityTo(*place);
    if (place->isMonster() && !mayHunt(*place)) return;
    const std::string holder = place->holder();
    // A later touch overwrites this, and `cbRequest` drops a reply about any other holder.
    asked_ = {holder, cell};
    if (holder.size() <= 1) return showCityMessage(cell, {});
    map().sendRequest(*this, Req::MainUserDetailMessage, {{"other_uid", holder}});
}

bool SLGLayer::mayHunt(const MapPlace& monster) {
    if (!map().getMarshalState(monster).may) {
        showToast(getLanText("SLGSMTip5"));
        return false;
    }
    // A monster out of range is still let through if it carries a rally flag.
    if (!map().isMonOutRang(monster) || map().getIsShowMarshalFlag(monster) != SLGData::Flag::none) return true;
    showToast(getLanText("SLGQuone1", ComFunc::getHourMinSec(map().settings().mon_attack_range).text()));
    return false;
}

void SLGLayer::moveCityTo(const MapPlace& place) {
    constexpr auto action = MapActions::WithCity::chooseSite;
    const std::string item = MapActions::itemFor(action);
    if (map().getCardStateNum() > 0) return showToast(getLanText("SLGSixTop4"));
    if (!MapActions::isFree(action) && ComFunc::getNumById(item) == 0) return GetWayNode::jumpForSLG(item);
    open<TipNode>(*this,
                  TipNode::okCancel(MapActions::priced("SLGFiveTop6", action), [this, target = place.cell.key()] {
                      if (!isSending(Req::SlgMigrate)) map().sendRequest(*this, Req::SlgMigrate, {{"target", target}});
                  }));
}

void SLGLayer::showCityMessage(MapCell cell, const Json& holder) {
    // Looked up again, as the cell may have changed while its holder was asked for.
    const MapPlace* place = map().getMapPosInfo(cell);
    if (!place) return;
    removeNode();
    // These messages aren't kept in `message_`: they don't hold the refresh, and `removeNode`
    // doesn't close them.
    if (!place->isCity() && !place->isMonster()) {
        FromMap::ore(*this, *place, holder);
        return;
    }
    CLayerBase* message = place->isCity() ? FromMap::city(*this, *place, holder) : FromMap::monster(*this, *place);
    if (!message) return;
    message_ = message;
    map().refresh.setReqNum(MapRefresh::held);
    message->onClose = [](Changed) { map().refresh.setReqNum(-1); };
}

void SLGLayer::removeNode() {
    if (message_) message_->deleteMe();
}

void SLGLayer::cbRequest(Request request, const Json& reply) {
    switch (request) {
    case Req::SlgMigrate:
        showToast(getLanText("SLGTenTop3"));
        map().moveCityState = false;
        showCity();
        onMiddle(middle_);
        break;
    case Req::SlgBlockInfo:
    case Req::SlgSlgInfo:
        showCity();
        onMiddle(middle_);  // the way there may be another one now
        openArrived();
        break;
    case Req::MainUserDetailMessage:
        if (sent()["other_uid"].toText() == asked_.first) showCityMessage(std::exchange(asked_, {}).second, reply);
        break;
    default: break;
    }
}

void SLGLayer::cbRefused(Request request) {
    // Only a refused window gives up the waiting cell; after other refusals it stays for the next
    // reply.
    if (request == Req::SlgBlockInfo) opens_ = {};
}

/*
 * Builds the city's buttons and map from one table of entries and sends every tap through the same
 * path: sound, lock, then either the action at once or a request whose reply starts it. Screens
 * opened through `watch` report their closing, and the city then refreshes what they may have
 * changed. The doors tie table rows to their controls; bar buttons stay, while building doors are
 * replaced with the map. A tap that leads nowhere also ends the pending jump.
 */
#include "app/scenes/UI/MainCity/City/City.h"

#include "app/Common/Buttons/ArmatureBtn.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Host/Host.h"
#include "app/MyApp.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Session.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/Award/TimeAwardLayer.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/City/CityLeaderNode.h"
#include "app/scenes/UI/MainCity/City/CityMap.h"
#include "app/scenes/UI/Notice/NoticeLayer.h"
#include "app/scenes/UI/PlayerInfo/PlayerInfoLayer.h"
#include "engine/figure/Particles.h"
#include "engine/scene/TouchOrder.h"

namespace {

// Held weakly, so the record does not keep the city alive and a lookup after its end gives null.
struct CityOfSession {
    Weak<City> city;
};

bool isEnglishEdition() {
    const std::string& edition = the<MyApp>().MYPlatform;
    return edition == "ios_en" || edition == "android_en" || edition == "android_weben";
}

std::string serverId() {
    return std::to_string(Json(user().areaid_).toInt());
}

}  // namespace

City* ComFunc::getCity() {
    const auto* known = theIfAny<CityOfSession>();
    return known ? known->city.get() : nullptr;
}

void City::init() {
    // Registered before anything is built, so that code called during the setup can already find
    // the city.
    renew<CityOfSession>().city = *this;
    ui_ = Ui::load(*this, "CSB/MainCity/City/CityUi.csb");
    gold_.label = &ui_.get<Label>("userGold");
    diamonds_.label = &ui_.get<Label>("userDiamond");
    cityLeaderNode = &ui_.get("leaderNode").add<CityLeaderNode>();
    cityLeaderNode->onClick = [this] {
        MusicDirector::playUISure();
        watch(&open<PlayerInfoLayer>(*this), figures);
    };
    // Only rows with a picture become buttons here; buildings get their doors from the map.
    for (const Entry& entry : entries())
        if (!entry.picture.empty()) doors_.push_back(addButton(entry));
    ui_.get("timeAward").add<TimeAwardLayer>().onClaimed = [this] { setRedTip(); };
    chatBtn_ = FromCity::addChat(*this, ui_.get("chat"));

    Control& fight = *button("btnFight");
    auto& halo = fight.add<Particles>("Particle/skillpist.plist");
    halo.setScale(1.3f);
    halo.z = -1;
    fightNewFlag = &fight.add<ArmatureBtn>("Img/UiSpine/New/New.ExportJson", "New");
    fightNewFlag->name = "fightNewFlag";
    fightNewFlag->touch = TouchMode::off;
    fightNewFlag->pos = {-76, 50};
    NewbieDialog::newBieBtn(NewbieDialog::Parked::btnFight) = fight;
    NewbieDialog::newBieBtn(NewbieDialog::Parked::cbtnFight) = fight;

    // Comes after the buttons are made, because it refreshes tips and locks at its end. The first
    // call always builds a map, as no theme is recorded yet.
    changeCityMap();
    submitExtendInfo();
    every(1, [this] { update(); });
    every(1, NewbieDialog::showTheWayBack);
    afterMerge(*this, {Req::NewDayInfo}, [this] { setRedTip(); });
    NewbieDialog::setStepStep();
    visible = !user().newbie_ || NewbieDialog::getServerStep() != 1;
}

// The holder depends on the place: the bottom and left bars have one each, both right-hand places
// share "activity", and a top button has a holder of its own name, except for the fight button.
City::Door City::addButton(const Entry& entry) {
    Node& holder = ui_.get(entry.place == Place::bottom ? "lBtn1"
                           : entry.place == Place::left ? "leftBar"
                           : entry.place != Place::top  ? "activity"
                           : entry.tag == TagFightBtn   ? "fightBtn"
                                                        : entry.name);
    Door door{&entry};
    if (entry.picture.ends_with(".png")) {
        auto& button = holder.add<QVButton>(entry.picture, entry.picture);
        if (entry.place == Place::top) button.zoomRectByType(QVButton::ZoomType::bar);
        door = {&entry, &button, &button.btnSp()};
    } else {
        // An animated button gets a fixed touch size, and an empty node of the same size serves as
        // the face that carries its marks.
        const Size area = entry.tag == TagFightBtn ? Size{140, 140} : Size{100, 100};
        auto& button = holder.add<ArmatureBtn>(entry.picture, Path(entry.picture).stem().string(),
                                               ArmatureBtn::TouchBox{area, true});
        door = {&entry, &button, &button.add<Node>()};
        door.face->size = area;
        door.face->anchor = {0.5, 0.5};
    }
    door.control->name = entry.name;
    // Door and callback both refer to the entry itself, so the table must stay in place for as
    // long as the buttons live.
    door.control->onClick = [this, &entry] { tap({entry.place}, entry.tag); };
    return door;
}

// Does nothing while the fashion is unchanged. Otherwise the old map goes first, and its doors
// must be dropped before anything looks through `doors_`, since they point at buildings that went
// with it.
void City::changeCityMap() {
    if (mainThemeId == user().city_fashion_) return;
    mainThemeId = user().city_fashion_;
    if (cityMap_) cityMap_->remove();
    cityMap_ = &add<CityMap>(*mainThemeId, [this](int building) { cbCityMap(building); });
    cityMap_->z = -1;

    std::erase_if(doors_, [](const Door& door) { return door.entry->place == Place::building; });
    for (const Entry& entry : entries()) {
        BuildBtn* building = entry.place == Place::building ? cityMap_->building(entry.tag) : nullptr;
        // A map need not have every building of the table; a row without one gets no door, and
        // `button` then finds nothing under its name.
        if (!building) continue;
        building->name = entry.name;
        doors_.push_back({&entry, building, &building->nameSp()});
    }
    // Before the city is on stage the figures are left to `onEnter`, which creates them too.
    if (running()) cityMap_->createHero();
    update();
    setRedTip();
    setLittleLock();
}

Control* City::button(std::string_view field) const {
    const auto door = std::ranges::find(doors_, field, [](const Door& one) { return one.entry->name; });
    return door == doors_.end() ? nullptr : door->control;
}

void City::onEnter() {
    the<TeamHttpComm>().doRequestBroadcast(true);
    the<MyApp>().UserInfo.listen(*this, [this] { refreshInfo(); });
    refreshInfo();
    update();
    fightNewFlag->visible = the<DungeonData>().hasNewRoom();
    myNewBie();
    the<JumpFunc>().removeClearCityFunc();
    cityMap_->createHero();
}

void City::onExit() {
    the<MyApp>().UserInfo.forget(*this);
}

// The step is recorded even if it has nothing to show, so each change is handled once. The old
// button goes before the checks, and a step without help or outside this edition leaves the place
// empty.
void City::willopen() {
    const int step = user().next_guide_step_;
    if (std::exchange(date, step) == step) return;
    if (willopenBtn) willopenBtn->remove();
    const Json help = the<DICT>().serverguidHelpConfig[std::to_string(date)];
    if (!help.exists() || !ComFunc::isInEdition(Feature(date))) return;
    const std::string picture = "IMGUI/Newbie/" + help["show_pic"].toText() + ".png";
    willopenBtn = ui_.get("willopen").add<QVButton>(picture, picture);
    willopenBtn->name = "willopenBtn";
    willopenBtn->onClick = [this] { menuCallback(TagWillOpen); };
    auto& caption = willopenBtn->add<Sprite>("IMGUI/Newbie/jjkq.png");
    caption.setScale(0.6f);
    caption.pos.y = -42;
}

void City::setNotice() {
    if (user().newbie_ || NewbieDialog::getOpenStep() != NewbieDialog::noGuide) return;
    watch(&open<NoticeLayer>(*this, NoticeLayer::Pictures::afterwards));
}

// The two optional answers overwrite the stored values only when the report contains them.
void City::submitExtendInfo() {
    if (!isEnglishEdition()) return;
    Host::submitRole(user().uid_, serverId(), *this, [](const Host::RoleReport& report) {
        UserData& data = the<UserData>();
        data.setFBActionCount(report.fbActionCount);
        data.setShowMorePayment(report.showMorePayment);
        if (report.fbShow) data.setFBShow(*report.fbShow);
        if (report.fiveStarShow) data.setFiveStarShow(*report.fiveStarShow);
    });
}

void City::showFBAction() const {
    the<UserData>().setFBActionCount(0);
    if (isEnglishEdition()) Host::showFBAction(user().uid_, serverId());
}

// Tags are unique only within their places: the left and right bars both count from 10000, so each
// entry point names the places it means.
void City::menuCallback(int tag) {
    tap({Place::top, Place::bottom}, tag);
}

void City::cbLeftBtn(int tag) {
    tap({Place::left}, tag);
}

void City::cbRightBtn(int tag) {
    tap({Place::right, Place::rightColumn}, tag);
}

void City::cbCityMap(int building, bool onTreasureTab) {
    tap({Place::building}, building, onTreasureTab);
}

// The sound plays even if the entry turns out to be locked. A locked entry is asked aloud, so that
// it can tell the player why, and the pending jump is dropped. An entry that asks first gets its
// action from `cbRequest`, with the reply as its argument.
void City::tap(std::initializer_list<Place> places, int tag, const Json& argument) {
    for (const Entry& entry : entries()) {
        if (entry.tag != tag || std::ranges::count(places, entry.place) == 0) continue;
        if (!entry.sound.empty()) MusicDirector::playUIEffect(entry.sound);
        if (entry.unlocked && !entry.unlocked(Quiet::no)) return jumpEnded();
        if (!entry.asks) return entry.action(*this, argument);
        send(*entry.asks);
    }
}

// Clears the goal and leaves a mark that the jump led nowhere, so that a later screen does not act
// on a stale goal.
void City::jumpEnded() {
    the<JumpFunc>().KindDoGo.clear();
    the<JumpFunc>().ledNowhere = true;
}

// A reply that comes late must not push a scene over the one that the player has gone on to.
void City::cbRequest(Request request, const Json& reply) {
    if (!running()) return jumpEnded();
    for (const Entry& entry : entries())
        if (entry.asks == request) entry.action(*this, reply);
}

// Takes null for a screen that did not open, ends the jump then, and hands the null on for the
// caller to test. It sets the screen's `onClose`, so a handler put there earlier is replaced.
CLayerBase* City::watch(CLayerBase* screen, int after) {
    screen ? void(screen->onClose = [this, after](Changed) { screenClosed(after); }) : jumpEnded();
    return screen;
}

// The flags combine: figures and walkers together make 6 and refresh both. With the guide flag the
// guide takes over after `update`, and the panel, tips and locks are not refreshed here.
void City::screenClosed(int after) {
    if (after & figures) cityMap_->createHero();
    if (after & walkers) cityMap_->refreshMoveGuy();
    update();
    if (after & guide) return myNewBie();
    cityLeaderNode->updateUI();
    setRedTip();
    setLittleLock();
}

// The timer hangs on a node inside the screen and so ends with it. Each second it waits while the
// event runs or no way out exists, then taps the centre of that control if it can be reached; a
// covered one is tried again a second later. Once the screen is closing, the callback holds the
// input lock for half a second.
void City::watchEvent(CLayerBase* screen, std::function<bool()> runs) {
    if (!watch(screen)) return;
    // By its own way out, as soon as a finger could take it: not while a result or a question lies over it.
    screen->add<Node>().every(1, [this, screen, runs] {
        const Node* wayOut = screen->wayOut();
        if (runs() || !wayOut) return;
        tapIfReachable(*wayOut, wayOut->parent()->toWorld(wayOut->wholeBox().center()));
        // He may still be tapping there, and means no building.
        if (screen->closing()) after(0.5, [hold = the<Director>().running().inputLock.hold()] {});
    });
}

/*
 * Shows the trial of the gods and the bonuses of the barracks on one screen. `updateUI` draws the
 * bonuses and the drifting lights, while `refreshData` draws the floor, its awards and the two
 * buttons from `TempleData`. Opening sends `GodDungeonInfo`; each accepted reply goes through
 * `refreshData`, after which a sweep opens its result and any other reply may offer the tutorial.
 * The visible `trial` node serves as the sign that there is something to refresh.
 */
#include "app/scenes/UI/MainCity/GaCha/GaChaLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Temple/GachaData.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Openers/GodTrial.h"
#include "app/scenes/Newbie/GuideRecovery.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/GaCha/GachaFight.h"
#include "app/scenes/UI/MainCity/GaCha/GachaSaoDang.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/figure/Figure.h"
#include "rules/battles/GodTrial.h"

namespace {

float between(int a, int b) {
    return float(the<Random>().between(a, b));
}

// A god's light, which drifts across the screen and flares under a finger.
class AnLightBtn final : public TapControl {
public:
    explicit AnLightBtn(int type)
        : TapControl({.wakeSeconds = 0.1, .travel = 10, .touch = TouchMode::shares}), type_(std::to_string(type)) {}

private:
    void init() override {
        TapControl::init();
        figure_ = &add<Figure>("Img/UiSpine/Tep/Tep.ExportJson");
        figure_->play(type_ + "idle");
        // Runs after the flare as well as after the idle animation, so the light falls back to
        // idling once a press has played out.
        figure_->onComplete = [this](const std::string&) { figure_->play(type_ + "idle"); };

        pos = {300 + between(0, 800), 150 + between(1, 100)};
        // Lights lower on the screen are drawn in front and larger. At y = 200 the order is 800
        // and the scale 1.68 - 0.8 = 0.88.
        z = 1000 - int(pos.y);
        setScale(1.68f - pos.y / 250);
        // The duration is drawn once and serves all laps, while the new x is drawn after each one.
        // The height stays the same, so order and scale need no update.
        run(forever(seq(moveTo(30 + between(1, 30), {-100, pos.y}), call([this] { pos.x = 1400 + between(0, 800); }))));
    }
    Rect touchArea() const override { return {{-40, -40}, {80, 80}}; }
    void pressChanged() override {
        // Also called on release, which must not play the flare again.
        if (!pressed()) return;
        figure_->play(type_);
        MusicDirector::playUISure();
    }

    std::string type_;
    Figure* figure_ = nullptr;
};

// Counts from 1, also when the data has no `current_lv` yet. A value above `GodTrial::floors`
// means that all floors are beaten.
int floorToFight() {
    return int(the<TempleData>().getGodData()["current_lv"].toInt(1));
}

}  // namespace

CLayerBase& openGodTrial(Mortal& opener) {
    return open<GaChaLayer>(opener);
}

void GaChaLayer::initUI() {
    loadCsbFile("CSB/MainCity/GaCha/GaChaLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));
    ui_.button("closeBtnNode", {"IMGUI/Common/back.png"}, [this] { dismiss(); });
    leavesBy(ui_.get("closeBtnNode"));
    ui_.button("helpNode", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("barrack"); });
    send(Req::GodDungeonInfo);
    afterMerge(*this, {Req::NewDayInfo}, [this] {
        // `refreshData` shows this node, so a new day triggers no drawing while it is still
        // hidden. `onEnter` uses the same check.
        if (ui_.get("trial").visible) refreshData();
    });
}

void GaChaLayer::onEnter() {
    CLayerBase::onEnter();
    if (!ui_.get("trial").visible) return;
    updateUI();  // back from a battle
    refreshData();
}

void GaChaLayer::updateUI() {
    const GachaModule& barracks = the<GachaData>().getGachaInfo();
    const auto plus = [this](const std::string& label, double amount) { ui_.text(label, "+" + Json(amount).toText()); };
    plus("hpAdd", barracks.hp_add_);
    plus("attackAdd", barracks.attack_add_);
    plus("defenceAdd", barracks.defence_add_);
    plus("mdefenceAdd", barracks.mdefence_add_);
    for (int type = 1; type <= GachaModule::allcasern; ++type)
        plus("weaponAdd" + std::to_string(type), barracks.weaponaddnum(type));

    const auto next = GachaData::getWiilSp(barracks.nowcasern_, barracks.stage_, barracks.lv_);
    // Stores the new name and takes out the previous one. On the first call that is empty, so a
    // change is noticed only between two calls on the same screen.
    const std::string passed = std::exchange(milestone_, next ? next->name : "");
    const std::string toldKey = the<UserData>().getUserInfo().uid_ + "fn_name";
    // Told once per player: the uid is part of the key, so several accounts on one device each get
    // the toast. Reaching the last milestone, when there is no next one, is not announced.
    if (next && !passed.empty() && passed != milestone_ && !the<Settings>().getBool(toldKey)) {
        the<Settings>().set(toldKey, true);
        showToast(passed + getLanText("GaChaLayerTip3"));
    }
    createLight(next ? next->casern : 0);
}

void GaChaLayer::createLight(int milestone) {
    const int gods = the<TempleData>().getTempleNum();
    Node& lights = ui_.get("lights");
    // An unchanged number keeps the lights as they are, so they drift on instead of starting over.
    if (std::ssize(lights.drawOrder()) == gods + milestone) return;
    lights.removeChildren();
    // One light per god, then as many of the next type as `milestone` says. With 3 gods and a
    // milestone of 2 the types are 1, 2, 3, 3, 3; the type of the extra ones stops at 7.
    for (int i = 1; i <= gods + milestone; ++i) lights.add<AnLightBtn>(i <= gods ? i : std::min(milestone + 1, 7));
}

void GaChaLayer::refreshData() {
    const TempleData& temple = the<TempleData>();
    const Json room = temple.getRoomInfo();
    const std::string god = temple.getGodData()["current_god"].toText();
    const bool finished = floorToFight() > GodTrial::floors;
    ui_.show("trial");
    showFloors(god, floorToFight());

    // Emptied first, because this method runs after every reply and would otherwise pile up icons.
    ui_.get("awards").removeChildren();
    for (ComStuffHead* icon :
         ComFunc::showItem(ui_.get("awards"), ComFunc::TidyAwardData(room["pass_award"], AwardOrder::bestFirst), 23))
        icon->showNum().setNumScale(10.f / 7);

    // The look only tells whether a sweep is possible. The button keeps its handler in the other
    // states, and `sweep` answers each of them.
    ui_.button("btnSweep", {anniu(temple.getClearStatus() == ClearStatus::possible ? 1 : 6), getLanText("ShaoDang")},
               [this] { sweep(); });
    ui_.text("sweepTip", getLanText("TempleGacha1", room["can_clear"].toInt()));
    ui_.button("btnFight", {anniu(3), getLanText(finished ? "isKillAll" : "Text_GodWeaponPlaceFloor1")},
               [this] { fight(); });
    // Without a number the tip keeps its former text. For a recommended level of 40 it is marked
    // bad at 39 and white from 40 on.
    if (const Json level = room["recommend_lv"]; level.isNumber())
        ui_.text("fightTip", getLanText("TempleGacha2", level.toInt()),
                 the<UserData>().getUserInfo().lv_ < level.toInt() ? Palette::bad : Color::white);
    ui_.show("fightTip", !finished);
    ui_.show("hint", !finished);
    UIRedTipEx::extend(ui_.get("btnFight"), {88, 26}, the<GachaData>().getFightRed());
    UIRedTipEx::extend(ui_.get("btnSweep"), {88, 26}, the<GachaData>().getClearRed());
}

void GaChaLayer::showFloors(const std::string& god, int floor) {
    const std::string stem = "IMGUI/MainCityRes/HeroTempleRes/" + god;
    ui_.picture("portrait", stem + ".png");
    // After the last victory the floor lies one past the end, so the shown number is capped.
    ui_.text("godName", getLanText("TempleGacha4", the<DICT>().getAllBaseTemple()[god]["name"].toText(),
                                   std::min(floor, GodTrial::floors)));
    Node& row = ui_.get("floors");
    row.removeChildren();
    for (int i = 1; i <= GodTrial::floors; ++i) {
        auto& light = row.add<Sprite>(stem + "_light.png");
        // Spaced 52 apart around the middle between the fifth and sixth light: the first stands at
        // 52 * -4.5 = -234, a tenth at 234.
        light.pos.x = 52 * (float(i) - 5.5f);
        light.setScale(0.7f);
        if (i > floor) light.tint = {100, 100, 100};
        // The row pulses only while the last floor is the current one. Once it is beaten, `floor`
        // is higher and all lights shine steadily.
        if (floor == GodTrial::floors) light.run(forever(seq(fadeTo(0.5, 120), fadeTo(0.5, 255))));
    }
}

void GaChaLayer::sweep() {
    switch (the<TempleData>().getClearStatus()) {
    case ClearStatus::impossible: showToast(getLanText("TempleGacha3")); break;
    case ClearStatus::possible: send(Req::GodClear); break;
    // The day's sweep is over, so the stored award is shown again with `false`; `cbRequest` passes
    // `true` for one just made.
    case ClearStatus::done: open<GachaSaoDang>(*this, the<TempleData>().getGodData()["clear_award"], false); break;
    }
}

void GaChaLayer::fight() {
    if (floorToFight() > GodTrial::floors)
        showToast(getLanText("isKillAll"));
    else
        open<GachaFightChooseLayer>(*this);
}

// Without its first reply the tutorial has nothing to point at here.
void GaChaLayer::cbRefused(Request request) {
    if (request == Req::GodDungeonInfo && NewbieDialog::inTutorial()) NewbieDialog::startStepAnew();
}

void GaChaLayer::cbRequest(Request request, const Json&) {
    refreshData();
    if (request == Req::GodClear) {
        // The return keeps the tutorial from being offered on top of the sweep's result.
        open<GachaSaoDang>(*this, the<TempleData>().getClearAwardData(), true);
        return;
    }
    NewbieDialog::offer(
        *this,
        [this] {
            // The steps are put together when the dialog calls this, so the button is looked up
            // then and not at the time of the offer.
            return GuideSteps{{16, 5, ui_.get("btnFight"), getLanText("CityTipAEx5")}};
        },
        0.3);
}

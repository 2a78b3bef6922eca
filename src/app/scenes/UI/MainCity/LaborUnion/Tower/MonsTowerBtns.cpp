/*
 * Draws the buttons for the tower's rooms and boxes from MonsTowerData. The base class loads the
 * layout and handles touch; a room fills itself in init, while a box stays undrawn until its owner
 * calls updateUI. Repeated calls of that keep the box's countdown going, and the whole box is
 * redrawn only when its state or its content changes.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerBtns.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/ServerClock.h"
#include "engine/figure/Figure.h"

namespace {

constexpr char folder[] = "IMGUI/MainCityRes/LaborUnionRes/MonsTowerRes/";

int64_t secondsTo(int slot) {
    // A slot without an opening time counts as 0, and a time already past gives 0 too: opening at
    // 1000, the result is 60 at 940 and 0 at 1010.
    const int64_t opens = the<MonsTowerData>().getTowerBoxOpenTime(slot).value_or(0);
    return std::max<int64_t>(opens - the<ServerClock>().getTimeStamp(), 0);
}

TowerBoxInfo boxIn(int slot) {
    const MonsTowerData& store = the<MonsTowerData>();
    // Slot 0 has no lookup by box_id; its name and picture are put together here.
    if (slot > 0) return MonsTowerData::getTowerBoxInfo(store.getTowerBox(slot).box_id);
    TowerBoxInfo free;
    free.name_ = getLanText("MonsTowerTip32");
    free.img_ = "IMGUI/Stuff/Item/60_boxpic.png";
    return free;
}

}  // namespace

void MonsTowerBtn::init() {
    TapControl::init();
    ui_ = Ui::load(*this, layout_);
}

Rect MonsTowerBtn::touchArea() const {
    const Node& area = ui_.get("ground");
    // The rectangle starts half a size before the ground's position, which is thus its middle.
    return {area.pos - area.size.center(), area.size};
}

void MonsTowerBtn::triggerTouch() {
    MusicDirector::playUISure();
    onClick();
}

void MonsTowerRoomBtn::init() {
    // Comes first because it loads ui_, which the lines below fill.
    MonsTowerBtn::init();
    name = formatText("room%d", room_);
    ui_.picture("door", formatText("%smonsTowerBox%d.png", folder, room_));
    updateUI();
}

void MonsTowerRoomBtn::updateUI() {
    const MonsTowerData::Room* room = the<MonsTowerData>().getTowerMonsDataById(room_);
    // With no data for the room, the button keeps what it showed before.
    if (!room) return;
    ui_.text("title", room->title);
    ui_.text("condition", room_ == 1 ? room->limit : room->desc);
    ui_.get<ProgressBar>("progress").setPercent(100 * room->progress);
    // Progress is a fraction: 0.256 becomes "25.60%".
    ui_.text("percent", formatText("%.2f%%", 100 * room->progress));
    ui_.picture("country", formatText("IMGUI/HeroSys/belongPic%d.png", room->category));
}

void MonsTowerBoxBtn::updateUI() {
    const MonsTowerData& store = the<MonsTowerData>();
    const TowerBoxState state = store.getTowerBoxState(slot_);
    // shown_ is empty before the first call and so differs from any state, which makes the first
    // call draw the box. The box_id is compared as well, since another box may arrive in the same
    // state.
    if (shown_ != state || box_ != store.getTowerBox(slot_).box_id) showBoxWithType(state);
    if (state != TowerBoxState::recharging && state != TowerBoxState::unlocking) return;
    ui_.text("time", ComFunc::getHourMinSec(secondsTo(slot_)).text());
    if (state == TowerBoxState::unlocking) ui_.text("price", MonsTowerData::getCostByTime(secondsTo(slot_)));
}

void MonsTowerBoxBtn::showBoxWithType(TowerBoxState state) {
    using enum TowerBoxState;
    // Done at the first drawing only, or each change of state would start another endless movement
    // on the arrow. The test must precede the assignment to shown_.
    if (!shown_) {
        name = formatText("box%d", slot_);
        ui_.get("arrow").run(forever(seq(moveBy(0.3, {0, -5}), moveBy(0.3, {0, 5}), delay(0.6))));
        ui_.keep<Figure>("clock", "Img/UiSpine/daojishi/daojishi.ExportJson").play("attack");
    }
    shown_ = state;
    box_ = the<MonsTowerData>().getTowerBox(slot_).box_id;
    const TowerBoxInfo box = boxIn(slot_);
    const bool waits = state == recharging || state == unlocking, isLocked = state == locked || state == ready;
    ui_.picture("ground", std::string(folder) + (state == empty      ? "monsTowerBlank.png"
                                                 : state == openable ? "monsTowerYellow.png"
                                                                     : "monsTowerLock.png"));
    ui_.picture("box", state == empty ? "" : box.img_);
    ui_.get("box").opacity = state == recharging ? 150 : 255;
    // The name is left to the states locked, ready and recharging.
    ui_.text("name", state == empty || state == unlocking || state == openable ? "" : box.name_);
    ui_.text("hours", isLocked ? formatText("%d%s", box.unlockHour_, getLanText("hour")) : "");
    ui_.text("lock", state == locked ? getLanText("MonsTowerTip5") : "");
    ui_.show("arrow", state == ready);
    ui_.show("countdown", waits);
    ui_.show("openNow", state == unlocking);
    ui_.show("open", state == openable);
}

// Keeps the city in step with the stores: numbers, bars, red tips, locks and double marks.

#include "app/Common/Icons/LittleLock.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Draws/BarGachaData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/Timers.h"
#include "app/MyApp.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/City/CityLeaderNode.h"
#include "app/scenes/UI/MainCity/City/CityMap.h"
#include "engine/figure/Particles.h"

namespace {

// The rows grow to the left and the columns downwards, so positions are built by subtracting these
// pitches.
constexpr float bottomPitch = 113.5f, leftPitch = 92, rightPitch = 106, columnTop = -146;

// How the events stand: a longer row would reach the leader's panel, and the rest stand beside the column. Few signs of
// the map are behind them so; in the busiest weeks they shrink.
struct EventRow {
    int length;
    float scale;
};
// Both rows are equally long on the screen: 8 × 106 and 10 × 106 × 0.8 are each 848. Changing one
// length calls for a new scale.
constexpr EventRow usualRow{8, 1}, busyRow{10, 0.8f};
constexpr int busyFrom = 12;

// Name plates are low and wide; buttons are round.
bool isPlate(const Node& face) {
    // A face of 120 by 40 is a plate, one of 80 by 80 a button. Exactly twice as wide as high
    // still counts as a button.
    return face.size.width > 2 * face.size.height;
}

void showRedTip(Node& face, bool red) {
    const Point corner{face.size.width, face.size.height};
    // Measured from the upper right corner: (106, 36) on a plate of 120 by 40, (60, 60) on a
    // button of 80 by 80.
    UIRedTipEx::extend(face, corner - (isPlate(face) ? Point{14, 4} : Point{20, 20}), red);
}

void showLock(Node& face, bool locked) {
    ComFunc::showLittleLock(&face, isPlate(face) ? Point{20, 22} : face.size.center() + Point{0, 4}, locked);
}

void showDouble(Node& face, std::span<const std::string_view> events) {
    std::optional<int> kind;
    for (const std::string_view event : events)
        if (!kind) kind = the<UserData>().checkDouble(event);
    UIRedTipEx::extendDouble(face, {face.size.width / 2, face.size.height - 4}, kind.value_or(0));
}

Point eventSlot(int index, int rowLength) {
    if (index < rowLength) return {-rightPitch * float(index), 0};
    // The rest leaves out the place at x 0, where the column stands. With a row of 8, index 7 is
    // at (-742, 0), index 8 at (-106, -106) and index 15 begins the next line at (-106, -212). A
    // row must be longer than 1, or this divides by zero.
    const int rest = index - rowLength, besideColumn = rowLength - 1;
    return {-rightPitch * float(1 + rest % besideColumn), -rightPitch * float(1 + rest / besideColumn)};
}

}  // namespace

void City::update() {
    ComFunc::updateStamTime();
    ComFunc::updateStarTime();
    ComFunc::updateTicketTime();
    refreshStamina();
    for (const auto& [entry, control, face] : doors_) {
        // Visibility is settled first, because the red tip below and `packBars` after the loop
        // both go by it. Doors without `shown` keep the state they have.
        if (entry->shown) control->visible = entry->shown();
        if (entry->redEachSecond && control->visible) showRedTip(*face, entry->isOpen() && entry->redEachSecond());
        if (!entry->doubles.empty()) showDouble(*face, entry->doubles);
    }
    packBars();
    gachaBiDe();
    ShowServerTime();
}

void City::refreshStamina() {
    const int64_t stamina = the<UserData>().getUserInfo().stamina_;
    const int64_t most = the<DICT>().serverMainCfg["max_stamina"].toInt();
    // Stamina may exceed the maximum; the colour changes as soon as it is reached.
    ui_.text("staminaLabel", stamina, stamina >= most ? Color{162, 255, 0} : Color{255, 255, 255});
    ui_.text("staminaMaxLabel", formatText("/%d", most));
}

void City::packBars() {
    // Counted before anything is placed, since the total decides the row length and scale for
    // every event. At 11 the row holds 8 at full size; at 12 it holds 10 at 0.8.
    const auto events = std::ranges::count_if(
        doors_, [](const auto& door) { return door.entry->place == Place::right && door.control->visible; });
    const EventRow& eventRow = events < busyFrom ? usualRow : busyRow;
    ui_.get("activity").setScale(eventRow.scale);
    // Only visible doors advance these counters, so hidden ones leave no gap. The order within a
    // bar is that of `doors_`.
    int bottom = 0, row = 0, column = 0;
    for (const auto& [entry, control, face] : doors_) {
        if (!control->visible) continue;
        if (entry->place == Place::bottom) control->pos.x = bottomPitch * bottom++;
        if (entry->place == Place::right) control->pos = eventSlot(row++, eventRow.length);
        if (entry->place == Place::rightColumn) control->pos.y = columnTop - rightPitch * column++;
        // Left buttons have fixed cells by tag, so a hidden one does leave its gap: cell 1 is at
        // (0, 0), cell 2 at (92, 0) and cell 3 below at (0, -92).
        if (const int cell = entry->tag - TagLeftBtnBase; entry->place == Place::left)
            control->pos = cell <= 2 ? Point{leftPitch * (cell - 1), 0} : Point{0, -leftPitch};
    }
    // With five buttons shown the shift is -454, which is just the distance from the first to the
    // last.
    ui_.get("lBtn1").pos.x = -bottomPitch * (bottom - 1);  // it ends beside the fight button
}

void City::refreshInfo() {
    const UserModule& user = the<UserData>().getUserInfo();
    cityLeaderNode->updateUI();
    refreshStamina();
    gold_.countTo(user.gold_);
    diamonds_.countTo(user.coin_);
    changeCityMap();
}

void City::setRedTip() {
    CityTips::refreshChat();
    // `redEachSecond` stands in where a door has no `red`. A door with neither is left alone, and
    // a locked one shows no tip.
    for (const auto& [entry, control, face] : doors_)
        if (const auto& red = entry->red ? entry->red : entry->redEachSecond)
            showRedTip(*face, entry->isOpen() && red());

    Control& wall = *button("cityWall");
    Node* fire = wall.childByName("fire");
    // Returns if the fire already is as it should be, so burning particles are not restarted. Past
    // this line a fire that exists has to go out, and a missing one has to be lit.
    if (CityTips::wallBurns() == (fire != nullptr)) return;
    if (fire) return fire->remove();
    wall.add<Particles>("Particle/crowyw.plist").name = "fire";
}

void City::setLittleLock() {
    for (const auto& [entry, control, face] : doors_)
        if (entry->unlocked) showLock(*face, !entry->isOpen());
    // The chat button is handled apart from the doors and may be null.
    if (chatBtn_) showLock(*chatBtn_, !ComFunc::checkOpen(Feature::chat, Quiet::yes));
    willopen();
}

void City::gachaBiDe() {
    Control& tavern = *button("tavern");
    Node* marker = tavern.childByName("sureDraw");
    // Made at the first call and found by its name afterwards; later calls only switch its
    // visibility. The two moves cancel out, so it bobs without drifting away.
    if (!marker) {
        marker = &tavern.add<Sprite>("IMGUI/MainCityRes/PrayGodRes/gaBiDe.png");
        marker->name = "sureDraw";
        marker->z = -1;
        marker->pos = {-40, 110};
        marker->run(forever(seq(moveBy(1, {0, 10}), moveBy(0.5, {0, -10}))));
    }
    marker->visible = the<BarGachaData>().getRedBiDeTip();
}

// For developers: on the desktop, against the test server.
void City::ShowServerTime() {
    const MyApp& app = the<MyApp>();
    if (app.pTag != TargetSystem::desktop || app.settings.testInfoUrl.empty() ||
        app.INFOURL != app.settings.testInfoUrl)
        return;
    // The label also tells whether the tap has been bound, which must happen only once.
    if (!serverTimeLabel) {
        serverTimeLabel = &ui_.get<Label>("serverTimeLabel");
        ui_.onTap(
            "serverTime", [this] { serverTimeLabel->visible = !serverTimeLabel->visible; }, Click::silent);
    }
    serverTimeLabel->setText(ComFunc::getDateWithZone("%Y-%m-%d %X"));
}

// A flat window cuts off the content's top and bottom: the bars move in, and shrink so as to leave the map its room.
void City::fit() {
    // Only a negative offset counts as a cut; otherwise the bars stay at the edges in full size.
    const float cut = std::max(0.f, -SCALEOFFSET());
    for (const std::string_view name : {"topLeft", "topRight", "bottomLeft", "bottomRight"}) {
        Node& corner = ui_.get(name);
        corner.pos.y = name.starts_with("top") ? GS_SCREEN_HEIGHT - cut : cut;
        // The cut is taken twice, for top and bottom: a tenth of the height at each end gives a
        // scale of 0.8.
        corner.setScale(1 - 2 * cut / GS_SCREEN_HEIGHT);
    }
}

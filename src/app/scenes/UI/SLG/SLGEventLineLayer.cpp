/*
 * Keeps one strip and one rider for each marching line of the store. An update first marks the
 * known marches as unlisted, then builds, lays and ticks those that still have time left, and last
 * removes those that no line claimed. Laying starts a move that runs on by itself, so it happens
 * only when the ends, the end time or the layout have changed, while the clock and the signs are
 * set at each update.
 */
#include "app/scenes/UI/SLG/SLGEventLineLayer.h"

#include <cmath>
#include <numbers>

#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Network/ServerClock.h"
#include "engine/figure/Figure.h"

namespace {

constexpr int64_t arrivesBefore = 2;  // seconds, which the battle at the goal takes
constexpr float thickness = 32, riderAbove = 10;
constexpr int ridersZ = 1'000'000;

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

// From 0 to 1; all of the way when the times don't tell.
float progressOf(const EventLine& line) {
    // Guards the division below. From 1000 to 1100, at 1025, the result is 1 - 75 / 100 = 0.25;
    // the subtractions are done in whole seconds, before float could round such large times.
    if (line.endTime <= line.startTime) return 1;
    return std::clamp(1 - float(line.endTime - now()) / float(line.endTime - line.startTime), 0.f, 1.f);
}

}  // namespace

void SLGEventLineLayer::updateUI() {
    for (auto& [key, march] : marches_) march.isListed = false;
    for (const EventLine& line : the<SLGData>().getEventLine()) {
        const int64_t left = line.endTime - now();
        // Comes before the skip below, so lines that don't march count too. Either value will do,
        // as an update once a second may step over one of them.
        if (left == 0 || left == 1) the<SLGData>().refresh.setReqNum(1);
        if (!line.marches() || left <= 0) continue;
        March& march = marches_[{line.idx, line.eventType}];
        march.isListed = true;
        if (!march.rider) build(march, line);
        lay(march, line);
        tick(march, line);
    }
    for (auto entry = marches_.begin(); entry != marches_.end();) {
        March& march = entry->second;
        if (!march.isListed) {
            if (march.strip) march.strip->remove();
            if (march.rider) march.rider->remove();
        }
        // `erase` hands back the entry after the erased one, so the loop never steps on from a
        // dead iterator.
        entry = march.isListed ? std::next(entry) : marches_.erase(entry);
    }
}

void SLGEventLineLayer::build(March& march, const EventLine& line) {
    auto& strip = add<Sprite>(getEventLinePic(line.eventType, true));
    // Held at the middle of its left edge, so that `lay` can put it on the start and turn it
    // towards the goal.
    strip.anchor = {0, 0.5f};
    strip.repeats = true;
    march.strip = strip;

    Node& rider = add<Node>();
    const Ui ui = Ui::load(rider, "CSB/SLG/Rider.csb");
    ui.text("name", line.name);
    ui.get("figure").add<Figure>("Img/UiSpine/SLGMarch/SLGMarch.ExportJson");
    ui.get("battle").add<Figure>("Img/UiSpine/InBattle/InBattle.ExportJson").play("InBattle");
    march.rider = rider;
}

void SLGEventLineLayer::lay(March& march, const EventLine& line) {
    const Point start = placeOf_(line.startPt), end = placeOf_(line.endPt);
    // Going on each second would restart the rider's move. `start` is compared as well as the
    // cells, because the same cell lies elsewhere once the field has been laid out anew.
    if (march.endTime == line.endTime && march.start == start && march.from == line.startPt && march.to == line.endPt)
        return;
    march.from = line.startPt;
    march.to = line.endPt;
    march.endTime = line.endTime;
    march.start = start;

    const Point way = end - start;
    march.strip->pos = start;
    march.strip->size = {std::hypot(way.x, way.y), thickness};
    march.strip->rotation = -std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;

    const Point here = start + way * progressOf(line);
    Node& rider = *march.rider;
    rider.stopAllActions();
    // The lower the goal, the further in front: an `end.y` of -300 gives 1'000'300.
    rider.z = ridersZ - int(end.y);
    rider.pos = here + Point{0, riderAbove};
    // With 10 seconds left the rider takes 8, and stands at the goal for the last 2. Below that
    // the time would be negative, so he is put there at once.
    const double seconds = double(line.endTime - now() - arrivesBefore);
    rider.run(moveTo(std::max(seconds, 0.0), end + Point{0, riderAbove}));
    // Relies on `build` having put the `Figure` first under this node; the cast doesn't check it.
    Figure& figure = static_cast<Figure&>(*rider.seek("figure")->children().front());
    figure.play(end.y > here.y ? "move02" : "move01");
    figure.scaleX = end.x >= here.x ? -1 : 1;
}

void SLGEventLineLayer::tick(March& march, const EventLine& line) {
    const int64_t left = line.endTime - now();
    const bool isThere = left <= arrivesBefore;
    Node& rider = *march.rider;
    march.strip->visible = !isThere;
    rider.seek("sign")->visible = !isThere;
    rider.seek("battle")->visible = isThere && line.eventType == EventLine::Kind::attack;
    static_cast<Label*>(rider.seek("time"))->setText(ComFunc::getHourMinSec(left).text());
}

// The boxes that who fights in the monster tower earns, and the free one.

#include "server/families/guild/TowerBoxes.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Routes.h"

namespace {

// Ids run floor by floor, one for each size. The first threshold isn't compared, so the smallest
// box fits any share; the others must ascend. With thresholds 0, 0.1 and 0.3, a share of 0.2 on
// floor 5 gives size 1, and (5 - 1) * 3 + 1 + 1 = 14.
std::string boxFor(const Call& call, int floor, double share) {
    const std::vector<Json> from = call.own("tower").need("boxes_from").items();
    size_t size = 0;
    while (size + 1 < from.size() && share >= from[size + 1].toReal()) ++size;
    return std::to_string(size_t(floor - 1) * from.size() + size + 1);
}

TowerChallenges::Box& boxNamedBy(Call& call) {
    // The request counts places from 1, the vector from 0.
    TowerChallenges::Box& box =
        call.account.state<TowerChallenges>().boxes[size_t(call.count("idx", 1, TowerRules::boxSlots) - 1)];
    require(!box.box_id.empty(), "There is no box.");
    return box;
}

int64_t unlockTimeOf(const Call& call, const TowerChallenges::Box& box) {
    return call.table("wowboxconfig")[box.box_id]["unlock_hour"].toInt(1) * Calendar::hour;
}

void unlockBox(Call& call) {
    TowerChallenges::Box& box = boxNamedBy(call);
    require(box.open_time == 0, "That box is being opened already.");
    // Only a time still to come refuses: boxes that wait (0) or are ready don't block, so one
    // timer runs at once.
    for (const TowerChallenges::Box& other : call.account.state<TowerChallenges>().boxes)
        require(other.open_time <= call.now, "Another box is being opened.");
    box.open_time = call.now + unlockTimeOf(call, box);
}

// Draws without putting back, hence the copy of `choices`, and stops early when they run out. Gold
// alone grows with the floor.
Json drawn(Call& call, std::vector<Json> choices, size_t count, int floor) {
    Json award = Json::object();
    for (; count > 0 && !choices.empty(); --count) {
        const auto choice = choices.begin() + call.world.random.between(0, std::ssize(choices) - 1);
        for (const auto& [stuff, number] : choice->members())
            award = award.with(stuff, number.toInt() * (stuff == "gold" ? floor : 1));
        choices.erase(choice);
    }
    return award;
}

void openBox(Call& call) {
    TowerChallenges& own = call.account.state<TowerChallenges>();
    if (call.text("box_type") == "free") {
        require(call.now >= own.freeBoxAt, "The free box isn't there yet.");
        own.freeBoxAt = call.now + towerPeriodOf(call.content());
        return call.award(drawn(call, call.own("tower").need("free_box").items(), 2, 1));
    }
    TowerChallenges::Box& box = boxNamedBy(call);
    // A box that was never unlocked counts with its whole time, so it can be bought open directly.
    // With 4 hours to unlock and 1 gone, 3 are left to pay for; once ready, 0.
    const int64_t left = box.open_time == 0 ? unlockTimeOf(call, box) : std::max<int64_t>(box.open_time - call.now, 0);
    // It may be ready by now, though it wasn't when the player agreed to pay.
    require(left == 0 || call.count("speed_up", 0, 1) == 1, "That box isn't ready yet.");
    if (left > 0) call.pay("coin", TowerRules::priceOf(left));
    // Empties the place and keeps the old id for the lookup, so the box can't be opened twice.
    const Json row = call.table("wowboxconfig")[std::exchange(box, {}).box_id];
    const std::vector<Json> sizes = call.own("tower").need("boxes").items();
    // `num` is both the number of draws and, from 2 up, the choice of list: 2 takes the first, 3
    // the second. The remainder keeps larger ones within the lists.
    const size_t size = size_t(row["num"].toInt(2) - 2) % sizes.size();
    call.award(drawn(call, sizes[size].items(), size_t(row["num"].toInt(2)), int(row["floor"].toInt(1))));
}

}  // namespace

Json boxesOf(const TowerChallenges& own) {
    std::vector<Json> slots;
    // Empty places are told as empty objects, so that positions still match `idx`.
    for (const auto& [id, opens] : own.boxes)
        slots.push_back(id.empty() ? Json::object() : Json{{"box_id", id}, {"open_time", opens}});
    return {{"free", {{"open_time", own.freeBoxAt}}}, {"normal", Json::array(slots)}};
}

void earnBox(Call& call, int floor, double share) {
    TowerChallenges& own = call.account.state<TowerChallenges>();
    const auto slot = std::ranges::find(own.boxes, "", &TowerChallenges::Box::box_id);
    // With every place taken, the box is lost without a word.
    if (slot == own.boxes.end()) return;
    *slot = {boxFor(call, floor, share)};
    call.reply("new_chest", slot->box_id);
}

void addTowerBoxes(Routes& routes) {
    routes.on(Req::GuildUnlockMonBox, unlockBox);
    routes.on(Req::GuildOpenMonBox, openBox);
    routes.whenFull([](Account& account, const Content&) {
        // The opening times stay as they are; only the ids are set.
        auto& boxes = account.state<TowerChallenges>().boxes;
        boxes[0].box_id = "13";
        boxes[1].box_id = "15";
    });
}

/*
 * Turns a table entry into the tracks of a figure file. animate() checks the event times, then has
 * a Timeline lay the motion out as steps, fit their times to length and events, and keep limbs
 * from turning the long way. Then tracksOf() reads a bone's channels out of the steps' postures,
 * and trackOf() thins them to keys. Times must be settled before that, as trackOf() reads them
 * unasked.
 */
#include "tools/content/figures/Motion.h"

#include <cmath>
#include <sstream>

#include "engine/figure/Fields.h"
#include "tools/content/figures/Posture.h"

using namespace Fields;

namespace {

// The way to one posture.
struct Step {
    double weight = 0;  // how long it takes, beside the other steps between two events
    Posture posture;
    std::string ease = "sineInOut";
    std::optional<double> time;  // at which it arrives
};

double rounded(double value) {
    return std::round(value * 1000) / 1000;
}

// The steps of one animation, each with its time.
class Timeline {
public:
    Timeline(const Rig& rig, const Json& entry) : rig_(rig), look_(entry["pose"]) {
        const Json motion = motionNamed(entry.need("motion"));
        if (motion.isArray()) {
            add(motion);
        } else {
            addBlows(motion, list(entry["events"]));
        }
        // The first step is set to time 0 and the last to the length, which a single step can't be
        // both.
        if (steps.size() < 2) motion.fail("a motion has two steps at least");
        stretchTo(entry.need("length").needReal());
        // Goes forward, because follow() compares with a neighbour whose own turns must already be
        // corrected.
        for (size_t i = 1; i < steps.size(); ++i) steps[i].posture.follow(steps[i - 1].posture);
    }

    std::vector<Step> steps;

private:
    Json motionNamed(const Json& name) const { return Rig::entry(rig_.motions, "motion", name.needText(), name); }

    void addBlows(const Json& motion, const std::vector<Json>& events) {
        allowOnly(motion, {"start", "blows", "cues", "end"});
        const std::vector<Json> blows = list(motion["blows"]);
        if (blows.empty()) motion.fail("expected \"blows\"");
        add(motion["start"].orElse(Json::parse(R"([[0, ""]])")));
        size_t struck = 0;
        for (const Json& event : events) {
            const Json cue = event[2].orElse(motion["cues"][event[1].toText()]);
            const Json own = cue.exists() ? motionNamed(cue) : motion;
            // Blows take turns: with two of them, three events get the first, the second and the
            // first again. A cue that is a plain list of steps doesn't move the count.
            add(own.isArray() ? own : own["blows"][struck++ % own["blows"].size()], event.items()[0].toReal());
        }
        // Without events the first blow is still shown once; its hit has no time of its own and is
        // placed by weight.
        if (events.empty()) add(blows[0]);
        add(motion["end"]);
    }

    // Each is [weight, "names of poses"], then perhaps an easing and a pose of its own.
    void add(const Json& written, std::optional<double> eventTime = {}) {
        for (const Json& step : list(written)) {
            const std::vector<Json> parts = list(step);
            if (parts.size() < 2) step.fail("expected a weight and the names of poses");
            std::vector<Json> poses = posesNamed(parts[1]);
            if (parts.back().isObject()) poses.push_back(parts.back());
            steps.push_back({.weight = number(parts[0], 0, 0), .posture = {rig_, poses}});
            if (step[2].isText()) steps.back().ease = step[2].toText();
            // A "hit" is the step that lands on the event. Without an event its time stays open
            // for spread() to fill.
            if (steps.back().ease != "hit") continue;
            steps.back().ease = "in";
            steps.back().time = eventTime;
        }
    }

    std::vector<Json> posesNamed(const Json& names) const {
        std::vector<Json> poses;
        if (rig_.poses.contains("stance")) poses.push_back(rig_.poses.at("stance"));
        std::istringstream words(look_.toText() + " " + names.needText());
        for (std::string name; words >> name;) poses.push_back(Rig::entry(rig_.poses, "pose", name, names));
        return poses;
    }

    // Fixes both ends, then fills the gaps between steps that have a time. A last step that is a
    // hit keeps its event's time, so the steps can end before the length does.
    void stretchTo(double length) {
        steps.front().time = 0;
        steps.back().time = steps.back().time.value_or(length);
        for (size_t from = 0, to = 1; to < steps.size(); ++to) {
            if (!steps[to].time) continue;
            spread(std::exchange(from, to), to);
        }
    }

    // Shares out the time by weight, counting that of the later fixed step but not of the earlier.
    // Between 0 and 2, weights 1 and 3 give a pace of 0.5, so the step between arrives at 0.5. If
    // the weights add up to 0, the steps between sit at the earlier time.
    void spread(size_t from, size_t to) {
        double total = 0;
        for (size_t i = from + 1; i <= to; ++i) total += steps[i].weight;
        const double pace = total > 0 ? (*steps[to].time - *steps[from].time) / total : 0;
        for (size_t i = from + 1; i < to; ++i) steps[i].time = *steps[i - 1].time + steps[i].weight * pace;
    }

    const Rig& rig_;
    Json look_;  // poses that hold throughout
};

struct Channel {
    const char* name;
    std::vector<double> (*of)(const Posture::Joint&);
};
using Numbers = std::vector<double>;
// Turns are rounded to tenths of a degree before they are compared, so 29.98 and 30.02 are equal
// and make no keys.
constexpr Channel channels[] = {
    {"pos",
     [](const Posture::Joint& joint) {
         return Numbers{joint.shift.x, joint.shift.y};
     }},
    {"rotation", [](const Posture::Joint& joint) { return Numbers{std::round(joint.turn * 10) / 10}; }},
    {"scale",
     [](const Posture::Joint& joint) {
         return Numbers{joint.scale.x, joint.scale.y};
     }},
    {"opacity", [](const Posture::Joint& joint) { return Numbers{joint.opacity}; }},
    {"display", [](const Posture::Joint& joint) { return Numbers{double(joint.display)}; }},
};

// Cloth and hair come `lag` seconds late, though never later than the next step.
Json trackOf(const std::vector<Step>& steps, const std::vector<Numbers>& values, double lag) {
    std::vector<Json> keys;
    for (size_t i = 0; i < steps.size(); ++i) {
        // A value equal to both its neighbours needs no key: of 0, 5, 5, 5, 0 the middle 5 is left
        // out, while the outer ones mark where the hold begins and ends.
        const bool arrives = i > 0 && values[i - 1] != values[i];
        const bool leaves = i + 1 < steps.size() && values[i + 1] != values[i];
        if (!arrives && !leaves) continue;
        const bool inner = i > 0 && i + 1 < steps.size();
        // The first and last steps aren't delayed, so a track keeps its ends. With a lag of 0.2
        // and 0.1 seconds to the next step, the delay is 0.07, which keeps the keys in order.
        const double time = *steps[i].time, late = inner ? std::min(lag, (*steps[i + 1].time - time) * 0.7) : 0;
        std::vector<Json> key{rounded(time + late)};
        for (const double value : values[i]) key.emplace_back(rounded(value));
        // A key holds the easing of the way out of it, but a Step that of the way in, hence the
        // next step's.
        if (leaves) key.emplace_back(lag > 0 ? "sineInOut" : steps[i + 1].ease);
        keys.push_back(Json::array(key));
    }
    return Json::array(keys);
}

// A channel that moves gets a full track, one that holds a value other than at rest a single key
// at 0, and one that stays at rest none.
Json tracksOf(const std::vector<Step>& steps, const Posture& rest, size_t bone, double lag) {
    std::vector<Json::Member> tracks;
    for (const Channel& channel : channels) {
        std::vector<Numbers> values;
        for (const Step& step : steps) values.push_back(channel.of(step.posture[bone]));
        if (std::ranges::adjacent_find(values, std::not_equal_to()) != values.end()) {
            tracks.push_back({channel.name, trackOf(steps, values, lag)});
        } else if (values[0] != channel.of(rest[bone])) {
            std::vector<Json> key{0};
            for (const double value : values[0]) key.emplace_back(rounded(value));
            tracks.push_back({channel.name, Json::array({Json::array(key)})});
        }
    }
    return tracks.empty() ? Json() : Json::object(tracks);
}

// Events may share a time but not go back, or spread() would have to fill a stretch of negative
// time.
void checkTimes(const Json& entry) {
    const double length = entry.need("length").needReal();
    if (length <= 0) throw DataError("its length is not above 0");
    double earliest = 0;
    for (const Json& event : list(entry["events"])) {
        if (list(event).size() > 3 || !event[1].isText()) throw DataError("an event is [time, \"text\"]");
        const double time = event.items()[0].needReal();
        if (time < earliest || time > length) throw DataError(event.dump() + " is out of order, or after the end");
        earliest = time;
    }
}

}  // namespace

Json animate(const Rig& rig, const Json& entry) {
    checkTimes(entry);
    const Timeline timeline(rig, entry);
    // Built without poses, so even the stance counts as a change from rest and gets its keys.
    const Posture rest(rig, {});
    std::vector<Json::Member> tracks;
    for (size_t i = 0; i < rig.bones.size(); ++i)
        tracks.push_back(
            {rig.bones[i]["name"].toText(), tracksOf(timeline.steps, rest, i, number(rig.bones[i]["lag"], 0, 0))});
    std::vector<Json> events;
    for (const Json& event : list(entry["events"])) events.push_back(Json::array({event.items()[0], event[1]}));
    return {{"length", entry["length"]},
            {"loop", entry["loop"]},
            {"events", events.empty() ? Json() : Json::array(events)},
            {"tracks", Json::object(tracks)}};
}

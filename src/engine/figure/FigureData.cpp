/*
 * Turns the JSON text of a figure file into bones and animations, and works out what a track or a
 * bone's tracks say at a given moment. Reading runs in one direction: each bone is checked against
 * those already read, and the animations come last, because their tracks are filed under the index
 * of a finished bone. The readers pass defaults and bounds down with each value and report bad
 * input on the JSON value at fault. Sampling changes nothing: `Tracks::poseAt` asks `Track::at`
 * for each property and combines the answers with the rest pose.
 */
#include "engine/figure/FigureData.h"

#include <algorithm>

#include "engine/figure/Fields.h"

namespace {

using namespace Fields;

// The lower bound for a length in seconds, so that zero is not a length.
constexpr float shortestAnimation = 0.001f;

// `display` comes in by value as the set of defaults, and only members that are present replace
// its fields. That lets one function read both the bone's shared settings and each display on top
// of them.
FigureData::Display readDisplay(const Json& json, FigureData::Display display) {
    if (json["picture"].exists()) display.file = json["picture"].needText();
    display.anchor = pair(json["anchor"], display.anchor);
    display.tint = color(json["tint"], display.tint);
    if (json["additive"].exists()) display.additive = flag(json["additive"]);
    if (json["size"].exists()) {
        const Point size = pair(json["size"], {});
        display.size = Size{size.x, size.y};
    }
    return display;
}

// With "picture": "a.png" and "displays": ["b.png"], slot 0 is a.png and slot 1 is b.png. Without
// the bone's own picture, b.png is slot 0, so adding one shifts the slots that "display" tracks
// refer to.
std::vector<FigureData::Display> readDisplays(const Json& bone) {
    const FigureData::Display common = readDisplay(bone, {});
    std::vector<FigureData::Display> displays;
    if (!common.file.empty()) displays.push_back(common);
    for (const Json& json : list(bone["displays"])) {
        if (!json.isText()) allowOnly(json, {"picture", "anchor", "size", "tint", "additive"});
        // `common` carries the file too, so an object without a "picture" shows the bone's own
        // with other settings.
        displays.push_back(readDisplay(json, common));
        if (json.isText()) displays.back().file = json.toText();
    }
    return displays;
}

// Searches only the bones read so far. For a parent this enforces that it stands earlier, which
// also rules out cycles. `place` serves only to locate the failure.
int readBoneIndex(const FigureData& figure, const std::string& name, const Json& place) {
    const int index = figure.boneIndex(name);
    if (index < 0) place.fail("no bone \"" + name + "\" stands before this");
    return index;
}

FigureData::Bone readBone(const Json& json, const FigureData& figure) {
    allowOnly(json, {"name", "parent", "pos", "rotation", "scale", "opacity", "z", "displays", "display", "picture",
                     "anchor", "size", "tint", "additive"});
    const Json name = json.need("name"), parent = json["parent"];
    // `figure` does not hold this bone yet, so a match here is a real duplicate. Names must be
    // unique because tracks and parents find bones by name.
    if (figure.boneIndex(name.needText()) >= 0) name.fail("two bones are named " + name.dump());
    return {.name = name.needText(),
            .parent = parent.exists() ? readBoneIndex(figure, parent.needText(), parent) : -1,
            .z = int(number(json["z"], 0)),
            .rest = {pair(json["pos"], {}), number(json["rotation"], 0), pair(json["scale"], {1, 1}),
                     number(json["opacity"], 255, 0, 255)},
            .displays = readDisplays(json),
            .display = int(number(json["display"], 0, -1))};
}

Ease readEase(const Json& json) {
    // "hold" has the same empty easing as "linear"; the difference is the `holds` flag that
    // `readTrack` sets. "out" starts fast and slows down: a share of 0.5 gives 0.5 * 1.5 = 0.75.
    const std::pair<std::string_view, Ease> easings[] = {
        {"linear", {}},
        {"hold", {}},
        {"in", ease::in(2)},
        {"out", {[](double share, double) { return share * (2 - share); }}},
        {"inOut", ease::inOut(2)},
        {"sineIn", ease::sineIn},
        {"sineOut", ease::sineOut},
        {"sineInOut", ease::sineInOut},
        {"backIn", ease::backIn},
        {"backOut", ease::backOut},
        {"backInOut", ease::backInOut},
        {"elasticOut", ease::elasticOut()},
    };
    const std::string wanted = json.toText();
    for (const auto& [name, easing] : easings)
        if (name == wanted) return easing;
    json.fail(json.dump() + " is not an easing");
}

// Each key has between `fewest` and `most` values after its time.
FigureData::Track readTrack(const Json& json, float length, size_t fewest, size_t most) {
    FigureData::Track track;
    for (const Json& keyJson : list(json)) {
        std::vector<Json> parts = list(keyJson);
        FigureData::Key key;
        // The easing is optional and stands last, so it is taken off first and the checks below
        // count numbers alone.
        if (!parts.empty() && parts.back().isText()) {
            key.ease = readEase(parts.back());
            key.holds = parts.back().toText() == "hold";
            parts.pop_back();
        }
        // The count includes the time. For "scale" with 1 to 2 values, two or three parts pass. As
        // `fewest` is at least 1, `parts[0]` and `parts[1]` exist from here on.
        if (parts.size() <= fewest || parts.size() > most + 1) keyJson.fail("the key has too few or too many values");
        // A key may share the time of the one before it, which makes a sudden jump, but may not
        // precede it: `Track::at` searches by halves and needs sorted keys.
        const float earliest = track.keys.empty() ? 0 : track.keys.back().time;
        key.time = number(parts[0], earliest, earliest, length);
        // With a single value, `parts[1]` is also the last part, so [0.5, 2] gives {2, 2}: an even
        // scale, or a number to be read from x.
        key.value = {number(parts[1], 0), number(parts.back(), 0)};
        track.keys.push_back(key);
    }
    return track;
}

FigureData::Tracks readTracks(const Json& json, float length) {
    allowOnly(json, {"pos", "rotation", "scale", "opacity", "display"});
    FigureData::Tracks tracks{.pos = readTrack(json["pos"], length, 2, 2),
                              .rotation = readTrack(json["rotation"], length, 1, 1),
                              .scale = readTrack(json["scale"], length, 1, 2),
                              .opacity = readTrack(json["opacity"], length, 1, 1),
                              .display = readTrack(json["display"], length, 1, 1)};
    // Slots are whole choices. Blending from 0 to 2 would pass through slot 1, so each key holds
    // whatever easing it names.
    for (FigureData::Key& key : tracks.display.keys) key.holds = true;
    return tracks;
}

FigureData::Animation readAnimation(const Json& json, const FigureData& figure) {
    allowOnly(json, {"length", "loop", "tracks", "events"});
    // The length is read first because it is the upper bound for the times of all keys and events.
    FigureData::Animation animation{.length = number(json.need("length"), 0, shortestAnimation),
                                    .loops = flag(json["loop"])};
    // The tracks run parallel to `bones`. A bone that the file leaves out keeps empty tracks and
    // so its rest pose.
    animation.tracks.resize(figure.bones.size());
    for (const auto& [bone, tracks] : members(json["tracks"]))
        animation.tracks[readBoneIndex(figure, bone, tracks)] = readTracks(tracks, animation.length);
    for (const Json& event : list(json["events"])) {
        const std::vector<Json> parts = list(event);
        if (parts.size() != 2) event.fail("expected a time and a text");
        // Events of equal time are allowed and stay in the file's order.
        const float earliest = animation.events.empty() ? 0 : animation.events.back().time;
        animation.events.push_back({number(parts[0], earliest, earliest, animation.length), parts[1].needText()});
    }
    return animation;
}

FigureData readFigure(const Json& json) {
    allowOnly(json, {"bones", "animations"});
    FigureData figure;
    // Each bone is read against the list as it stands, then added to it. Collecting them first
    // would lose the check on parents.
    for (const Json& bone : list(json.need("bones"))) figure.bones.push_back(readBone(bone, figure));
    for (const auto& [name, animation] : members(json["animations"]))
        figure.animations[name] = readAnimation(animation, figure);
    return figure;
}

}  // namespace

Result<FigureData> FigureData::read(std::string_view text, std::string_view origin) {
    return readWith(readFigure, text, origin);
}

int FigureData::boneIndex(std::string_view name) const {
    const auto found = std::ranges::find(bones, name, &Bone::name);
    return found == bones.end() ? -1 : int(found - bones.begin());
}

// Keys at 0, 0.5 and 1 with y of 0, 4 and 0, asked at 0.25, give a share of 0.25 / 0.5 = 0.5 and
// so, when linear, a y of 2.
Point FigureData::Track::at(float time, Point withoutKeys) const {
    if (keys.empty()) return withoutKeys;
    // The first key later than `time`. Where several share a time, the last of them therefore
    // counts from that moment on.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin()) return next->value;
    const Key& key = next[-1];
    if (next == keys.end() || key.holds) return key.value;
    // The divisor is above zero, since `next` is later than `time` and `key` is not.
    return key.value + (next->value - key.value) * key.ease((time - key.time) / (next->time - key.time));
}

// The result is still in the parent's space. Without keys each track yields its neutral value, so
// the rest pose comes back unchanged; "display" is not part of a pose.
FigureData::Pose FigureData::Tracks::poseAt(float time, const Pose& rest) const {
    const Point factor = scale.at(time, {1, 1});
    return {.pos = rest.pos + pos.at(time, {}),
            .rotation = rest.rotation + rotation.at(time, {}).x,
            .scale = {rest.scale.x * factor.x, rest.scale.y * factor.y},
            .opacity = std::clamp(opacity.at(time, {rest.opacity, 0}).x, 0.f, 255.f)};
}

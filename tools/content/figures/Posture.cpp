/*
 * Works out the joints of a rig's bones from a list of poses. The constructor sets the bones to
 * rest, lets take() write the poses over them in order, and then has reach() bend the limbs that
 * were given a goal. Goals wait until the poses are all in, because they depend on how other bones
 * stand. follow() comes later, once there is an earlier posture to compare with.
 */
#include "tools/content/figures/Posture.h"

#include <cmath>
#include <numbers>

#include "engine/figure/Fields.h"

using namespace Fields;

namespace {

float degrees(double angle) {
    return float(angle * 180 / std::numbers::pi);
}

Point turned(Point point, float angle) {
    const float cos = std::cos(radians(angle)), sin = std::sin(radians(angle));
    // Clockwise with y upwards: (0, 1) turned by 90 becomes (1, 0).
    return {point.x * cos + point.y * sin, point.y * cos - point.x * sin};
}

// Clockwise from straight up.
float headingOf(Point way) {
    return degrees(std::atan2(way.x, way.y));
}

// Of a triangle: the angle between the sides a and b. Sides that can't meet lie straight or folded.
float angleBetween(float a, float b, float opposite) {
    // By the law of cosines: sides 3 and 5 with 4 opposite give acos(0.6), about 53 degrees. The
    // lower bound on the divisor keeps a side of length 0 from dividing by zero.
    return degrees(
        std::acos(std::clamp((a * a + b * b - opposite * opposite) / std::max(2 * a * b, 1e-3f), -1.f, 1.f)));
}

}  // namespace

Posture::Posture(const Rig& rig, const std::vector<Json>& poses) {
    const auto indexOr = [&](const Json& name, int otherwise) {
        return name.exists() ? int(rig.boneIndex(name.needText(), name)) : otherwise;
    };
    for (const Json& bone : rig.bones) {
        bones_.push_back(
            {.joint = {.opacity = number(bone["opacity"], 255), .display = int(number(bone["display"], 0))},
             .rest = {pair(bone["pos"], {}), number(bone["rotation"], 0)},
             .parent = indexOr(bone["parent"], -1),
             .bend = number(bone["bend"], 0),
             .space = indexOr(bone["in"], 0)});
        // reach() turns the parent and the parent's parent, so both must be there.
        if (bones_.back().bend != 0 && bones_.back().parent <= 0) bone.fail("a limb's end hangs on two bones");
    }
    for (const Json& pose : poses)
        for (const auto& [key, value] : members(pose)) take(rig, key, value);
    for (Bone& bone : bones_)
        if (bone.goal) reach(bone);
}

void Posture::take(const Rig& rig, const std::string& key, const Json& value) {
    const size_t dot = key.find('.');
    const std::string channel = dot == key.npos ? "" : key.substr(dot + 1);
    Bone& bone = bones_[rig.boneIndex(key.substr(0, dot), value)];
    if (channel == "scale") {
        bone.joint.scale = pair(value, {});
    } else if (channel == "opacity") {
        bone.joint.opacity = number(value, 0, 0, 255);
    } else if (channel == "display") {
        bone.joint.display = int(number(value, 0, -1));
    } else if (channel == "in") {
        bone.space = int(rig.boneIndex(value.needText(), value));
    } else if (!channel.empty()) {
        value.fail("a bone has no '" + channel + "'");
    } else if (!value.isArray()) {
        // For a limb's end with a goal this has no effect, since reach() sets the end's turn anew.
        bone.joint.turn = number(value, 0);
    } else {
        if (value.size() != 2 && value.size() != 3) value.fail("expected [x, y] or [x, y, turn]");
        const std::vector<Json> numbers = value.items();
        // Without a third number the turn is 0, so [x, y] also undoes the turn of an earlier pose.
        const Place place{{number(numbers[0], 0), number(numbers[1], 0)}, number(value[2], 0)};
        if (bone.bend != 0) return void(bone.goal = place);
        bone.joint.shift = place.pos;
        bone.joint.turn = place.angle;
    }
}

// Scales are left out: they stretch a limb together with what it holds.
Posture::Place Posture::placeOf(int index) const {
    if (index < 0) return {};
    const Bone& bone = bones_[index];
    const Place parent = placeOf(bone.parent);
    return {parent.pos + turned(bone.rest.pos + bone.joint.shift, parent.angle),
            parent.angle + bone.rest.angle + bone.joint.turn};
}

void Posture::reach(Bone& end) {
    Bone &lower = bones_[end.parent], &upper = bones_[lower.parent];
    const Place space = placeOf(end.space), root = placeOf(lower.parent);
    const Point way = space.pos + turned(end.goal->pos, space.angle) - root.pos;
    const float splay = end.bend * angleBetween(lower.rest.pos.length(), way.length(), end.rest.pos.length());
    // Adds to the turn the bone has, as `root` already includes it; remainder() keeps the change
    // within half a round. With bones of 3 and 4, a bend of 1 and a goal 5 straight up, the upper
    // bone heads 53 degrees clockwise of the goal.
    upper.joint.turn += std::remainder(headingOf(way) + splay - headingOf(lower.rest.pos) - root.angle, 360.f);

    // Measured anew, because turning the upper bone has moved the middle joint.
    const Place middle = placeOf(end.parent);
    const float heading = headingOf(root.pos + way - middle.pos);
    lower.joint.turn += std::remainder(heading - headingOf(end.rest.pos) - middle.angle, 360.f);
    // Set, not added to: the end keeps the goal's angle however the two bones above it have
    // turned.
    end.joint.turn = space.angle + end.goal->angle - placeOf(end.parent).angle - end.rest.angle;
}

void Posture::follow(const Posture& before) {
    for (Bone& end : bones_) {
        if (!end.goal) continue;
        const int upper = bones_[end.parent].parent;
        // Whole rounds change the numbers but not the look. From 170 to -170 the upper bone gets
        // 360 more and goes 20 degrees on to 190, not 340 back; the end gives up the same 360, so
        // its angle in the figure stays.
        const float rounds = 360 * std::round((before[upper].turn - bones_[upper].joint.turn) / 360);
        bones_[upper].joint.turn += rounds;
        end.joint.turn -= rounds;
    }
}

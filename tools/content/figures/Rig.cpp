/*
 * Builds rigs out of table rows, where a rig may stand on another and change it. Rigs first files
 * the rows by name and then builds them, so a row may name a base that comes after it. build()
 * makes the base anew from its row and lays the row's own bones, parts, poses, motions and
 * animations over it.
 */
#include "tools/content/figures/Rig.h"

#include "engine/figure/Fields.h"
#include "tools/content/Work.h"

using namespace Fields;

namespace {

auto isNamed(std::string_view name) {
    return [name](const Json& bone) { return bone["name"].toText() == name; };
}

// A bone of a name that is there already changes that one.
void takeBone(Rig& rig, const Json& bone) {
    allowOnly(bone, {"name", "parent", "pos", "rotation", "scale", "opacity", "z", "display", "tint", "additive",
                     "shows", "lag", "bend", "in"});
    const std::string name = bone.need("name").needText();
    const auto known = std::ranges::find_if(rig.bones, isNamed(name));
    // A changed bone keeps its place in the list, and with it its index.
    if (known == rig.bones.end()) return rig.bones.push_back(bone);
    *known = known->with(bone);
}

void takeEntries(Rig::Entries& entries, const Json& written) {
    // An entry of the same name is replaced whole, unlike bones and animations, which are changed
    // field by field.
    for (const auto& [name, entry] : members(written)) entries[name] = entry;
}

void checkParents(const Rig& rig) {
    for (size_t i = 0; i < rig.bones.size(); ++i) {
        const Json parent = rig.bones[i]["parent"];
        // The first bone may do without a parent. For the others the parent's index must be lower,
        // so a walk up the parents, as in Posture::placeOf(), comes to an end.
        if (i > 0 && rig.boneIndex(rig.bones[i].need("parent").needText(), parent) >= i)
            parent.fail("a parent must stand before its children");
    }
}

}  // namespace

size_t Rig::boneIndex(std::string_view name, const Json& place) const {
    const auto found = std::ranges::find_if(bones, isNamed(name));
    if (found == bones.end()) place.fail("unknown bone '" + std::string(name) + "'");
    return size_t(found - bones.begin());
}

Json Rig::entry(const Entries& entries, std::string_view kind, std::string_view name, const Json& place) {
    const auto found = entries.find(name);
    if (found == entries.end()) place.fail("unknown " + std::string(kind) + " '" + std::string(name) + "'");
    return found->second;
}

Rigs::Rigs(const std::vector<Row>& rows) {
    for (const Row& row : rows) {
        if (!row.fields["rig"].exists()) continue;
        // The names under "also" lead to the same row, but the rig is built once, under its own
        // name.
        std::vector<Json> names = row.fields["also"].items();
        names.push_back(row.fields["rig"]);
        for (const Json& name : names) fileRow(rows_, "rig", name, row);
    }
    for (const Row& row : rows)
        if (const Json name = row.fields["rig"]; name.exists())
            withOrigin(row.origin, [&] { rigs_[name.toText()] = build(row.fields, 0); });
}

const Rig& Rigs::operator[](const std::string& name) const {
    const auto found = rows_.find(name);
    if (found == rows_.end()) throw DataError("unknown template '" + name + "'");
    // Goes through the row, since `rigs_` doesn't know the other names.
    return rigs_.at(found->second.fields["rig"].toText());
}

Rig Rigs::build(const Json& row, int depth) const {
    allowOnly(row, {"rig", "also", "on", "bones", "parts", "poses", "motions", "animations"});
    Rig rig;
    if (const Json on = row["on"]; on.exists()) {
        const auto base = rows_.find(on.needText());
        if (base == rows_.end()) on.fail("unknown rig " + on.dump());
        // Stops rows that build on each other in a circle, which would recurse for ever; a plain
        // chain may go seventeen bases deep.
        if (depth > 16) on.fail("rigs build on each other without end");
        rig = build(base->second.fields, depth + 1);
    }
    for (const Json& bone : list(row["bones"])) takeBone(rig, bone);
    // Checked after the bones are merged, because a row can give a known bone another parent.
    checkParents(rig);
    takeEntries(rig.parts, row["parts"]);
    takeEntries(rig.poses, row["poses"]);
    takeEntries(rig.motions, row["motions"]);
    rig.animations = withAnimations(rig.animations, row["animations"]);
    return rig;
}

Json withAnimations(Json animations, const Json& changes) {
    for (const auto& [name, change] : members(changes)) {
        const bool dropped = change == Json(false);
        if (!dropped) allowOnly(change, {"motion", "pose", "length", "loop", "events"});
        // A change of the length alone keeps the motion and events the base gave; false drops the
        // animation.
        animations = animations.with(name, dropped ? Json() : animations[name].with(change));
    }
    return animations;
}

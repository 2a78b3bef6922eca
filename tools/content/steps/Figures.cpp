/*
 * Builds figure files from rows and orders the pictures that their bones show. Plain rows are
 * first cast into puppets, each a rig with its own scope, size and animations. Amendments then
 * change the animations of those puppets, and only after that are the files written, so a file
 * holds the final state. Animation texts and ordered pictures are remembered across puppets, so
 * that what figures have in common is made once.
 */
#include <set>

#include "engine/figure/Fields.h"
#include "engine/figure/FigureData.h"
#include "tools/content/Steps.h"
#include "tools/content/Work.h"
#include "tools/content/figures/Effects.h"
#include "tools/content/figures/Motion.h"

namespace {

constexpr double density = 1.5;  // pixels of a part for each point that it covers
constexpr const char* sharedFolder = "Img/FigureParts/";

// One figure in the making.
struct Puppet {
    // `file` is the path of the written file and also what amend finds a puppet by; `origin` is
    // the row that errors are put down to.
    std::string file, origin;
    // Set by cast and used without a check for null from then on. Its address is also part of the
    // key under which animation texts are kept.
    const Rig* rig = nullptr;
    Scope scope;
    double size = 1;
    Json animations;
};

// Turns the rows of content/figures into figure files, and orders the pictures of their parts.
class Puppeteer {
public:
    explicit Puppeteer(Workshop& workshop)
        : workshop_(workshop), rows_(readRows(workshop.content, "figures")), rigs_(rows_) {}

    // The order matters: amend throws for a figure that hasn't been cast yet, and add must see the
    // animations after the last amendment.
    void addAll() {
        for (const Row& row : rows_)
            if (!row.fields["rig"].exists() && !row.fields["amends"].exists() && !Effects::takes(row)) cast(row);
        const Effects effects(workshop_.painter(), rows_);
        // They go behind the rows that were read, so the loop below applies them last, on top of
        // the amendments written by hand.
        rows_.insert(rows_.end(), effects.amendments().begin(), effects.amendments().end());
        for (const Row& row : rows_)
            if (row.fields["amends"].exists()) withOrigin(row.origin, [&] { amend(row.fields); });
        for (const Puppet& puppet : puppets_) add(puppet);
        for (Effects::File& file : effects.files()) write(fileOf(file.name), file.origin, std::move(file.text));
    }

private:
    void cast(const Row& row) {
        // The animations are taken out before the family is formed, so neither it nor the check of
        // parameters sees them. Each member gets them from the row itself further down.
        const Row looks{row.fields.with("animations", {}), row.origin};
        for (const Painter::Member& member : workshop_.painter().family(looks)) {
            withOrigin(row.origin, [&] {
                // Only keys that count as parameters are checked; each must be among the member's
                // shared values.
                for (const auto& [key, value] : looks.fields.members())
                    if (Painter::isParameter(key) && !member.shared[key].exists())
                        throw DataError("none of its sets has a parameter '" + key + "'");
                const Rig& rig = rigs_[member.need("template").text()];
                puppets_.push_back({.file = fileOf(member.need("name").text()),
                                    .origin = row.origin,
                                    .rig = &rig,
                                    .scope = member.scope,
                                    .size = member.fields["size"].exists() ? member.need("size").number() : 1,
                                    .animations = withAnimations(rig.animations, row.fields["animations"])});
                check(puppets_.back());
            });
        }
    }

    // Builds on what the puppet has now, not on its rig, so several amendments of one figure add
    // up in the order of their rows. Names go through fileOf first, because puppets are found by
    // their file.
    void amend(const Json& row) {
        Fields::allowOnly(row, {"amends", "animations"});
        for (const Json& name : Fields::list(row["amends"])) {
            const auto puppet = std::ranges::find(puppets_, fileOf(name.needText()), &Puppet::file);
            if (puppet == puppets_.end()) throw DataError("no row gives the figure " + name.dump());
            puppet->animations = withAnimations(puppet->animations, row["animations"]);
            check(*puppet);
        }
    }

    // "Img/UiSpine/New" lies in its own folder, as "Img/UiSpine/New/New.ExportJson".
    static std::string fileOf(const std::string& name) {
        return name + "/" + Path(name).filename().string() + ".ExportJson";
    }

    // At once, so that a wrong animation is put down to the row that made it wrong.
    void check(const Puppet& puppet) {
        // The texts made here stay in animations_, so add finds them ready later on.
        for (const auto& [name, entry] : puppet.animations.members())
            withOrigin("animation \"" + name + "\"", [&] { animationOf(*puppet.rig, entry); });
    }

    // Most figures of a rig move alike.
    const std::string& animationOf(const Rig& rig, const Json& entry) {
        // Two figures share a text when they have the same rig and the same entry, letter for
        // letter. The reference stays valid while the map grows. If animate throws, the text is
        // left empty, and the next call tries again.
        std::string& text = animations_[{&rig, entry.dump()}];
        if (text.empty()) text = animate(rig, entry).dump();
        return text;
    }

    void add(const Puppet& puppet) {
        std::string text, separator;
        withOrigin(puppet.origin, [&] { text = "{\"bones\":" + bonesOf(puppet).dump() + ",\"animations\":{"; });
        // The exchange gives an empty text the first time and a comma from then on, so commas
        // stand only between animations.
        for (const auto& [name, entry] : puppet.animations.members())
            text += std::exchange(separator, ",") + "\n" + Json(name).dump() + ":" + animationOf(*puppet.rig, entry);
        write(puppet.file, puppet.origin, text + "}}\n");
    }

    // The recipe is the text itself. `make` hands its bytes on unchanged, but only once FigureData
    // can read them; otherwise the build gets the reader's error.
    void write(const std::string& file, const std::string& origin, std::string text) {
        workshop_.output.add({
            .name = file,
            .origin = origin,
            .recipe = [text = std::move(text)] { return Output::Recipe{text}; },
            .make =
                [file](const std::string& bytes) {
                    const auto read = FigureData::read(bytes, file);
                    return read ? bytes : throw DataError(read.error());
                },
        });
    }

    Json bonesOf(const Puppet& puppet) {
        std::vector<Json> bones;
        for (const Json& bone : puppet.rig->bones) {
            std::vector<Json::Member> fields;
            for (const char* key : {"name", "parent", "pos", "rotation", "opacity", "z", "display", "additive"})
                fields.push_back({key, bone[key]});
            // Only the first bone takes on the puppet's size. At size 2 a first bone without a
            // scale gets [2, 2], while the other bones keep their own. A scale of [1, 1] is left
            // out of the file.
            const Point scale = Fields::pair(bone["scale"], {1, 1}) * (bones.empty() ? puppet.size : 1);
            if (scale != Point{1, 1}) fields.push_back({"scale", Json::array({scale.x, scale.y})});
            if (bone["tint"].exists()) fields.push_back({"tint", Painter::valueOf(bone["tint"], puppet.scope).text()});
            fields.push_back({"displays", displaysOf(puppet, bone)});
            bones.push_back(Json::object(fields));
        }
        return Json::array(bones);
    }

    Json displaysOf(const Puppet& puppet, const Json& bone) {
        std::vector<Json> displays;
        for (const Json& name : Fields::list(bone["shows"])) {
            const Json part = Rig::entry(puppet.rig->parts, "part", name.needText(), name);
            // One part whose condition isn't true leaves the whole bone without displays, not just
            // without that part.
            if (part["if"].exists() && !Painter::valueOf(part["if"], puppet.scope).isTrue()) return {};
            displays.push_back(displayOf(puppet, name.toText(), part));
        }
        return displays.empty() ? Json() : Json::array(displays);
    }

    // Describes how a bone shows one part, and orders the part's picture the first time its path
    // comes up.
    Json displayOf(const Puppet& puppet, const std::string& name, const Json& part) {
        Fields::allowOnly(part, {"template", "box", "shared", "if"});
        const Value box = Painter::valueOf(part.need("box"), puppet.scope);
        if (box.list().size() != 4) part.fail("a box is [left, top, right, bottom]");
        const double left = box.list()[0].number(), top = box.list()[1].number();
        const double right = box.list()[2].number(), bottom = box.list()[3].number();
        const bool shared = Fields::flag(part["shared"]);
        // Pictures that aren't shared lie beside the figure's file, so the same part name in two
        // figures gives two pictures.
        const std::string picture =
            (shared ? sharedFolder : Path(puppet.file).parent_path().string() + "/") + name + ".png";
        // Later figures only refer to a picture already ordered, so a shared one must not depend
        // on who asks first: it is drawn at size 1, and its scope starts from the outer one alone,
        // without the puppet's own values.
        if (ordered_.insert(picture).second) {
            const double pixels = density * (shared ? 1 : puppet.size);
            Scope scope = shared ? Scope{puppet.scope.outer} : puppet.scope;
            scope.values["drawing"] = part.need("template").needText();
            scope.values["part"] = name;
            scope.values["box"] = box;
            // Pixels grow with the figure: a box [-10, -30, 30, 20] is 40 by 50 points, which
            // makes 60 by 75 pixels at size 1 and 120 by 150 at size 2.
            const Value::List size{(right - left) * pixels, (bottom - top) * pixels};
            workshop_.painter().draw({.name = picture,
                                      .origin = puppet.origin,
                                      .drawing = "figure/part",
                                      .size = size,
                                      .edges = Edges::clear},
                                     std::move(scope));
        }
        // The anchor is where the box's zero point lies, as a share of the width from the left and
        // of the height from the bottom. For the box [-10, -30, 30, 20] that is 10 / 40 = 0.25 and
        // 20 / 50 = 0.4. The size is in points, whatever the picture's pixels.
        return {{"picture", picture},
                {"anchor", Json::array({-left / (right - left), bottom / (bottom - top)})},
                {"size", Json::array({right - left, bottom - top})}};
    }

    Workshop& workshop_;
    // Must stay ahead of rigs_, which is built from it: members are initialised in the order of
    // their declaration.
    std::vector<Row> rows_;
    Rigs rigs_;
    std::vector<Puppet> puppets_;
    std::map<std::pair<const Rig*, std::string>, std::string> animations_;
    std::set<std::string> ordered_;
};

}  // namespace

// The Puppeteer is gone when this returns. The jobs that write gives to the output hold their own
// copies of text and name, so they don't need it.
void addFigures(Workshop& workshop) {
    Puppeteer(workshop).addAll();
}

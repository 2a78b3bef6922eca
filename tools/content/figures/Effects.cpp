/*
 * Turns rows that describe effects into the text of figure files. The constructor first gathers
 * all shapes and looks, then expands each figure or skill row: its art becomes a flat list of
 * sprites for each animation, and the animations are collected in sheets by figure name. A shape's
 * picture is requested from the painter when a sprite first shows it. `files` then writes the
 * finished sheets as JSON. Tone scopes, displays and parsed formulas are kept from row to row, so
 * repeated use costs little.
 */
#include "tools/content/figures/Effects.h"

#include <cmath>

#include "engine/figure/Fields.h"
#include "tools/content/Work.h"

using namespace Fields;

namespace {

constexpr const char *unitFolder = "Img/Fight/armature/Hero/", *skillFolder = "Img/Fight/armature/Skill/";
constexpr const char* shapeFolder = "Img/FigureParts/Effects/";
constexpr Point cellSize{139, 130};
// A shape 80 points wide is drawn 100 pixels wide, but its display keeps the size of 80.
constexpr double density = 1.25;        // pixels of a shape for each point that it covers
constexpr double waveDelay = 0.035;     // of a look on many cells, for each cell away from the caster
constexpr double followThrough = 0.45;  // of a cast, after its last event
constexpr size_t mostSprites = 96;      // each is a bone, which every showing of the figure pays for

std::string shortNumber(double value, double steps) {
    // `steps` is the number of steps in a unit: with 100, 1.234 becomes 1.23. Adding 0.0 turns a
    // negative zero, as from -0.001, into a plain one.
    return Value(std::round(value * steps) / steps + 0.0).text();
}

Point pointOf(const Value& value) {
    // One number stands for both axes, so a scale of 2 is {2, 2}. A turn is stored the same way,
    // and only its x is written.
    if (!value.isList()) return {value.number(), value.number()};
    if (value.list().size() != 2) throw DataError("expected [x, y]");
    return {value.list()[0].number(), value.list()[1].number()};
}

Point valueAt(const std::vector<Point>& values, double share) {
    // `values` are spread evenly from share 0 to 1, and there must be at least two. With three of
    // them, 0.75 gives place 1.5, halfway between the second and the third.
    const double place = share * double(values.size() - 1);
    // At share 1 the place is the last index; this steps back one so that `before + 1` still
    // exists.
    const size_t before = std::min(size_t(place), values.size() - 2);
    return values[before] + (values[before + 1] - values[before]) * (place - double(before));
}

// "ATTACK~BUFF" with the name of what it shows: "ATTACK_skill2.1~BUFF".
std::string naming(std::string text, const std::string& flourish) {
    // A text without '~' gets the name at its end.
    return text.insert(std::min(text.find('~'), text.size()), "_" + flourish);
}

}  // namespace

// Where, when, how large and in which tone a look shows.
struct Effects::Placing {
    std::string tone;
    // Already summed up, and for the size multiplied, over all the looks around, so a sprite needs
    // only this one.
    double at = 0, size = 1;
    Point pos;
    // Points to a local of the `addLook` call that set it, so a placing must not be kept beyond
    // that call. Null at the top of an animation, where the scope of the tone serves.
    const Scope* scope = nullptr;  // of the look that uses it
    int depth = 0;
};

bool Effects::takes(const Row& row) {
    // One of these keys is enough, and a row may have several, since the constructor tests each on
    // its own.
    return std::ranges::any_of(std::array{"shapes", "look", "figure", "skill"},
                               [&](const char* kind) { return row.fields[kind].exists(); });
}

Effects::Effects(Painter& painter, const std::vector<Row>& rows) : painter_(painter) {
    for (const Row& row : rows) {
        // A later shape of the same name replaces the earlier one, while a second look of one name
        // is an error.
        for (const auto& [name, shape] : row.fields["shapes"].members()) shapes_[name] = shape;
        if (row.fields["look"].exists()) fileRow(looks_, "look", row.fields["look"], row);
    }
    // A second pass, so that a row can use looks and shapes from rows below it.
    for (const Row& row : rows) {
        // Sheets and pictures first made during this row take their origin from here.
        origin_ = row.origin;
        if (row.fields["figure"].exists()) withOrigin(row.origin, [&] { addFigure(row); });
        if (row.fields["skill"].exists()) withOrigin(row.origin, [&] { addSkill(row); });
    }
}

void Effects::addFigure(const Row& row) {
    allowOnly(row.fields, {"figure", "tone", "upright", "animations"});
    Sheet sheet{.upright = flag(row.fields["upright"])};
    for (const auto& [name, entry] : members(row.fields["animations"]))
        withOrigin(name, [&, &name = name, &entry = entry] {
            // The row's tone is the default; an animation may give its own.
            sheet.clips[name] = clipOf(entry, row.fields["tone"].toText());
        });
    const Json figures = row.fields["figure"];
    // "figure" is one name or a list, and every name gets the same animations.
    for (const Json& figure : figures.isArray() ? figures.items() : std::vector{figures})
        file(figure.needText(), sheet);
}

void Effects::addSkill(const Row& row) {
    const Json& fields = row.fields;
    allowOnly(fields, {"skill", "units", "animation", "tone", "cast", "length", "loop", "effect", "bullet", "hit"});
    const std::string id = fields["skill"].needText(), tone = fields.need("tone").needText();
    // An id whose first underscore stands just before its last letter belongs to a unit: "12_b" is
    // slot 1 of unit 12 and plays "skill2", "12_d" plays "skill6". Another id has to state its
    // animation and its units.
    const size_t slot = id.find('_') == id.size() - 2 ? std::string_view("abcd").find(id.back()) : id.npos;
    const bool ofHero = slot != id.npos;
    const std::string animation = fields["animation"].exists() || !ofHero ? fields.need("animation").needText()
                                                                          : std::string("skill") + "1236"[slot];
    const Json units = ofHero ? Json::array({id.substr(0, id.size() - 2)}) : fields.need("units");

    Sheet sheet;
    if (fields["effect"].exists()) sheet.clips[animation] = clipOf(fields["effect"], tone);
    // The bullet uses the same animation name, so it takes the place of an effect given in the
    // same row.
    if (fields["bullet"].exists())
        sheet.clips[animation] = clipOf({{"art", fields["bullet"]}, {"loop", true}, {"length", 0.3}}, tone);
    // A second row of a hero's skill only adds an animation.
    if (!ofHero || !fields["animation"].exists())
        if (Clip hit = clipOf({{"art", fields["hit"].orElse("struck")}}, tone); !hit.sprites.empty())
            sheet.clips["hit" + id] = std::move(hit);
    // This may add clips to `sheet`, so it has to run before the sheet is filed below.
    const Json cast = fields["cast"].exists() ? castOf(fields, animation, tone, sheet) : Json();

    for (const Json& unit : list(units)) {
        file(skillFolder + unit.needText() + "skill", sheet);
        if (!cast.exists()) continue;
        // The cast belongs to the unit's own figure, not to the sheet of the skill, so it is left
        // as a row that amends that figure.
        amendments_.push_back(
            {{{"amends", Json::array({unitFolder + unit.toText()})}, {"animations", {{animation, cast}}}}, row.origin});
    }
}

// Each event is [time, "text", "motion", art]. The art becomes an animation that the event's text names.
Json Effects::castOf(const Json& row, const std::string& animation, const std::string& tone, Sheet& flourishes) {
    std::vector<Json> events;
    for (const Json& event : list(row["cast"])) {
        std::string text = event[1].needText();
        const std::string motion = event[2].toText(text == "flashlight" ? "rally" : "");
        if (event[3].exists()) {
            // Numbered by the place of the event, counting those without art: if only the second
            // has some, its name ends in ".2".
            const std::string name = animation + "." + std::to_string(events.size() + 1);
            flourishes.clips[name] = clipOf({{"art", event[3]}}, tone);
            text = naming(text, name);
        }
        std::vector<Json> entry{event.items()[0], text};
        if (!motion.empty()) entry.emplace_back(motion);
        events.push_back(Json::array(entry));
    }
    // The event written last counts, so the events should stand in order of time. With the last at
    // 0.6 and no length given, the cast takes 1.05.
    const double last = events.empty() ? 0 : events.back().items()[0].needReal();
    return {{"motion", "strike"},
            {"length", row["length"].toReal(last + followThrough)},
            {"loop", flag(row["loop"])},
            {"events", Json::array(events)}};
}

// Each event is [time, "text", art]; the art's own times count from there.
Effects::Clip Effects::clipOf(const Json& entry, const std::string& tone) {
    allowOnly(entry, {"tone", "art", "events", "length", "loop"});
    Clip clip{.loops = flag(entry["loop"])};
    Placing placing{.tone = entry["tone"].toText(tone)};
    // Art outside the events starts at 0, as `placing` has no time yet.
    addArt(clip, entry["art"], placing);
    std::vector<Json> events;
    for (const Json& event : list(entry["events"])) {
        // The length follows the events too, so that one without art still falls within the
        // animation.
        placing.at = clip.length = event.items().at(0).needReal();
        events.push_back(Json::array({placing.at, event[1].needText()}));
        addArt(clip, event[2], placing);
    }
    clip.events = Json::array(events);
    for (const Sprite& sprite : clip.sprites) clip.length = std::max(clip.length, sprite.at + sprite.life);
    // A stated length wins over the computed one, which is at least 0.05. Rounding goes up, 0.731
    // to 0.74, because the length is written with two decimals and must not cut off the end.
    clip.length = std::ceil(entry["length"].toReal(std::max(clip.length, 0.05)) * 100) / 100;

    // What outlasts a loop goes on at its start.
    for (size_t i = 0, count = clip.sprites.size(); clip.loops && i < count; ++i) {
        // Only a stated length can be shorter than the sprites. `count` was taken before the loop,
        // so the copies aren't copied again.
        if (clip.sprites[i].at + clip.sprites[i].life <= clip.length + 1e-3) continue;
        clip.sprites.push_back(clip.sprites[i]);
        // With a length of 1, a sprite from 0.8 to 1.3 gets a copy from -0.2 to 0.3; `addTracks`
        // cuts both at the borders.
        clip.sprites.back().at -= clip.length;
    }
    // Tested after the loop above, so that its copies count as well.
    if (clip.sprites.size() > mostSprites)
        throw DataError("its art has " + std::to_string(clip.sprites.size()) + " sprites; the most is " +
                        std::to_string(mostSprites));
    return clip;
}

void Effects::addArt(Clip& clip, const Json& art, const Placing& placing) {
    // A plain text is short for an item that only names a look. Lists may be nested, and all their
    // items share one placing.
    if (art.isText()) return addLook(clip, {{"look", art}}, placing);
    if (art.isObject()) return addLook(clip, art, placing);
    for (const Json& item : list(art)) addArt(clip, item, placing);
}

// An item names a look, or is a spray itself.
void Effects::addLook(Clip& clip, const Json& item, Placing placing) {
    // What the item says is read in the scope of the look around it. This is taken before the tone
    // changes, so the item's own tone doesn't affect its other values.
    const Scope& outer = placing.scope ? *placing.scope : scopeOf(placing.tone);
    if (item["tone"].exists()) placing.tone = valueOf(item["tone"], outer).text();
    if (!item["look"].exists()) return addSpray(clip, item, outer, placing);
    const auto look = looks_.find(item["look"].needText());
    if (look == looks_.end()) throw DataError("unknown look " + item["look"].dump());
    // Counts the looks around this one; the ninth level throws, which ends a circle of looks.
    if (++placing.depth > 8) throw DataError("looks use each other without end");

    // All other fields of a look are its parameters with their default values.
    const Json defaults = look->second.fields.with("look", {}).with("art", {});
    Scope scope{&scopeOf(placing.tone)};
    // Defaults see the tone but not each other, nor the parameters of the look outside. What that
    // one wants to pass on must be written in the item.
    for (const auto& [key, value] : defaults.members()) scope.values[key] = valueOf(value, *scope.outer);
    // Without "cells" both loops below run once, with no offset and no delay.
    Value::List cells{0., 0., 0., 0.};
    double size = 1;
    for (const auto& [key, written] : item.members()) {
        if (key == "look" || key == "tone") continue;
        const Value value = valueOf(written, outer);
        if (key == "at") {
            placing.at += value.number();
        } else if (key == "pos") {
            // Scaled by the size around the item, not by its own, which is collected apart and
            // applied after the loop. The order of the keys thus makes no difference.
            placing.pos += pointOf(value) * placing.size;
        } else if (key == "size") {
            size = value.number();
        } else if (key == "cells") {
            cells = value.list();
            if (cells.size() != 4) throw DataError("cells are [first column, last column, first row, last row]");
        } else {
            // Catches misspelled keys, which would otherwise do nothing.
            if (!defaults[key].exists()) throw DataError("the look " + look->first + " has no parameter '" + key + "'");
            scope.values[key] = value;
        }
    }
    placing.size *= size;
    placing.scope = &scope;
    for (double row = cells[3].number(); row >= cells[2].number(); --row) {
        for (double column = cells[0].number(); column <= cells[1].number(); ++column) {
            // Each cell starts from a fresh copy, so offsets and delays don't add up from one to
            // the next.
            Placing one = placing;
            // The distance between cells is not scaled, however large the look is.
            one.pos += {column * cellSize.x, row * cellSize.y};
            // The cell at column 3, row 4 is 5 cells away and starts 0.175 later.
            one.at += waveDelay * std::hypot(column, row);
            addArt(clip, look->second.fields["art"], one);
        }
    }
}

void Effects::addSpray(Clip& clip, const Json& spray, const Scope& outer, const Placing& placing) {
    allowOnly(spray, {"shape", "picture", "bone", "tone", "count", "at", "life", "steps", "ease", "pos", "scale",
                      "turn", "fade"});
    // The spray's own values go into this inner scope and hide outer ones of the same name.
    Scope scope{&outer};
    const auto numberOf = [&](const char* key, double otherwise) {
        return spray[key].exists() ? valueOf(spray[key], scope).number() : otherwise;
    };
    // Both are read before "n", "i" and "seed" are set here, so they can't depend on the single
    // sprite.
    const int count = int(numberOf("count", 1)), steps = int(numberOf("steps", 0));
    // A list of values, or one; with "steps" that one is asked at so many moments `t`.
    const auto channel = [&](const char* key, Point otherwise) {
        const Json written = spray[key];
        if (!written.exists()) return std::vector{otherwise};
        // A position is itself an array, so [1, 2] is one point there, and only an array of arrays
        // is a list. For a scale, [1, 2] means two values, one after the other.
        const bool isOne = !written.isArray() || (key == std::string_view("pos") && !written.items().at(0).isArray());
        std::vector<Point> values;
        for (int step = 0; isOne && step <= steps; ++step) {
            // With 4 steps `t` takes the five values 0, 0.25, 0.5, 0.75 and 1; without steps it is
            // 0.
            scope.values["t"] = steps ? double(step) / steps : 0;
            values.push_back(pointOf(valueOf(written, scope)));
        }
        if (!isOne)
            for (const Json& value : written.items()) values.push_back(pointOf(valueOf(value, scope)));
        // Values that don't change shrink to one, which is later written as a single key.
        if (std::ranges::count(values, values.at(0)) == std::ssize(values)) values.resize(1);
        return values;
    };
    scope.values["n"] = double(count);
    for (int i = 0; i < count; ++i) {
        scope.values["i"] = double(i);
        // Differs for each sprite of the animation, yet stays the same from build to build as long
        // as the sprites before it do.
        scope.values["seed"] = double(clip.sprites.size() + 1);
        Sprite sprite{.display = spray["picture"].exists()
                                     ? Json(valueOf(spray["picture"], scope).text()).dump()
                                     : displayOf(valueOf(spray.need("shape"), scope).text(), placing.tone, spray),
                      .bone = spray["bone"].exists() ? valueOf(spray["bone"], scope).text() : "",
                      .at = placing.at + numberOf("at", 0),
                      .life = numberOf("life", 0.4),
                      .ease = spray["ease"].toText(),
                      .pos = channel("pos", {}),
                      .scale = channel("scale", {1, 1}),
                      .turn = channel("turn", {}),
                      .fade = channel("fade", {1, 1})};
        // `addTracks` divides by the life.
        if (sprite.life <= 0) spray.fail("its life is not above 0");
        // Up to here the values are in the spray's own measure; now they become those of the
        // figure, with opacity from 0 to 255. Turns need no change.
        for (Point& pos : sprite.pos) pos = placing.pos + pos * placing.size;
        for (Point& scale : sprite.scale) scale = scale * placing.size;
        for (Point& fade : sprite.fade) fade = fade * 255;
        clip.sprites.push_back(std::move(sprite));
    }
}

// "flame"; of a family, "thing/lotus".
std::string Effects::displayOf(const std::string& shape, const std::string& tone, const Json& place) {
    const size_t slash = shape.find('/');
    // A family shares one box and one drawing, which is told the member by name.
    const std::string family = shape.substr(0, slash), member = slash == shape.npos ? "" : shape.substr(slash + 1);
    const std::string picture = shapeFolder + tone + "/" + shape + ".png";
    // An empty entry means that the picture wasn't requested yet. It is filled at the very end, so
    // a failure on the way leaves it empty.
    std::string& display = displays_[picture];
    if (!display.empty()) return display;
    const auto found = shapes_.find(family);
    if (found == shapes_.end()) place.fail("unknown shape '" + shape + "'");

    // A copy, since the values set below belong to this shape and must not reach the kept scope of
    // the tone.
    Scope scope = scopeOf(tone);
    const Value box = valueOf(found->second, scope);
    if (box.list().size() != 4) found->second.fail("a box is [left, top, right, bottom]");
    const double left = box.list()[0].number(), bottom = box.list()[3].number();
    // y grows downwards in a box. [-40, -60, 40, 20] is 80 by 80, and its anchor, the share of the
    // size from the left and from the bottom to the zero point, is 0.5 and 0.25.
    const double width = box.list()[2].number() - left, height = bottom - box.list()[1].number();
    scope.values["drawing"] = "effect/" + family;
    scope.values["member"] = member;
    scope.values["box"] = box;
    painter_.draw({.name = picture,
                   .origin = origin_,
                   .drawing = "figure/part",
                   .size = Value::List{width * density, height * density},
                   .edges = Edges::clear},
                  std::move(scope));
    return display = Json{{"picture", picture},
                          {"anchor", Json::array({-left / width, bottom / height})},
                          {"size", Json::array({width, height})}}
                         .dump();
}

const Scope& Effects::scopeOf(const std::string& tone) {
    // Scopes of looks point to the kept entry as their outer one, so entries must not be removed
    // while art is expanded.
    if (!tones_.contains(tone)) tones_[tone] = painter_.family({{{"with", "hue/" + tone}}, origin_}).at(0).scope;
    return tones_[tone];
}

// As the painter's, but it reads each formula once.
Value Effects::valueOf(const Json& json, const Scope& scope) {
    // Arrays are taken apart here, so that the formulas within them are kept too.
    if (json.isArray()) {
        Value::List items;
        for (const Json& item : json.items()) items.push_back(valueOf(item, scope));
        return items;
    }
    if (!json.isText()) return Painter::valueOf(json, scope);
    // A spray asks the same formula for every sprite and every step, so it is parsed at the first
    // use and then only run.
    Formula& formula = formulas_[json.toText()];
    if (!formula) formula = FormulaReader::pattern(json.toText());
    return formula(scope);
}

void Effects::file(const std::string& figure, const Sheet& more) {
    // An existing sheet stays as it is: the first row to name the figure decides its origin and
    // whether it is upright. Later rows only add animations.
    Sheet& sheet = sheets_.try_emplace(figure, Sheet{origin_, more.upright}).first->second;
    for (const auto& [name, clip] : more.clips)
        if (!sheet.clips.emplace(name, clip).second) throw DataError(figure + " has an animation " + name + " already");
}

std::vector<Effects::File> Effects::files() const {
    std::vector<File> files;
    for (const auto& [name, sheet] : sheets_) files.push_back({name, sheet.origin, textOf(sheet)});
    return files;
}

// The n-th sprites of all animations share a bone; named bones lie over those. They are written facing right, and the
// root turns them left.
std::string Effects::textOf(const Sheet& sheet) {
    // Filled while the animations are written, because a bone's displays come from all of them.
    // That is why the animations go into a text of their own and are joined to the bones at the
    // end.
    std::map<std::pair<std::string, size_t>, std::vector<std::string>> bones;  // their displays, by name or number
    const auto nameOf = [](const auto& key) { return key.first.empty() ? std::to_string(key.second) : key.first; };
    std::string animations;
    for (const auto& [name, clip] : sheet.clips) {
        animations += (animations.empty() ? "\n" : ",\n") + Json(name).dump() +
                      ":{\"length\":" + shortNumber(clip.length, 100) + ",\"loop\":" + Json(clip.loops).dump() +
                      ",\"events\":" + clip.events.dump() + ",\"tracks\":{";
        for (size_t i = 0; i < clip.sprites.size(); ++i) {
            const Sprite& sprite = clip.sprites[i];
            // Unnamed sprites have an empty name and their number as the key. The map therefore
            // sorts them first, by number and not by text, and the named bones follow.
            const std::pair key{sprite.bone, sprite.bone.empty() ? i : 0};
            std::vector<std::string>& displays = bones[key];
            // Animations that show the same display on a bone share its slot.
            const auto slot = size_t(std::ranges::find(displays, sprite.display) - displays.begin());
            if (slot == displays.size()) displays.push_back(sprite.display);
            animations += (i ? ",\"" : "\"") + nameOf(key) + "\":";
            addTracks(animations, sprite, slot, clip.length);
        }
        animations += "}}";
    }
    std::string text = sheet.upright ? R"({"bones":[{"name":"root"})" : R"({"bones":[{"name":"root","scale":[-1,1]})";
    for (const auto& [key, displays] : bones) {
        // A bone starts out hidden, so one that an animation has no track for isn't shown by its
        // defaults.
        text += ",\n{\"name\":\"" + nameOf(key) + R"(","parent":"root","opacity":0,"display":-1,"displays":[)";
        for (const std::string& display : displays) text += display + ",";
        // Replaces the last comma. Each bone here has at least one display, so there is one to
        // replace.
        text.back() = ']';
        text += "}";
    }
    return text + "],\"animations\":{" + animations + "}}\n";
}

void Effects::addTracks(std::string& text, const Sprite& sprite, size_t display, double length) {
    // The part of the sprite's life that falls within the animation. From 0.2 to 0.6 in a length
    // of 1, display 0 gives the keys [0,-1], [0.2,0] and [0.6,-1]; at a border the hiding key is
    // left out.
    const double from = std::clamp(sprite.at, 0., length), to = std::clamp(sprite.at + sprite.life, 0., length);
    text += "{\"display\":[" + std::string(from > 0 ? "[0,-1]," : "") + "[" + shortNumber(from, 1000) + "," +
            std::to_string(display) + "]" + (to < length ? ",[" + shortNumber(to, 1000) + ",-1]" : "") + "]";

    const auto add = [&](const char* channel, const std::vector<Point>& values, bool isPair, double steps, bool eased) {
        text += std::string(",\"") + channel + "\":[";
        const auto key = [&](double time, Point value) {
            text += "[" + shortNumber(time, 1000) + "," + shortNumber(value.x, steps) +
                    (isPair ? "," + shortNumber(value.y, steps) : "") + (eased ? ",\"" + sprite.ease + "\"]," : "],");
        };
        // A constant value needs no timing.
        if (values.size() == 1) key(0, values[0]);
        for (size_t i = 0; values.size() > 1 && i < values.size(); ++i) {
            const double gap = sprite.life / double(values.size() - 1), time = sprite.at + gap * double(i);
            const double cut = std::clamp(time, from, to);
            // A key outside the visible part moves to its border and takes the value that holds
            // there. With three values from -0.25 over a life of 1, the first key moves to 0 and
            // lies halfway to the second. One that is a whole gap or more outside is dropped, as a
            // nearer key covers the border.
            if (std::abs(cut - time) < gap)
                key(cut, valueAt(values, std::clamp((cut - sprite.at) / sprite.life, 0., 1.)));
        }
        if (text.back() == ',') text.pop_back();
        text += "]";
    };
    const bool eased = !sprite.ease.empty();
    // Channels that stay at rest are left out to keep the file small.
    if (sprite.pos != std::vector{Point{}}) add("pos", sprite.pos, true, 1, eased);
    if (sprite.scale != std::vector{Point{1, 1}}) add("scale", sprite.scale, true, 100, eased);
    if (sprite.turn != std::vector{Point{}}) add("rotation", sprite.turn, false, 1, eased);
    // Written even when constant, since the bones start with an opacity of 0.
    add("opacity", sprite.fade, false, 1, false);
    text += "}";
}

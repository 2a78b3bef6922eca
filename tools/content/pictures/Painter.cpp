#include "tools/content/pictures/Painter.h"

#include "tools/content/Work.h"
#include "tools/content/pictures/Raster.h"

namespace {

bool isParameter(std::string_view key) {
    constexpr std::string_view others[] = {"name", "template", "size", "each", "with", "set"};
    return std::ranges::find(others, key) == std::end(others);
}

Value valueOf(const Json& json, const Scope& scope) {
    if (json.isText()) return FormulaReader::pattern(json.toText())(scope);
    if (json.isBool()) return json.toBool();
    if (!json.isArray()) return json.needReal();
    Value::List items;
    for (const Json& item : json.items()) items.push_back(valueOf(item, scope));
    return items;
}

PixelSize sizeOf(const Value& size) {
    const auto fits = [](const Value& side) { return side.number() >= 1 && side.number() <= 4096; };
    const Value::List& sides = size.list();
    if (sides.size() != 2 || !std::ranges::all_of(sides, fits))
        throw DataError("a size is [width, height], each from 1 to 4096");
    return {int(std::ceil(sides[0].number())), int(std::ceil(sides[1].number()))};
}

}  // namespace

Painter::Painter(const Path& content, Output& output, std::string version)
    : output_(output), version_(std::move(version)), templates_(content / "templates") {
    for (const auto& [name, value] : readJsonFile(content / "palette.json")->members())
        withOrigin(value.where(), [&] { palette_.values.emplace(name, valueOf(value, palette_)); });
    for (const Row& row : readRows(content, "pictures")) {
        const Json name = row.fields["set"];
        if (!name.exists()) {
            listed_.push_back(row);
        } else if (const auto [first, isNew] = sets_.emplace(name.toText(), row); !isNew) {
            throw DataError(row.origin + ": set " + name.dump() + " is given twice, first at " + first->second.origin);
        }
    }
}

void Painter::add(const Row& row) {
    addFamily(row, row.fields["each"].members(), {&palette_});
}

void Painter::addListed() {
    for (const Row& row : listed_) add(row);
}

Json Painter::set(const std::string& name) const {
    return withSets({{"with", name}}, palette_).with("with", {}).with("set", {});
}

void Painter::addFamily(const Row& row, std::span<const Json::Member> ranges, const Scope& scope) {
    if (ranges.empty()) return addOne(row, scope);
    Value::List values;
    withOrigin(row.origin, [&] { values = valuesOfRange(ranges[0].value); });
    for (const Value& value : values) {
        Scope member = scope;
        member.values[ranges[0].key] = value;
        addFamily(row, ranges.subspan(1), member);
    }
}

void Painter::addOne(const Row& row, Scope scope) {
    std::string name, drawing;
    PixelSize size;
    withOrigin(row.origin, [&] {
        const Json fields = withSets(row.fields, scope);
        for (const auto& [key, value] : fields.members())
            if (isParameter(key)) scope.values.insert_or_assign(key, valueOf(value, scope));
        for (const char* key : {"name", "template", "size"})
            if (!fields[key].exists()) throw DataError(std::string("the row has no \"") + key + "\"");
        name = valueOf(fields["name"], scope).text();
        drawing = valueOf(fields["template"], scope).text();
        size = sizeOf(valueOf(fields["size"], scope));
        if (!templates_.has(drawing)) throw DataError("unknown template '" + drawing + "'");
        const Json shared = withSets({{"with", row.fields["with"]}}, scope);
        for (const auto& [key, value] : row.fields.members())
            if (isParameter(key) && !templates_.takes(drawing, key) && !shared[key].exists())
                throw DataError(drawing + " has no parameter '" + key + "'");
    });
    scope.values["w"] = double(size.width);
    scope.values["h"] = double(size.height);
    const std::string heading = Value({version_, scope["w"], scope["h"]}).text();
    output_.add({
        .name = name,
        .origin = row.origin,
        .recipe = [=, this] { return "<!-- " + heading + " -->" + templates_.expand(drawing, scope); },
        .make = [=](const std::string& elements) { return rasterize(elements, size, name); },
    });
}

// A list, "1..12", or "hero/*" for the ends of the names of all sets that begin so.
Value::List Painter::valuesOfRange(const Json& range) const {
    if (range.isArray()) return valueOf(range, palette_).list();
    std::string text = range.needText();
    if (!text.ends_with('*')) return valueOf("{" + text + "}", palette_).list();
    text.pop_back();
    Value::List ends;
    for (const auto& [name, row] : sets_)
        if (name.starts_with(text)) ends.emplace_back(name.substr(text.size()));
    return ends.empty() ? throw DataError("no set's name begins with '" + text + "'") : ends;
}

Json Painter::withSets(const Json& fields, const Scope& scope, int depth) const {
    const Json with = fields["with"];
    if (!with.exists()) return fields;
    if (depth > 16) throw DataError("sets build on each other without end");
    Json merged = Json::object();
    for (const Json& pattern : with.isArray() ? with.items() : std::vector{with}) {
        const std::string name = valueOf(pattern, scope).text();
        const auto found = sets_.find(name);
        if (found == sets_.end()) throw DataError("unknown set '" + name + "'");
        merged = merged.with(withSets(found->second.fields, scope, depth + 1));
    }
    return merged.with(fields);
}

/*
 * Turns rows of the picture tables into orders and these into entries of the output. The
 * constructor reads the palette and files the sets before any row is added. A row is then spread
 * over its "each" ranges by gather, laid over its sets and given its values by memberOf, and
 * checked by orderOf. draw renders nothing itself: it hands the output closures that reach back
 * into this Painter for templates and digests, and into the palette through their scope.
 */
#include "tools/content/pictures/Painter.h"

#include <sstream>

#include "tools/content/Work.h"
#include "tools/content/pictures/Raster.h"

namespace {

PixelSize sizeOf(const Value& size) {
    const auto fits = [](const Value& side) { return side.number() >= 1 && side.number() <= 4096; };
    const Value::List& sides = size.list();
    if (sides.size() != 2 || !std::ranges::all_of(sides, fits))
        throw DataError("a size is [width, height], each from 1 to 4096");
    // Rounded up after the check: 100.2 becomes 101, 0.5 is refused, and 4096 can't be passed.
    return {int(std::ceil(sides[0].number())), int(std::ceil(sides[1].number()))};
}

}  // namespace

// What is not listed here counts as a parameter, so a new key that steers the row itself must be
// added, or orderOf will want the template to take it.
bool Painter::isParameter(std::string_view key) {
    constexpr std::string_view others[] = {"name", "template", "size", "each", "with", "set"};
    return std::ranges::find(others, key) == std::end(others);
}

Value Painter::valueOf(const Json& json, const Scope& scope) {
    if (json.isText()) return FormulaReader::pattern(json.toText())(scope);
    if (json.isBool()) return json.toBool();
    if (!json.isArray()) return json.needReal();
    Value::List items;
    for (const Json& item : json.items()) items.push_back(valueOf(item, scope));
    return items;
}

Painter::Painter(const Path& content, Output& output, Versions versions)
    : output_(output), versions_(std::move(versions)), templates_(content / "templates") {
    // Reckoned with the palette so far, so a value may use those before it.
    for (const auto& [name, value] : readJsonFile(content / "palette.json")->members())
        withOrigin(value.where(), [&] { palette_.values.emplace(name, valueOf(value, palette_)); });
    commonDigest_ = digestOf(versions_.language + versions_.raster + palette_.digest());
    for (const Row& row : readRows(content, "pictures")) {
        if (const Json name = row.fields["set"]; name.exists())
            fileRow(sets_, "set", name, row);
        else
            listed_.push_back(row);
    }
}

void Painter::add(const Row& row) {
    for (const Member& member : family(row)) {
        Order order;
        withOrigin(row.origin, [&] { order = orderOf(row, member); });
        draw(order, member.scope);
    }
}

std::vector<Painter::Member> Painter::family(const Row& row) const {
    std::vector<Member> members;
    withOrigin(row.origin, [&] { gather(members, row, row.fields["each"].members(), {&palette_}); });
    return members;
}

void Painter::addListed() {
    for (const Row& row : listed_) add(row);
}

Json Painter::set(const std::string& name) const {
    return withSets({{"with", name}}, palette_).with("with", {}).with("set", {});
}

void Painter::gather(std::vector<Member>& members, const Row& row, std::span<const Json::Member> ranges,
                     Scope scope) const {
    if (ranges.empty()) return members.push_back(memberOf(row, std::move(scope)));
    for (const Value& value : valuesOfRange(ranges[0].value)) {
        scope.values[ranges[0].key] = value;
        // The scope goes on as a copy, so deeper ranges leave this one as it is. Ranges of 3 and 2
        // values make 6 members, the last range changing fastest.
        gather(members, row, ranges.subspan(1), scope);
    }
}

Painter::Member Painter::memberOf(const Row& row, Scope scope) const {
    // Done before the parameters have values, so the names of sets may use the palette and "each",
    // but not the row's parameters.
    const Json fields = withSets(row.fields, scope), shared = withSets({{"with", row.fields["with"]}}, scope);
    // A parameter may use those reckoned before it, and replaces an "each" value of the same name.
    for (const auto& [key, value] : fields.members())
        if (isParameter(key)) scope.values.insert_or_assign(key, valueOf(value, scope));
    return {fields, shared, std::move(scope)};
}

Value Painter::Member::need(const std::string& key) const {
    return fields[key].exists() ? valueOf(fields[key], scope) : throw DataError("the row has no \"" + key + "\"");
}

Json Painter::Member::filledFields() const {
    std::vector<Json::Member> filled = fields.with("name", {}).with("each", {}).members();
    // Ends as text even where a lone formula gives a number. Lists stay as written, with their
    // formulas.
    for (auto& [key, value] : filled)
        if (value.isText()) value = need(key).text();
    return Json::object(filled);
}

Painter::Order Painter::orderOf(const Row& row, const Member& member) const {
    const std::string name = member.need("name").text(), drawing = member.need("template").text();
    const Value size = member.need("size");
    if (!templates_.has(drawing)) throw DataError("unknown template '" + drawing + "'");
    // A key that the sets have too may pass, so a row can override a shared value that its
    // template doesn't take.
    for (const auto& [key, value] : row.fields.members())
        if (isParameter(key) && !templates_.takes(drawing, key) && !member.shared[key].exists())
            throw DataError(drawing + " has no parameter '" + key + "'");
    return {.name = name, .origin = row.origin, .drawing = drawing, .size = size};
}

void Painter::draw(const Order& order, Scope scope) {
    PixelSize size;
    withOrigin(order.origin, [&] { size = sizeOf(order.size); });
    scope.values["w"] = double(size.width);
    scope.values["h"] = double(size.height);
    // recipe and stamp may outlive this call and share this one scope.
    const auto shared = std::make_shared<const Scope>(std::move(scope));
    const std::string heading =
        Value({versions_.raster, double(size.width), double(size.height), double(order.edges == Edges::clear)}).text();
    output_.add({
        .name = order.name,
        .origin = order.origin,
        .recipe =
            [=, this] {
                auto [elements, used] = templates_.expand(order.drawing, *shared);
                // The heading makes the recipe differ when the same elements are to have another
                // size, edge rule or raster version.
                return Output::Recipe{"<!-- " + heading + " -->" + elements, std::move(used)};
            },
        .make =
            [=](const std::string& elements) { return rasterize(elements, size, order.name, {.edges = order.edges}); },
        .stamp =
            [=, this](std::string_view used) {
                // Needs no expanding: the names in `used` are enough to find the templates'
                // digests.
                return digestOf(commonDigest_ + heading + order.drawing + shared->digest() + templates_.digestOf(used));
            },
    });
}

// A list, "1..12", "1..3 7..9", or "hero/*" for the ends of the names of all sets that begin so.
Value::List Painter::valuesOfRange(const Json& range) const {
    if (range.isArray()) return valueOf(range, palette_).list();
    std::string text = range.needText();
    if (!text.ends_with('*')) {
        Value::List values;
        std::istringstream words(text);
        for (std::string word; words >> word;) {
            // The braces make a word one formula that keeps its kind, a list. Words end at blanks,
            // so "1 .. 3" would fall into three.
            const Value part = valueOf("{" + word + "}", palette_);
            values.insert(values.end(), part.list().begin(), part.list().end());
        }
        return values;
    }
    text.pop_back();
    Value::List ends;
    for (const auto& [name, row] : sets_)
        if (name.starts_with(text)) ends.emplace_back(name.substr(text.size()));
    return ends.empty() ? throw DataError("no set's name begins with '" + text + "'") : ends;
}

Json Painter::withSets(const Json& fields, const Scope& scope, int depth) const {
    const Json with = fields["with"];
    if (!with.exists()) return fields;
    // A set that leads back to itself ends here instead of filling the stack.
    if (depth > 16) throw DataError("sets build on each other without end");
    Json merged = Json::object();
    for (const Json& pattern : with.isArray() ? with.items() : std::vector{with}) {
        const std::string name = valueOf(pattern, scope).text();
        const auto found = sets_.find(name);
        if (found == sets_.end()) throw DataError("unknown set '" + name + "'");
        // Later sets lie over earlier ones, and at the end the fields themselves over all of them.
        merged = merged.with(withSets(found->second.fields, scope, depth + 1));
    }
    return merged.with(fields);
}

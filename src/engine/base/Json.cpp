/*
 * Wraps Boost.JSON trees in handles that are cheap to copy: each one shares ownership of a whole
 * document and points at one value inside it, so going down to a member copies no JSON. Builders
 * and the parser fill a document first and hand it out as const, and with() changes a copy, so
 * threads can read a tree without locking. The to...() readers fall back to a default where a
 * value can't be converted; the need...() ones throw through fail(), which finds the value's path
 * by searching the document for its address.
 */
#include "engine/base/Json.h"

#include <boost/json.hpp>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>
#include <ostream>

namespace json = boost::json;

// What is built in the arena costs a few allocations in all, and nothing to free.
struct Json::Document {
    // The root keeps the memory resource it was built with, so `arena` stays unused here. A parsed
    // value brings along its own counted resource.
    explicit Document(json::value&& value, std::string_view from) : root(std::move(value)), origin(from) {}
    explicit Document(json::kind kind)
        : root(kind == json::kind::object ? json::value(json::object_kind, &arena)
                                          : json::value(json::array_kind, &arena)) {}

    // Must stand before `root`: members are built in this order and destroyed in reverse, and the
    // root's contents may live in the arena.
    json::monotonic_resource arena;
    json::value root;
    std::string origin;
};

namespace {

std::string_view view(const json::string& text) {
    return {text.data(), text.size()};
}

// The limits lie just inside those of int64_t (about 9.22e18), so a cast after this test is always
// defined. NaN fails both comparisons and counts as not fitting.
bool fitsInt(double number) {
    return number > -9.2e18 && number < 9.2e18;
}

// Blanks around the number are allowed, anything else is not: " 12 " gives 12, but "12px" and ""
// give nothing. The check for finite values is there because from_chars also reads "inf" and
// "nan".
template <class N>
std::optional<N> numberIn(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r\n");
    if (first == text.npos) return {};
    text = text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
    N number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size() || !std::isfinite(number)) return {};
    return number;
}

std::optional<double> realOf(const json::value* value) {
    if (value && value->is_number()) return value->to_number<double>();
    return value && value->is_string() ? numberIn<double>(view(value->get_string())) : std::nullopt;
}

// Whole numbers are read directly first, since a detour through double loses digits above 2^53:
// "9007199254740993" would end in 2. Only then does "12.9" go through realOf() and get cut to 12.
std::optional<int64_t> intOf(const json::value* value) {
    if (value && value->is_int64()) return value->get_int64();
    if (value && value->is_string())
        if (const auto whole = numberIn<int64_t>(view(value->get_string()))) return whole;
    const auto real = realOf(value);
    return real && fitsInt(*real) ? std::optional(int64_t(*real)) : std::nullopt;
}

std::string numberText(const json::value& number) {
    if (number.is_int64()) return std::to_string(number.get_int64());
    if (number.is_uint64()) return std::to_string(number.get_uint64());
    const double real = number.get_double();
    // JSON has no way to write infinity or NaN.
    if (!std::isfinite(real)) return "null";
    // A real without a fraction is written like an integer: 2.0 becomes "2", not "2.0" or "2e+00".
    if (fitsInt(real) && real == std::trunc(real)) return std::to_string(int64_t(real));
    char text[32];
    return {text, std::to_chars(text, text + sizeof text, real, std::chars_format::general, 14).ptr};
}

// Text without quotes, backslashes or control characters is copied as it is; the rest goes to the
// library for escaping. The bytes are compared as unsigned, or those of UTF-8 letters could be
// negative and look like control characters.
void writeText(std::string& out, std::string_view text) {
    const bool plain = std::ranges::none_of(text, [](unsigned char c) { return c < ' ' || c == '"' || c == '\\'; });
    if (plain)
        out.append(1, '"').append(text).append(1, '"');
    else
        out += json::serialize(json::string_view(text));
}

void write(std::string& out, const json::value& value) {
    const char* separator = "";
    if (const json::object* members = value.if_object()) {
        out += '{';
        for (const auto& member : *members) {
            // The exchange yields "" for the first member and "," from then on, so no comma leads
            // or trails.
            writeText(out += std::exchange(separator, ","), member.key());
            write(out += ':', member.value());
        }
        out += '}';
    } else if (const json::array* items = value.if_array()) {
        out += '[';
        for (const json::value& item : *items) write(out += std::exchange(separator, ","), item);
        out += ']';
    } else if (value.is_string()) {
        writeText(out, view(value.get_string()));
    } else {
        out += value.is_number() ? numberText(value) : json::serialize(value);
    }
}

// Compares addresses, not contents, so an equal value elsewhere in the tree is not mistaken for
// the wanted one. The path grows on the way back: "" at the value itself, then "/cost", "/3/cost"
// and "/items/3/cost". An empty optional means that it isn't in this branch.
std::optional<std::string> pathTo(const json::value* wanted, const json::value& from) {
    if (&from == wanted) return "";
    if (const json::object* members = from.if_object())
        for (const auto& member : *members)
            if (auto rest = pathTo(wanted, member.value())) return "/" + std::string(member.key()) + *rest;
    if (const json::array* items = from.if_array())
        for (size_t i = 0; i < items->size(); ++i)
            if (auto rest = pathTo(wanted, (*items)[i])) return "/" + std::to_string(i) + *rest;
    return {};
}

// Unlike the library's own comparison, 2 equals 2.0.
bool same(const json::value& a, const json::value& b) {
    if (a.is_number() && b.is_number() && a.kind() != b.kind()) return a.to_number<double>() == b.to_number<double>();
    if (a.is_array() && b.is_array()) return std::ranges::equal(a.get_array(), b.get_array(), same);
    if (!a.is_object() || !b.is_object()) return a == b;
    // Keys are unique within an object, so equal sizes and a match in `b` for each member of `a`
    // are enough; there is no need to look the other way round.
    return a.get_object().size() == b.get_object().size() && std::ranges::all_of(a.get_object(), [&](const auto& m) {
               const json::value* other = b.get_object().if_contains(m.key());
               return other && same(m.value(), *other);
           });
}

// Nothing and null both remove the key. The value is copied into the memory of `members`, so it
// needn't outlive the call. A key that is there already keeps its place and takes the new value,
// and stable_erase() keeps the others in order, where a plain erase() would move the last one into
// the gap.
void put(json::object& members, std::string_view key, const json::value* value) {
    if (value && !value->is_null())
        members.insert_or_assign(key, *value);
    else
        members.stable_erase(key);
}

}  // namespace

Json Json::own(json::value&& value, std::string_view origin) {
    auto document = std::make_shared<const Document>(std::move(value), origin);
    // Taken before the document pointer is moved away; the document itself stays where it is, so
    // the address remains good.
    const json::value* root = &document->root;
    return Json(std::move(document), root);
}

Json::Json(std::initializer_list<Member> members) : Json(object(members)) {}
Json::Json(std::string_view text) : Json(own(json::string(text))) {}
Json Json::ofBool(bool flag) {
    static const Json yes = own(json::value(true)), no = own(json::value(false));
    return flag ? yes : no;
}
Json Json::ofInt(int64_t number) {
    static const std::vector<Json> small = [] {  // as most are
        std::vector<Json> numbers;
        for (int64_t one = 0; one < 1000; ++one) numbers.push_back(own(json::value(one)));
        return numbers;
    }();
    // 0 to 999 share ready-made documents; a negative number or 1000 gets one of its own.
    return number >= 0 && size_t(number) < small.size() ? small[size_t(number)] : own(json::value(number));
}
Json Json::ofReal(double number) {
    return own(json::value(number));
}

Json Json::object(const std::vector<Member>& members) {
    static const Json empty = own(json::object());  // shared, since thousands of fields start as it
    if (members.empty()) return empty;
    const auto made = std::make_shared<Document>(json::kind::object);
    // Reserved at once because a monotonic arena doesn't reuse the tables that a growing object
    // leaves behind.
    made->root.get_object().reserve(members.size());
    // Of two members with the same key the later one wins, and a later one that is nothing takes
    // the earlier one out.
    for (const Member& member : members) put(made->root.get_object(), member.key, member.value.value_);
    return Json(made, &made->root);
}

Json Json::array(const std::vector<Json>& items) {
    static const Json empty = own(json::array());
    if (items.empty()) return empty;
    const auto made = std::make_shared<Document>(json::kind::array);
    json::array& list = made->root.get_array();
    list.reserve(items.size());
    // Nothing is stored as null, not left out as in an object, so that the items after it keep
    // their index.
    for (const Json& item : items) item.value_ ? list.push_back(*item.value_) : list.push_back(nullptr);
    return Json(made, &made->root);
}

Json Json::parse(std::string_view text) {
    Result<Json> parsed = read(text, {});
    return parsed ? *parsed : Json();
}

Result<Json> Json::read(std::string_view text, std::string_view origin) {
    // The parser would refuse a UTF-8 byte order mark as a syntax error.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    json::parse_options options;
    // Deeper nesting is reported as an error. It also bounds the recursion of write(), same() and
    // pathTo() on parsed documents.
    options.max_depth = 128;
    options.allow_comments = options.allow_trailing_commas = options.allow_invalid_utf8 = true;
    json::parser parser({}, options);
    // The resource is counted, so it lives on with the released value after the parser is gone.
    // The length of the text is a first guess at the memory needed.
    parser.reset(json::make_shared_resource<json::monotonic_resource>(text.size()));
    json::error_code error;
    const size_t taken = parser.write(text.data(), text.size(), error);
    if (!error) return own(parser.release(), origin);
    const auto line = 1 + std::ranges::count(text.substr(0, taken), '\n');
    return Failure{std::string(origin) + " line " + std::to_string(line) + ": " + error.message()};
}

bool Json::exists() const {
    return value_ && !value_->is_null();
}
bool Json::isBool() const {
    return value_ && value_->is_bool();
}
bool Json::isNumber() const {
    return value_ && value_->is_number();
}
bool Json::isText() const {
    return value_ && value_->is_string();
}
bool Json::isArray() const {
    return value_ && value_->is_array();
}
bool Json::isObject() const {
    return value_ && value_->is_object();
}

// The result shares this document, so it stays valid when the parent handle goes. A miss gives an
// empty Json, which can be indexed again: `json["a"]["b"]` needs no check in between.
Json Json::operator[](std::string_view key) const {
    const json::value* member = isObject() ? value_->get_object().if_contains(key) : nullptr;
    return member ? Json(document_, member) : Json();
}

Json Json::operator[](size_t index) const {
    const json::value* item = isArray() ? value_->get_array().if_contains(index) : nullptr;
    return item ? Json(document_, item) : Json();
}

size_t Json::size() const {
    if (isArray()) return value_->get_array().size();
    return isObject() ? value_->get_object().size() : 0;
}

std::vector<Json> Json::items() const {
    std::vector<Json> all;
    all.reserve(size());
    if (isArray())
        for (const json::value& item : value_->get_array()) all.push_back(Json(document_, &item));
    // Does nothing for an array, so only one of the two loops ever adds items.
    eachMember([&](std::string_view, const Json& value) { all.push_back(value); });
    return all;
}

std::vector<Json::Member> Json::members() const {
    std::vector<Member> all;
    all.reserve(size());
    eachMember([&](std::string_view key, const Json& value) { all.push_back({std::string(key), value}); });
    return all;
}

void Json::eachMember(const std::function<void(std::string_view, const Json&)>& visit) const {
    if (!isObject()) return;
    const json::object& members = value_->get_object();
    Json value = *this;  // keeps the document even when `visit` overwrites this handle
    for (const auto& member : members) {
        // One handle is pointed at each member in turn, which saves counting a reference for each.
        // `visit` has to copy it to keep it beyond the call.
        value.value_ = &member.value();
        visit(member.key(), value);
    }
}

// Text that reads as a number is judged as one, so "0.0" is false. Any other text is true unless
// it is empty or "false", hence "no" is true; arrays and objects are true even when empty.
bool Json::toBool(bool otherwise) const {
    if (!exists()) return otherwise;
    if (isBool()) return value_->get_bool();
    if (const auto number = realOf(value_)) return *number != 0;
    return !isText() || (!value_->get_string().empty() && value_->get_string() != "false");
}

// A bool gives 1 or 0 and never `otherwise`; intOf() takes no bools, so they are handled first.
int64_t Json::toInt(int64_t otherwise) const {
    return isBool() ? toBool() : intOf(value_).value_or(otherwise);
}

double Json::toReal(double otherwise) const {
    return isBool() ? toBool() : realOf(value_).value_or(otherwise);
}

std::string Json::toText(std::string_view otherwise) const {
    if (isText()) return std::string(view(value_->get_string()));
    return isNumber() || isBool() ? dump() : std::string(otherwise);
}

Json Json::with(std::string_view key, const Json& value) const {
    const auto made = std::make_shared<Document>(json::kind::object);
    // Assigning copies the tree into the new document's arena. The copy has no origin, so where()
    // gives only a path for values reached through it.
    if (isObject()) made->root = *value_;
    put(made->root.get_object(), key, value.value_);
    return Json(made, &made->root);
}

Json Json::with(const Json& members) const {
    const auto made = std::make_shared<Document>(json::kind::object);
    if (isObject()) made->root = *value_;
    // A null among `members`, which parsed text can contain, removes that key from the copy.
    members.eachMember(
        [&](std::string_view key, const Json& value) { put(made->root.get_object(), key, value.value_); });
    return Json(made, &made->root);
}

std::string Json::dump() const {
    if (!value_) return "null";
    std::string out;
    write(out, *value_);
    return out;
}

bool Json::operator==(const Json& other) const {
    // Nothing and null equal each other, but no other value. Past this line both pointers can be
    // followed.
    if (!exists() || !other.exists()) return exists() == other.exists();
    return value_ == other.value_ || same(*value_, *other.value_);
}

Json Json::need(std::string_view key) const {
    Json member = (*this)[key];
    // Fails on the parent, as a missing member has no place of its own: `shop.json /items/3:
    // "cost" is missing`.
    if (!member.exists()) fail("\"" + std::string(key) + "\" is missing");
    return member;
}

int64_t Json::needInt() const {
    const double real = needReal();
    if (!fitsInt(real) || real != std::trunc(real)) fail(dump() + " is not a whole number");
    // Reads the value again instead of casting `real`, which may have lost the last digits of a
    // large number.
    return toInt();
}

// Stricter than toReal(): a bool is refused, though text such as "2.5" still passes.
double Json::needReal() const {
    const auto real = realOf(value_);
    if (!real || !std::isfinite(*real)) fail(dump() + " is not a number");
    return *real;
}

bool Json::needBool() const {
    if (!isBool()) fail(dump() + " is neither true nor false");
    return toBool();
}

std::string Json::needText() const {
    if (!isText()) fail(dump() + " is not a text");
    return toText();
}

void Json::fail(std::string_view what) const {
    throw DataError(where() + ": " + std::string(what));
}

std::string Json::where() const {
    if (!document_) return "(nothing)";
    // The root's own path is empty and is shown as "/".
    const std::string path = pathTo(value_, document_->root).value_or("");
    return document_->origin + (document_->origin.empty() ? "" : " ") + (path.empty() ? "/" : path);
}

std::ostream& operator<<(std::ostream& out, const Json& value) {
    return out << value.dump();
}

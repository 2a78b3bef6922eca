#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <iosfwd>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Result.h"

namespace boost::json {
class value;
}

// An immutable, cheap handle to a JSON value: `Json{{"cid", 21}, {"deck", deck}}`. It never dangles and never throws
// on reading: whatever is absent, or null, reads as nothing, and so do the members of nothing. Objects keep their
// order. Any thread may read the same value.
class Json {
public:
    struct Member;

    Json() = default;  // nothing
    Json(std::initializer_list<Member>);
    Json(std::string_view);
    Json(const std::string& text) : Json(std::string_view(text)) {}
    Json(const char* text) : Json(std::string_view(text)) {}
    template <class N>
    requires std::is_arithmetic_v<N> Json(N number) {
        if constexpr (std::same_as<N, bool>) *this = ofBool(number);
        if constexpr (std::integral<N> && !std::same_as<N, bool>) *this = ofInt(static_cast<int64_t>(number));
        if constexpr (std::floating_point<N>) *this = ofReal(number);
    }
    static Json object();
    static Json object(const std::vector<Member>&);  // members that are nothing are left out, as in {...}
    static Json array(const std::vector<Json>& = {});

    // Comments and trailing commas are accepted. Malformed text parses as nothing.
    static Json parse(std::string_view text);
    // The same for a file's text: a failure names `origin` and the line, and `where()` starts with `origin`.
    static Result<Json> read(std::string_view text, std::string_view origin);

    bool exists() const;
    bool isBool() const;
    bool isNumber() const;
    bool isText() const;
    bool isArray() const;
    bool isObject() const;

    Json operator[](std::string_view key) const;
    Json operator[](size_t index) const;  // counted from 0
    size_t size() const;                  // of an array or object, else 0
    bool empty() const { return size() == 0; }
    std::vector<Json> items() const;      // an array's items, or an object's values
    std::vector<Member> members() const;  // an object's members
    void eachMember(const std::function<void(std::string_view key, const Json& value)>&) const;

    // Numbers may arrive as text and ids as numbers; what can't be converted gives `otherwise`.
    bool toBool(bool otherwise = false) const;   // false for false, 0, "", "0" and "false"
    int64_t toInt(int64_t otherwise = 0) const;  // fractions are cut off
    double toReal(double otherwise = 0) const;
    std::string toText(std::string_view otherwise = {}) const;  // whole numbers in full, others as "%.14g"
    Json orElse(const Json& otherwise) const { return exists() ? *this : otherwise; }

    // Changed copies of an object (anything else counts as an empty one); they cost as much as it is large.
    Json with(std::string_view key, const Json& value) const;  // with nothing: without that member
    Json with(const Json& members) const;

    std::string dump() const;
    bool operator==(const Json&) const;  // by value; the order of members doesn't count

    // For content that must be right. Each throws a DataError that starts with the value's place.
    Json need(std::string_view key) const;
    int64_t needInt() const;
    double needReal() const;
    bool needBool() const;
    std::string needText() const;
    [[noreturn]] void fail(std::string_view what) const;
    std::string where() const;  // `shop.json /items/3/cost`; searches the document, so for errors only

private:
    struct Document;

    Json(std::shared_ptr<const Document> document, const boost::json::value* value)
        : document_(std::move(document)), value_(value) {}
    static Json own(boost::json::value&&, std::string_view origin = {});
    static Json ofBool(bool);
    static Json ofInt(int64_t);
    static Json ofReal(double);

    std::shared_ptr<const Document> document_;
    const boost::json::value* value_ = nullptr;
};

struct Json::Member {
    std::string key;
    Json value;
};

inline Json Json::object() {
    return object({});
}

std::ostream& operator<<(std::ostream&, const Json&);

#pragma once

#include <algorithm>
#include <array>
#include <compare>
#include <string>
#include <string_view>

// A short name of one kind of thing. "28_a" is a skill, a talent and a buff, and none of them passes for another.
template <class Kind>
class TypedId {
public:
    constexpr TypedId() = default;  // names nothing
    constexpr TypedId(const char* text) : TypedId(std::string_view(text)) {}
    // A text too long to be an id names nothing.
    constexpr explicit TypedId(std::string_view text) {
        if (text.size() < letters_.size()) std::ranges::copy(text, letters_.begin());
    }

    constexpr std::string_view view() const { return letters_.data(); }
    std::string text() const { return std::string(view()); }
    constexpr bool empty() const { return letters_[0] == 0; }
    // Of a hero's id: "4_b" has the number "4" and the letter 'b'. Ids of other forms have the letter 0.
    constexpr std::string_view number() const { return view().substr(0, view().find('_')); }
    constexpr char letter() const { return view().size() == number().size() + 2 ? view().back() : 0; }

    constexpr auto operator<=>(const TypedId&) const = default;

private:
    std::array<char, 12> letters_{};
};

using SkillId = TypedId<struct SkillKind>;  // "4_b", "505", "1_pet"
using GiftId = TypedId<struct GiftKind>;    // "4_d", "2_office"

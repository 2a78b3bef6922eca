#pragma once

#include "server/Routes.h"

// What the events of chance have in common. A prize is {"weight": 6, "award": {"gold": 500}, "grand": true}: the area
// hears of grand ones.
namespace Chance {

// Prizes that are drawn by their weight.
class Lots {
public:
    explicit Lots(const std::vector<Json>& prizes);

    size_t draw(Random&) const;  // answers its place
    size_t rarest(const std::vector<size_t>& places) const;

private:
    int64_t weightOf(size_t place) const { return upTo_[place] - (place == 0 ? 0 : upTo_[place - 1]); }

    std::vector<int64_t> upTo_;  // the sums of the weights
};

// The row of a list of offers whose "award_id" that is; refuses any other.
Json offerNamed(std::string_view id, const Json& offers);
Json times(const Json& award, int64_t count);
// " on the lucky wheel!"
void announceGrand(Call&, const Json& prize, const std::string& where);

// What the sender, or anybody, has done so often since the event began. Only while it runs.
int64_t& counter(Call&, std::string_view event, std::string_view what);
int64_t counted(const Account&, std::string_view event, std::string_view what);

// Prizes of which each is won once: the cells of a grid, or what a batch of eggs holds. They follow from the player,
// the event and how often he had them renewed.
struct Board {
    int64_t start = 0, renewed = 0;  // the event's, and how often since then
    std::set<std::string> won;       // their places
    RECORD(start, renewed, won)

    // As it stands in that event, which may be a later one.
    Board in(const Events::Window&) const;
    Board next() const { return {start, renewed + 1, {}}; }
    // "tiers" are lists of prizes, of which so many are on it.
    std::vector<Json> prizes(const Account&, std::string_view event, const Json& tiers) const;
    bool has(size_t place) const { return !won.contains(std::to_string(place)); }
    size_t win(Random&, const std::vector<Json>& prizes);  // one that is left
};

}  // namespace Chance

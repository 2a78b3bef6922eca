/*
 * Draws prizes by weight and keeps the boards on which each prize is won once. A board's prizes
 * aren't saved: they are dealt again from a seed, and only the places already won are kept, so the
 * list given to `win` must be the one that `prizes` deals for the same board. Counts of an event
 * live in the player's participation.
 */
#include "server/families/events/Chance.h"

#include <algorithm>

#include "server/families/trade/Things.h"

Chance::Lots::Lots(const std::vector<Json>& prizes) {
    int64_t sum = 0;
    for (const Json& prize : prizes) upTo_.push_back(sum += prize["weight"].toInt(1));
    if (sum <= 0) throw DataError("there is nothing to win");
}

// The first sum that reaches the ticket wins. Weights 6, 3 and 1 give the sums 6, 9 and 10, so 8
// falls to place 1. A weight of 0 adds no ticket and is never drawn.
size_t Chance::Lots::draw(Random& dice) const {
    return size_t(std::ranges::lower_bound(upTo_, dice.between(1, upTo_.back())) - upTo_.begin());
}

// `places` must not be empty; of equally rare ones the first is taken.
size_t Chance::Lots::rarest(const std::vector<size_t>& places) const {
    return *std::ranges::min_element(places, {}, [this](size_t place) { return weightOf(place); });
}

Json Chance::offerNamed(std::string_view id, const Json& offers) {
    for (const Json& offer : offers.items())
        if (offer.need("award_id").needText() == id) return offer;
    throw Refusal{"There is no such offer."};
}

Json Chance::times(const Json& award, int64_t count) {
    std::vector<Json::Member> all;
    for (const auto& [id, each] : award.members()) all.push_back({id, each.needInt() * count});
    return Json::object(all);
}

void Chance::announceGrand(Call& call, const Json& prize, const std::string& where) {
    if (!prize["grand"].toBool()) return;
    const auto [id, count] = prize.need("award").members().front();
    call.announce({call.account.property.username + "|yellow", " has won ",
                   wordsFor(call.content(), id, count.toInt()) + "|yellow", where});
}

// Answers a reference into the participation, so that a caller can check and raise the count in
// one step.
int64_t& Chance::counter(Call& call, std::string_view event, std::string_view what) {
    Activities::windowOf(call, event);
    return Activities::partOf(call, event).taken[std::string(what)];
}

int64_t Chance::counted(const Account& account, std::string_view event, std::string_view what) {
    const Participation* part = Activities::partOf(account, event);
    return part ? amountIn(part->taken, what) : 0;
}

Chance::Board Chance::Board::in(const Events::Window& window) const {
    return start == window.start ? *this : Board{window.start, 0, {}};
}

std::vector<Json> Chance::Board::prizes(const Account& account, std::string_view event, const Json& tiers) const {
    // The order in which the dice are used is part of the result: another shuffle, or a change to
    // the tiers, would put other prizes at places already won.
    auto seed = uint64_t(start) * 1'000'003 + uint64_t(renewed);
    for (const char letter : account.uid + std::string(event)) seed = seed * 131 + uint8_t(letter);
    Random dice(seed);
    std::vector<Json> all;
    for (const Json& tier : tiers.items()) {
        std::vector<Json> awards = tier.need("awards").items();
        dice.shuffle(awards);
        awards.resize(std::min(awards.size(), size_t(tier["count"].toInt(1))));
        for (const Json& award : awards)
            all.push_back({{"award", award}, {"weight", tier["weight"]}, {"grand", tier["grand"]}});
    }
    dice.shuffle(all);
    return all;
}

size_t Chance::Board::win(Random& dice, const std::vector<Json>& prizes) {
    std::vector<size_t> places;
    std::vector<Json> left;
    for (size_t place = 0; place < prizes.size(); ++place) {
        if (!has(place)) continue;
        places.push_back(place);
        left.push_back(prizes[place]);
    }
    require(!left.empty(), "Everything here has been won.");
    // The draw answers a place among those left, which `places` turns back into one on the board.
    // With 0 and 2 won out of four, 1 and 3 are left, and a draw of 1 means place 3.
    const size_t place = places[Lots(left).draw(dice)];
    won.insert(std::to_string(place));
    return place;
}

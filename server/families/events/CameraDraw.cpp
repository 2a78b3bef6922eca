// The magic draw: a few prizes a day for markers that the player's camera finds. One marker of the day has the gold
// box.

#include <algorithm>

#include "server/Routes.h"
#include "server/families/draws/Pools.h"

namespace {

constexpr char counted[] = "ar_gacha", id[] = "ar_gacha";

Json rulesOf(const Content& content) {
    return content.own("camera_draw");
}

// Never below zero: if "a_day" is 3 and 4 are counted for today, this answers 0 and not -1.
int64_t drawsLeft(const Account& account, const Content& content) {
    return std::max<int64_t>(rulesOf(content).need("a_day").needInt() - amountIn(account.today, counted), 0);
}

// Follows from the day and the uid alone, so nothing is saved: the list, the draw and a repeated
// request agree on the marker all day long. Changing the order or number of the markers in the
// content may move it within the day.
std::string goldMarkerOf(const Account& account, const Content& content) {
    auto seed = uint64_t(account.day);
    for (const char letter : account.uid) seed = seed * 131 + uint8_t(letter);
    return Random(seed).pick(rulesOf(content).need("markers").items()).needText();
}

void tellMarkers(Call& call) {
    Activities::windowOf(call, id);
    std::vector<Json::Member> markers;
    for (const Json& marker : rulesOf(call.content()).need("markers").items())
        markers.push_back(
            {marker.needText(), {{"gold", marker.needText() == goldMarkerOf(call.account, call.content())}}});
    call.result(Json::object(markers));
}

void draw(Call& call) {
    Activities::windowOf(call, id);
    const Json rules = rulesOf(call.content());
    const std::string marker = call.text("choice");
    require(std::ranges::count(rules.need("markers").items(), Json(marker)) > 0, "That is no marker.");
    // After the check of the marker, so that an unknown one doesn't use up a draw, and before the
    // prize is drawn. The key is the one that drawsLeft reads.
    call.useDaily(counted, rules.need("a_day").needInt());
    const StuffCount drawn =
        drawFrom(call, rules.need(marker == goldMarkerOf(call.account, call.content()) ? "gold" : "silver"));
    call.award({{drawn.id, drawn.num}});
    call.deed("camera_draw");
    // Counted anew after useDaily, so that this draw is already taken off.
    call.reply("daily_rest_cnt", drawsLeft(call.account, call.content()));
}

}  // namespace

void addCameraDraw(Routes& routes) {
    routes.activities[id] = {
        .entry = [](Call& call, const Events::Window&) -> Json {
            return {{"daily_rest_cnt", drawsLeft(call.account, call.content())}};
        },
        .redPoint = [](const Account& account, const Content& content,
                       const Area&) { return drawsLeft(account, content) > 0; },
    };
    routes.on(Req::ARGachaInfo, tellMarkers);
    routes.on(Req::ARGacha, draw);
}

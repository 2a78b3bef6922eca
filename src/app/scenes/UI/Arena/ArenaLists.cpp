/*
 * Fetches players from the server and shows them in rows. `initUI` builds an empty grid and sends
 * the subclass's request; `cbRequest` lets `takePlayers` pick the players out of the reply and
 * refreshes the grid. Each row then gets its common part from `showPlayer` and the rest from the
 * subclass's `fill`.
 */
#include "app/scenes/UI/Arena/ArenaLists.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/scenes/UI/Arena/ArenaViews.h"
#include "app/scenes/UI/Arena/PlayerCards.h"

void ArenaListLayer::initUI() {
    loadDialog("CSB/MainCity/Pvp/PvpRankRecordLayer.csb", Outside::tap);
    // Rows are named from 1, while `fill` gets the index from 0: the first is "row1" with index 0.
    list_ = &ui_.grid("list", {580, 135}, rowLayout_, players_, [this](const Ui& row, const Json& player, int index) {
        row.root().name = formatText("row%d", index + 1);
        showPlayer(row, player);
        fill(row, player, size_t(index));
    });
    send(request_);
}

void ArenaListLayer::showPlayer(const Ui& row, const Json& player) {
    row.keep<ComLeaderHead>("head").updateUI(ArenaViews::headOf(player));
    row.text("name", player["name"]);
    row.text("power", player["total_strength"].toInt());
    // The request is built when the row is filled, so a tap asks for the player that the row
    // shows.
    row.onTap("ground", [this, card = ArenaViews::cardRequest(arena_, player)] {
        if (!isSending(Req::MainUserDeckMessage)) send(Req::MainUserDeckMessage, card);
    });
}

void ArenaListLayer::cbRequest(Request request, const Json& reply) {
    if (request == Req::MainUserDeckMessage) return PlayerCard::show(*this, arena_, reply);
    // Has to come before the refresh, as the record list also stores the fights here that its
    // `fill` reads.
    const Json players = takePlayers(reply);
    players_.clear();
    for (const Json& player : players.items()) players_.push_back(player);
    list_->refresh();
}

PvpRankLayer::PvpRankLayer(Arena arena)
    : ArenaListLayer(arena, ArenaTraits::of(arena).top50, "CSB/MainCity/Pvp/PvpRankCellNode.csb") {}

void PvpRankLayer::fill(const Ui& row, const Json& player, size_t) {
    // The arena's own key for the rank is tried first, then those of all three as a fallback.
    Json field = player[ArenaTraits::of(arena_).rank];
    for (const Arena other : {Arena::single, Arena::warlords, Arena::fuzion})
        field = field.orElse(player[ArenaTraits::of(other).rank]);
    showRank(row, field.toInt(), ArenaViews::rankArt);
}

PvpRecordLayer::PvpRecordLayer(Arena arena)
    : ArenaListLayer(arena, ArenaTraits::of(arena).records, "CSB/MainCity/Pvp/PvpRecordCellNode.csb") {}

void PvpRecordLayer::initUI() {
    ArenaListLayer::initUI();
    ui_.picture("titlePicture", "IMGUI/MainCityRes/PvpRes/recordTitle.png");
}

Json PvpRecordLayer::takePlayers(const Json& reply) {
    fights_ = reply["record"];
    ui_.show("emptyText", reply["user_message"].empty());
    return reply["user_message"];
}

// The fight at an index belongs to the player at the same index, so both lists must keep the
// reply's order.
void PvpRecordLayer::fill(const Ui& row, const Json&, size_t index) {
    const Json fight = fights_[index];
    const bool won = fight["res"].toInt() == 1;
    // The sign is dropped because the arrow follows the result: -3 and 3 both show 3, and 0 hides
    // the change.
    const int64_t places = std::abs(fight["up_rank"].toInt());
    row.picture("result", won ? "IMGUI/MainCityRes/PvpRes/win.png" : "IMGUI/MainCityRes/PvpRes/fail.png");
    row.show("change", places != 0);
    row.text("places", places);
    row.picture("arrow", won ? "IMGUI/MainCityRes/PvpRes/up.png" : "IMGUI/MainCityRes/PvpRes/down.png");
    row.text("when", ComFunc::getTimeAgo(fight["fight_time"].toInt()));
}

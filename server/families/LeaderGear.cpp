// The leader's decorations and equipment.

#include "server/Routes.h"
#include "server/families/Leader.h"

namespace {

// At the top there is no cost.
Json decorationRecord(const Leader::Decoration& decoration, const Content& content) {
    const int lv = decoration.lv;
    // The top is not a fixed number: it is reached when the table has no row for the next level.
    const bool atTop = !content.table("decorationsoffer")[std::to_string(lv + 1)].exists();
    // The price rises faster than the level: with a base of 10, level 1 costs 10 * 1 * 11 = 110
    // and level 60 costs 10 * 60 * 70 = 42000.
    const int64_t gold = content.own("leader").need("decoration_gold").needInt() * lv * (lv + 10);
    return toJson(decoration).with("cost", atTop ? Json::object() : Json{{"gold", gold}});
}

Json pieceRecord(const Leader::Piece& piece, const Content& content) {
    const Json row = content.table("lweaponidconfig")[piece.lwid];
    std::vector<Json> attributes;
    for (const auto& [key, grade, amount] : piece.attributes)
        attributes.push_back({{"attr_stage", grade}, {key, amount}});
    constexpr int suitStage = 5;
    // Only pieces of stage 5 look up their suit. For the others suit stays an empty Json, from
    // which group_attr is read all the same.
    const Json suit = row["stage"] == suitStage ? content.table("suitconfig")[row["suit"].toText()] : Json();
    return {{"lwid", piece.lwid},
            {"star", piece.star},
            {"first_attr", row["first_attr"]},
            {"second_attr", Json::array(attributes)},
            {"group_attr", suit["group_attr"]}};
}

Json leaderBlock(const Account& account, const Content& content) {
    std::vector<Json::Member> decorations, pieces;
    // Decorations are keyed by their place counted from 1, taken from the size before the push.
    // Pieces keep the id they have in the bag.
    for (const Leader::Decoration& decoration : account.state<Leader>().decorations)
        decorations.push_back({std::to_string(decorations.size() + 1), decorationRecord(decoration, content)});
    for (const auto& [id, piece] : account.state<Leader>().pieces) pieces.push_back({id, pieceRecord(piece, content)});
    return {{"decorations", Json::object(decorations)},
            {"l_weapons", Json::object(pieces)},
            {"l_weapon_deck", toJson(account.state<Leader>().deck)}};
}

// One addPiece call is made for each, so that two of the same lwid stay separate pieces. A count
// of zero or less gives nothing.
void givePieces(Account& account, const Content& content, const std::string& lwid, int64_t count) {
    for (int64_t i = 0; i < count; ++i) account.state<Leader>().addPiece(lwid, content);
}

// Each has a gem, an empty hole and a locked one, and the last waits for its break-through.
void fillDecorations(Account& account, const Content& content) {
    Leader& leader = account.state<Leader>();
    int position = 0;
    for (Leader::Decoration& decoration : leader.decorations) {
        // The table counts positions from 1, hence the increment before the lookup.
        const Json colour = content.table("decorationshole")[std::to_string(++position)]["1"]["type"];
        decoration = {.lv = 60, .hole = {middlingGem(colour, content), 0, -1}};
    }
    // This must follow the loop, which assigns whole decorations and would set the flag back to
    // its default.
    leader.decorations.back().need_break = true;
}

// It wears the last suit, and has a piece of each stage of every suit in the bag.
void fillEquipment(Account& account, const Content& content) {
    Leader& leader = account.state<Leader>();
    const Json lastSuit = content.table("lweaponidconfig").items().back()["suit"];
    for (const auto& [lwid, row] : content.table("lweaponidconfig").members()) {
        // Of the rows of a suit this takes those on the diagonal: position 1 at stage 1, position
        // 2 at stage 2 and so on.
        if (row["pos"] == row["stage"]) leader.addPiece(lwid, content);
        if (row["suit"] != lastSuit || row["stage"] != 5) continue;
        // Positions count from 1 and deck places from 0. The row of the last suit with position 5
        // and stage 5 passes both tests, so it yields one piece for the bag and another to wear.
        const std::string worn = leader.deck.at(size_t(row["pos"].toInt() - 1)) = leader.addPiece(lwid, content);
        leader.pieces[worn].star = 3;
    }
}

}  // namespace

void addLeaderGear(Routes& routes) {
    routes.blocks["leader"] = leaderBlock;
    routes.givers["equipment"] = givePieces;
    routes.whenFull(fillDecorations);
    routes.whenFull(fillEquipment);
}

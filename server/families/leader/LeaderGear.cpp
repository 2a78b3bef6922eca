// The leader's decorations and equipment.

#include "server/Routes.h"
#include "server/families/leader/Decorations.h"
#include "server/families/leader/Leader.h"

namespace {

// The attributes carry their own names as keys, next to the grade under "attr_stage". Only pieces
// of stage 5 look up their suit; for the others the group attribute is read from an empty Json.
Json pieceRecord(const Leader::Piece& piece, const Content& content) {
    const Json row = content.table("lweaponidconfig")[piece.lwid];
    std::vector<Json> attributes;
    for (const auto& [key, grade, amount] : piece.attributes)
        attributes.push_back({{"attr_stage", grade}, {key, amount}});
    constexpr int suitStage = 5;
    const Json suit = row["stage"] == suitStage ? content.table("suitconfig")[row["suit"].toText()] : Json();
    return {{"lwid", piece.lwid},
            {"star", piece.star},
            {"first_attr", row["first_attr"]},
            {"second_attr", Json::array(attributes)},
            {"group_attr", suit["group_attr"]}};
}

Json leaderBlock(const Account& account, const Content& content) {
    std::vector<Json::Member> pieces;
    for (const auto& [id, piece] : account.state<Leader>().pieces) pieces.push_back({id, pieceRecord(piece, content)});
    return {{"decorations", decorationRecords(account, content)},
            {"l_weapons", Json::object(pieces)},
            {"l_weapon_deck", toJson(account.state<Leader>().deck)}};
}

// Each copy goes through addPiece separately, so every one gets its own id and its own drawn
// attributes.
void givePieces(Account& account, const Content& content, const std::string& lwid, int64_t count) {
    for (int64_t i = 0; i < count; ++i) account.state<Leader>().addPiece(lwid, content);
}

// It wears the last suit, and has a piece of each stage of every suit in the bag.
void fillEquipment(Account& account, const Content& content) {
    Leader& leader = account.state<Leader>();
    // The suit of the table's last row counts as the last one, so the order of the rows matters.
    const Json lastSuit = content.table("lweaponidconfig").items().back()["suit"];
    for (const auto& [lwid, row] : content.table("lweaponidconfig").members()) {
        // Matching place and stage picks a different place for each stage: the stage 1 piece of
        // place 1, the stage 2 piece of place 2, and so on. That gives one for each stage without
        // filling the bag with whole suits.
        if (row["pos"] == row["stage"]) leader.addPiece(lwid, content);
        if (row["suit"] != lastSuit || row["stage"] != 5) continue;
        // Places count from 1 and the deck from 0. The last suit's stage 5 piece of place 5 is
        // added twice, once for the bag above and once to be worn.
        const std::string worn = leader.deck.at(size_t(row["pos"].toInt() - 1)) = leader.addPiece(lwid, content);
        leader.pieces[worn].star = 3;
    }
}

}  // namespace

// Only the block, the giver and the full account are hooked in here, not the player's requests.
void addLeaderGear(Routes& routes) {
    routes.blocks["leader"] = leaderBlock;
    routes.givers["equipment"] = givePieces;
    routes.whenFull(fillEquipment);
}

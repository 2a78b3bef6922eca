// The leader's decorations and equipment.

#include "server/families/Families.h"

namespace {

// At the top there is no cost.
Json decorationRecord(const Leader::Decoration& decoration, const Content& content) {
    const int lv = decoration.lv;
    const bool atTop = !content.table("decorationsoffer")[std::to_string(lv + 1)].exists();
    const int64_t gold = content.own("leader").need("decoration_gold").needInt() * lv * (lv + 10);
    return toJson(decoration).with("cost", atTop ? Json::object() : Json{{"gold", gold}});
}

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
    std::vector<Json::Member> decorations, pieces;
    for (const Leader::Decoration& decoration : account.leader.decorations)
        decorations.push_back({std::to_string(decorations.size() + 1), decorationRecord(decoration, content)});
    for (const auto& [id, piece] : account.leader.pieces) pieces.push_back({id, pieceRecord(piece, content)});
    return {{"decorations", Json::object(decorations)},
            {"l_weapons", Json::object(pieces)},
            {"l_weapon_deck", toJson(account.leader.deck)}};
}

}  // namespace

void addLeaderGear(Routes& routes) {
    routes.blocks["leader"] = leaderBlock;
}

/*
 * Gathers what several equipment screens share: access to the leader's data, the request that puts
 * a piece on, and the drawing of stars, faces and columns. The drawing functions keep no state;
 * they write a piece's present values into the layout part they are given, which must have the
 * names they use.
 */
#include "app/scenes/UI/Leader/Equipment/PieceViews.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"
#include "rules/leader/LeaderEquipment.h"

namespace PieceViews {

const LeaderModule& leader() {
    return the<LeaderData>().getLeaderInfo();
}

void wear(RequestTarget& sender, const std::string& uniqueId) {
    // A deck that is built before the reply to the last one would take that piece off again.
    if (sender.isSending(Req::LeaderUseLWeapon)) return;
    // The request carries the whole deck, not just the new piece. If AddEqTeam yields no deck,
    // nothing is sent.
    if (const auto deck = leader().AddEqTeam(uniqueId))
        sender.send(Req::LeaderUseLWeapon, {{"l_weapon_deck", Json::array({deck->begin(), deck->end()})}});
}

// The share comes from the piece's present star, so value must be the amount without stars.
int64_t starGainOf(const LWeaponModule& piece, double value) {
    return LeaderEquipment::starGain(value, the<DICT>().getUpStarAdd(piece.star_));
}

void showStars(const Ui& ui, int stars) {
    // The filled marks change their picture once topStar is reached.
    ui.marks("star", stars, stars < LeaderEquipment::topStar ? "IMGUI/Common/star_01.png" : "IMGUI/Common/star_03.png",
             "IMGUI/Common/star_02.png");
}

// The caller picks the quality to show: the star dialog passes firststage_, the sale dialog
// stage_. The name keeps the colour of stage_ either way.
void showFace(const Ui& ui, const LWeaponModule& piece, int quality) {
    ui.keep<ComStuffHead>("pieceIcon").updateUI(piece).showLWeaponStar();
    ui.text("pieceName", piece.name_, StageColor[piece.stage_]);
    ui.text("pieceQuality", quality);
    ui.text("baseType", DICT::getTypeText(piece.firsttype_));
    auto& value = ui.put<ColorLabel>("baseValue");
    value.addString(Json(piece.firstnum_).toText(), Color::white, 26);
    if (piece.star_ > 0) value.addString(formatText("(+%d)", starGainOf(piece, piece.firstnum_)), StageColor[2], 20);
}

void showColumnHead(const Ui& column, const LWeaponModule& piece) {
    column.keep<ComStuffHead>("pieceIcon").updateUI(piece).showLWeaponStar();
    column.text("pieceName", piece.name_, StageColor[piece.stage_]);
    column.text("firstText", piece.firsttext_, StageColor[piece.firststage_]);
}

void showColumnRows(const Ui& column, const LWeaponModule& piece) {
    // Writes every slot, with empty text for a missing attribute, so that a column drawn again
    // keeps no old line. The size is tested before the slot is read, as the list may be shorter.
    for (size_t slot = 0; slot < LeaderEquipment::attributeSlots; ++slot)
        if (slot < piece.second_attr_.size() && piece.second_attr_[slot])
            rowOf(column, slot)
                .text("text", piece.second_attr_[slot]->_text, StageColor[piece.second_attr_[slot]->_stage]);
        else
            rowOf(column, slot).text("text", "");
}

// Rows are numbered from 1 in the layout: index 0 is "row1".
Ui rowOf(const Ui& column, size_t index) {
    return column.part("row" + std::to_string(index + 1));
}

}  // namespace PieceViews

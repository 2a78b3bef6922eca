/*
 * Holds what the popups for sending and robbing share: the cell of a player with his heroes, the
 * list of candidates, the box of the companion and the icon of the award. The list hands the
 * chosen player to `onChosen` and closes. Its opener stores him and draws the box again.
 */
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightPlayers.h"

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"

namespace {

constexpr size_t heroesShown = 4;
// Taken when a player's record has no position.
constexpr int ordinaryMember = 5;

void showPlayer(const Ui& ui, const StrikePlayer& player) {
    const int post = int(player.record["position"].toInt(ordinaryMember));
    ui.keep<ComLeaderHead>("head").updateUI(PlayerHead::of(player.record));
    ui.text("userName", player.record["name"]);
    ui.text("fightPowerFlag", player.record["total_strength"].toInt());
    ui.text("playPos", LaborUnionData::getPerPos(post), LaborUnionData::getPerColorPos(post));
}

}  // namespace

NightCellNode::NightCellNode() : UiNode("CSB/MainCity/Acheron/NightCellNode.csb") {}

void NightCellNode::updateUI(const StrikePlayer& player, Callback<> onTap) {
    showPlayer(ui_, player);
    // All four places are set each time, so a cell that is filled again keeps no hero of the
    // player before. With two cards, the third and fourth get an empty portrait.
    for (size_t i = 0; i < heroesShown; ++i)
        ui_.keep<ComHeroHead>(formatText("hero%d", i + 1))
            .updateUI(i < player.cardsData.size() ? HeroPortrait(player.cardsData[i]) : HeroPortrait());
    ui_.onTap("ground", std::move(onTap));
}

void NightSelectHelpNode::initUI() {
    loadDialog("CSB/MainCity/Acheron/NightSelectHelpNode.csb");
    // The cells' taps refer to this copy by index, so it has to stay unchanged while the list is
    // open.
    candidates_ = the<AcheronData>().getEscortCandidatesInfo();
    ui_.show("empty", candidates_.empty());
    ui_.grid<NightCellNode>("list", {750, 148}, candidates_,
                            [this](NightCellNode& cell, const StrikePlayer& candidate, int index) {
                                cell.name = formatText("candidate%d", index + 1);
                                cell.updateUI(candidate, [this, index] {
                                    // The candidate is passed by reference out of the popup's own
                                    // list, so the callback has to run before deleteMe().
                                    onChosen(candidates_[size_t(index)]);
                                    deleteMe();
                                });
                            });
}

// Either the tip or the head is shown. The button stays in both cases, so a chosen companion can
// be exchanged for another.
void showCompanion(const Ui& box, const StrikePlayer& companion, Callback<> onTap) {
    box.button("btnHelper", {"IMGUI/MainCityRes/AcheronRes/NightAttackCrow/NightZhuBg.png"}, std::move(onTap));
    box.show("NSelectGuildTip1", !companion.chosen());
    box.show("headNode", companion.chosen());
    if (companion.chosen()) showPlayer(box.part("headNode"), companion);
}

// An unknown chest leaves the node untouched. The doubling is only written behind the number, and
// `count` itself stays as it is.
void showChestAward(const Ui& ui, std::string_view node, std::string_view chest, int64_t count) {
    const ItemModule* item = the<ItemData>().getAllUserItemsByItemId(chest);
    if (!item) return;
    std::string label = formatText("X%d", count);
    if (the<UserData>().checkDouble("night_strike")) label += "(2" + getLanText("NumAddGodNodeBei") + ")";
    ui.keep<ComStuffHead>(node).updateUI(*item).setBgVisible(false).showLv(label, {}, Color::white).addLongCall();
}

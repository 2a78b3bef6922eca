/*
 * Asks the player to confirm a decomposition and sends it. Each dialog loads its layout through
 * loadWithButtons and passes sell a Json that names either one unique id or a list of qualities;
 * the shared base sends it and closes as changed on the reply. The two dialogs for a single piece
 * close at once if it can't be found.
 */
#include "app/scenes/UI/Leader/Equipment/SellDialogs.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/scenes/UI/Leader/Equipment/PieceViews.h"
#include "engine/base/Settings.h"
#include "rules/leader/LeaderEquipment.h"

namespace {

// Only qualities 1 to 4 have a row to tick, while confirm looks through all 6.
constexpr int qualities = 6, tickableQualities = 4;

std::string ticksKey() {
    return "MHSAllNode" + the<UserData>().getUserInfo().uid_;
}

}  // namespace

// Loads the layout first, because the buttons are looked up in it; each layout needs a "btnCancel"
// and a "btnSure".
void PieceSaleDialog::loadWithButtons(std::string_view layout, Callback<> onSure) {
    loadDialog(layout);
    ui_.button("btnCancel", {.picture = anniu(3), .text = getLanText("T_cancel"), .sound = Click::close},
               [this] { dismiss(); });
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, std::move(onSure));
}

void PieceSaleDialog::sell(const Json& which) {
    // A second tap before the reply sends nothing.
    if (!isSending(Req::LeaderSellLWeapons)) send(Req::LeaderSellLWeapons, which);
}

void MainHeroEqSellOneNode::initUI() {
    const LWeaponModule* piece = PieceViews::leader().getOneLWeapon(id_);
    if (!piece) return deleteMe();
    loadWithButtons("CSB/MainCity/MainHero/MainHeroEqSellOneNode.csb", [this] {
        sell({{"sell_ulwids", Json::array({id_})}});
    });
    ui_.amount("value", "gold", piece->sell_, {}, 28);
}

void MainHeroEqAUSSellNode::initUI() {
    const LWeaponModule* piece = PieceViews::leader().getOneLWeapon(id_);
    if (!piece) return deleteMe();
    loadWithButtons("CSB/MainCity/MainHero/MainHeroEqAUSSellNode.csb", [this] {
        sell({{"sell_ulwids", Json::array({id_})}});
    });
    PieceViews::showFace(ui_, *piece, piece->stage_);
    // Read with the star the piece has now, whereas forging asks for the next one: a piece with 5
    // stars takes "depart" from the entry of star 5.
    const Json stones = the<DICT>().getUpStarCost(piece->star_, piece->require_lv_)["depart"];
    // Gold and stones go into one list of awards, so that they are drawn as icons of the same
    // kind.
    const Json returns{{"gold", piece->sell_}, {LeaderEquipment::starStone, stones}};
    for (ComStuffHead* icon : ComFunc::showItem(ui_.get("returns"), ComFunc::TidyAwardData(returns), 60))
        icon->showNum().showName().name = icon->stuffInfo().myId_;
}

void MainHeroEqSellAllNode::initUI() {
    loadWithButtons("CSB/MainCity/MainHero/MainHeroEqSellAllNode.csb", [this] { confirm(); });
    ticks_ = Json::parse(the<Settings>().getText(ticksKey()));
    for (int quality = 1; quality <= tickableQualities; ++quality) {
        const std::string row = "quality" + std::to_string(quality);
        ui_.get<Label>(row + "/caption").setColor(StageColor[quality]);
        ui_.onTap(row, [this, quality] { flip(quality); }).isSwitch = true;
    }
}

void MainHeroEqSellAllNode::updateUI() {
    for (int quality = 1; quality <= tickableQualities; ++quality)
        ui_.show(formatText("quality%d/tick", quality), isTicked(quality));
}

void MainHeroEqSellAllNode::flip(int quality) {
    ticks_ = ticks_.with(std::to_string(quality), !isTicked(quality));
    // Saved at each tap and not on confirming, so the ticks outlast a cancelled dialog.
    the<Settings>().set(ticksKey(), ticks_.dump());
    updateUI();
}

void MainHeroEqSellAllNode::confirm() {
    // With quality 1 ticked and only pieces of quality 3 loose, there is nothing to decompose: a
    // toast appears and no request goes out.
    if (std::ranges::none_of(PieceViews::leader().getEqTeamWithOutDeck(),
                             [this](const LWeaponModule& piece) { return isTicked(piece.stage_); }))
        return showToast(getLanText("Text_MainHeroEqSellAllNode3"));
    std::vector<Json> ticked;
    for (int quality = 1; quality <= qualities; ++quality)
        if (isTicked(quality)) ticked.push_back(quality);
    // Names qualities and not pieces: ticks on 1 and 3 send [1, 3].
    sell({{"stage", Json::array(ticked)}});
}

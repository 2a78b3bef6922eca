/*
 * Draws the worn slots and the bag of loose pieces, and opens the dialogs that act on them. redraw
 * refills bag_ from the leader's data, then refreshes the grid, the slots and the surrounding
 * screen; updateUI does the same and also tries to start the two guides. Dialogs opened through
 * watch bring a new updateUI only if they close as changed. Putting on a piece straight from a
 * slot is sent by this page, so its reply arrives here.
 */
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Leader/Equipment/MainHeroEqAttributeTontrol.h"
#include "app/scenes/UI/Leader/Equipment/PieceViews.h"
#include "app/scenes/UI/Leader/Equipment/SellDialogs.h"
#include "app/scenes/UI/Leader/MainHeroLayer.h"
#include "engine/base/Settings.h"
#include "rules/leader/LeaderEquipment.h"
#include "rules/trade/Bag.h"

using PieceViews::leader;

namespace {

// The equipment tab: the six worn pieces around the leader, and the bag beside them.
class MainHeroEquipNode final : public LeaderPage {
public:
    explicit MainHeroEquipNode(MainHeroLayer& screen)
        : LeaderPage(screen, "CSB/MainCity/MainHero/MainHeroEquipNode.csb") {}

private:
    void initUI() override;
    void chosenAgain() override { updateUI(); }
    // Answers the wear request that a slot's "btnPutOn" sends with this page as its sender.
    void cbRequest(Request, const Json&) override { updateUI(); }

    void updateUI();
    void redraw();
    void showSlot(int position);
    void fillCell(const Ui& cell, const std::string& uniqueId);
    void openPiece(const std::string& uniqueId) { watch(open<MainHeroEqAttributeTontrol>(*this, uniqueId)); }
    void watch(CLayerBase& dialog);
    void offerFirstPiece();
    void startStarGuide();
    Ui slotOf(int position) const { return ui_.part("slot" + std::to_string(position)); }

    // Unique ids of the loose pieces, in the order of the grid's cells. Cells look the piece up by
    // id when they are filled.
    std::vector<std::string> bag_;
    // Null until initUI has made the grid; redraw uses it without a test.
    GridView* list_ = nullptr;
};

void MainHeroEquipNode::initUI() {
    ui_.text("bagLimit", formatText("/%d", Bag::EqGodPackNum));
    ui_.button("btnSellAll", {.picture = anniu(3), .text = getLanText("oneFenJieAll"), .size = 26, .scale = 0.85f},
               [this] { watch(open<MainHeroEqSellAllNode>(*this)); });
    ui_.button("btnHelp", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.8f},
               [] { CommonRules::showDlg("leaderEquip"); });
    // Has to be made before updateUI is called below, since redraw refreshes it.
    list_ = &ui_.grid("bag", {115, 128}, "CSB/MainCity/MainHero/BagCell.csb", bag_,
                      [this](const Ui& cell, const std::string& uniqueId) { fillCell(cell, uniqueId); });
    updateUI();

    // A merge of leader data only redraws; the guides aren't started from here.
    afterMerge(*this, Merge::leader, [this] { redraw(); });
}

void MainHeroEquipNode::updateUI() {
    redraw();
    offerFirstPiece();
    startStarGuide();
}

void MainHeroEquipNode::redraw() {
    bag_.clear();
    for (const LWeaponModule& piece : leader().getEqTeamWithOutDeck()) bag_.push_back(piece.ulweapon_);
    ui_.text("bagCount", bag_.size());
    // Comes after bag_ is refilled, so that the cells are drawn from the new ids.
    list_->refresh();
    ComFunc::shwNoTip(ui_.get("empty"), {}, bag_.size());
    for (int position = 1; position <= LWeaponModule::positions; ++position) showSlot(position);
    screen_.updateUI();
}

void MainHeroEquipNode::showSlot(int position) {
    const Ui slot = slotOf(position);
    const LWeaponModule* worn = leader().getEqTeamWithPos(position);
    auto& icon = slot.keep<ComStuffHead>("icon");
    // An empty place shows a picture chosen by its number, such as leq_3.png for position 3.
    icon.updateUI(worn ? *worn : StuffInfo::ofPicture(formatText("IMGUI/Stuff/HeroWeapon/leq_%d.png", position)));
    icon.setBgVisible(true).showMaxStar().showLWeaponStar();
    // Cleared on each draw, or a slot that has lost its piece would go on opening it.
    icon.onClick = nullptr;
    if (worn) icon.onClick = [this, uniqueId = worn->ulweapon_] { openPiece(uniqueId); };

    // Asks for candidates for this position alone and reads the result by the same number. The
    // button is offered only while nothing is worn here, and show hides it again once the slot is
    // filled.
    const auto candidates = the<LeaderData>().getWillEqArray({position});
    const bool offers = !worn && !candidates.empty();
    slot.show("btnPutOn", offers);
    if (offers)
        slot.button("btnPutOn", {"IMGUI/MainCityRes/HeroTempleRes/doEq.png"},
                    [this, uniqueId = candidates.at(position)->ulweapon_] { PieceViews::wear(*this, uniqueId); });
}

void MainHeroEquipNode::fillCell(const Ui& cell, const std::string& uniqueId) {
    const LWeaponModule* piece = leader().getOneLWeapon(uniqueId);
    // The id may no longer be in the store by the time the cell is filled.
    if (!piece) return;
    auto& icon = cell.keep<ComStuffHead>("icon");
    icon.updateUI(*piece).showLWeaponStar();
    icon.onClick = [this, uniqueId] { openPiece(uniqueId); };
    // Wearing and washing have a mark in the bag; advice to transfer has none here and shows only
    // in the piece's popup.
    cell.show("canEquip", piece->nowearstate_ == LWeaponModule::Advice::wear);
    cell.show("canWash", piece->nowearstate_ == LWeaponModule::Advice::wash);
}

// A dialog that closes without a change leaves the page as it is, which spares a redraw and the
// guides.
void MainHeroEquipNode::watch(CLayerBase& dialog) {
    dialog.onClose = [this](Changed changed) {
        if (changed == Changed::yes) updateUI();
    };
}

void MainHeroEquipNode::offerFirstPiece() {
    NewbieDialog::showNewbieDelay(*this, 0.2, [this] {
        // Fetched when the delay is over, not before, so it is the cell of that moment. An empty
        // bag has none, and the guide is left out.
        Node* cell = list_->cellAt(0);
        if (!cell) return;
        NewbieDialog::showNewbieT(*this, {.serverStep = 4,
                                          .myStep = 4,
                                          .touchNode = *cell->seek("icon"),
                                          .text = getLanText("MHDNodeTip5"),
                                          .tableView = list_});
    });
}

void MainHeroEquipNode::startStarGuide() {
    constexpr int position = 3;
    const UserModule& user = the<UserData>().getUserInfo();
    // The user's id is part of the key, so each player on a device gets the guide once.
    const std::string shownKey = "40_upstar" + user.uid_;
    if (user.lv_ < LeaderEquipment::starsOpenAt || the<Settings>().getBool(shownKey)) return;
    const LWeaponModule* worn = leader().getEqTeamWithPos(position);
    if (!worn || !LeaderEquipment::takesStars(worn->require_lv_, worn->stage_)) return;
    // Marked as shown only after the level and the piece have passed. A player whose third slot is
    // empty or holds an unsuitable piece can still get the guide at a later update.
    the<Settings>().set(shownKey, true);
    NewbieDialog::setOpenStep("40_upstar");
    NewbieDialog::showOpenNewbieDelay(*this, 0.2, [this] {
        // First step, on the slot's icon. Tapping it opens the popup, where addWornCard shows the
        // second.
        NewbieDialog::showOpenNewbie(*this,
                                     {"40_upstar", 1, slotOf(position).get("icon"), getLanText("upStarNewbie1")});
    });
}

}  // namespace

// The class is local to this source file, so the leader screen gets the page through this
// function.
Owned<LeaderPage> makeEquipPage(MainHeroLayer& screen) {
    return make<MainHeroEquipNode>(screen);
}

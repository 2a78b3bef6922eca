/*
 * Draws one floor of the campaign and keeps its chest button in step with the stars won and the
 * chests claimed. What stays the same is filled in once by initUI. The rest is worked out anew by
 * refreshAwardBtn when the cell is entered, when the user's data changes and when the chest popup
 * closes. The map calls updateBox whenever the side changes.
 */
#include "app/scenes/UI/Dungeon/FloorCell.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/MyApp.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Dungeon/FullStarAward.h"
#include "engine/base/Files.h"

namespace {

// Until this room has a record the chest button does not call for attention, and without a star in
// it a tap only shows a hint.
constexpr char chestsOpenAfter[] = "1_6";

}  // namespace

void FloorCell::initUI() {
    const std::string own = formatText("IMGUI/BattleField/Mission/floorBg%d.jpg", floorIndex);
    // Floors without a landscape of their own share that of the first.
    ui_.picture("landscape", the<Files>().exists(own) ? own : "IMGUI/BattleField/Mission/floorBg1.jpg");
    const Json words = the<DICT>().serverDungeonWorldCfg[std::to_string(floorIndex)];
    ui_.text("floorNumber", floorIndex);
    ui_.text("floorName", words["name"]);
    ui_.text("floorDesc", words["desc"]);
    ui_.button("awardBtn", {"IMGUI/BattleField/Mission/award.png"}, [this] { cbAwardBtn(); });
    ui_.button("awardGotBtn", {"IMGUI/BattleField/Mission/awardGot.png"}, [this] { cbAwardBtn(); });
    ui_.get("isOkSp").run(forever(seq(scaleTo(0.5, 0.7f), scaleTo(0.3, 1))));
    // Only a floor without elite rooms parks its button for the tutorial; offerGuide may then run
    // in another cell and still point at it.
    if (!hasElite()) NewbieDialog::newBieBtn(NewbieDialog::Parked::FloorCellBtn) = ui_.get("awardBtn");
    // A chest's popup claims by itself.
    the<MyApp>().UserInfo.listen(*this, [this] { refreshAwardBtn(); });
    after(0.1, [this] { offerGuide(); });
}

bool FloorCell::hasElite() const {
    const Floor* floor = the<DungeonData>().getFloorInfo(floorIndex);
    return floor && !floor->elite.empty();
}

void FloorCell::updateBox(bool bNormal) {
    ui_.show("spBox", !bNormal && hasElite());
}

void FloorCell::refreshAwardBtn() {
    const DungeonData& campaign = the<DungeonData>();
    const std::vector<StarChest> chests = campaign.chestsOf(floorIndex);
    const int stars = campaign.starsOfFloor(floorIndex);
    // The first unclaimed chest in list order sets the goal. With chests at 10, 20 and 30 stars,
    // the first one claimed and 14 stars won, the label reads 14/20. Once all are claimed it shows
    // just the stars, and the other button takes over.
    const auto next = std::ranges::find(chests, false, &StarChest::has_got);
    const bool calls = campaign.getRoomRecord(chestsOpenAfter) && std::ranges::any_of(chests, [&](const auto& chest) {
                           return !chest.has_got && chest.star <= stars;
                       });
    ui_.show("awardBtn", next != chests.end());
    ui_.show("awardGotBtn", next == chests.end());
    ui_.show("isOkSp", calls);
    ui_.text("floorStars", next == chests.end() ? std::to_string(stars) : formatText("%d/%d", stars, next->star));
    Node& chest = ui_.get("awardBtn");
    chest.stopAllActions();
    // A hop stopped halfway would leave the button too high, so it goes back to the place of its
    // twin, which never hops.
    chest.pos = ui_.get("awardGotBtn").pos;
    // Two hops of 0.4 seconds and a rest of 0.8 make a cycle of 1.6 seconds.
    if (calls) chest.run(forever(seq(repeat(2, seq(moveBy(0.2, {0, 10}), moveBy(0.2, {0, -10}))), delay(0.8))));
}

void FloorCell::cbAwardBtn() {
    if (the<DungeonData>().starsOfRoom(chestsOpenAfter) == 0) return showToast(getLanText("DungeonFCellTip1"));
    if (the<DungeonData>().chestsOf(floorIndex).empty()) return;
    open<FullStarAward>(*this, floorIndex).onClose = [this](Changed) { refreshAwardBtn(); };
}

// Each turn of the strip makes a cell, so the one after the turn to the first floor points at that floor's chest.
void FloorCell::offerGuide() {
    const Weak<Node> chest = NewbieDialog::newBieBtn(NewbieDialog::Parked::FloorCellBtn);
    const int step = NewbieDialog::getServerStep();
    // The steps are compared here, so a cell made at any other step shows no guide.
    if (step == 11) NewbieDialog::showNewbieT(*this, {11, 3, chest, getLanText("FloorCellTip1")});
    if (step == 12) NewbieDialog::showNewbieT(*this, {12, 0, chest});
}

/*
 * Lets the player pick a court of one palace and start it. initUI restores the stored choice,
 * select stores a new one, and updateUI draws names, locks, price and awards from GodPlaceData.
 * From there fight either sends the request for a sweep or opens the room, at times after a
 * question. A reply or the closing of the room redraws the screen.
 */
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceFloorNode.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Openers/Shops.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceRoomNode.h"
#include "engine/base/Settings.h"
#include "rules/battles/GodPalace.h"

namespace {

int64_t starStamina() {
    return ComFunc::getNumById("StarStamina");
}

}  // namespace

// Holds palace and player, so each pair remembers its own court: palace 2 and the uid 77 give
// GodWeaponPlaceFloor2_77.
std::string GodWeaponPlaceFloorNode::settingsKey() const {
    return formatText("GodWeaponPlaceFloor%d_%s", floor_, user().uid_);
}

// Null if the data has no room under the key, which is 2_3 for the third court of palace 2.
// Callers have to test for it.
const PalaceRoom* GodWeaponPlaceFloorNode::selected() const {
    return the<GodPlaceData>().room(keyOf(selectId_));
}

void GodWeaponPlaceFloorNode::initUI() {
    loadDialog("CSB/MainCity/GodWeaponPalace/GodWeaponPlaceFloorNode.csb");
    const std::string folder = "IMGUI/MainCityRes/GodWeaponPalaceRes/mapRes/";
    ui_.picture("gPBHaveTitle", folder + formatText("ggName%d.png", floor_));
    for (int difficulty = 1; difficulty <= GodPalace::courts; ++difficulty) {
        const std::string place = formatText("Node_%d", difficulty);
        for (const char* picture : {"gPBStage", "ggLvOpen"})
            ui_.part(place).picture(picture, folder + formatText("%s%d%d.png", picture, floor_, difficulty));
        ui_.onTap(place, [this, difficulty] { select(difficulty); });
    }
    const int stored = int(Json(the<Settings>().getText(settingsKey())).toInt());
    // A stored number outside 1 to GodPalace::courts falls back to the first court, so selectId_
    // always names a node that exists.
    selectId_ = stored >= 1 && stored <= GodPalace::courts ? stored : 1;
    NewbieDialog::offer(*this, [this] {
        // A court that is passed would be swept, for star stamina: the lesson ends without a target.
        const bool isFree = the<GodPlaceData>().getLeft() > 0 && !the<GodPlaceData>().isPassed(keyOf(selectId_));
        return GuideSteps{{"4__2", 3, isFree ? &ui_.get("goToNode") : nullptr}};
    });
}

void GodWeaponPlaceFloorNode::select(int difficulty) {
    selectId_ = difficulty;
    the<Settings>().set(settingsKey(), std::to_string(difficulty));
    the<Settings>().flush();
    // Moves the frame and renews price, awards and button, which all hang on the selection.
    updateUI();
}

void GodWeaponPlaceFloorNode::updateUI() {
    const GodPlaceData& palace = the<GodPlaceData>();
    for (int difficulty = 1; difficulty <= GodPalace::courts; ++difficulty) {
        const PalaceRoom* room = palace.room(keyOf(difficulty));
        // A court without data needs level 0 and gets an empty name; fight does nothing for it.
        const int needed = room ? room->need_lv : 0;
        const Ui place = ui_.part(formatText("Node_%d", difficulty));
        place.text("name", room ? room->name : "");
        place.show("locked", needed > user().lv_);
        place.text("lockText", getLanText("HeroLv") + std::to_string(needed) + getLanText("TLvOpen"));
    }
    ui_.get("gPBSelect").pos = ui_.get(formatText("Node_%d", selectId_)).box().center();
    const PalaceRoom* room = selected();
    ui_.text("sgoldNum", room ? room->s_stamina : 0);
    // Set anew each time, because its text changes once the selected court is passed.
    ui_.button("goToNode",
               {.picture = anniu(2),
                .text = getLanText(palace.isPassed(keyOf(selectId_)) ? "ShaoDang" : "Text_GodWeaponPlaceFloor1"),
                .size = 35},
               [this] { fight(); });
    ui_.put<AwardListNode>("awards", room ? room->awardList : std::vector<StuffInfo>{},
                           AwardListNode::Params{.width = 1230, .isShow = false, .force = true, .centred = true})
        .setScale(0.7f);
}

void GodWeaponPlaceFloorNode::fight() {
    const PalaceRoom* room = selected();
    // Tested before the ways part, so a full bag of god weapons stops the sweep and the entry
    // alike.
    if (!room || ComFunc::checkGodWeaponFull(GearBag::godWeapons)) return;
    if (user().lv_ < room->need_lv) return showToast(getLanText("Text_GodWeaponPlaceFloor2"));
    the<GodPlaceData>().isPassed(keyOf(selectId_)) ? sweep(*room) : enterRoomTip(*room);
}

void GodWeaponPlaceFloorNode::sweep(const PalaceRoom& room) {
    // Free tries don't help here: a sweep needs the stamina of the whole court, even if some are
    // left.
    if (room.s_stamina > starStamina()) return openBuySStamina(*this);
    // A second tap while the first request is under way would sweep twice, so it is dropped.
    if (!isSending(Req::GodPalceDungeonClear)) send(Req::GodPalceDungeonClear, {{"room_id", room.room_id}}, Shown{0});
}

void GodWeaponPlaceFloorNode::enterRoomTip(const PalaceRoom& room) {
    const bool isFree = the<GodPlaceData>().getLeft() > 0;
    // Compares the price of the whole court, though each guard later takes only his share. A free
    // try waives the stamina but not the coins: 100 coins against a price of 120 bring up the
    // question even then.
    const bool canPay = user().coin_ >= room.coin() && (isFree || starStamina() >= room.s_stamina);
    // The guide goes in without the question, which would stand between its steps.
    if (canPay || NewbieDialog::getOpenStep() == "4__2") return enter();
    TipNode::Params question = TipNode::okCancel("", [this] { enter(); });
    question.tipName = ComFunc::getGodNmaeById(formatText("god%d", floor_), std::to_string(selectId_)).title;
    open<TipNode>(*this, std::move(question))
        .setGodPlaleTextTip({.needed = room.s_stamina, .owned = starStamina()},
                            {.needed = room.coin(), .owned = user().coin_});
}

void GodWeaponPlaceFloorNode::enter() {
    // The court may have been passed in there, which turns the button into a sweep.
    open<GodWeaponPlaceRoomNode>(*this, keyOf(selectId_), toHall_).onClose = [this](Changed) { updateUI(); };
}

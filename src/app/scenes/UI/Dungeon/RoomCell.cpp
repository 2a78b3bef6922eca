/*
 * Builds a room's card from its table row, the player's record and its lock, all read once in
 * init. The card does not follow later changes; the map makes new cards instead. A tap either
 * reports why the room is locked or calls the opener's callback.
 */
#include "app/scenes/UI/Dungeon/RoomCell.h"

#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

// By the tutorial's step: the title of the room that it waits for.
constexpr std::pair<int, std::string_view> awaitedRooms[] = {{3, "1-2"}, {5, "1-3"},  {6, "1-4"},
                                                             {8, "1-5"}, {10, "1-6"}, {15, "2-1"}};

std::string cardOf(const Room& room) {
    // The last elite room is not a normal one either, so it must be tested first to get its own
    // card.
    if (room.dungeon_type == RoomKind::lastElite) return "IMGUI/BattleField/Mission/bossCellBg.png";
    if (!room.isNormal()) return "IMGUI/BattleField/Mission/cellBg.png";
    const int64_t bottom = room.cfg["bottom"].toInt();
    // A bottom of 1 gives picture 1, 2 gives picture 3, and anything else picture 2.
    return formatText("IMGUI/BattleField/Mission/norCell%d.png", bottom == 1 ? 1 : bottom == 2 ? 3 : 2);
}

}  // namespace

void showNewMark(Node& holder, bool shown) {
    holder.visible = shown;
    // The animation is added only to an empty holder, so repeated calls just show or hide it and
    // don't pile up copies.
    if (shown && holder.drawOrder().empty())
        holder.add<ComArmature>("Img/UiSpine/New/New.ExportJson", ComArmature::Stays).playAnim("New");
}

void RoomCell::init() {
    const DungeonData& campaign = the<DungeonData>();
    // The id must belong to the campaign, as the result is used without a check.
    const Room& room = *campaign.getRoom(roomId_);
    const RoomRecord* record = campaign.getRoomRecord(roomId_);
    const RoomLock lock = campaign.checkLock(roomId_);
    const std::string title = room.cfg["title"].toText();
    // The map's tutorial finds the card by this name.
    name = "room" + roomId_;
    ui_ = Ui::load(*this, room.isNormal() ? "CSB/BattleField/RoomCell.csb" : "CSB/BattleField/EliteCell.csb");
    // The box is centred on the card's own position: a card 100 wide reaches from -50 to 50.
    setTouchBox({-ui_.root().size.center(), ui_.root().size});
    ui_.picture("card", cardOf(room));
    ui_.text("title", title);
    showName(room, lock.locked);
    if (room.dungeon_type == RoomKind::lastElite) {
        ui_.picture("cover", "IMGUI/BattleField/Mission/bossLock.png");
        ui_.put<Sprite>("ring", "IMGUI/BattleField/Mission/round.png").run(forever(rotateBy(1, 100)));
    }
    ui_.show("cover", lock.locked);
    // A locked room shows only the cover, an open one without a record the new mark, and one with
    // a record its stars.
    ui_.show("stars", !lock.locked && record);
    ui_.marks("star", record ? record->star : 0, "IMGUI/Common/star_01.png", "IMGUI/Common/star_02.png");
    showNewMark(ui_.get("fightNewFlag"), !lock.locked && !record);
    onClick = [this, lock] {
        MusicDirector::playUISure();
        lock.locked ? showToast(lock.message) : onOpen_();
    };
    // Step and title must both match one entry: at step 3 only the card titled 1-2 gets the hand.
    // It is then raised above its neighbours.
    if (std::ranges::count(awaitedRooms, std::pair<int, std::string_view>(NewbieDialog::getServerStep(), title))) {
        NewbieDialog::addMyHand(this);
        z = 123;
    }
}

// It reads from top to bottom: characters one below the other, or words.
void RoomCell::showName(const Room& room, bool isLocked) {
    std::string roomName = room.cfg["name"].toText();
    // Bytes below 0x80 are plain ASCII; any other script in UTF-8 has higher ones. The unsigned
    // type matters, as a signed char would make those negative and pass the test.
    const bool hasWords = std::ranges::all_of(roomName, [](unsigned char byte) { return byte < 0x80; });
    const size_t lastGap = roomName.rfind(' ');
    // Only the last gap becomes a line break, so "Old Dark Cave" puts "Cave" on a second line.
    if (hasWords && room.isNormal() && lastGap != std::string::npos) roomName[lastGap] = '\n';
    ui_.text(hasWords ? "words" : "column", roomName);
    if (isLocked) ui_.get<Label>(hasWords ? "words" : "column").setColor(Palette::aside);
}

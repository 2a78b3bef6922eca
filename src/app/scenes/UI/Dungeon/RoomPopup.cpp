/*
 * Holds what the room popups share: the room's figures and the requests to sweep and to reset it.
 * The table row and the record are read again on each call, so a redraw after a reply shows
 * current numbers. Sweeps and resets are checked here first, then sent, and their replies come
 * back through cbRequest.
 */
#include "app/scenes/UI/Dungeon/RoomPopup.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Openers/Shops.h"

Json RoomPopup::row() const {
    return the<DICT>().serverRoomCfg[roomId_];
}

bool RoomPopup::isNormal() const {
    return RoomKind(row()["dungeon_type"].toInt(1)) == RoomKind::normal;
}

RoomRecord RoomPopup::record() const {
    const RoomRecord* kept = the<DungeonData>().getRoomRecord(roomId_);
    // A room never fought has no record and counts as one with default values.
    return kept ? *kept : RoomRecord{};
}

int64_t RoomPopup::fightsLeft() const {
    // Never negative: 5 fights today against a limit of 3 give 0.
    return std::max<int64_t>(0, row()["fight_cnt"].toInt() - record().today_times);
}

void RoomPopup::loadRoom(std::string_view layout) {
    loadDialog(layout);
}

void RoomPopup::showNameAndFights() {
    ui_.text("title", row()["title"].toText() + " " + row()["name"].toText());
    ui_.show("timesLabel", !isNormal());
    ui_.text("timesLabel", getLanText("DungeonInfoTip6", fightsLeft(), row()["fight_cnt"].toInt()));
}

bool RoomPopup::bagHasRoom() {
    return !ComFunc::checkGodWeaponFull(GearBag::leaderEquipment);
}

bool RoomPopup::hasStamina() {
    if (the<UserData>().getUserInfo().stamina_ >= row()["stamina"].toInt()) return true;
    // A failed check also opens the stamina purchase, so callers test this last, after the bag.
    openBuyStamina(*this);
    return false;
}

void RoomPopup::sweepIfPaidFor(Sweep sweep) {
    // Ignores a second tap while a sweep is still on its way.
    if (isSending(Req::DungeonClear) || !bagHasRoom()) return;
    if (sweep.withTickets && the<UserData>().getUserInfo().ticket_ < 1) return openBuyTicket(*this);
    if (!sweep.withTickets && !hasStamina()) return;
    // The flag is the reverse of withTickets; cbRequest turns it back when the reply comes.
    send(Req::DungeonClear, {{"room_id", roomId_}, {"times", sweep.times}, {"user_stamina", !sweep.withTickets}});
}

void RoomPopup::askReset() {
    const int64_t bought = record().today_reset_times;
    // With no reset left to buy, bag and stamina don't matter and pay is called straight away.
    const bool isForSale = ComFunc::getNeedCoinByVip("resetDungeon", bought).left() > 0;
    if (isForSale && (!bagHasRoom() || !hasStamina())) return;  // its fights lapse at midnight
    pay(*this, {.kind = "resetDungeon",
                .bought = bought,
                .question = getLanText("DungeonInfoTip7"),
                .request = Req::BuyResetRoom,
                .data = {{"room_id", roomId_}}});
}

void RoomPopup::cbRequest(Request request, const Json& reply) {
    if (request == Req::DungeonInfo) return updateUI();
    if (request == Req::BuyResetRoom) {
        showToast(getLanText("DungeonInfoTip4"));
        return updateUI();
    }
    double wait = 0;
    // Each bonus waits half a second longer than the one before: 0.5, 1.0, 1.5. Replies other than
    // the two handled above are taken as sweeps.
    for (const Json& bonus : reply["beishu_show"].items()) after(wait += 0.5, [bonus] { showToast(bonus.toText()); });
    // The sweep is rebuilt from the request that was sent, and swept runs at once, before the
    // first bonus toast.
    swept({.times = int(sent()["times"].toInt()), .withTickets = !sent()["user_stamina"].toBool()});
}

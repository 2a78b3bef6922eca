/*
 * Turns room numbers into ids and back, tells whether a room is open, and sells extra fights. It
 * keeps no state of its own: locks, counts and prices are read from StarFaceData at each call, so
 * an answer can change between two calls.
 */
#include "app/scenes/UI/MainCity/StarFace/StarRooms.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Module/Catalogue.h"
#include "app/Data/StarSigns/StarFaceData.h"

namespace {

const StarInfo& stars() {
    return the<StarFaceData>().UserFaceStarInfo.star_info;
}

}  // namespace

std::string StarRooms::idOf(int number) {
    return formatText("%d_sroom", number);
}

int StarRooms::numberOf(const std::string& roomId) {
    return int(Json(roomId.substr(0, roomId.find('_'))).toInt(1));
}

std::string StarRooms::beside(const std::string& roomId, int steps) {
    // The number is taken from 0 for the remainder and then put back. One step on from room 4
    // gives (3 + 1 + 4) % 4 + 1 = 1, and one step back from room 1 gives (0 - 1 + 4) % 4 + 1 = 4.
    // The added count keeps the remainder from going negative, for steps down to -4.
    return idOf((numberOf(roomId) - 1 + steps + count) % count + 1);
}

bool StarRooms::isOpen(const std::string& roomId) {
    const StarFaceModule* room = findIn(the<StarFaceData>().getAllUserStarFace(), roomId);
    // A room that the data doesn't hold counts as closed.
    return room && the<StarFaceData>().isUnlocked(*room);
}

bool StarRooms::enter(const std::string& roomId) {
    if (isOpen(roomId)) return true;
    const StarRoomState state = the<StarFaceData>().getSomeData(roomId);
    showToast(getLanText("StarFaceTip6", state.needLv, state.needRelations));
    return false;
}

bool StarRooms::maySellFight() {
    const bool left = stars().buy_star_cnt < stars().max_buy_star_cnt;
    if (!left) showToast(getLanText("ComFuncDayTimeOver"));
    return left;
}

// The question names the price of the moment for as long as it is open. He pays the one that it named last.
void StarRooms::buyFight(RequestTarget& host, std::string_view question) {
    if (host.isSending(Req::StarBuyStarCnt) || !maySellFight()) return;
    // Shared by the text, which writes it at each refresh, and the OK handler, which reads it. The
    // first text() runs before the dialog opens, so a price is there before OK can be pressed.
    const auto price = std::make_shared<int64_t>();
    const auto text = [key = std::string(question), price] {
        return getLanText(key, *price = stars().buy_star_cnt_cost);
    };
    auto& dialog = open<TipNode>(host, TipNode::okCancel(text(), [&host, price] {
                                     // Asked again, as the last fight for sale may have gone while
                                     // the dialog stood open.
                                     if (maySellFight()) pay(host, {.price = *price, .request = Req::StarBuyStarCnt});
                                 }));
    dialog.every(0.2, [&dialog, text] { dialog.updateUI(text()); });
}

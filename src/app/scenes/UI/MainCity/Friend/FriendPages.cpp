/*
 * Fills the rows of the two friends pages and sends what their buttons ask for. The base page owns
 * the grid and the shared part of a row; each derived page supplies its player list through
 * `updateUI` and the row's buttons through `fillButtons`. Replies lead back to `updateUI`, which
 * reads `FriendData` afresh and passes the players to `showPlayers`. The base `initUI` has to run
 * before that, since it creates the grid.
 */
#include "app/scenes/UI/MainCity/Friend/FriendPages.h"

#include <cmath>

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/PlayerName.h"
#include "app/Data/Social/FriendData.h"
#include "app/Openers/Players.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "engine/scene/Input.h"
#include "engine/widgets/TextField.h"
#include "rules/protocol/InputChecks.h"
#include "rules/protocol/TypedText.h"
#include "rules/social/Gifts.h"

// ---- What both pages show

void FriendPage::initUI() {
    // The grid is bound to `players_`, so `showPlayers` assigns new contents to that same vector
    // and then refreshes.
    list_ = &ui_.grid("list", {880, 140}, "CSB/MainCity/Friend/FriendRow.csb", players_,
                      [this](const Ui& row, const Json& player) { fill(row, player); });
}

void FriendPage::showPlayers(const std::vector<Json>& players) {
    players_ = players;
    list_->refresh();
}

void FriendPage::fill(const Ui& row, const Json& player) {
    const std::string uid = player["uid"].toText();
    // The name carries the uid, so it changes with the player whenever the row is filled anew.
    row.root().name = "player" + uid;
    auto& head = row.keep<ComLeaderHead>("head");
    head.updateUI(PlayerHead::of(player));
    head.onClick = [this, uid] {
        // A tap on the player's own head does nothing. For others the page redraws when the card
        // closes, as a friend may have been added or removed there.
        if (uid != user().uid_) openPlayerCard(*this, uid, {.onClose = [this] { updateUI(); }});
    };
    row.text("name", player["name"]);
    row.keep<ComVipNode>("vip", 0, Align::left).setString(player["vip_lv"].toInt());
    row.show("vip", player["vip_lv"].toInt() > 0);
    // Rounded up: a strength of 1200.3 is shown as 1201.
    row.text("power", int64_t(std::ceil(player["total_strength"].toReal())));
    row.text("guild", player["guild_name"]);
    row.text("popular", getLanText("FrindTip1") + player["popular"].toText("0"));
    row.text("received", getLanText("FrindTip5", player["received_cnt"].toInt()));
    row.picture("online", player["online"].toBool() ? "IMGUI/MainCityRes/FriendRes/fOnline.png"
                                                    : "IMGUI/MainCityRes/FriendRes/fOffline.png");
    row.text("seen", ComFunc::getTimeAgo(player["login_time"].toInt()));
    fillButtons(row, player);
}

// ---- Friends

void FriendLayerList::initUI() {
    FriendPage::initUI();
    ui_.show("friendsBar");
    // The deletion is sent by the player card, not by this page, so the page has to listen for it.
    afterMerge(*this, {Req::FriendDelFriend}, [this] { updateUI(); });
    whenOutdated(*this, [this] { send(Req::FriendGetFriendList); });
    updateUI();
}

// Back from a duel.
void FriendLayerList::onEnter() {
    // The first entry only sets the flag, because the list has been asked for before the screen
    // opened. Each later entry asks again.
    if (std::exchange(wasShown_, true)) send(Req::FriendGetFriendList);
}

void FriendLayerList::updateUI() {
    const std::vector<Json>& friends = the<FriendData>().getFriendList();
    ui_.text("count", formatText("%d/%d", friends.size(), mostFriends));
    ui_.show("nobody", friends.empty());
    showPlayers(friends);
}

// True in two cases: this friend already has his gift, or the player has no gifts left for anyone.
bool FriendLayerList::hasSpent(const Json& player) const {
    return player["has_send"].toBool() || user().left_gift_times_ == 0;
}

void FriendLayerList::fillButtons(const Ui& row, const Json& player) {
    const bool fought = player["has_fight"].toBool(), spent = hasSpent(player);
    // The buttons capture the whole record by value, so a tap acts on the player as he was when
    // the row was filled.
    row.button("btn1", {"IMGUI/MainCityRes/FriendRes/fVsBtn.png"}, [this, player] { fight(player); }).setDark(fought);
    const char* gift =
        spent ? "IMGUI/MainCityRes/FriendRes/fSendGiftBtn.png" : "IMGUI/MainCityRes/FriendRes/fSendGiftFlowerBtn.png";
    const int64_t vipForMore = SocialGift(SocialGift::flower, the<DICT>().giftsConfig["3"]).needVip();
    // Spent gifts lock the button only below the VIP level that the flower gift needs. If that
    // level were 4, a player at 3 would get the toast, while one at 4 would still open the gift
    // window, though with the plain gift picture.
    const bool locked = spent && user().viplv_ < vipForMore;
    row.button("btn2", {gift},
               [=, this] { locked ? showToast(getLanText("FriendGiftSpent", vipForMore)) : sendGift(player); })
        .setDark(locked);
    row.button("btn3", {"IMGUI/MainCityRes/FriendRes/fChatBtn.png"},
               [this, uid = player["uid"].toText()] { onChat_(uid); });
}

void FriendLayerList::fight(const Json& player) {
    if (player["has_fight"].toBool()) return showToast(getLanText("FrindTip2"));
    open<FightChooseLayer>(
        *this, FightChooseLayer::Params{.dungeonType = DungeonType::Friend, .frUid = player["uid"].toText()});
}

void FriendLayerList::sendGift(const Json& player) {
    // Asks for the list again after a gift, so that `has_send` and with it the button's state come
    // from the server.
    openGiftSender(*this, player, [this] { send(Req::FriendGetFriendList); });
}

// ---- Others

void FriendLayerAdd::initUI() {
    FriendPage::initUI();
    ui_.show("othersBar");
    auto& field = ui_.get<TextField>("search");
    field.setRule(nameRule(TypedText::longestSearch));
    ui_.button("btnSearch", {anniu(2), getLanText("SearchFriend"), 32, Click::sure, 0.82f}, [this, &field] {
        // The same request serves both buttons: with `search_uid` it searches, without it the
        // server recommends players. The typed text is encoded before it is sent.
        send(Req::FriendGetRecommendFriends, {{"search_uid", ComFunc::encodeURI(field.text())}});
    });
    ui_.button("btnOthers", {anniu(1), getLanText("FriendLayerAddTip1"), 32, Click::sure, 0.82f},
               [this] { send(Req::FriendGetRecommendFriends); });
    send(Req::FriendGetRecommendFriends);
}

void FriendLayerAdd::cbRequest(Request request, const Json&) {
    updateUI();
    // Done only for a new set of players. After adding a friend the page is redrawn without this
    // reload.
    if (request == Req::FriendGetRecommendFriends) list_->reload();  // other players begin at the top
}

void FriendLayerAdd::updateUI() {
    const std::vector<Json>& players = the<FriendData>().getFriendRecommendList();
    // `updateUI` also runs after an added friend and a closed card, so the toast appears then too
    // if the list is empty.
    if (players.empty()) showToast(getLanText("IDisNothing"));
    showPlayers(players);
}

void FriendLayerAdd::fillButtons(const Ui& row, const Json& player) {
    const std::string uid = player["uid"].toText();
    // Neither the player himself, whom a search may find, nor someone who is already a friend can
    // be added.
    const bool isNew = uid != user().uid_ && !the<FriendData>().getIsMyFriend(uid);
    // Both pages use the same row layout, and only the friends page fills these two buttons.
    row.show("btn1", false);
    row.show("btn2", false);
    row.show("btn3", isNew);
    row.button("btn3", {"IMGUI/MainCityRes/FriendRes/fAddFBtn.png"}, [this, uid] {
        if (!the<Input>().repeatsDeed())  // by now another player may stand in this row
            send(Req::FriendAddFriend, {{"fid", uid}});
    });
}

/*
 * Builds a menu of what can be done with another player. deeds() picks the entries from
 * friendship, guild and the opener's wishes, setCCSPosition() sizes the frame to their number, and
 * addButton() makes a button of each. Entries either open another screen, jump to the private chat
 * or send a request, whose success closes the menu with Changed::yes.
 */
#include "app/scenes/UI/MainCity/Chat/ChatFriendTipNode.h"

#include "app/Data/Player/User.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Social/FriendData.h"
#include "app/Openers/Guilds.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

void openPlayerMenu(Mortal& opener, const Json& player, PlayerMenu menu) {
    auto& screen = open<ChatFriendTipNode>(opener, player, menu);
    // The callback is moved out only after the screen has been given the menu. It isn't told
    // whether anything changed.
    screen.onClose = [closed = std::move(menu.onClose)](Changed) { closed(); };
}

void ChatFriendTipNode::initUI() {
    loadCsbFile("CSB/MainCity/Chat/ChatFriendTipNode.csb");
    ui_.text("name", menu_.title.empty() ? player_["name"].toText() : menu_.title);
    setCCSPosition(deeds());
    closeOnTouchOutside(ui_.get("eqCaseBg"));
}

// Gives three to six entries: three for everybody, then adding or, from the chat, writing to a
// friend, which exclude each other, then guild and block. Being virtual, it lets a derived menu
// bring its own list.
std::vector<ChatFriendTipNode::Deed> ChatFriendTipNode::deeds() {
    const std::string uid = player_["uid"].toText();
    const bool isFriend = the<FriendData>().getIsMyFriend(uid);
    std::vector<Deed> deeds{
        {"ChatTip4", "IMGUI/MainCityRes/ChatRes/chatPMessage.png",
         [this, uid] { openPlayerCard(*this, uid, {.onClose = [this] { deleteMe(); }}); }},
        {"ChatTip5", "IMGUI/MainCityRes/ChatRes/chatSendP.png", [this] { openGiftSender(*this, player_); }},
        {"ChatTip6", "IMGUI/MainCityRes/ChatRes/chatPegg.png", [this] { openEggSender(*this, player_); }},
    };
    if (!isFriend) deeds.push_back({"ChatTip7", "IMGUI/MainCityRes/ChatRes/chatAddP.png", [this] { addFriend(); }});
    if (isFriend && menu_.fromChat)
        deeds.push_back({"ChatTip8", "IMGUI/MainCityRes/ChatRes/chatChatP.png", [this, uid] {
                             // The uid is a copy held by the handler, and the menu is deleted
                             // last, once the chat has turned to the friend.
                             FromCity::chatWith(uid);
                             deleteMe();
                         }});
    // Offered only to a player without a guild, and only if the record brings the other's guild.
    if (user().guild_id_.empty() && player_["gContent"].exists())
        deeds.push_back({"ChatTip9", "IMGUI/MainCityRes/ChatRes/chatChatP.png", [this] { applyToGuild(); }});
    if (menu_.canBlock)
        deeds.push_back({"ChatTipEx1", "IMGUI/MainCityRes/ChatRes/chatNoChat.png", [this] { block(); }});
    return deeds;
}

// It stands in the middle, or beside the chat's lines.
void ChatFriendTipNode::setCCSPosition(const std::vector<Deed>& deeds) {
    constexpr float pitch = 62.5, titleRoom = 60, foot = 15, width = 253;
    // Four entries give 4 * 62.5 + 15 + 60 = 325. The title then sits 132.5 above the centre and
    // the buttons at 71.25, 8.75, -53.75 and -116.25, which leaves 15 below the last.
    const float height = pitch * float(deeds.size()) + foot + titleRoom;
    Node& frame = ui_.get("eqCaseBg");
    frame.size = {width, height};
    frame.pos = {menu_.fromChat ? 450 : GS_SCREEN_CENTER.x, GS_SCREEN_CENTER.y};
    Point next = frame.pos + Point{0, height / 2 - titleRoom / 2};
    ui_.get("name").pos = next - Point{0, 4};
    next.y -= titleRoom / 2 + pitch / 2;
    for (const Deed& deed : deeds) {
        addButton(deed, next);
        next.y -= pitch;
    }
}

void ChatFriendTipNode::addButton(const Deed& deed, Point place) {
    constexpr Color green{0, 255, 0};
    auto& button = contentNode().add<QVButton>(
        "IMGUI/Common/opp0.png",
        QVButton::Caption{.text = getLanText(deed.text), .size = 26, .color = green, .room = 160});
    button.name = deed.text;
    button.pos = place;
    button.zoomRectEx({236, 60});
    // Moves the caption right to make room for the icon at -90.
    if (Label* caption = button.textLb()) caption->pos.x += 24;
    button.add<Sprite>(deed.icon).pos = {-90, 0};
    // The action is copied into the button, because the list of deeds is gone once initUI()
    // returns.
    button.onClick = [act = deed.act] {
        MusicDirector::playUISure();
        act();
    };
}

void ChatFriendTipNode::addFriend() {
    // Nothing is sent while the feature is locked. The menu stays open until the answer reaches
    // cbRequest().
    if (ComFunc::checkOpen(Feature::friend_)) send(Req::FriendAddFriend, {{"fid", player_["uid"].toText()}});
}

void ChatFriendTipNode::applyToGuild() {
    // The application may outlast this menu, so its callback is bound to the menu's life.
    if (ComFunc::checkOpen(Feature::union_))
        openGuildApplication(*this, player_["gContent"], whileAlive([this] { deleteMe(); }));
}

void ChatFriendTipNode::block() {
    const auto answer = [this](TipNode::Answer chosen) {
        // Only the second button, the confirming one, sends the request; any other answer leaves
        // the menu as it was.
        if (chosen == TipNode::Answer::two) send(Req::doBlackUid, {{"black_uid", player_["uid"].toText()}});
    };
    open<TipNode>(*this, TipNode::Params{.mytype = TipNode::typeTwo,
                                         .myContent = getLanText("chatBlackText"),
                                         .btnTextOne = getLanText("T_cancel"),
                                         .btnTextTwo = getLanText("T_sure"),
                                         .isRevert = true,
                                         .fncb = answer});
}

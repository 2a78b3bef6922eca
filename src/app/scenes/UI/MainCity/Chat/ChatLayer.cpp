/*
 * Runs the chat panel that slides in over the city. Lines from the web socket and the polled
 * support talk are stored per channel, and updateListView() gathers those of the current tab into
 * rows_, which the table's callbacks read. An outgoing line goes from the field into waiting_, and
 * sendNext() sends one at a time with a rest between. It leaves waiting_ when the server's copy
 * comes back, or returns to the player as a draft. itag_ decides channel, widths and listener, so
 * a change of it must be followed by updateListView(), which also swaps the draft.
 */
#include "app/scenes/UI/MainCity/Chat/ChatLayer.h"

#include <numeric>

#include "app/Common/Buttons/QVButtonEx.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Social/FriendData.h"
#include "app/Openers/Players.h"
#include "app/Session.h"
#include "app/scenes/UI/MainCity/Chat/ChatFriendBtnList.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "engine/device/HostBridge.h"
#include "engine/draw/ColorLayer.h"
#include "engine/scene/TouchOrder.h"
#include "engine/widgets/TableView.h"
#include "engine/widgets/TextField.h"
#include "rules/protocol/TypedText.h"

namespace {

constexpr float hiddenX = -GS_SCREEN_WIDTH, listHeight = 567;
// Beside the partners everything is 220 narrower: list, wrap and bubble alike.
constexpr ChatWidths wide, besidePartners{.list = 592, .wrap = 440, .bubble = 495};

struct PanelOfCity {
    Weak<ChatLayer> panel;
};

// Null before a city has added its chat and after that panel is gone, so callers check it.
ChatLayer* panelOfCity() {
    const auto* known = theIfAny<PanelOfCity>();
    return known ? known->panel.get() : nullptr;
}

std::string chatPicture(const std::string& name) {
    return "IMGUI/MainCityRes/ChatRes/" + name + ".png";
}

// A server that doesn't name its lines brings at least what was said.
bool isAnswer(const ChatMessage& heard, const ChatMessage& sent) {
    // A line without a number has not been sent to the chat yet, so nothing can be its answer. If
    // the server names its line, the number alone decides and equal text doesn't count.
    if (!heard.isMine() || sent.line_id.empty()) return false;
    return heard.line_id.empty() ? heard.listener == sent.listener && heard.say == sent.say
                                 : heard.line_id == sent.line_id;
}

}  // namespace

Control* FromCity::addChat(Node& city, Node& buttonHolder) {
    auto& panel = city.add<ChatLayer>(buttonHolder);
    renew<PanelOfCity>().panel = panel;
    return &panel.showBtn();
}

void FromCity::chatWith(const std::string& uid) {
    if (ChatLayer* panel = panelOfCity()) panel->gotoFriend(uid);
}

void CityTips::refreshChat() {
    ChatLayer* panel = panelOfCity();
    if (!panel) return;
    panel->followGuild();
    panel->setBtnRedTip();
}

// ---- Its parts ----

void ChatLayer::init() {
    z = CLayerBase::popupZ;
    size = designSize;
    anchor = {0, 0.5};
    pos = {hiddenX, GS_SCREEN_CENTER.y};
    visible = false;

    // Wide and high enough for any window.
    cover_ = &add<ColorLayer>(Color::black.withAlpha(150), Size{2 * GS_SCREEN_WIDTH, 3 * GS_SCREEN_HEIGHT});
    cover_->pos = {0, -GS_SCREEN_HEIGHT};
    cover_->z = -1;
    // The parts below look up their places in ui_, so it must be loaded before them.
    ui_ = Ui::load(*this, "CSB/MainCity/Chat/ChatLayer.csb");
    // Measures texts without being seen. It has the font size of ChatCellNode's label, so the
    // measured height fits what the row draws.
    ruler_ = &add<Label>("", ChatCellNode::fsize, Color::white);
    ruler_->visible = false;
    addTabs();
    addList();
    addInput();

    showBtn_ = &buttonHolder_.add<QVButton>(chatPicture("chatBtnTip1"));
    showBtn_->name = "showBtn";
    showBtn_->onClick = [this] { open(); };
    closeBtn_ = &ui_.get("close").add<QVButton>(chatPicture("chatBtnTip2"));
    closeBtn_->name = "closeChat";
    closeBtn_->onClick = [this] { close(); };

    // Both ports are listened to before getInstance() is called, so that the first frame of a
    // connection finds the panel ready.
    the<WebSocketProxy>().addListene(*this, WebSocketProxy::wbChatPort);
    the<WebSocketProxy>().addListene(*this, WebSocketProxy::errorPort);
    WebSocketProxy::getInstance();
}

void ChatLayer::addTabs() {
    for (int tab = worldTab; tab <= supportTab; ++tab) {
        const std::string number = std::to_string(tab);
        auto& button =
            ui_.get("btn" + number)
                .add<QVButtonEx>(QVButtonEx::Params{
                    .normal = {}, .selected = {chatPicture("chat_on"), chatPicture("chatTitle" + number + number)}});
        button.name = "chatTab" + number;
        button.onClick = [this, tab] {
            MusicDirector::playUISure();
            tabPressed(Tab(tab));
        };
        // Tabs count from 1 and the array from 0.
        tabs_[size_t(tab - 1)] = &button;
    }
    showTabs();
}

void ChatLayer::showTabs() {
    for (size_t i = 0; i < tabs_.size(); ++i) {
        const bool current = int(i) + 1 == itag_;
        const std::string number = std::to_string(i + 1);
        tabs_[i]->setNormalImage(current ? chatPicture("chat_on") : "IMGUI/Common/label_off.png");
        // The current tab's title has its number twice: for tab 2, chatTitle22 when current and
        // chatTitle2 otherwise.
        tabs_[i]->setNormalImageLb(chatPicture("chatTitle" + number + (current ? number : "")));
        // The current tab can't be pressed again, which would otherwise reload the channel.
        tabs_[i]->setBtnDisable(current);
    }
}

void ChatLayer::addList() {
    listView_ = &ui_.get("messages").add<TableView>(Size{wide.list, listHeight});
    listView_->rowCount = [this] { return rows_.size(); };
    listView_->lengthOfRow = [this](int row) {
        // Must add up to what ChatCellNode draws, or rows overlap. A text 52 high takes 52 + 35 +
        // 60 = 147. updateListView() sums the same terms.
        return heightOf(*rows_[size_t(row)]) + ChatCellNode::nineBgWith + ChatCellNode::nameLine;
    };
    listView_->onFill = [this](TableCell& cell, int row) {
        auto& line = cell.reuse<ChatCellNode>();
        // The line hangs from its upper left corner, so it is placed at the cell's top.
        line.pos = {0, cell.size.height};
        line.updateUI(rows_[size_t(row)]->message, widths());
        line.onHead = [this](const ChatMessage& message) { openMenu(message); };
    };

    friendList_ = &ui_.get("partners").add<ChatFriendBtnList>(ui_.get("partners").size);
    // Any redraw of the partners, not just a tap, brings the talk up to date this way.
    friendList_->onSelect = [this] { updateListView(); };
}

void ChatLayer::addInput() {
    auto& input = ui_.get<TextField>("input");
    input.setRule(TypedText::line);
    input.onReturn = [this, &input] {
        sendText();
        // The field opens again, so that several lines can be typed in a row.
        input.beginEditing();
    };
    showSendButton(0);
}

float ChatLayer::heightOf(Line& line) const {
    // A line wraps differently beside the partners, so each of the two widths has its own stored
    // height. Zero means not measured yet.
    float& height = line.heights[itag_ == privateTab ? 1 : 0];
    if (height == 0) {
        ruler_->setBox({widths().wrap, 0});
        ruler_->setText(line.message.say);
        height = ruler_->size.height;
    }
    return height;
}

const ChatWidths& ChatLayer::widths() const {
    return itag_ == privateTab ? besidePartners : wide;
}

// ---- Sliding in and out ----

// A flat window cuts off the content's top and bottom.
void ChatLayer::catchUp() {
    // An offset of minus 5% of the screen height gives a scale of 0.9; zero or more leaves it at
    // 1.
    setScale(1 - 2 * std::max(0.f, -SCALEOFFSET()) / GS_SCREEN_HEIGHT);
}

void ChatLayer::onEnter() {
    // Takes the polling up again when the scene returns with the support talk open. If the timer
    // still runs, startPolling() changes nothing.
    if (shown_ && itag_ == supportTab) startPolling();
}

void ChatLayer::open() {
    MusicDirector::playUISure();
    // The lock is checked first, so a locked chat leaves shown_ false. A second press while the
    // panel is open ends here too.
    if (!ComFunc::checkOpen(Feature::chat) || std::exchange(shown_, true)) return;
    if (itag_ == supportTab) startPolling();
    // The player may have left the guild while the panel was closed with that tab chosen.
    if (itag_ == guildTab && user().guild_id_.empty()) {
        itag_ = worldTab;
        showTabs();
    }
    visible = true;
    touch = TouchMode::swallows;
    cover_->visible = false;
    showBtn_->visible = false;
    friendList_->setOpen(true);
    // On the private tab updateUI() asks for the friends itself. Both need shown_ and the list's
    // open flag to be set already, or nothing would be drawn.
    if (itag_ != privateTab) friendList_->doRequire();
    updateUI();
    // A closing slide that is still under way would hide the panel and empty its rows at its end.
    slide_.stop();
    slide_ = run(seq(moveTo(0.3, {0, pos.y}, ease::sineOut), call([this] {
                         cover_->visible = true;
                         showBtn_->visible = true;
                     })));
}

void ChatLayer::close() {
    // From here on arriving lines count as unread, and a second call does nothing.
    if (!std::exchange(shown_, false)) return;
    MusicDirector::playUISure();
    stopPolling();
    ui_.get<TextField>("input").endEditing();
    touch = TouchMode::off;
    friendList_->setOpen(false);
    showBtn_->visible = true;
    slide_.stop();
    // The panel moves half the way and then jumps to its hidden place. The rows are emptied only
    // at the end, so that it doesn't slide out blank.
    slide_ = run(seq(moveTo(0.15, {hiddenX / 2, pos.y}), call([this] {
                         pos.x = hiddenX;
                         visible = false;
                         rows_.clear();
                         listView_->reload();
                         friendList_->clear();
                     })));
    // Needs shown_ to be false already, as the button has a badge only while the panel is closed.
    setBtnRedTip();
}

void ChatLayer::touchEnded(const Touch& finger) {
    if (!ui_.get("board").hits(finger.point)) close();
}

// On a desktop, Escape leaves the menu that lies over it first.
bool ChatLayer::backKeyPressed() {
    const Node& board = ui_.get("board");
    const std::vector<Node*> touched = touchOrder(board.toWorld(board.size.center()));
    // Looks at the topmost node over the middle of the board: if it isn't part of the panel,
    // something covers it. On Android this test is not decisive.
    const bool isInFront = !touched.empty() && holds(*touched.front());
    if (!shown_ || (!isInFront && !the<HostBridge>().isAndroid())) return false;
    close();
    return true;
}

// ---- Channels ----

void ChatLayer::gotoFriend(std::string_view uid) {
    friendList_->updateUI(uid);  // before the tab shows the last talk, which would then count as read
    tabPressed(privateTab);
}

void ChatLayer::tabPressed(Tab tab) {
    // The refusal comes before anything changes, so the old tab stays current.
    if (tab == guildTab && user().guild_id_.empty()) return showToast(getLanText("ComFuncJoinGuild"));
    itag_ = tab;
    showTabs();
    if (tab == supportTab) {
        the<CustomerChatHttpComm>().sendRequest(CustomerRequest::createRoom, *this);
        startPolling();
    } else {
        stopPolling();
    }
    updateUI();
    // Has to follow updateUI(), which makes the list visible. The conversation's arrival shows it
    // again by the same way.
    if (tab == supportTab) listView_->visible = false;  // until the conversation comes
}

void ChatLayer::updateUI() {
    const bool isPrivate = itag_ == privateTab;
    ui_.show("partners", isPrivate);
    // Keeps the right edge at 862: the wide list starts at 50, the private one at 50 + 812 - 592 =
    // 270.
    ui_.get("messages").pos.x = 50 + wide.list - widths().list;
    if (isPrivate) friendList_->updateUI();
    if (isPrivate && shown_) friendList_->doRequire();
    updateListView();
}

std::vector<std::shared_ptr<ChatLayer::Line>> ChatLayer::getMessage() const {
    const Lines& all = itag_ == worldTab     ? worldMessage_
                       : itag_ == guildTab   ? unionMessage_
                       : itag_ == privateTab ? myMessage_
                                             : customerMessage_;
    // Copies pointers, not lines, so measured heights are kept from one redraw to the next.
    std::vector<std::shared_ptr<Line>> rows(all.begin(), all.end());
    // Lines still on their way stand at the end, behind all that the server has confirmed.
    std::ranges::copy_if(waiting_, std::back_inserter(rows),
                         [to = listener()](const auto& line) { return line->message.listener == to; });
    if (itag_ == privateTab)
        std::erase_if(rows, [&](const std::shared_ptr<Line>& line) {
            // myMessage_ holds the talks with all partners together; only the selected one stays.
            return !line->message.isBetween(user().uid_, friendList_->selectUid());
        });
    return rows;
}

// What nobody sees is drawn when the panel opens.
void ChatLayer::updateListView(Keep keep) {
    // Runs for a closed panel too, so the button's badge is right even though nothing is drawn.
    setBtnRedTip();
    if (!shown_) return;
    changeDraft();
    // Read before the reload, which changes it.
    const float before = listView_->content().size.height;
    rows_ = getMessage();
    listView_->size = {widths().list, listHeight};
    listView_->visible = true;
    const auto lengthOf = [this](float sum, const auto& line) {
        return sum + heightOf(*line) + ChatCellNode::nineBgWith + ChatCellNode::nameLine;
    };
    // Three rows of 121 make 363. A poll that brings the same three leaves the reader where he
    // was; a fourth makes 484, and the list goes to its end. Without Keep::place it goes there in
    // any case.
    const bool same = keep == Keep::place && std::accumulate(rows_.begin(), rows_.end(), 0.f, lengthOf) == before;
    listView_->reload(TableView::Keep::offset);
    if (!same) listView_->scrollTo(listView_->maxOffset());
    const bool isPrivate = itag_ == privateTab;
    ui_.show("nobody", isPrivate && friendList_->empty());
    // At most one of the two notices shows: a missing partner list takes precedence over an empty
    // talk.
    ui_.show("silence", rows_.empty() && !(isPrivate && friendList_->empty()));
    ui_.get("silence").pos.x = ui_.get("messages").pos.x + widths().list / 2;
    ui_.text("silence", getLanText(isPrivate && friendList_->selectUid().empty() ? "ChatLayerTip3" : "ChatSilence"));
}

// Only what the player sees counts as read.
void ChatLayer::readShownTalk() const {
    if (!shown_) return;
    auto& chat = the<WebSocketProxy>();
    const std::string &me = user().uid_, &partner = friendList_->selectUid();
    switch (itag_) {
    case worldTab: return chat.setRedTip(WebSocketProxy::world, false);
    case guildTab: return chat.setRedTip(WebSocketProxy::guild, false);
    // Clears both orders of the uids, the same two keys that the partner list asks for its badge.
    case privateTab: chat.setRedTip(partner + me, false); return chat.setRedTip(me + partner, false);
    case supportTab: return;  // it has no badge
    }
}

void ChatLayer::setBtnRedTip() {
    // Clears what is on view before the badges below are drawn from the same marks.
    readShownTalk();
    auto& chat = the<WebSocketProxy>();
    UIRedTipEx::extend(*showBtn_, {34, 34}, !shown_ && chat.getRedTip());
    // The order is that of the first three tabs, as the index serves for both. The support tab
    // gets no badge.
    constexpr std::string_view channels[]{WebSocketProxy::world, WebSocketProxy::guild, WebSocketProxy::anyPrivate};
    for (size_t i = 0; i < std::size(channels); ++i)
        UIRedTipEx::extend(*tabs_[i], {74, 24}, chat.getRedTip(channels[i]));
}

void ChatLayer::openMenu(const ChatMessage& message) {
    const auto closed = [this] {
        if (itag_ == privateTab) friendList_->doRequire();  // he may be a friend by now, or none any more
    };
    openPlayerMenu(*this, message.record, {.canBlock = true, .fromChat = true, .onClose = whileAlive(closed)});
}

// ---- What comes in ----

void ChatLayer::cbWebRequest(std::string_view type, const Json& content) {
    // An error brings no lines, so it must not reach takeLines(), which would take it for the
    // first frame of a connection.
    if (type == WebSocketProxy::errorPort) return tellError(content);
    takeLines(content);
    std::map<std::string, Json> writers;  // each as he was when he last wrote
    for (const auto& line : myMessage_)
        if (!line->message.isMine()) writers[line->message.uid] = line->message.record;
    friendList_->setStranger(std::move(writers));
    if (itag_ == privateTab)
        friendList_->updateUI();
    else
        updateListView();
}

// What is said in the guild that he has joined, or no more in the one that he has left, comes with a new connection.
void ChatLayer::followGuild() {
    auto& chat = the<WebSocketProxy>();
    // Before the first frame there is nothing to compare: guildHeard_ is set only when that frame
    // has been read.
    if (!chat.reTalk || guildHeard_ == user().guild_id_) return;
    chat.wsSendTextClose();
    WebSocketProxy::getInstance();
}

// The first frame of a connection brings all that is still known.
void ChatLayer::takeLines(const Json& lines) {
    // The flag is false until a connection's first frame, and the exchange makes the later ones
    // count as live.
    const bool isHistory = !std::exchange(the<WebSocketProxy>().reTalk, true);
    for (Lines* list : {&worldMessage_, &unionMessage_, &myMessage_}) {
        if (isHistory) list->clear();
        // A full list loses several of its oldest lines at once, so this doesn't happen again with
        // the next line. It is done before the new lines are added.
        if (list->size() >= most) list->erase(list->begin(), list->begin() + trimmed);
    }
    for (const Json& record : lines.items()) take(record, isHistory);
    if (!isHistory) return;
    const std::string guildBefore = std::exchange(guildHeard_, user().guild_id_);
    if (guildHeard_.empty()) the<WebSocketProxy>().setRedTip(WebSocketProxy::guild, false);
    // Joining a first guild drops nothing. Leaving one, or changing from one to another, drops
    // what was written for the old one.
    if (guildHeard_.empty() || (!guildBefore.empty() && guildBefore != guildHeard_)) dropGuildLines();
    std::set<std::string> talks;
    // The keys are built as take() builds those of its badges, so marks of talks that still have
    // lines are kept.
    for (const auto& line : myMessage_) talks.insert(line->message.listener + line->message.uid);
    the<WebSocketProxy>().forgetTalksBut(talks);
    if (shown_) friendList_->doRequire();  // the line was down when the panel asked
    // A lost line is still in waiting_, because only an answer or giveBack() removes it there.
    // sendNext() can therefore try it again.
    sent_ = nullptr;                       // it is among them, or was lost
    sendNext();
}

// What was meant for the guild that he has left is for no other.
void ChatLayer::dropGuildLines() {
    std::erase_if(waiting_, [](const auto& line) { return line->message.listener == WebSocketProxy::guild; });
    drafts_.erase(std::string(WebSocketProxy::guild));
    // If the field is speaking to the guild, its text is not in drafts_ and has to be cleared
    // separately.
    if (speaksTo_ == WebSocketProxy::guild) ui_.get<TextField>("input").setText("");
}

void ChatLayer::take(const Json& record, bool isHistory) {
    auto& chat = the<WebSocketProxy>();
    // A live line is always news, one from the history only if isNews() says so. The call stands
    // first, so it is made for live lines as well.
    const bool isNews = chat.isNews(record) || !isHistory;
    auto line = std::make_shared<Line>(Line{ChatMessage::of(record)});
    const ChatMessage& message = line->message;
    // Lines of blocked players end here: they set no badge and enter no list.
    if (the<FriendData>().getBlackId(message.uid)) return;

    // The server's copy takes the place of the waiting one, so the line isn't shown twice.
    // Clearing sent_ also tells the timer that an answer came.
    if (std::erase_if(waiting_, [&](const auto& sent) { return isAnswer(message, sent->message); }) > 0)
        sent_ = nullptr;
    const bool isPublic = message.listener == WebSocketProxy::world || message.listener == WebSocketProxy::guild;
    if (isNews && !message.isMine()) chat.setRedTip(isPublic ? message.listener : message.listener + message.uid, true);
    (message.listener == WebSocketProxy::world   ? worldMessage_
     : message.listener == WebSocketProxy::guild ? unionMessage_
                                                 : myMessage_)
        .push_back(std::move(line));
}

void ChatLayer::tellError(const Json& content) {
    // sent_ is cleared before the line goes back, so the timer won't take it for unanswered and
    // close the connection.
    if (sent_) giveBack(std::exchange(sent_, nullptr));
    const Json message = content["msg"];
    showToast(message.exists()
                  ? message.toText()
                  : getLanText("ChatLayerTip4") + ComFunc::getHourMinSec(content["wait_time"].toInt()).text() +
                        getLanText("ChatLayerTip5"));
}

void ChatLayer::cbCustomerRequest(CustomerRequest request, const Json& conversation) {
    // Each answer brings the conversation as a whole, so the old lines are replaced and not added
    // to.
    customerMessage_.clear();
    std::string latest;  // of the player's own
    for (const Json& record : conversation.items()) {
        customerMessage_.push_back(std::make_shared<Line>(Line{ChatMessage::ofSupport(record)}));
        if (const ChatMessage& message = customerMessage_.back()->message; message.isMine()) latest = message.say;
    }
    // A poll may be ahead of the line's own answer, or tell what that would have told.
    std::erase_if(waiting_, [&](const auto& sent) {
        // Only lines already sent can be settled. The answer to sending settles them outright; any
        // other needs the player's latest line to have the same text.
        return sent->isForSupport() && sent->tries > 0 &&
               (request == CustomerRequest::chat || sent->message.say == latest);
    });
    // A poll comes every five seconds and must not pull the reader down to the end each time.
    if (itag_ == supportTab) updateListView(request == CustomerRequest::get ? Keep::place : Keep::nothing);
}

void ChatLayer::startPolling() {
    // Opening, changing tabs and returning to the scene all lead here, so a running timer is left
    // alone.
    if (!polling_.running())
        polling_ = every(5, [this] { the<CustomerChatHttpComm>().sendRequest(CustomerRequest::get, *this); });
}

// ---- What goes out ----

// The line leaves the field at once, and stands in the talk until the server has taken it.
void ChatLayer::sendText() {
    auto& input = ui_.get<TextField>("input");
    input.endEditing();
    const std::string to = speaksTo_;
    // An empty text and one of spaces alone are both refused, and the field keeps what it has.
    if (input.text().find_first_not_of(' ') == std::string::npos) return showToast(getLanText("ChatLayerTip2"));
    if (to.empty()) {
        // A try without a partner also costs a rest, but doesn't restart one that is running.
        if (!lock_.running()) lockSending();
        return showToast(getLanText("ChatLayerTip3"));
    }
    const auto line = waiting_.emplace_back(std::make_shared<Line>(
        Line{ChatMessage::of(WebSocketProxy::setContet({{"listener", to}, {"say", input.text()}}))}));
    // Stands in for the time until the server's copy brings the real one.
    line->message.timeText = "...";
    // Emptied before the redraw, so that changeDraft() can't store the sent text as a draft.
    input.setText("");
    updateListView();
    // The line stays in waiting_ in spite of the notice and goes out once there is a connection.
    if (!canGo(line)) showToast(getLanText("WebSocketProxyTip1"));
    sendNext();
}

// A half-written line waits for those to whom it speaks. One that he began before he chose a partner is for that one.
void ChatLayer::changeDraft() {
    const std::string to = listener();
    if (to == speaksTo_) return;
    auto& input = ui_.get<TextField>("input");
    const std::string before = std::exchange(speaksTo_, to);
    // The text stays in the field and now speaks to the chosen partner. If a draft for him exists,
    // that one is shown instead and the text is put away.
    if (before.empty() && itag_ == privateTab && !drafts_.contains(to)) return;
    if (!input.text().empty()) drafts_[before] = input.text();
    // Taken out of the store, so a draft lives either there or in the field, not in both.
    const auto draft = drafts_.extract(to);
    input.setText(draft ? draft.mapped() : "");
}

std::string ChatLayer::listener() const {
    return std::string(itag_ == worldTab     ? WebSocketProxy::world
                       : itag_ == guildTab   ? WebSocketProxy::guild
                       : itag_ == privateTab ? friendList_->selectUid()
                                             : ChatMessage::customer);
}

// The support has a line of its own.
bool ChatLayer::canGo(const std::shared_ptr<Line>& line) {
    const WebSocket* chat = WebSocketProxy::getInstance().connection();
    return line->isForSupport() || (chat && chat->state() == WebSocket::State::open);
}

// A line that was never heard of may have arrived all the same. Under the same number the chat takes it once; the
// support knows no numbers, so there the player decides.
void ChatLayer::sendNext() {
    constexpr int mostTries = 3;
    // Takes the first line that can go, not simply the first: chat lines without a connection
    // don't hold up one for the support. During the rest nothing is chosen.
    const auto next = lock_.running() ? waiting_.end() : std::ranges::find_if(waiting_, canGo);
    if (next == waiting_.end()) return;
    // A pointer of its own, since giveBack() removes the entry from waiting_.
    const std::shared_ptr<Line> line = *next;
    // A chat line goes out up to three times and is given back at its fourth turn, a support line
    // at its second.
    if (line->tries == (line->isForSupport() ? 1 : mostTries)) {
        if (!line->isForSupport()) showToast(getLanText("WebSocketProxyTip1"));
        giveBack(line);
        // Goes on with the next line. It comes to an end because giveBack() has made waiting_
        // shorter.
        return sendNext();
    }
    ++line->tries;
    lockSending();
    ChatMessage& message = line->message;
    if (line->isForSupport()) return the<CustomerChatHttpComm>().sendRequest(CustomerRequest::chat, *this, message.say);
    // Given at the first try only, so that repeats carry the same number.
    if (message.line_id.empty()) message.line_id = std::to_string(WebSocketProxy::newLineId());
    // Set for chat lines only; the support's answer arrives by cbCustomerRequest() instead.
    sent_ = line;
    the<WebSocketProxy>().sendRequest(
        {.reqType = WebSocketProxy::wbChatPort},
        {{"listener", message.listener}, {"say", message.say}, {"line_id", Json(message.line_id).toInt()}});
}

// For another try, unless he is writing something else to them by now.
void ChatLayer::giveBack(std::shared_ptr<Line> line) {
    std::erase(waiting_, line);
    const ChatMessage& message = line->message;
    auto& input = ui_.get<TextField>("input");
    if (message.listener != speaksTo_)
        drafts_.try_emplace(message.listener, message.say);
    else if (input.text().empty())
        input.setText(message.say);
    updateListView();
}

// The rest goes on while another scene lies over the city.
void ChatLayer::lockSending() {
    constexpr int rest = 10;
    showSendButton(rest);
    lock_ = the<Director>().background().every(1, whileAlive([this, left = rest]() mutable {
                                                   showSendButton(--left);
                                                   if (left > 0) return;
                                                   // Stopped before sendNext(), which does nothing
                                                   // while the rest is running and may begin a new one.
                                                   lock_.stop();
                                                   // Still set after ten seconds means no answer came.
                                                   // The connection is closed, so that the first frame
                                                   // of the next one shows whether the line arrived.
                                                   if (std::exchange(sent_, nullptr))
                                                       the<WebSocketProxy>().wsSendTextClose();
                                                   sendNext();
                                               }));
}

void ChatLayer::showSendButton(int secondsLeft) {
    const ButtonLook ready{anniu(2), getLanText("ChatLayerTip1"), 35, Click::sure, 1, AnniuOLColor[2]};
    const ButtonLook resting{anniu(6), std::to_string(secondsLeft), 35};
    // The button is disabled while it counts down, but the return key still reaches sendText(),
    // whose line then waits for the rest to end.
    ui_.button("sendBtnNode", secondsLeft > 0 ? resting : ready, [this] { sendText(); }).setBtnDisable(secondsLeft > 0);
}

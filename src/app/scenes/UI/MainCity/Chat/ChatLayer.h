#pragma once

#include <array>
#include <deque>

#include "app/Common/Toolkit.h"
#include "app/Data/Social/CustomerChatHttpComm.h"
#include "app/Data/Social/WebSocketProxy.h"
#include "app/scenes/UI/MainCity/Chat/ChatCellNode.h"

class ChatFriendBtnList;
class ColorLayer;
class QVButtonEx;
class TableView;

// The chat panel, which slides in over the city from the left: the world's, the guild's and the private channel, and
// the support. The city keeps it for its whole life, and it listens also while it is hidden.
class ChatLayer final : public Node, public WebTarget, public CustomerTarget {
public:
    enum Tab { worldTab = 1, guildTab, privateTab, supportTab };

    explicit ChatLayer(Node& buttonHolder) : buttonHolder_(buttonHolder) {}

    QVButton& showBtn() const { return *showBtn_; }  // opens it
    void gotoFriend(std::string_view uid);           // turns it to the private talk with that player
    void setBtnRedTip();
    void followGuild();

private:
    static constexpr size_t most = 120, trimmed = 20;  // a list that holds so many loses its oldest at the next frame

    // A line, with its text's height for each width that it was shown in.
    struct Line {
        ChatMessage message;
        std::array<float, 2> heights{};
        int tries = 0;  // how often the player's own was sent

        bool isForSupport() const { return message.listener == ChatMessage::customer; }
    };
    using Lines = std::deque<std::shared_ptr<Line>>;

    void init() override;
    void onEnter() override;
    bool touchBegan(const Touch&) override { return true; }
    void touchEnded(const Touch&) override;
    void onExit() override { stopPolling(); }
    void catchUp() override;
    bool hits(Point) const override { return true; }
    bool backKeyPressed() override;

    void addTabs();
    void addList();
    void addInput();
    void open();
    void close();
    bool isShown() const { return shown_; }

    void tabPressed(Tab);
    void showTabs();
    void updateUI();
    enum class Keep { nothing, place };
    void updateListView(Keep = Keep::nothing);
    void readShownTalk() const;
    float heightOf(Line&) const;
    void openMenu(const ChatMessage&);

    void cbWebRequest(std::string_view type, const Json& content) override;
    void takeLines(const Json& lines);
    void dropGuildLines();
    void take(const Json& record, bool isHistory);
    void tellError(const Json& content);
    void cbCustomerRequest(CustomerRequest, const Json& conversation) override;
    void startPolling();
    void stopPolling() { polling_.stop(); }

    void sendText();
    void changeDraft();
    std::string listener() const;  // to whom the current tab speaks; empty for nobody
    static bool canGo(const std::shared_ptr<Line>&);
    void sendNext();
    void giveBack(std::shared_ptr<Line>);
    void lockSending();
    void showSendButton(int secondsLeft);

    std::vector<std::shared_ptr<Line>> getMessage() const;  // of the current tab, the newest last
    const ChatWidths& widths() const;

    Node& buttonHolder_;
    Ui ui_;
    QVButton* showBtn_ = nullptr;
    QVButton* closeBtn_ = nullptr;
    ColorLayer* cover_ = nullptr;
    std::array<QVButtonEx*, 4> tabs_{};
    TableView* listView_ = nullptr;
    ChatFriendBtnList* friendList_ = nullptr;
    Label* ruler_ = nullptr;  // never shown: measures texts

    Tab itag_ = worldTab;
    bool shown_ = false;  // or sliding in
    Lines worldMessage_, unionMessage_, myMessage_, customerMessage_;
    std::vector<std::shared_ptr<Line>> rows_;      // as the list shows them
    std::string guildHeard_;                       // whose talk is in `unionMessage_`
    std::string speaksTo_{WebSocketProxy::world};  // whom the text in the field is for; empty for nobody yet
    std::map<std::string, std::string> drafts_;    // what he has begun to write to others
    Lines waiting_;                                // what the player has said, until it comes back from the server
    std::shared_ptr<Line> sent_;                   // the one of them that the chat has yet to answer
    Handle polling_, lock_, slide_;
};

#pragma once

#include <array>

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/scenes/UI/MainCity/Chat/ChatMessage.h"

// How wide the lines of a channel are: those of the private one leave room for the list of partners.
struct ChatWidths {
    float list = 812, wrap = 660, bubble = 715;
};

// One line of the chat: who said it, when, and the bubble with the text. It hangs from its upper left corner. The
// player's own stand on the right.
class ChatCellNode final : public UiNode {
public:
    static constexpr float fsize = 22;       // of the text
    static constexpr float nineBgWith = 35;  // the bubble beyond its text
    static constexpr float nameLine = 60;

    ChatCellNode() : UiNode("CSB/MainCity/Chat/ChatCellNode.csb") {}

    // Nothing happens when it shows that line already.
    void updateUI(const ChatMessage&, const ChatWidths&);

    const ChatMessage& message() const { return message_; }

    Callback<const ChatMessage&> onHead;  // of another player

private:
    void initUI() override;
    void setOder();
    void showKing(bool);
    // A place counted from the speaker's side.
    float at(float distance) const { return message_.isMine() ? widths_.list - distance : distance; }

    ChatMessage message_;
    ChatWidths widths_;
    bool shows_ = false;
    ComLeaderHead* head_ = nullptr;
    Label* text_ = nullptr;
};

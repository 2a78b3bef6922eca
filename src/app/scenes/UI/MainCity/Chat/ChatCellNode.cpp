/*
 * Draws one chat line into a reusable row. updateUI stores the message and widths first, since
 * at(), setOder() and the head's touch handler read them from the members, and then sizes the
 * bubble from the wrapped text. A row that already shows the line at that list width only gets its
 * time refreshed. Own lines are mirrored: at() counts their places from the right edge instead of
 * the left.
 */
#include "app/scenes/UI/MainCity/Chat/ChatCellNode.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/ServerClock.h"

namespace {

constexpr float bubbleStart = 92, textStart = 32, textStartOfMine = 24;
constexpr Color textColor{90, 40, 13};

// "21:40", and on another day "12/27 21:40".
std::string timeOf(const ChatMessage& message) {
    const bool isToday = Calendar::dayOf(message.time) == Calendar::dayOf(the<ServerClock>().getTimeStamp());
    return (isToday ? "" : ComFunc::getDateWithZone("%m/%d ", message.time)) + message.timeText;
}

}  // namespace

void ChatCellNode::initUI() {
    head_ = &ui_.get("leaderSp").add<ComLeaderHead>();
    head_->onClick = [this] {
        // Set once but reading message_ at the touch, so a reused row answers for whoever it shows
        // by then.
        if (message_.isMine() || message_.uid == ChatMessage::customer) return;
        MusicDirector::playUISure();
        onHead(message_);
    };
    text_ = &add<Label>("", TextStyle{.size = fsize, .color = textColor});
    text_->anchor = {0, 1};
    text_->setAlign(Align::left);
}

void ChatCellNode::updateUI(const ChatMessage& message, const ChatWidths& widths) {
    ui_.text("timeLabel", timeOf(message));  // which midnight changes
    // shows_ lets a fresh row through even if the message equals the default one. Comparing `list`
    // is enough, as the two sets of widths that ChatLayer passes differ in it.
    if (shows_ && message_ == message && widths_.list == widths.list) return;
    shows_ = true;
    message_ = message;
    widths_ = widths;
    const bool isMine = message.isMine(), isSupport = message.uid == ChatMessage::customer;

    head_->updateUI(PlayerHead{message.avatar_info});
    head_->setBtnDisable(isMine || isSupport);
    ui_.get("leaderSp").pos.x = at(44);

    // The box comes before the text and both before the bubble, whose height is read from the
    // wrapped text.
    text_->setBox({widths.wrap, 0});
    text_->setText(message.say);
    auto& bubble = ui_.get<NinePatch>("Image_1");
    bubble.setPicture(message.pelu_vip > 0 ? "IMGUI/MainCityRes/ChatRes/chatpeluVip.png"
                      : message.viplv > 0  ? "IMGUI/MainCityRes/ChatRes/chatpaoVip.png"
                                           : "IMGUI/MainCityRes/ChatRes/chatpao.png");
    bubble.size = {widths.bubble, text_->size.height + nineBgWith};
    // The bubble's top stays at 4 - 60 = -56 whatever its height. Text 26 high gives a bubble of
    // 61 with its centre at -86.5.
    bubble.pos = {at(bubbleStart + widths.bubble / 2), 4 - nameLine - bubble.size.height / 2};
    bubble.scaleX = isMine ? -1 : 1;
    // The text hangs by its left edge on both sides. In the wide list an own line starts at 812 -
    // 807 + 24 = 29, another's at 92 + 32 = 124.
    text_->pos = {isMine ? at(bubbleStart + widths.bubble) + textStartOfMine : bubbleStart + textStart,
                  bubble.pos.y + text_->size.height / 2};

    ui_.show("userLevelBg", !isSupport);
    ui_.text("LvText", message.lv);
    ui_.text("playerName", message.name);
    ComFunc::fitInto(ui_.get("playerName"), widths.bubble - 265);
    auto& time = ui_.get<Label>("timeLabel");
    time.anchor.x = isMine ? 0 : 1;
    time.pos = {at(bubbleStart + widths.bubble - 4), -32};
    // Without the empty check, a message without a uid would match when there is no king. This
    // runs before setOder(), which leaves out hidden badges.
    showKing(!user().popular_king_.empty() && message.uid == user().popular_king_);
    setOder();
}

// Level, name and badges, one after the other from the speaker's side.
void ChatCellNode::setOder() {
    constexpr float gap = 5, line = -32;
    const bool isMine = message_.isMine();
    ui_.show("chatVIP", message_.pelu_vip > 0 || message_.viplv > 0);
    ui_.show("peluVipBig", message_.pelu_vip > 0);
    if (message_.pelu_vip > 0) ui_.text("peluVipNum", message_.pelu_vip);
    float next = bubbleStart + 8;
    for (const std::string_view name : {"userLevelBg", "playerName", "chatVIP", "peluVipBig", "chatHotOne"}) {
        Node& node = ui_.get(name);
        if (!node.visible) continue;
        node.anchor = {isMine ? 1.f : 0.f, 0.5};
        node.pos = {at(next), line};
        // Scaled width counts, so the name must be fitted beforehand. From 100, a badge 40 wide
        // puts the next at 145.
        next += node.size.width * node.scaleX + gap;
    }
}

void ChatCellNode::showKing(bool king) {
    ui_.show("chatHotOne", king);
    Node& shine = ui_.get("chatHotShan");
    // A reused row may still be blinking; stopping first keeps a second loop from joining the
    // first.
    shine.stopAllActions();
    shine.opacity = 0;
    if (king) shine.run(forever(seq(fadeTo(1, 255), fadeTo(0.3, 0))));
}

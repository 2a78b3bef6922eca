/*
 * Shows a talk page by page. Each tap that is short in travel leads from touchEnded to talk, which
 * refreshes both speakers from the next page or, after the last, removes the dialog and calls
 * onEnd. On a page, the speaker with content supplies the name and the text, while one without is
 * shown darkened as the listener.
 */
#include "app/scenes/Newbie/StoryDialog.h"

#include "CommDef.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Figure.h"
#include "engine/text/Label.h"

namespace {

constexpr std::string_view addressToken = "name，";
constexpr float tapTravel = 30;
constexpr Color listening{100, 100, 100};

std::string leaderPicture(std::string_view leaderId) {
    return leaderId == "1_leader" ? "IMGUI/LogonRes/cPlayer1.png" : "IMGUI/LogonRes/cPlayer2.png";
}

std::string portraitOf(const std::string& speaker) {
    if (speaker == "leader") return leaderPicture(the<LeaderData>().getLeaderInfo().leader_id_);
    if (speaker == "1_leader" || speaker == "2_leader") return leaderPicture(speaker);
    return "IMGUI/Card/Body/" + speaker + ".png";
}

const std::string& playersName() {
    return the<UserData>().getUserInfo().name_;
}

}  // namespace

void StoryDialog::init() {
    name = "story";
    touch = TouchMode::swallows;
    ui_ = Layout::load(*this, "CSB/Newbie/StoryDialog.csb");
    ui_.get("cover").visible = cover_ == NewbieDialog::StoryCover::dark;
    ui_.get("foot").pos.y = std::max(0.f, -SCALEOFFSET());  // a flat window cuts off the content's foot
    ui_.get("arrow").add<Figure>("Img/Fight/armature/Common/touchArrow/touchArrow.ExportJson").play("zhunxin");
    textY_ = ui_.get("storyText").pos.y;
    // A touch that begins within the first 0.1 seconds turns no page, even if it ends later.
    after(0.1, [this] { awake_ = true; });
    talk();
}

void StoryDialog::talk() {
    // `page_` is raised first and counts from 1: with two pages, the third call finds 3 > 2 and
    // ends the talk. The dialog is removed before onEnd, which may show the next view.
    if (++page_ > story_.size()) {
        remove();
        return onEnd();
    }
    refreshPerson(Side::left);
    refreshPerson(Side::right);
}

void StoryDialog::refreshPerson(Side side) {
    const Json speaker = story_[page_ - 1][size_t(side)];
    const std::string id = speaker["id"].toText(), content = speaker["content"].toText();
    Sprite& portrait = ui_.get<Sprite>(side == Side::left ? "leftPortrait" : "rightPortrait");
    portrait.visible = !id.empty();
    // A side without an id is hidden and leaves name and text to the other. If both sides have
    // content, the right one's stays, as it is refreshed last.
    if (id.empty()) return;
    portrait.setPicture(portraitOf(id));
    portrait.tint = content.empty() ? listening : Color();
    if (content.empty()) return;
    ui_.get<Label>("speakerName")
        .setText(id == "leader" ? playersName() : the<ConfigFunc>().getConfig("cardnameconfig")[id]["name"].toText());
    showText(content);
}

void StoryDialog::showText(std::string content) {
    Label& address = ui_.get<Label>("playerLine");
    // The token in the text marks a line that addresses the player. The name goes into a label of
    // its own, and the loop below cuts out each occurrence of the token.
    address.setText(content.find(addressToken) == content.npos ? "" : playersName() + ",");
    for (size_t at; (at = content.find(addressToken)) != content.npos;) content.erase(at, addressToken.size());
    Label& text = ui_.get<Label>("storyText");
    // Counted from the layout's own height, so that shifts don't add up over the pages. An address
    // 30 high moves the text down by 30 and leaves it a box of 90.
    text.pos.y = textY_ - address.size.height;
    text.setBox({text.size.width, 120 - address.size.height});
    text.setText(content);
}

bool StoryDialog::touchBegan(const Touch&) {
    tapping_ = awake_;
    return true;
}

void StoryDialog::touchMoved(const Touch& finger) {
    // More than 30 along either axis makes the touch a drag, and it stays one even if the finger
    // comes back.
    if (std::abs(finger.travel().x) > tapTravel || std::abs(finger.travel().y) > tapTravel) tapping_ = false;
}

void StoryDialog::touchEnded(const Touch&) {
    if (!tapping_) return;
    MusicDirector::playUISure();
    talk();
}

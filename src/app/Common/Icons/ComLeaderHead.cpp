/*
 * Shows a player's avatar from layers of one layout: ground, head, frame box and level badge.
 * `updateUI` stores the player, checks the two names that go into picture paths, and passes them
 * on to `showHead` and `showFrame`. `init` finds the sprites first and then calls `updateUI` with
 * the player from the constructor.
 */
#include "app/Common/Icons/ComLeaderHead.h"

#include "app/Common/Icons/UISpriteEx.h"
#include "engine/base/Files.h"
#include "engine/text/Label.h"

namespace {

// These frames have a box of their own but share ground and badge with "normal": "vip_1" takes
// head_box_vip_1.png with head_bg_normal.png and head_lv_normal.png.
bool hasPlainGround(std::string_view frame) {
    return frame == "normal" || frame == "vip_1" || frame == "vip_12" || frame == "vip_15";
}

std::string framePart(std::string_view part, std::string_view frame) {
    return std::string("IMGUI/MainCityRes/City/headRes/head_").append(part).append("_").append(frame) + ".png";
}

}  // namespace

PlayerHead PlayerHead::of(const Json& record) {
    // The avatar's fields may lie under "avatar_info" or directly in the record.
    PlayerHead head{AvatarInfo::of(record["avatar_info"].orElse(record), "")};
    if (record["lv"].exists()) head.lv = record["lv"].toInt();
    return head;
}

ComLeaderHead::ComLeaderHead(PlayerHead player)
    : TapControl({.wakeSeconds = 0.1, .travel = 10, .touch = TouchMode::shares}), userInfo_(std::move(player)) {}

void ComLeaderHead::init() {
    passesOpacity = true;
    ui_ = Layout::load(*this, "CSB/Common/LeaderNode.csb");
    background_ = &ui_.get<Sprite>("headBg");
    head_ = &ui_.get<Sprite>("leaderHead");
    updateUI(userInfo_);
}

void ComLeaderHead::updateUI(const std::optional<PlayerHead>& player) {
    visible = player.has_value();
    // A hidden avatar keeps its last player in `userInfo_`.
    if (!player) return;
    userInfo_ = *player;
    // Both names come from the server, and become parts of paths.
    const auto& [avatar, frame] = userInfo_.avatar_info;
    // A name that fails the check counts as absent: the head is hidden, and the frame falls back
    // to "normal".
    showHead(isPlainName(avatar) ? avatar : "");
    showFrame(isPlainName(frame) ? frame : "normal");
    showLevel(userInfo_.lv.has_value());
    if (userInfo_.lv) ui_.get<Label>("userLv").setText(std::to_string(*userInfo_.lv));
}

void ComLeaderHead::showHead(const std::string& avatar) {
    head_->visible = !avatar.empty();
    if (avatar.empty()) return;
    head_->setPicture(avatar == "customer" ? "IMGUI/MainCityRes/ChatRes/customerHead.png"
                                           : "IMGUI/Card/Head/" + avatar + ".png");
    // An avatar with "leader" in its name is drawn over the frame box, any other one beneath it.
    const bool overFrame = avatar.find("leader") != avatar.npos;
    head_->z = overFrame ? 102 : 101;
    ui_.get("headBox").z = overFrame ? 101 : 102;
}

void ComLeaderHead::showFrame(const std::string& frame) {
    const std::string ground = hasPlainGround(frame) ? "normal" : frame;
    ui_.get<Sprite>("headBox").setPicture(framePart("box", frame));
    background_->setPicture(framePart("bg", ground));
    auto& badge = ui_.get<Sprite>("userLevelBg");
    badge.setPicture(framePart("lv", ground));
    // Comes after the badge's picture, because the centre is taken from the badge's size.
    ui_.get("userLv").pos = badge.size.center();
}

void ComLeaderHead::setDark(bool dark) {
    UISpriteEx::setDimmed(*head_, dark);
}

Rect ComLeaderHead::touchArea() const {
    // Measured on the ground and not on the head, which shrinks while pressed.
    return toWorld().inverse()(background_->worldBox());
}

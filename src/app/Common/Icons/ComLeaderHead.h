#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "app/Data/Player/UserModule.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/Layout.h"

// What an avatar shows of a player.
struct PlayerHead {
    AvatarInfo avatar_info;     // without an avatar id: the empty frame
    std::optional<int64_t> lv;  // none: no level badge

    static PlayerHead of(const Json& record);  // of any player, as the server sends it
    static PlayerHead of(const UserModule& user) { return {user.avatar_info_, user.lv_}; }
};

// A player's avatar, 120 points square around the node: the head in its chosen frame, with the level on a badge. It
// shares its touches with whatever it lies on.
//     holder.add<ComLeaderHead>(PlayerHead::of(row)).onClick = [this, uid] { showPlayer(uid); };
class ComLeaderHead : public TapControl {
public:
    explicit ComLeaderHead(PlayerHead = {});

    void updateUI(const std::optional<PlayerHead>&);  // nothing hides the avatar
    const PlayerHead& userInfo() const { return userInfo_; }
    void showLevel(bool show) { ui_.get("userLevelBg").visible = show; }
    void setDark(bool);

private:
    void init() override;
    Rect touchArea() const override;
    void pressChanged() override { head_->setScale(pressed() ? 0.98f : 1); }
    void showHead(const std::string& avatar);
    void showFrame(const std::string& frame);

    PlayerHead userInfo_;
    Layout ui_;
    Sprite* background_ = nullptr;
    Sprite* head_ = nullptr;
};

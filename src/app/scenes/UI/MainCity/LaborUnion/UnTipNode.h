#pragma once

#include "app/Data/Guild/LaborUnionData.h"
#include "app/scenes/UI/MainCity/Chat/ChatFriendTipNode.h"

// What the player can do with another member of his guild: what he can with anybody, and what his post allows him. It
// closes as changed when it has changed the guild.
class UnTipNode final : public ChatFriendTipNode {
public:
    explicit UnTipNode(GuildMember member) : ChatFriendTipNode(member.player, {}), member_(std::move(member)) {}

private:
    std::vector<Deed> deeds() override;
    // Opens a dialog about the member. The menu goes with its success.
    template <class T, class... A>
    void deal(A... args) {
        open<T>(*this, member_, args...).onClose = [this](Changed changed) {
            if (changed == Changed::yes) deleteMe(changed);
        };
    }

    const GuildMember member_;
};

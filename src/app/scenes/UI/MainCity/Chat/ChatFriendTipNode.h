#pragma once

#include "app/Common/Toolkit.h"
#include "app/Openers/Players.h"

// The menu of all that can be done with another player. A success of its own requests closes it, and so does a touch
// beside it.
class ChatFriendTipNode : public CLayerBase {
public:
    ChatFriendTipNode(Json player, PlayerMenu menu) : player_(std::move(player)), menu_(std::move(menu)) {}

protected:
    struct Deed {
        std::string_view text;
        std::string icon;
        std::function<void()> act;
    };

    virtual std::vector<Deed> deeds();

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    void setCCSPosition(const std::vector<Deed>&);
    void addButton(const Deed&, Point);
    void addFriend();
    void applyToGuild();
    void block();

    Json player_;
    PlayerMenu menu_;
};

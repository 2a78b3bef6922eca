#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Network/RequestTarget.h"

// What both pages of the friends screen show of a player.
class FriendPage : public UiNode, public RequestTarget {
public:
    FriendPage() : UiNode("CSB/MainCity/Friend/FriendPage.csb") {}

protected:
    void initUI() override;
    void cbRequest(Request, const Json&) override { updateUI(); }

    virtual void updateUI() = 0;
    virtual void fillButtons(const Ui& row, const Json& player) = 0;
    void showPlayers(const std::vector<Json>&);

    GridView* list_ = nullptr;

private:
    void fill(const Ui& row, const Json& player);

    std::vector<Json> players_;
};

// The friends, with what can be done with each: a duel once a day, a gift, a talk.
class FriendLayerList final : public FriendPage {
public:
    static constexpr int mostFriends = 50;

    explicit FriendLayerList(Callback<const std::string&> onChat) : onChat_(std::move(onChat)) {}

private:
    void initUI() override;
    void onEnter() override;
    void updateUI() override;
    void fillButtons(const Ui& row, const Json& player) override;
    void fight(const Json& player);
    void sendGift(const Json& player);
    bool hasSpent(const Json& player) const;

    Callback<const std::string&> onChat_;
    bool wasShown_ = false;
};

// Players whom the server recommends, or those that a name or id has found.
class FriendLayerAdd final : public FriendPage {
private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void updateUI() override;
    void fillButtons(const Ui& row, const Json& player) override;
};

/*
 * Lists the players who can receive a fashion and sends it to the one tapped. The constructor
 * filters the reply's three groups into receivers_, which initUI then shows as rows. A tap leads
 * through a confirmation to the request, and its reply tells the opener through onSent_ while the
 * dialog stays open.
 */
#include "app/scenes/UI/MainCity/Shop/SendFashionNode.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Items/ItemModule.h"

SendFashionNode::SendFashionNode(ShopModule fashion, const Json& players, Callback<> onSent)
    : CLayerBase{{.bDark = true}}, fashion_(std::move(fashion)), onSent_(std::move(onSent)) {
    // A fashion that belongs to no leader suits everybody; otherwise only players with that very
    // leader are kept.
    const std::string wearer = ItemModule(fashion_.offerId_).belong_;
    const auto list = [&](std::string_view group, const std::string& relation) {
        for (const Json& player : players[group].items())
            if (wearer.empty() || player["leader_id"].toText() == wearer) receivers_.push_back({player, relation});
    };
    list("friends_and_guild", getLanText("ShopTip2"));
    list("guild_others", getLanText("ShopTip3"));
    list("friends", getLanText("ShopTip4"));
}

void SendFashionNode::initUI() {
    loadDialog("CSB/MainCity/Shop/SendFashionNode.csb", Outside::never);
    ui_.grid("receivers", {640, 80}, "CSB/MainCity/Shop/ReceiverCell.csb", receivers_,
             [this](const Ui& cell, const Receiver& receiver, int row) {
                 // The tap handler keeps its own copy of the player, because it runs long after
                 // this row was drawn.
                 const Json player = receiver.player;
                 cell.picture("receiver", row % 2 ? "IMGUI/Common/nineKuang7.png" : "IMGUI/Common/cell.png");
                 cell.put<ComLeaderHead>("head", PlayerHead::of(player)).showLevel(false);
                 cell.text("name", player["name"]);
                 cell.text("lv", getLanText("ShopReceiverLv", player["lv"].toInt()));
                 cell.text("relation", receiver.relation);
                 cell.onTap("receiver", [this, player] { askToSend(player); });
             });
    ComFunc::shwNoTip(contentNode(), designSize.center(), receivers_.size());
}

void SendFashionNode::askToSend(const Json& player) {
    // One gift at a time: a tap is ignored while the last request is still unanswered.
    if (isSending(Req::GuildSend)) return;
    // Runs only once the player agrees, so it takes the uid by value; the player reference may be
    // gone by then.
    const auto buy = [this, uid = player["uid"]] {
        send(Req::GuildSend, {{"shop_good_id", fashion_.goods_id_}, {"other_uid", uid}}, Shown{fashion_.priceNum_});
    };
    open<TipNode>(*this, TipNode::okCancel({}, buy)).setShopSendTextTip(fashion_, player["name"].toText());
}

void SendFashionNode::cbRequest(Request, const Json&) {
    showToast(getLanText("ShopTip1"));
    onSent_();
}

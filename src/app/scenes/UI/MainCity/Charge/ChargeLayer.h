#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Shops/ChargeData.h"
#include "app/Data/TopUp/GameStore.h"

class VipPages;

// The top-up screen: the products of the edition's channel, the way to the next VIP level and, as a second view, the
// privileges. A tap on a product creates an order and takes the edition's payment road. While it is open, the world's
// news, the re-delivery of purchases and the log-out after a long absence rest.
class ChargeLayer final : public CLayerBase {
public:
    // Given a VIP level, it opens on that level's privileges.
    explicit ChargeLayer(std::optional<int> vipPage = {})
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, vipPage_(vipPage) {}

private:
    // The views, in ChargeLayer.cpp.
    void initUI() override;
    void initChannelBar();
    void onEnter() override;
    void onExit() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    void firstInfoArrived();
    void redraw();
    void showVipBar();
    void showView(bool privileges);

    // Orders and their roads, in ChargeLayerOrders.cpp.
    void productTapped(const std::string& id);
    void order(const std::string& id);
    void orderCreated(const std::string& productId);
    void purchaseInStore(const std::string& productId);
    void storeAnswered(GameStore::Event, const Json& transaction);
    void receiptAnswered(const Json& reply);
    void openMorePayment();
    void startConfirming(Request check, const Json& fields = {});
    void checkAnswered(const Json& reply);
    const ChargeData::Product* productOf(std::string_view id) const;

    std::optional<int> vipPage_;
    std::string channel_;
    std::vector<ChargeData::Product> products_;  // as the list shows them
    bool hasInfo_ = false;
    GridView* list_ = nullptr;
    VipPages* pages_ = nullptr;

    Lock::Token newsOff_;
    Lock::Token listLock_;    // no product can be tapped while it is held
    Lock::Token sceneBlock_;  // while the app store asks the player
    Weak<Node> spinner_;
    Handle unlockTimer_, confirmTimer_;
    int checksSent_ = 0;
};

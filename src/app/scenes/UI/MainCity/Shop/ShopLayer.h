#pragma once

#include "app/Common/Lists/ComPageView.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Shops/ShopData.h"

class ShopShopNode;

// The currency shops, a page for each. Its opener has had `ShopShopInfo` answered, and hears whether anything was
// bought. It checks and sends for its pages, which may be gone by the reply.
class ShopLayer final : public CLayerBase {
public:
    static constexpr char refreshToken[] = "17_item";

    explicit ShopLayer(std::string_view shopType) : CLayerBase{{.bDark = true}}, openedAt_(shopType) {}

    void updateUI() override;  // the currencies
    void askToBuy(const std::string& shopType, ShopList, const std::string& goodsId);
    void askToRefresh(const std::string& shopType, int64_t price);  // 0 with a token

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void fillPage(const ComPageView::Page&);
    void showWaysToCurrency();
    void buy(const std::string& shopType, ShopList, const std::string& goodsId, int64_t count, Shown);
    bool mayBuy(const ShopPage&, const ShopModule&);
    bool isTrading() const { return isSending(Req::ShopBuy) || isSending(Req::ShopRefreshGood); }
    void redrawAll();  // the pages too
    std::vector<ShopShopNode*> pages() const;
    Callback<> redraw();
    std::string currency() const;

    std::string openedAt_, inView_;
    ComPageView* pages_ = nullptr;
};

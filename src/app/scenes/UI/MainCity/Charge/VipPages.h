#pragma once

#include "app/Common/Lists/ComPageView.h"
#include "app/Common/Screens/Ui.h"
#include "app/Network/RequestTarget.h"

// The top-up screen's second view: a page of privileges for each VIP level, and under it that level's pack.
class VipPages final : public UiNode, public RequestTarget {
public:
    explicit VipPages(int firstLevel) : UiNode("CSB/MainCity/Charge/VipPages.csb"), level_(firstLevel) {}

    void showPack();

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { showPack(); }
    void fillPage(const ComPageView::Page&);
    void showHeader();
    void showPrices(const Json& prices);
    void showAwards(const Json& award);
    void buy();
    Json pack() const;

    int level_;
    int levels_ = 1;
};

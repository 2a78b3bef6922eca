#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"
#include "rules/trade/Bag.h"

enum class TokenEvent { normal, openServer };

// The table on which three hero tokens of one qualification are composed into a prize.
class TokenComposer final : public UiNode, public RequestTarget {
public:
    explicit TokenComposer(TokenEvent event) : UiNode("CSB/MainCity/Pack/TokenComposer.csb"), event_(event) {}

    Callback<bool> onBusy;  // from the composing until its prize is shown or it is refused

private:
    void initUI() override;
    void updateUI();
    int filled() const;
    int qualification() const;  // of the tokens on the table; 0 without any
    int64_t price() const;
    bool fits(const std::string& cid) const;
    void putOn(const std::string& cid);
    void compose();
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override { setBusy(false); }
    void showPrize();
    void setBusy(bool);

    TokenEvent event_;
    std::array<std::string, Bag::tokensForOne> slots_;  // card ids; empty for a free one
    std::vector<StuffInfo> eligible_;
    GridView* list_ = nullptr;
    bool busy_ = false;
};

// The same as an event's screen, with the time that is left.
class MessageCompositionNode final : public CLayerBase {
public:
    explicit MessageCompositionNode(TokenEvent event = TokenEvent::normal)
        : CLayerBase{{.bDark = true}}, event_(event) {}

private:
    void initUI() override;
    void showDownTime();

    TokenEvent event_;
};

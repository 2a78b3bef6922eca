#pragma once

#include "app/Common/Toolkit.h"

// The dialogs that decompose loose pieces of the leader's equipment. Each closes as changed; the store tells what they
// have yielded.
class PieceSaleDialog : public CLayerBase {
protected:
    PieceSaleDialog() : CLayerBase{{.bDark = true}} {}

    void loadWithButtons(std::string_view layout, Callback<> onSure);
    void sell(const Json& which);

private:
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
};

// One piece, for gold.
class MainHeroEqSellOneNode final : public PieceSaleDialog {
public:
    explicit MainHeroEqSellOneNode(std::string uniqueId) : id_(std::move(uniqueId)) {}

private:
    void initUI() override;

    std::string id_;
};

// One piece of so many stars that stones come back too.
class MainHeroEqAUSSellNode final : public PieceSaleDialog {
public:
    explicit MainHeroEqAUSSellNode(std::string uniqueId) : id_(std::move(uniqueId)) {}

private:
    void initUI() override;

    std::string id_;
};

// All pieces of the ticked qualities. The device remembers the ticks for each player.
class MainHeroEqSellAllNode final : public PieceSaleDialog {
private:
    void initUI() override;
    void updateUI() override;
    bool isTicked(int quality) const { return ticks_[std::to_string(quality)].toBool(); }
    void flip(int quality);
    void confirm();

    Json ticks_;
};

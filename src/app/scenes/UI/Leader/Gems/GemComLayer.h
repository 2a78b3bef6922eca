#pragma once

#include "app/Common/Screens/CLayerBase.h"

struct ItemModule;

// Makes gems of the next level of three each, once or as often as the stack allows. It stays open for more.
class GemComLayer final : public CLayerBase {
public:
    explicit GemComLayer(std::string gemId) : CLayerBase{{.bDark = true}}, gemId_(std::move(gemId)) {}

private:
    enum class Times { once, most };

    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    void compose(Times);
    const ItemModule* nextGem() const;  // nothing above the last level

    std::string gemId_;
};

// Asks before all stacks are composed. It sends nothing itself.
class GemComConfirm final : public CLayerBase {
public:
    explicit GemComConfirm(Callback<> onConfirm) : CLayerBase{{.bDark = true}}, onConfirm_(std::move(onConfirm)) {}

private:
    void initUI() override;

    Callback<> onConfirm_;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

enum class DrawPool { gold, coin, weapon, egg };

// What a draw can give, sorted into tabs.
struct PoolTab {
    std::string title;
    std::vector<StuffInfo> entries;
};
std::vector<PoolTab> sortIntoTabs(DrawPool, const Json& candidates);

// Shows the pool of a hero draw, of the weapon draw or of the golden eggs, as the server lists it.
class PayGodAwardListLayer final : public CLayerBase {
public:
    explicit PayGodAwardListLayer(DrawPool pool) : CLayerBase{{.bDark = true}}, pool_(pool) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json& candidates) override;
    void cbRefused(Request) override { deleteMe(); }
    void fill(const Ui& cell, const StuffInfo&);

    DrawPool pool_;
    std::vector<PoolTab> tabs_;
    std::vector<StuffInfo> shown_;
};

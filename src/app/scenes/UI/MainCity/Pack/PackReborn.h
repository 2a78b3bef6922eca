#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

// Asks which hero a pill is for. Neither dialog sends the rebirth: the caller hears the card id and the price, and
// does.
class PackRebornLayer final : public CLayerBase {
public:
    PackRebornLayer(StuffInfo pill, Callback<const std::string&, Shown> onConfirmed)
        : CLayerBase{{.bDark = true}}, pill_(std::move(pill)), onConfirmed_(std::move(onConfirmed)) {}

private:
    void initUI() override;

    StuffInfo pill_;
    Callback<const std::string&, Shown> onConfirmed_;
    std::vector<std::string> cids_;
};

// Shows what the server would give back for a hero. It stays open after `onConfirm`.
class PackRebornConfirmLayer final : public CLayerBase {
public:
    PackRebornConfirmLayer(std::string_view cid, std::string_view itemId, Callback<const std::string&, Shown> onConfirm,
                           bool inSmithy = false)
        : CLayerBase{{.bDark = true}},
          cid_(cid),
          itemId_(itemId),
          onConfirm_(std::move(onConfirm)),
          inSmithy_(inSmithy) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    bool namesPrice() const;
    void confirm();

    std::string cid_, itemId_;
    Callback<const std::string&, Shown> onConfirm_;
    bool inSmithy_;
    size_t returned_ = 0;
    int64_t cost_coin = 0;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The question before god weapons are decomposed. A toast tells what came back, and it closes as changed.
class GodWeaponSellNode : public CLayerBase {
protected:
    GodWeaponSellNode() : CLayerBase{{.bDark = true}} {}

    void ask(std::string_view layout, std::string_view confirmHolder, std::string_view cancelHolder);
    virtual void decompose() = 0;

private:
    void cbRequest(Request, const Json& reply) final;
};

// All the purple ones of the bag.
class GodWeaponSellAllNode final : public GodWeaponSellNode {
private:
    void initUI() override;
    void decompose() override;
};

class GodWeaponSellOneNode final : public GodWeaponSellNode {
public:
    explicit GodWeaponSellOneNode(std::string uniqueId) : ulgwid_(std::move(uniqueId)) {}

private:
    void initUI() override;
    void decompose() override;

    std::string ulgwid_;
};

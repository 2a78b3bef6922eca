#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The question before god weapons are decomposed. It closes as changed; the store tells what came back.
class GodWeaponSellNode : public CLayerBase {
protected:
    GodWeaponSellNode() : CLayerBase{{.bDark = true}} {}

    void ask(std::string_view layout, std::string_view confirmHolder, std::string_view cancelHolder);
    virtual void decompose() = 0;

private:
    void cbRequest(Request, const Json&) final { deleteMe(Changed::yes); }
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

#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Shows what recasting a god weapon would give, and recasts it for diamonds. Reports a change only then.
class GodWeaponBorn final : public CLayerBase {
public:
    explicit GodWeaponBorn(std::string uniqueId) : CLayerBase{{.bDark = true}}, ulgwid_(std::move(uniqueId)) {}

private:
    void initUI() override;
    void showOffer(const Json& yield);
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override;

    std::string ulgwid_;
};

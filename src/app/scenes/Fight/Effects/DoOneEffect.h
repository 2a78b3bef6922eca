#pragma once

#include "engine/figure/Figure.h"

// A figure that plays one animation, calls `fnc` and removes itself. Without a function it stays as it has ended.
class DoOneEffect : public Figure {
public:
    DoOneEffect(std::string_view armName, std::string_view playName, Callback<> fnc)
        : Figure(armName), playName_(playName), fnc_(std::move(fnc)) {}

private:
    void init() override;

    std::string playName_;
    Callback<> fnc_;
};

// The word that rises over a unit: "attackVoid" for a miss, "criticalVoid" for a parried critical hit, "critical".
class SoldierEffect final : public DoOneEffect {
public:
    explicit SoldierEffect(std::string_view animation);
};

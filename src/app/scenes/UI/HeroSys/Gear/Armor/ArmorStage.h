#pragma once

#include "app/scenes/UI/HeroSys/Gear/GearPopup.h"
#include "rules/heroes/GearGrowth.h"

class ComStuffHead;

// Merges five pieces of armour of one bonus type into one of the next stage. It opens with the shown piece in its
// first place, and like ones that were never used in the others.
class ArmorStage final : public GearPopup {
public:
    explicit ArmorStage(GearShown shown) : GearPopup(std::move(shown), LBAnimType::DEFAULT) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override;

    void fillFrom(const ArmorModule&);
    void fillCell(const Ui& cell, const std::string& uaid);
    void put(size_t place, std::string uaid);
    void merge();
    void showMerged(const std::string& uaid);
    ComStuffHead& iconAt(size_t place) const;
    size_t firstEmpty() const;  // the number of places when all are filled
    std::string chosenType() const;

    std::array<std::string, GearGrowth::armorMergeCount> places_;
    std::vector<std::string> candidates_;
    GridView* list_ = nullptr;
    bool merging_ = false;  // from the request until the pieces have met
};

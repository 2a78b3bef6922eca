/*
 * Builds plans for HUD battles around heroes whom the player owns, and feeds crystals into the
 * running fight. planWith and headOf both choose through heroOf, so the head found for a colour
 * belongs to the hero placed for it.
 */
#include "app/scenes/Fight/HudStage.h"

#include "app/Data/Heroes/CardData.h"
#include "app/scenes/Fight/FightUI/NorFightHead.h"

std::string HudStage::heroOf(enumCrystalType colour) {
    for (const auto& [cid, card] : the<CardData>().getAllUserCards())
        if (card.super_skill_type_ == int(colour) && cid != "42_card") return cid;
    throw std::runtime_error("the player has no hero of that colour");
}

BattlePlan HudStage::planWith(const Crystals& colours) {
    const Json gear = Json::parse(R"({"shen": {"id": "1_lgweapon"}, "godlv": [{"2_god": 1}, {"3_god": 1}]})");
    BattlePlan plan{.army = {{.cell = {2, 2}, .id = "a01", .more = gear}},
                    .waves = {{.enemies = {{.cell = {9, 2}, .hp = 1e9, .attack = 1}}}},
                    .mode = DungeonType::Star,
                    .realHud = true};
    // Heroes fill column 3 in the order given: {blue, red} puts blue at {3, 1} and red at {3, 2}.
    for (int row = 1; const enumCrystalType colour : colours) plan.army.push_back({{3, row++}, heroOf(colour)});
    return plan;
}

void HudStage::startFrozen(const BattlePlan& plan) {
    start(plan);
    freeze();
}

NorFightHead& HudStage::headOf(enumCrystalType colour) {
    return get<NorFightHead>("head_" + heroOf(colour));
}

void HudStage::give(const Crystals& colours) {
    for (const enumCrystalType colour : colours) the<EnergyData>().addEnergyBySkill(colour, enumEnergyAddType::Skill);
    // Grows with the number of crystals: four wait 0.55 * 4 + 0.25 = 2.45 seconds.
    wait(0.55 * double(colours.size()) + 0.25);
}

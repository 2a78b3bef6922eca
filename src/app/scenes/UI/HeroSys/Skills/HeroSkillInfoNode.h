#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Heroes/CardModule.h"

// Describes one of a hero's four skills or talents.
class HeroSkillInfoNode final : public CLayerBase {
public:
    enum class Of { skill, talent };
    enum class Place { besideHero, centre };

    // `number` counts from 1, and the hero has that skill or talent. Below its unlock stage a skill shows no level.
    HeroSkillInfoNode(const CardModule& hero, Of of, int number, int stage, Place place = Place::besideHero)
        : CLayerBase{{.bDark = true}}, hero_(hero), of_(of), number_(number), stage_(stage), place_(place) {}

private:
    void initUI() override;
    void showSkill(const SkillModule&);
    void showTalent(const Talent&);

    CardModule hero_;
    Of of_;
    int number_, stage_;
    Place place_;
};

// Both have a stand-in for a file that is missing.
std::string skillPicture(std::string_view skid);
std::string talentPicture(std::string_view talentId);

std::string partnerName(std::string_view entry);  // of a hero's `together_list_`
std::string partnersText(const CardModule&, std::string_view beforeOr = " ");

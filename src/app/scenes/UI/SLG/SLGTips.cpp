// The world map's red tips on the buttons of other screens.

#include "app/Data/Heroes/CardData.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/UI/HeroSys/HeroFeatures.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

bool CityTips::worldMap() {
    return the<SLGData>().getSLGRed();
}

bool CityTips::offices() {
    return Offices::getNewRed();
}

bool CityTips::wallBurns() {
    return the<SLGData>().isWallDamaged();
}

bool FromHero::positionRedTip(std::string_view cid) {
    const CardModule* hero = the<CardData>().getAllUserCardsByUcid(cid);
    return hero && Offices::getNewRed(*hero);
}

bool FromHall::technologyRedTip() {
    return the<SLGData>().getSLGGuidTechRed();
}

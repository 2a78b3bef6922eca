// The world map's red tips on the buttons of other screens.

#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/HeroFeatures.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "engine/base/Settings.h"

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

// The offices are introduced to each player once, until one of his heroes has risen.
bool FromHero::positionGuideIsDue() {
    const std::string told = "CardPos" + user().uid_;
    if (Offices::highest() > 1 || !ComFunc::getIsOpen(Feature::SLG, Quiet::yes) ||
        NewbieDialog::getOpenStep() != NewbieDialog::noGuide || the<Settings>().getBool(told))
        return false;
    the<Settings>().set(told, true);
    return true;
}

bool FromHall::technologyRedTip() {
    return user().can_join_guild_active_ && the<SLGData>().getSLGGuidTechRed();
}

/*
 * Answers whether a feature is open, either by the guide's step or by stars won in the campaign
 * room its help record names. Both checks end in refuse, which shows the help text unless asked
 * quietly and always answers false, so it can close their conditions.
 */
#include "app/Data/Rules/Unlocks.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Openers.h"
#include "engine/base/Services.h"

namespace {

Json helpOf(Feature feature) {
    return the<DICT>().serverguidHelpConfig[std::to_string(int(feature))];
}

bool refuse(Feature feature, Quiet quiet) {
    if (quiet == Quiet::yes) return false;
    if (const Json help = helpOf(feature); help.exists()) showToast(help["desc"].toText());
    return false;
}

}  // namespace

bool ComFunc::checkOpen(Feature feature, Quiet quiet) {
    const int step = the<UserData>().getUserInfo().next_guide_step_;
    // At step 5 the features 1 to 4 are open; 0 or less opens all.
    return step <= 0 || int(feature) < step || refuse(feature, quiet);
}

bool ComFunc::isInEdition(Feature feature) {
    if (feature == Feature::corwAttack) return UserData::getShowFeaturesEN(2);
    return feature != Feature::who || UserData::getShowFeaturesEN(3);
}

bool ComFunc::getIsOpen(Feature feature, Quiet quiet) {
    const DungeonData* campaign = theIfAny<DungeonData>();
    return (campaign && campaign->starsOfRoom(helpOf(feature)["room_id"].toText()) > 0) || refuse(feature, quiet);
}

/*
 * An arena is open once `Feature::pvp` is and the player's level and hero count both reach the
 * entry's minimum; if either falls short, the toast names both.
 */
#include "app/Data/Rules/ArenaUnlocks.h"

#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/Openers/Toast.h"
#include "engine/base/Services.h"

bool ArenaGate::isOpen(Quiet quiet) const {
    if (!ComFunc::checkOpen(Feature::pvp, quiet)) return false;
    if (the<UserData>().getUserInfo().lv_ >= needLv && std::ssize(the<CardData>().getAllUserCards()) >= needHeroNum)
        return true;
    if (quiet == Quiet::no) showToast(Language::getLanText("WPvp8", needLv, needHeroNum));
    return false;
}

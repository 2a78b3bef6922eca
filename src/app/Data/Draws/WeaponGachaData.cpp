/*
 * Feeds the weapon draw from replies: a draw brings both its awards and a fresh record, while an
 * info request touches only the record.
 */
#include "app/Data/Draws/WeaponGachaData.h"

#include "app/Network/Replies.h"
#include "engine/base/Services.h"

WeaponGachaData::WeaponGachaData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::WeaponGacha}, [this](const Json& data) { setAwardShow(data["award_show"]); });
    replies.on(*this, {Req::WeaponGachaInfo, Req::WeaponGacha},
               [this](const Json& data) { setGachaInfo(data["api_return"]["weapon_gacha_info"]); });
    replies.onRedPoint(*this, "weapon_gacha", [this](const Json& on) { setRed(on.toBool()); });
}

/*
 * Gathers the player's role, area, coins and guild into one record and hands it to the host. iOS
 * gets the record with its names, while Android gets only the values, by position, so the order of
 * the entries matters. Channels that do not submit roles stop at the first line.
 */
#include "app/Data/Player/RoleSubmission.h"

#include "app/Data/Player/UserData.h"
#include "app/Host/Channels.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"
#include "engine/device/HostBridge.h"

void ComFunc::submitPlayerData(std::string_view event) {
    if (!Channel::current().submitsRole) return;
    const UserModule& user = the<UserData>().getUserInfo();
    // May be null, and the zone name is then empty.
    const AreaInfo* area = user.getAreaInfo();
    // In the order of Android's arguments.
    const Json role{
        {"zoneId", formatText("all_%d", Json(user.areaid_).toInt())},
        {"_id", event},
        {"roleId", user.uid_},
        {"roleName", user.name_},
        {"roleLevel", std::to_string(user.lv_)},
        {"zoneName", area ? area->name : ""},
        {"balance", std::to_string(user.coin_)},
        {"vip", std::to_string(user.viplv_)},
        {"partyName", user.guild_name_.empty() ? Language::getLanText("ComFuncNoGuild") : user.guild_name_},
    };
    HostBridge& host = the<HostBridge>();
    if (host.isIos()) host.call("PeLuViewController.submit", role);
    if (host.isAndroid()) {
        std::vector<Json> arguments = role.items();
        // Android's call takes one more argument after the role's values.
        arguments.push_back(1);
        host.call("SubmitPelu", Json::array(arguments));
    }
}

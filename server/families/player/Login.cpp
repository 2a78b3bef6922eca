// The info server: who the player is, which areas there are, and the way into one.

#include "engine/base/Digest.h"
#include "server/AreaClock.h"
#include "server/Routes.h"
#include "server/services/AccountPlatform.h"
#include "server/services/ChatRoom.h"
#include "server/services/Packages.h"

namespace {

// Answers the two steps by which a player gets in. openId turns what the client knows of its user
// into an open id and lists the areas with his characters there; login then takes that id and an
// area and makes the account the call's own. The open id joins both steps: accounts are matched by
// it, and one user may have an account in several areas.
constexpr int closedArea = 0;
constexpr int fullArea = 4;
constexpr size_t longestOpenId = 100;  // it is saved, and stands in the address of each area

// The same user, or without a channel the same device, finds its characters again after logging out. Only the account
// platform's users can be checked here.
std::string openIdFor(const Call& call) {
    const std::string user = call.fields["userid"].toText(), saved = call.fields["open_id"].toText();
    // These two kinds of login are settled here either way: a failed check is refused and doesn't
    // fall through to the weaker ways below.
    if (const Json type = call.fields["login_type"]; type == "ios_qx" || type == "android_qx") {
        const std::string openId =
            AccountPlatform::openIdOf(call.world, user, call.fields["login_code"].toText(), call.now);
        require(!openId.empty(), "Your login has expired. Please log in again.", ReturnCode::toast);
        return openId;
    }
    // The words in front keep users and devices apart: a user id that reads like some device's id
    // still gives another digest.
    if (!user.empty()) return md5Hex("user " + user);
    // An id in the account platform's form isn't taken on the client's word; it has to come from
    // the check above.
    if (!saved.empty() && saved.size() <= longestOpenId && !AccountPlatform::isItsOpenId(saved)) return saved;
    return md5Hex("device " + call.fields["udid"].toText());
}

Json partition(const Call& call, std::string_view openId) {
    // The address must end in a slash, as paths are appended to it directly.
    const std::string& address = call.world.address;
    std::vector<Json::Member> areas;
    for (const auto& [id, area] : call.own("areas").members())
        areas.push_back({id, area.with("full_account", {})
                                 .with({{"id", id},
                                        {"url", address},
                                        {"ws_url", ChatRoom::addressFor(address, openId)},
                                        {"charge_url", address + "charge/"}})});
    return Json::object(areas);
}

Json characterCard(const Account& account) {
    return {{"area_id", account.areaId},
            {"username", account.property.username},
            {"lv", account.property.lv},
            {"vip_lv", account.vipLv},
            {"avatar_info", toJson(account.property.avatar_info)}};
}

void openId(Call& call) {
    const std::string openId = openIdFor(call);
    std::vector<Json> characters;
    const Account* recent = nullptr;
    for (const auto& [uid, account] : call.world.accounts.byUid()) {
        if (account.openId != openId) continue;
        // A character without a leader isn't listed, yet it counts for the recent area below, so a
        // player who broke off early is led back there.
        if (account.hasLeader()) characters.push_back(characterCard(account));
        if (!recent || account.lastLogin >= recent->lastLogin) recent = &account;
    }
    call.data = {{"open_id", openId},
                 {"partition", partition(call, openId)},
                 {"uids", Json::array(characters)},
                 {"recent_login", recent ? recent->areaId : call.world.accounts.lockedAreaOf(openId)},
                 {"push_open", true},
                 {"goto_apple", false},
                 {"split_package", Packages::offerFor(call.fields["platform"], call.world.address, call.world.content)},
                 {"config_cdn_url", call.world.address + "config/"}};
}

void login(Call& call) {
    const std::string openId = call.fields["open_id"].toText();
    const std::string areaId = call.fields["area_id"].toText();
    // An area that isn't listed has no state and so counts as closed.
    const int64_t state = call.own("areas")[areaId]["state"].toInt(closedArea);
    require(!openId.empty() && openId.size() <= longestOpenId, "Please log in first.", ReturnCode::toast);
    require(state != closedArea, "This server is closed for maintenance.", ReturnCode::toast);

    call.world.accounts.find(openId, areaId);  // who can't be read is refused before his area lives on without him
    catchUpArea(call.world, allRoutes(), areaId, call.now);
    // Looked up after the area has caught up, so that the call starts from the account as that
    // left it.
    const Account* known = call.world.accounts.find(openId, areaId);
    // A full area still lets in those who have an account there; just newcomers are turned away.
    require(known || state != fullArea, "This server is full.", ReturnCode::queue);
    call.account = known ? *known : call.world.accounts.draft(openId, areaId, call.world.content, call.now);
    call.account.catchUp(call.now, call.world.content);
    // openId picks the recent area by this time.
    call.account.lastLogin = call.now;
    call.blocks = Call::Blocks::property;
    call.reply("uid", call.account.uid);
}

}  // namespace

void addLogin(Routes& routes) {
    routes.on(Req::KREQOpenId, openId);
    routes.on(Req::KREQLOGIN, login);
}

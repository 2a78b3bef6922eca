#include "app/LoadFile.h"

#include "app/Common/JumpFunc.h"
#include "app/Common/MusicDirector.h"
#include "app/Data/ArmorData.h"
#include "app/Data/BarGachaData.h"
#include "app/Data/CardData.h"
#include "app/Data/CfgListData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/EquipData.h"
#include "app/Data/GachaData.h"
#include "app/Data/HaremData.h"
#include "app/Data/ItemData.h"
#include "app/Data/LeaderData.h"
#include "app/Data/LeaderGodData.h"
#include "app/Data/PowerChange.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/StarFaceData.h"
#include "app/Data/TempleData.h"
#include "app/Data/TempleItemData.h"
#include "app/Data/UserData.h"
#include "app/Data/WeaponBabyData.h"
#include "app/Language/LanguageTable.h"
#include "app/MyApp.h"
#include "app/Network/HttpComm.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "app/Openers.h"
#include "app/Session.h"
#include "engine/base/Log.h"

namespace {

void takeSwitches(const Json& data) {
    Session& session = the<Session>();
    the<MyApp>().PushOpen = data["push_open"];
    session.CDNUrl = data["config_cdn_url"].toText();
    session.GoToApple = data["goto_apple"].toBool();
    session.SplitPackageData = data["split_package"];
}

// What replies bring for others than the stores.
void addReplies(Session& session) {
    Replies& replies = session.add<Replies>();
    replies.on({Req::KREQOpenId}, takeSwitches);
    replies.take(Merge::userInfoEvent, [](const Json&) { the<MyApp>().UserInfo(); });
    replies.take(Merge::levelUp, showUserLvUp);
    replies.take(Merge::karmaChange, showKarmaChange);
}

Json playersIdentity() {
    const UserModule& user = the<UserData>().getUserInfo();
    return {{"area_id", user.areaid_}, {"open_id", user.openid_}, {"uid", user.uid_}};
}

}  // namespace

void LoadFile::requireFristLoad(Session& session) {
    for (const std::string& fault : session.add<LanguageTable>(the<Files>()).faults()) logError(fault);
    session.add<ConfigFunc>();
    session.add<DICT>();
    addReplies(session);
    session.add<ServerClock>();
    session.add<UserData>();
    session.add<HttpComm>(playersIdentity);
    session.add<MusicDirector::Playing>();
    session.add<JumpFunc>();
}

void LoadFile::requireDataLoad(Session& session) {
    if (theIfAny<CfgListData>()) return;
    session.add<CfgListData>();
    session.add<ItemData>();
    session.add<EquipData>();
    session.add<ArmorData>();
    session.add<WeaponBabyData>();
    session.add<CardData>();
    session.add<GachaData>();
    session.add<BarGachaData>();
    session.add<TempleData>();
    session.add<TempleItemData>();
    session.add<StarFaceData>();
    session.add<LeaderData>();
    session.add<LeaderGodData>();
    session.add<HaremData>();
    session.add<PowerChange>();
    toastAwardsOf(the<Replies>());
}

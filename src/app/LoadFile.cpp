/*
 * Fills a session in two steps and connects server replies to code outside the stores. The first
 * list adds the texts, reply handling and network clients, the second the player's stores, which
 * rely on the first being there. The callbacks given to the network clients look up their targets
 * only when they run, so a client can be added before the stores it will feed.
 */
#include "app/LoadFile.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Labels/RollingNode.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Activities/HappySkyData.h"
#include "app/Data/Arena/FuzionData.h"
#include "app/Data/Arena/PvpData.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/CfgListData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Draws/BarGachaData.h"
#include "app/Data/Draws/PrayGodOrderData.h"
#include "app/Data/Draws/WeaponGachaData.h"
#include "app/Data/Events/SnatchData.h"
#include "app/Data/Events/WorshipData.h"
#include "app/Data/Events/ZhaoCaiData.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Guild/GroupBuyData.h"
#include "app/Data/Guild/GuanGongData.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Guild/MoneyTreeData.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/Data/Guild/RedBagData.h"
#include "app/Data/Guild/TripodData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Heroes/KarmaOrigin.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/GemDigData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/PowerChange.h"
#include "app/Data/Player/QXLogonData.h"
#include "app/Data/Player/TitleData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Shops/ChargeData.h"
#include "app/Data/Shops/ShopData.h"
#include "app/Data/Social/CustomerChatHttpComm.h"
#include "app/Data/Social/EmailData.h"
#include "app/Data/Social/FriendData.h"
#include "app/Data/Social/NoticeData.h"
#include "app/Data/Social/OrderData.h"
#include "app/Data/Social/RecordGiftData.h"
#include "app/Data/Social/WebSocketProxy.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/GachaData.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Data/Temple/TempleItemData.h"
#include "app/Data/TopUp/ReplacementOrder.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Language/LanguageTable.h"
#include "app/MyApp.h"
#include "app/Network/HttpComm.h"
#include "app/Network/QXHttpComm.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Openers.h"
#include "app/Session.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Popups/FlowersAndEggs.h"
#include "app/scenes/Popups/RedGiftNode.h"
#include "engine/base/Log.h"

namespace {

// PushOpen goes to MyApp and so outlives this session, while the other values end with it. It is
// kept as raw Json because a missing value and `false` mean different things there; toBool would
// blur them.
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
    // Replies is passed as the owner of its own handlers, which ties them to its life and so to
    // the session's.
    replies.on(replies, {Req::KREQOpenId}, takeSwitches);
    replies.take(replies, Merge::userInfoEvent, [](const Json&) { the<MyApp>().UserInfo(); });
    // These replies pass Force::list, while those registered next leave the form to packShowWard's
    // default. Moving a request from one group to the other changes how its awards are shown.
    replies.on(
        replies,
        {Req::MainGetFirstChargeAward, Req::ViewRecords, Req::MailGetAllAward, Req::GuildSendRedEnvelope,
         Req::GuildGetRedEnvelope, Req::SlgcollectResources, Req::SlgBuyResources},
        [](const Json& data) { AwardShowInstance::packShowWard(data["award_show"], AwardShowInstance::Force::list); });
    replies.on(replies, {Req::MailGetAward, Req::GuildOpenMonBox},
               [](const Json& data) { AwardShowInstance::packShowWard(data["award_show"]); });
    // These two hang on a merge step and not on a request, so no list of requests has to be kept
    // up to date for them.
    replies.take(replies, Merge::levelUp, showUserLvUp);
    replies.take(replies, Merge::karmaChange, showKarmaChange);
}

void showNews(const Json& data) {
    // There may be no marquee at the moment; its labels are then dropped, but the broadcast below
    // still gets the data.
    if (RollingNode* marquee = RollingNode::getInstance())
        marquee->setContent(taken<std::vector<std::string>>(data["roll_label"]));
    QuickAlert::doBroadcast(data);
}

// What the poll tells of the guild.
void keepGuild(const Json& guild) {
    // Only the loong store depends on its part being present, and keeps what it has when the poll
    // leaves that out. The other stores are handed the whole guild record each time.
    if (guild["loong_system"].exists()) the<LoongData>().setLoongInfo(guild);
    the<LaborUnionData>().setMyUnInfo(guild);
    the<LaborUnionData>().setMyUnMberMessage(guild);
    the<RedBagData>().setRedBagInfo(guild);
}

// HttpComm is given this function and not its result, so the ids are read from the user record
// when they are asked for and follow a login that changes them.
Json playersIdentity() {
    const UserModule& user = the<UserData>().getUserInfo();
    return {{"area_id", user.areaid_}, {"open_id", user.openid_}, {"uid", user.uid_}};
}

}  // namespace

void LoadFile::requireFristLoad(Session& session) {
    // Texts come first, and their faults are only logged: loading goes on with whatever could be
    // read.
    for (const std::string& fault : session.add<LanguageTable>(the<Files>()).faults()) logError(fault);
    session.add<ConfigFunc>();
    session.add<DICT>();
    // This adds Replies, which the end of requireDataLoad looks up again.
    addReplies(session);
    session.add<ServerClock>();
    // Has to be in the session before playersIdentity is first called, as that reads the user
    // record from it.
    session.add<UserData>();
    session.add<HttpComm>(playersIdentity);
    session.add<QXHttpComm>();
    // keepGuild writes to LoongData, LaborUnionData and RedBagData, which only the second list
    // adds. Guild news must therefore not arrive before requireDataLoad has run.
    session.add<TeamHttpComm>(showNews, keepGuild);
    session.add<QXChargeHttpComm>();
    session.add<ReplacementOrder>();
    session.add<MusicDirector::Playing>();
    session.add<JumpFunc>();
    NewbieDialog::load(session);
    session.add<KarmaOrigin>();
    session.add<FlowersAndEggs>();
    session.add<RedGiftCountdown>();
}

void LoadFile::requireDataLoad(Session& session) {
    // CfgListData stands for the whole list: it is added first, and its presence means that the
    // list has run. Adding it anywhere else would make this return early and leave out all the
    // other stores. After a restart the new session lacks it, so the list is filled again.
    if (theIfAny<CfgListData>()) return;
    session.add<CfgListData>();
    session.add<QXLogonData>();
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
    session.add<GemDigData>();
    session.add<HaremData>();
    session.add<WeaponGachaData>();
    session.add<PrayGodOrderData>();
    session.add<SnatchData>();
    session.add<WorshipData>();
    session.add<ZhaoCaiData>();
    session.add<TitleData>();
    session.add<ChargeData>();
    session.add<ShopData>();
    session.add<NoticeData>();
    session.add<EmailData>();
    session.add<OrderData>();
    session.add<RecordGiftData>();
    session.add<FriendData>();
    session.add<WebSocketProxy>();
    session.add<CustomerChatHttpComm>();
    session.add<DungeonData>();
    session.add<AcheronData>();
    session.add<SLGData>();
    session.add<KillGeneralData>();
    session.add<GodPlaceData>();
    session.add<PvpData>();
    session.add<WarlordsData>();
    session.add<FuzionData>();
    // This store, LoongData and RedBagData are the ones that keepGuild looks up, so none of them
    // can be taken out of the list without changing it too.
    session.add<LaborUnionData>();
    session.add<TripodData>();
    session.add<GuanGongData>();
    session.add<MoneyTreeData>();
    session.add<LoongData>();
    session.add<RedBagData>();
    session.add<MonsTowerData>();
    session.add<GroupBuyData>();
    session.add<ActivityData>();
    session.add<ActivityAwardData>();
    session.add<BackAwardData>();
    session.add<HappySkyData>();
    session.add<PowerChange>();
    // Needs the Replies from requireFristLoad, so that list must have run before. Standing behind
    // the check at the top, it is called once for a session, however often the start scene asks.
    toastAwardsOf(the<Replies>());
}

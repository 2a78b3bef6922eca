#pragma once

#include <optional>
#include <string>

#include "engine/base/WeakCallback.h"
#include "engine/scene/Scene.h"

class CLayerBase;
class Control;
class Json;

// All that the city needs of the features that it leads to. Each feature defines its own in its own folder:
//     CLayerBase* FromCity::bag(Node& city) { return &open<PackLayer>(city); }
//     bool CityTips::mail() { return the<MailData>().getRedTip(); }
// The city has checked the lock, played the sound and, where a request is named, had it answered. It takes the
// screen's `onClose`, and pushes the scenes. Null: nothing opens.
namespace FromCity {

Owned<Scene> campaign();

CLayerBase* heroList(Node& city);
enum class LeaderTab { equipment, decorations };
CLayerBase* leader(Node& city, LeaderTab);
CLayerBase* godWeapons(Node& city);
CLayerBase* companions(Node& city);  // BeautyInfo
Owned<Scene> gemMine();              // GemMineInfo

// A picker reports only a choice. Arenas are 1: single, 2: nine positions, 3: three teams.
CLayerBase* arenaPicker(Node& city, WeakCallback<int> onChoice);
CLayerBase* singleArena(Node& city);
CLayerBase* warlordsArena(Node& city);
CLayerBase* threeTeamArena(Node& city);                                             // ChaosGetChaosInfo
CLayerBase* starRoomPicker(Node& city, WeakCallback<const std::string&> onChoice);  // StarStarInfo
CLayerBase* starRoom(Node& city, const std::string& roomId);
CLayerBase* dailyTrials(Node& city);
CLayerBase* timeDungeon(Node& city);
CLayerBase* expedition(Node& city);
Owned<Scene> godWeaponPalace();  // GodPalceInfo
Owned<Scene> killGeneral();      // DungeonKillGeneralInfo; its resources are loaded

CLayerBase* heroDraws(Node& city);  // GachaGetGachaInfo
CLayerBase* weaponDraw(Node& city);
CLayerBase* templeGods(Node& city);
void templeTrial(CLayerBase& templeGods);

CLayerBase* bag(Node& city);
CLayerBase* shop(Node& city, const std::string& shopType);  // ShopShopInfo
enum class SmithyTab { weapons, treasures };
CLayerBase* smithy(Node& city, SmithyTab);
CLayerBase* buyStamina(Node& city);
CLayerBase* buyGold(Node& city);
CLayerBase* topUp(Node& city, std::optional<int> vipPage);

// These three show the time that their event has left; the city closes them when it is up.
CLayerBase* featuredDraw(Node& city);  // gachaLimitGachaInfo
CLayerBase* jackpot(Node& city);       // ActiveGetJackpotInfo
CLayerBase* tokenCrafting(Node& city);

CLayerBase* activities(Node& city, const std::string& key);  // empty: on its first page
CLayerBase* comebackAwards(Node& city);
CLayerBase* carnival(Node& city);  // ActiveGetJoyInfo
CLayerBase* powerRanking(Node& city);
CLayerBase* lottery(Node& city);  // Active_LotteryInfo
CLayerBase* worship(Node& city);  // WorshipWorshipInfo

CLayerBase* mail(Node& city);
CLayerBase* friends(Node& city);  // FriendGetFriendList
enum class GiftsExit { rankings = 1, friends };
CLayerBase* giftRecords(Node& city, WeakCallback<GiftsExit> onExit);  // it calls that as it closes
CLayerBase* rankings(Node& city, std::optional<int> category);        // MainTotalTops
// Adds the chat's panel to the city and its button to the holder; answers the button, which checks its lock itself.
Control* addChat(Node& city, Node& buttonHolder);
void chatWith(const std::string& uid);  // turns the panel to the private chat

CLayerBase* guildList(Node& city);  // CheckGuildInfo; closes with `Changed::yes` once the player is in a guild
Owned<Scene> guild();               // the same; its resources are loaded

enum class MapStart { anywhere, ownWall };
Owned<Scene> worldMap(MapStart);

}  // namespace FromCity

// The red tips, and the like, that rest on a feature's own store.
namespace CityTips {

bool arena();  // the single or the nine-position one, each only while it is open
bool killGeneral();
bool dailyTrials();
bool expedition();
bool palace();   // its flag, or enough star stamina
bool freeDig();  // in the gem mine
bool shop(std::string_view shopType);

bool mail();
bool friends();
void refreshChat();  // the panel's own tips
bool guild();        // its flag, a red envelope, or a technology to speed up

bool offices();  // worked out afresh
bool worldMap();
bool wallBurns();  // it has lost some of its 10,000 points

}  // namespace CityTips

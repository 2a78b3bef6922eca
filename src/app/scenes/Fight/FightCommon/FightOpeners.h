#pragma once

#include <string_view>

#include "app/Data/Campaign/DungeonType.h"
#include "engine/scene/Node.h"

class FightLayer;
class Json;

// What a battle opens of its modes and of other features. Each is defined with its screen.

// The layers of the modes that don't run on `NorFightLayer` itself.
Owned<FightLayer> makePvpFightLayer();
Owned<FightLayer> makeFriendFightLayer();
Owned<FightLayer> makeWarlordsFightLayer();
Owned<FightLayer> makeKGFightLayer();
Owned<FightLayer> makeNewbieFightLayer();
Owned<FightLayer> makeMonsTowerFightLayer();
Owned<FightLayer> makeNightFightLayer();
Owned<FightLayer> makeFuzionFightLayer();

// What guides the player through the first battles. It registers itself as the director's `fightNewbie`.
Owned<Node> makeFightNewbie();

// The page that introduces a hero who is a wave's boss, on the scene.
void openNewHeroEnter(FightLayer&, std::string_view bossId, Callback<> onClose);

// The result screens, over the battle. `reply` is that of the end request.
void openSettleWin(FightLayer&, const Json& reply);
void openSettleFail(FightLayer&);
void openGodWeaponPalaceBattleWin(FightLayer&, const Json& reply);
void openStarFaceBattleWin(FightLayer&, const Json& reply);
void openActivityDungeonResult(FightLayer&, const Json& reply);
void openGachaBattleWin(FightLayer&, const Json& reply);
void openTimeComeBattleWin(FightLayer&, const Json& reply);
void openLoongBattleWin(FightLayer&, const Json& reply);
void openWarcraftBattleWin(FightLayer&, const Json& reply);
void openAcherBattleWin(FightLayer&, int groups, double seconds);
// The first top-up offer, in front of the result screen; it leads on to the top-up screen.
void openFirstChargeAfterBattle(FightLayer&);

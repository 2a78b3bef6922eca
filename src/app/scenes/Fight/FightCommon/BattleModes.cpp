/*
 * Builds the table of what sets each battle mode apart. `BattleMode::of` makes a mode's row
 * through `rowOf` on first use and keeps it; `current` looks up the mode that `DungeonData` holds.
 * Rows contain plain settings and pointers to functions, which read the battle, the deck or the
 * stars only when they are called, at the end of a fight for instance. The helpers above `rowOf`
 * build those end reports and the settings that duels share.
 */
#include "app/scenes/Fight/FightCommon/BattleModes.h"

#include <map>

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/StarGetFunc.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

using Report = BattleMode::Report;

constexpr int64_t towerTimeToSpare = 30;  // for the end request to arrive in

// Most end requests name the battle, and say in one more field how it went.
Report report(Request request, const char* field, int result) {
    return {request, Json{{"dungeon_id", the<DungeonData>().getDungeonId()}, {field, result}}};
}

// With the player's own team, without a hero who was lent to him. It is also the one to go on with.
Report campaignReport(int stars) {
    DungeonData& dungeon = the<DungeonData>();
    // Has to come before `getNowDeck` below, or the report would carry the team with the lent
    // hero. An empty deck means that there is nothing to put back.
    if (!dungeon.getPre31Deck().empty()) dungeon.setAllNowDeck(dungeon.getPre31Deck());
    auto [request, fields] = report(Req::DungeonEnd, "star", stars);
    return {request, fields.with("card_deck", dungeon.getNowDeck().toJson())};
}

// Serves both Special and Warcraft, which differ in their result windows and in the speed key.
Report specialReport() {
    return report(Req::DungeonSpecialEnd, "star", StarGetFunc::getStarFunc1());
}

// ---- The expedition's last stand, which counts how far one has come

int groupsBeaten() {
    const FightLayer& battle = *the<FightDirector>().getFightLayer();
    // The comparison counts as 1 unless the battle is won, as the current group isn't beaten yet.
    // At index 3 a defeat gives 2 and a win 3.
    return battle.getSuccorIdx() - (battle.getState() != FightState::win);
}

double secondsFought() {
    const FightBoard* board = the<FightDirector>().getFightUIBoard();
    // Without a HUD board there is no clock to read, and the time counts as 0.
    return board ? board->getCountTime() : 0;
}

Report standReport() {
    double leftHp = 0;
    // Adds up what the army has left, leaving out units marked `bCallSoldier`.
    for (const BaseSoldier* unit : the<FightDirector>().getArmyArr())
        if (!unit->bCallSoldier) leftHp += unit->curHp;
    // The star count is fixed: the three fields added below tell how the stand went.
    auto [request, fields] = report(Req::DungeonSpecialEnd, "star", 3);
    return {request,
            fields.with({{"cost_time", secondsFought()}, {"cross_step", groupsBeaten()}, {"left_hp", leftHp}})};
}

// Leaves the reply unread, since the window's numbers come from the battle itself.
void showStand(FightLayer& battle, const Json&) {
    openAcherBattleWin(battle, groupsBeaten(), secondsFought());
}

// ---- One team against one other player's, which nobody steers

enum class ShowsLuck { no, yes };

// Has neither reports nor a result window, so the layer passed in must see to the end of the
// battle by itself.
BattleMode duel(Owned<FightLayer> (*layer)(), ShowsLuck showsLuck) {
    return {.layer = layer,
            .autoKey = false,
            .pauseKey = false,
            .countsDown = true,
            .meetsDeck = true,
            .isDuel = true,
            .againstPlayer = true,
            .crystalsForBoth = true,
            .marksSides = true,
            .showsLuck = showsLuck == ShowsLuck::yes};
}

// ----

BattleMode rowOf(DungeonType mode) {
    using enum DungeonType;
    // Designated fields must follow the order in which `BattleMode` declares them, so a new field
    // has to keep its place in each row that uses it. What a row doesn't name takes the default
    // from the header.
    switch (mode) {
    case None:
    case Siege: return {};
    case Normal:
        // A defeat goes out by the same request as a win, with 0 stars, and so puts the player's
        // own team back too.
        return {.won = [] { return campaignReport(StarGetFunc::getStar()); },
                .lost = [] { return campaignReport(0); },
                .showWin = openSettleWin,
                .speedKey = false,
                .isCampaign = true};
    case Star:
        return {.won = [] { return report(Req::StarDungeonEnd, "res", 1); },
                .lost = [] { return report(Req::StarDungeonEnd, "res", 0); },
                .showWin = openStarFaceBattleWin,
                .offersRevival = true,
                .introducesBosses = false,
                .oneCrystalStrikes = true};
    case GodWeapon:
        // `left` notes in `GodPlaceData` that the player walked out; of these rows only this one
        // has to remember it.
        return {.won = [] { return report(Req::GodPalceFightEnd, "result", 1); },
                .lost = [] { return report(Req::GodPalceFightEnd, "result", 0); },
                .showWin = openGodWeaponPalaceBattleWin,
                .offersRevival = true,
                .hidesWaves = true,
                .leaveWarning = "FightGodTip",
                .left = [] { the<GodPlaceData>().GodPalace = GodPlaceData::Return::leave; }};
    case GodTemple:
        return {.won = [] { return report(Req::GodEnd, "ret", 1); },
                .lost = [] { return report(Req::GodEnd, "ret", 0); },
                .showWin = openGachaBattleWin};
    case Special:
        // Without `lost`, a defeat is not reported. The same holds for Warcraft, Time and Loong
        // below.
        return {.won = specialReport,
                .showWin = openActivityDungeonResult,
                .speedKey = false,
                .leaveWarning = "FightTryTip"};
    case Warcraft: return {.won = specialReport, .showWin = openWarcraftBattleWin, .leaveWarning = "FightTryTip"};
    case Time:
        return {.won = [] { return report(Req::TimeDungeonEnd, "star", StarGetFunc::getStar()); },
                .showWin = openTimeComeBattleWin,
                .leaveWarning = "FightTryTip",
                .weakens = true};
    case Loong:
        // The request goes without fields, not even the battle's id that `report` would add.
        return {.won = [] { return Report(Req::GuildLoongFightEnd, {}); },
                .showWin = openLoongBattleWin,
                .pauseKey = false};
    // There is no `lost`: a defeat goes out through `standReport` as well, which is why
    // `groupsBeaten` has to look at the state.
    case Acheron: return {.won = standReport, .showWin = showStand, .alwaysReports = true, .countsUp = true};
    case MonsTower:
        // The count-down is what the tower's own clock has left, less the time to spare: 200 s
        // there give 170 s here. It is a function because the row is kept, and a plain number
        // would stay that of the first battle.
        return {.layer = makeMonsTowerFightLayer, .pauseKey = false, .seconds = []() -> int64_t {
                    return the<MonsTowerData>().getFightCountTime() - towerTimeToSpare;
                }};
    case KillGeneral: return {.layer = makeKGFightLayer, .meetsDeck = true, .againstPlayer = true, .marksSides = true};
    case NightStrike:
        // Meets a deck without being `againstPlayer`: `allFromRecords` already takes the levels of
        // both sides from their records.
        return {.layer = makeNightFightLayer,
                .hidesWaves = true,
                .leaveWarning = "FightTryTip",
                .meetsDeck = true,
                .marksSides = true,
                .allFromRecords = true};
    case Pvp: return duel(makePvpFightLayer, ShowsLuck::yes);
    case Friend: return duel(makeFriendFightLayer, ShowsLuck::yes);
    case Warlords: return duel(makeWarlordsFightLayer, ShowsLuck::no);
    case Fuzion:
        // Close to `duel`, but without its count-down, its changed hit points and its luck
        // display, and with the wave count hidden.
        return {.layer = makeFuzionFightLayer,
                .autoKey = false,
                .pauseKey = false,
                .hidesWaves = true,
                .meetsDeck = true,
                .againstPlayer = true,
                .crystalsForBoth = true,
                .marksSides = true};
    case Newbie:
        return {.layer = makeNewbieFightLayer, .isFirstBattle = true, .marksSides = true, .allFromRecords = true};
    case Test: return {.foesFromRecords = true};
    }
    // Reached by a value that has no case above; it then fights with the defaults, as None does.
    return {};
}

}  // namespace

const BattleMode& BattleMode::of(DungeonType mode) {
    // A map keeps its elements in place when others are added, so a returned reference stays
    // valid. Since a row is built only once, nothing that changes between battles may be stored in
    // it as a value.
    static std::map<DungeonType, BattleMode> rows;
    if (const auto row = rows.find(mode); row != rows.end()) return row->second;
    return rows.emplace(mode, rowOf(mode)).first->second;
}

// Looks the type up at each call, so the answer changes as soon as `DungeonData` is given another
// one.
const BattleMode& BattleMode::current() {
    return of(the<DungeonData>().getDungeonType());
}

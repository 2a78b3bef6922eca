// Where the diligent player fights, with whom, and how.

#include <ranges>

#include "Diligent.h"
#include "app/Common/Story/ComDungeonInterlude.h"
#include "app/Data/Arena/ArenaData.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Openers.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightUI/NorFightHead.h"
#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/Fight/Result/NewHeroEnter.h"
#include "app/scenes/Fight/Result/SettleFailLayer.h"
#include "app/scenes/Fight/Result/SettleLayer.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/Fight/Result/TimeComeBattleWin.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Soldier/GreatBlow.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/Newbie/StoryDialog.h"
#include "app/scenes/UI/Arena/ArenaBattleWin.h"
#include "app/scenes/UI/Leader/LeaderLevelUp.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActFightChooseLayer.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonLayer.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonResult.h"
#include "app/scenes/UI/MainCity/GaCha/GachaFight.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPalaceBattleWin.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerFight.h"
#include "rules/battles/DailyTrials.h"
#include "rules/battles/GodTrial.h"

namespace {

// From autoLevel on, useSkills leaves the battle to the auto button, and below sweepLevel sweep()
// fights in the chosen room rather than clearing it by request. The last two numbers pace
// fightOut, which runs twenty frames between two looks at the screen and gives a battle up after
// 600 seconds on the stage's clock.
constexpr int autoLevel = 15, sweepLevel = 15, allStars = 3, sweepsAtOnce = 3;
constexpr int framesInASecond = 20, longestBattle = 600;
// Lost at a power of 1000, a battle tempts him again within the same sitting at 1030 but not yet
// at 1029.
constexpr int64_t growthWorthATry = 3;  // percent
constexpr Point field{667, 420};

// The second using-declaration makes saveAndStartFight public here, so that a battle can be
// started straight from the setup without a tap on its button.
struct TeamSetup final : FightChooseLayer {
    using FightChooseLayer::FightChooseLayer;
    using FightChooseLayer::saveAndStartFight;
};

DungeonData& campaign() {
    return the<DungeonData>();
}

int64_t power() {
    return the<LeaderData>().getBestTeamPower();
}

// Those that he can enter now, the furthest first.
std::vector<Room> openRooms() {
    // Gathered floor by floor, normal before elite, then turned round, so a floor's elite rooms
    // come ahead of its normal ones. The rooms are copies, which callers may filter and keep.
    std::vector<Room> rooms;
    for (const Floor& floor : campaign().getRoomCfg())
        for (const std::vector<Room>* kind : {&floor.normal, &floor.elite})
            for (const Room& room : *kind) {
                // A room without a record has not been fought in, so its daily count cannot be
                // spent.
                const RoomRecord* record = campaign().getRoomRecord(room.idStr);
                const bool spent = record && record->today_times >= room.cfg["fight_cnt"].toInt();
                if (!spent && !campaign().isRoomLocked(room.idStr) &&
                    (room.isNormal() || ComFunc::checkOpen(Feature::elite, Quiet::yes)))
                    rooms.push_back(room);
            }
    std::ranges::reverse(rooms);
    return rooms;
}

bool hasStaminaFor(const Room& room) {
    return Diligent::user().stamina_ >= room.cfg["stamina"].toInt();
}

}  // namespace

Deck Diligent::withTheLeader() {
    Deck deck;
    // Slot 6 is the first that lineUp tries for heroes of short reach, so it must be taken before
    // they are placed.
    deck[6] = Deck::leader;
    return deck;
}

// Those of short reach stand in front.
Deck Diligent::lineUp(const std::vector<const CardModule*>& heroes, Deck deck) {
    // Each list holds all nine slots in order of preference, so a hero whose favourite places are
    // taken moves on to the next. With the leader in slot 6, two heroes of range 1 get 3 and 9,
    // and one of range 2 gets 5. The caller must leave a free slot for each hero, as the result of
    // the search is used unchecked.
    constexpr std::array fromTheFront{6, 3, 9, 5, 2, 8, 4, 1, 7}, fromTheRear{5, 2, 8, 4, 1, 7, 6, 3, 9};
    for (const CardModule* hero : heroes)
        deck[*std::ranges::find_if(hero->range_ > 1 ? fromTheRear : fromTheFront,
                                   [&](int slot) { return deck[slot].empty(); })] = hero->cid_;
    return deck;
}

// A battle that he never lost is open to him unless he is tired. A setback shuts it until a later
// sitting or until his power has grown enough, which keeps the callers from running into the same
// defeat over and over.
bool Diligent::dares(const std::string& battle) const {
    if (isTired()) return false;
    const auto setback = setbacks_.find(battle);
    // Whole numbers on both sides, so that no fraction of the percentage is lost in a division.
    return setback == setbacks_.end() || setback->second.sitting < sitting_ ||
           power() * 100 >= setback->second.power * (100 + growthWorthATry);
}

// True means that a battle was fought, not that it was won. A caller may repeat it: after a win
// the next room is another one, and after a loss the setback makes dares refuse.
bool Diligent::marchOn() {
    const Room* next = campaign().getRoom(campaign().getNextRoom(campaign().getMaxRoomId()));
    if (!next || campaign().isRoomLocked(next->idStr) || !hasStaminaFor(*next) || !dares(next->idStr)) return false;
    // A copy, which stays good whatever the battle does to the campaign's own table.
    const Room room = *next;
    if (fightIn(room))
        diary_.battleSeconds.push_back(lastBattleSeconds_);
    else
        diary_.mostLossesInARoom = std::max(diary_.mostLossesInARoom, setbacks_[room.idStr].times);
    return true;
}

// The battle is never shown: a start and an end with no stars are sent, and the time it would have
// taken is passed in between. A refused start costs no time.
void Diligent::loseIn(const Room& room) {
    constexpr double seconds = 50;
    if (!ask(Req::DungeonStart, {{"room_id", room.idStr}, {"card_deck", withTheLeader().toJson()}})) return;
    pass(seconds);
    ask(Req::DungeonEnd, {{"dungeon_id", the<DungeonData>().getDungeonId()}, {"star", 0}});
}

// The earliest first, and none of the floor at which he stands unless it is new to him.
bool Diligent::fightForStars() {
    const std::vector<Room> rooms = openRooms();
    // openRooms gives the furthest first, hence the reversal.
    for (const Room& room : rooms | std::views::reverse) {
        const int stars = campaign().starsOfRoom(room.idStr);
        // A normal room without stars is left to marchOn, while an elite one tempts him at once. A
        // room with one or two stars has to lie on a floor below the present one.
        const bool tempts = stars == 0 ? !room.isNormal() : room.place.floor < campaign().getNowFloor();
        if (stars == allStars || !tempts || !hasStaminaFor(room) || !dares(room.idStr)) continue;
        // Even a win leaves a setback, since it may have brought fewer than three stars. Without
        // it the next call would choose the same room again at the same strength.
        if (fightIn(room)) setbacks_[room.idStr] = {.power = power(), .sitting = sitting_};
        return true;
    }
    return false;
}

// Where most of what he lacks is won, above all for the hero who is furthest behind. Until he may sweep he fights
// there.
bool Diligent::sweep() {
    std::vector<std::string> team = favourites();
    // Heroes who lack nothing drop out, so team[0] below is the one of the lowest stage among
    // those who do lack something. The stable sort keeps the order of favourites among equals.
    std::erase_if(team, [](const std::string& cid) { return lackingMaterials({cid}).empty(); });
    std::ranges::stable_sort(team, {},
                             [](const auto& cid) { return the<CardData>().getAllUserCardsByUcid(cid)->stage_; });
    const Cost lacking = lackingMaterials(team), pressing = team.empty() ? Cost{} : lackingMaterials({team[0]});
    const auto worthOf = [&](const Room& room) {
        int worth = 0;
        for (const Json& drop : room.cfg["drop_show"].items()) {
            const std::string id = drop.toText();
            // A drop that the hindmost hero lacks counts 4, one that another favourite lacks 2,
            // and any other hero shard 1. A room that shows one of each is worth 7.
            worth += pressing.contains(id) ? 4 : lacking.contains(id) ? 2 : id.ends_with("_card_patch");
        }
        return worth;
    };
    // Tickets are tried before stamina. They serve for normal rooms with at least one star, once
    // their feature is open; stamina serves for elite rooms too, but asks for all three stars.
    for (const bool withStamina : {false, true}) {
        const int64_t held = withStamina ? user().stamina_ : user().ticket_;
        const auto priceOf = [&](const Room& room) {
            return room.cfg["clear_cost"][withStamina ? "stamina" : "ticket"].toInt();
        };
        std::vector<Room> rooms = openRooms();
        std::erase_if(rooms, [&](const Room& room) {
            return campaign().starsOfRoom(room.idStr) < (withStamina ? allStars : 1) || held < priceOf(room) ||
                   (!withStamina && !(room.isNormal() && ComFunc::checkOpen(Feature::ticket, Quiet::yes)));
        });
        if (rooms.empty()) continue;
        // Of equal rooms max_element takes the first, which is the furthest, as the filter has
        // kept the order.
        const Room room = *std::ranges::max_element(rooms, {}, worthOf);
        if (user().lv_ < sweepLevel) {
            fightIn(room);
            return true;
        }
        if (!ask(Req::DungeonClear, {{"room_id", room.idStr}, {"times", sweepsAtOnce}, {"user_stamina", withStamina}}))
            return false;
        // Counts the sweeps that the result reports, which need not be as many as were asked for.
        diary_.sweeps += int(campaign().getSaoDangResult()["times"].toInt());
        return true;
    }
    return false;
}

void Diligent::lineUpTheBest() {
    campaign().initMyDeck(lineUp(strongest(placesInTheTeam()), withTheLeader()));
}

// The deck and the current room are set before the setup opens. The room's id is also the key
// under which fightOut books a defeat, and so the one that dares must be asked about.
bool Diligent::fightIn(const Room& room) {
    openTheMap();
    lineUpTheBest();
    campaign().setCurBattelRoomId(room.idStr);
    open<TeamSetup>(stage_.scene(), TeamSetup::Params{.roomCfg = room.cfg}).saveAndStartFight();
    const bool won = fightOut(room.idStr);
    ++(won ? diary_.wins : diary_.losses);
    return won;
}

// Against the weakest on offer.
void Diligent::fightInTheArena() {
    const ArenaData& arena = ArenaData::of(Arena::single);
    if (!arena.isOpen() || arena.getBaseInfo().next_fight_time > int64_t(stage_.clock().now())) return;
    // The info request comes before the challenges and the opponents are read, so that both are as
    // its reply leaves them.
    if (!ask(arena.traits().info) || arena.challengesLeft() <= 0) return;
    const std::vector<Json> offer = arena.getOpponentList().items();
    // The setup counts opponents from 1, so the position found in the list is raised by one.
    const auto weakest =
        std::ranges::min_element(offer, {}, [](const Json& other) { return other["total_strength"].toInt(); });
    OtherModes::setArenaAttackDeck(lineUp(strongest(placesInTheTeam()), withTheLeader()));
    open<TeamSetup>(stage_.scene(),
                    TeamSetup::Params{.dungeonType = DungeonType::Pvp, .pvpIndex = int(weakest - offer.begin()) + 1})
        .saveAndStartFight();
    ++(fightOut("arena") ? diary_.otherWins : diary_.otherLosses);
}

void Diligent::faceTheTrial() {
    const TempleData& temple = the<TempleData>();
    if (!ask(Req::GodDungeonInfo)) return;
    // Asked before the god and the floor are read, since what it clears may move them.
    if (temple.getClearStatus() == ClearStatus::possible) ask(Req::GodClear);
    const std::string god = temple.getGodData()["current_god"].toText();
    // God and floor together make the key, so a defeat on one floor doesn't hold him back on
    // another.
    const std::string floor = god + "_" + temple.getGodData()["current_lv"].toText();
    // A room without a recommended level counts as out of reach.
    if (temple.getRoomInfo()["recommend_lv"].toInt(INT32_MAX) > user().lv_ || !dares(floor)) return;

    // No leader takes part, so slot 6 is free for a hero. The god himself limits how many may
    // come.
    const Deck team = lineUp(strongest(size_t(GodTrial::heroLimit(god))));
    // No setup layer is opened for this battle, so its type and its deck are put into the campaign
    // by hand, and the scene is pushed here once the server has agreed to the start.
    campaign().setDungeonType(DungeonType::GodTemple);
    campaign().setFightType(FightType::Normal);
    campaign().setAllCidArr();
    for (const std::string& cid : team)
        if (!cid.empty()) campaign().addToAllCidArr(cid);
    campaign().setAllNowDeck(team);
    if (!ask(Req::GodStart, {{"card_deck", team.toJson()}})) return;
    the<Director>().push(makeFightScene());
    ++(fightOut(floor) ? diary_.otherWins : diary_.otherLosses);
}

// The hardest that he dares, with the best whom it admits.
void Diligent::faceTheDailyTrials() {
    if (!ComFunc::checkOpen(Feature::fly, Quiet::yes) || !ask(Req::DungeonSpecialDungeonInfo)) return;
    AcheronData& store = the<AcheronData>();
    for (int index = 1; index <= std::ssize(DailyTrials::kinds); ++index) {
        const DailyTrial& trial = DailyTrial::at(index);
        // Tries and setbacks are looked at anew in each round. After a defeat dares refuses that
        // difficulty, and the next round settles for an easier one.
        while (store.canJoinById(trial.world) && trial.triesLeft() > 0) {
            int difficulty = DailyTrials::difficulties;
            // Reads difficulty at each call, so it follows the countdown below. It must not be
            // called at 0, which the conditions test first.
            const auto room = [&] { return trial.difficulty(difficulty); };
            while (difficulty > 0 && (room()["need_lv"].toInt() > user().lv_ || !dares(room()["room_id"].toText())))
                --difficulty;
            if (difficulty == 0 || user().stamina_ < room()["stamina"].toInt()) break;
            // All heroes are taken, strongest first, and only then sifted. Cut to size beforehand,
            // the team could lose places to heroes whom the trial turns away.
            std::vector<const CardModule*> team = strongest(SIZE_MAX);
            std::erase_if(team, [&](const CardModule* hero) { return !DailyTrials::admits(trial.world, hero->sex_); });
            if (team.empty()) break;
            // One more than usual, because the leader's place falls to a hero: where two would
            // stand beside him, three go here.
            team.resize(std::min(team.size(), placesInTheTeam() + 1));
            store.setMyDeck(trial.world, lineUp(team));
            // Sits out the rest that the trial demands between two tries.
            pass(double(trial.restLeft()));
            openTheMap();
            open<ActFightChooseLayer>(stage_.scene(), index, difficulty);
            setOut();
            ++(fightOut(room()["room_id"].toText()) ? diary_.otherWins : diary_.otherLosses);
        }
    }
}

// From a team's setup, once the map behind it has told of a new floor: that story would take the tap.
void Diligent::setOut() {
    // Settles again after each tap, as another interlude may follow the one just closed.
    for (stage_.settle(); stage_.isOpen<ComDungeonInterlude>(); stage_.settle()) stage_.tap(field);
    stage_.tap("fightBtn");
}

// From the start request to the map, through whatever guide the win begins.
bool Diligent::fightOut(const std::string& battle) {
    const double start = stage_.clock().now();
    // Taken before the battle, since what is won or a new level may change it, and a setback must
    // be measured by the strength with which he lost.
    const int64_t powerBefore = power();
    const auto isOver = [&] {
        // The screens with which the various kinds of battle end. StrengthenWay alone stands for a
        // defeat.
        return stage_.isOpen<SettleLayer>() || stage_.isOpen<StrengthenWay>() || stage_.isOpen<GachaBattleWin>() ||
               stage_.isOpen<ArenaBattleWin>() || stage_.isOpen<ActivityDungeonResult>() ||
               stage_.isOpen<GodWeaponPalaceBattleWin>() || stage_.isOpen<TimeComeBattleWin>() ||
               stage_.isOpen<DataRecordShow>() || stage_.isOpen<MonsTowerBattleWin>();
    };
    for (lastBattleSeconds_ = 0; !isOver();) {
        if (stage_.clock().now() > start + longestBattle) {
            stage_.shot("endless");
            // The message tells a battle that hangs from one that never opened its layer.
            throw Stage::NotThere("the battle " + battle +
                                  (stage_.isOpen<FightLayer>() ? " doesn't end" : " doesn't begin, or was refused"));
        }
        // These layers are dealt with first, and one of them at a look. Only a look that finds
        // none goes to the skills and adds to lastBattleSeconds_, so the time spent on dialogs
        // doesn't count as fighting.
        if (stage_.isOpen<LeaderLevelUp>()) {
            stage_.tap("btnConfirm");
        } else if (stage_.isOpen<SettleFailLayer>()) {
            stage_.tap("Btn1");  // he pays for no revival
        } else if (stage_.isOpen<StoryDialog>() || stage_.isOpen<ComDungeonInterlude>() ||
                   stage_.isOpen<NewHeroEnter>()) {
            stage_.tap(field);
        } else {
            useSkills();
            ++lastBattleSeconds_;
        }
        // Twenty frames of a twentieth of a second: he looks at the screen once in each second.
        for (int frame = 0; frame < framesInASecond; ++frame) stage_.frame(1.0 / framesInASecond);
    }
    const bool won = !stage_.isOpen<StrengthenWay>();
    if (habits_.tellsEachBattle) {
        std::printf("  %-9s %s in %3.0f s, level %d, power %ld, life left:", battle.c_str(), won ? "won " : "LOST",
                    lastBattleSeconds_, user().lv_, powerBefore);
        for (BaseSoldier* unit : the<FightDirector>().getArmyArr()) std::printf(" %.0f", unit->getHpPer() * 100);
        std::printf("\n");
    }
    stage_.wait(1);
    if (!won) {
        // The old count is read before the entry is replaced, so a second defeat in the same
        // battle gives 2.
        setbacks_[battle] = {.power = powerBefore, .sitting = sitting_, .times = setbacks_[battle].times + 1};
        stage_.tap("Btn5").settle();
    }
    // A defeat passes through here too, so both outcomes leave him on the map, ready for the next
    // battle.
    followTheGuide();
    openTheMap();
    return won;
}

// By hand he releases one skill at each look, as soon as it has a target. He keeps his god weapon for a great blow.
void Diligent::useSkills() {
    if (!stage_.isOpen<FightLayer>() || !the<FightDirector>().getIsFightState()) return;
    if (user().lv_ >= autoLevel) {
        // Tapped only while its light is out, so that an auto mode already on is left alone.
        if (stage_.shows("autoBtn") && !stage_.shows("autoLight")) stage_.tap("autoBtn");
        return;
    }
    // Null for a wave without a great blow. Then the god weapon is used like any other skill in
    // the last loop; otherwise that loop passes over its button until the blow is raised.
    const GreatBlow* blow = GreatBlow::ofTheWave();
    if (blow && blow->isRaised()) {
        stage_.tap("shenSkBtn");
        return;
    }
    // Heroes' skills go first, and the return after one release leaves the others for the next
    // look.
    for (NorFightHead* head : stage_.all<NorFightHead>())
        if (head->getCanRelease()) return head->releaseSkillByAuto();
    for (NorSkBtn* button : stage_.all<NorSkBtn>())
        if (!(blow && button->name == "shenSkBtn") && button->getCanAutoRelease()) return button->triggerTouch();
}

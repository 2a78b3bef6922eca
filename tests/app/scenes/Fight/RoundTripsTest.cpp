// Battles of all modes, each from its own screen through win, defeat or retreat back to it.
// BATTLES says how many in each mode, BATTLE_SEED with which seed the first begins, and MODES='palace|pass' which
// modes. A hundred or more also name what never fired.

#include <gmock/gmock.h>

#include <regex>
#include <sstream>

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/Data/Player/UserData.h"
#include "app/Days.h"
#include "app/Openers/Expedition.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/Arena/ArenaSteps.h"
#include "app/scenes/Campaign/MapStage.h"
#include "app/scenes/Fight/BattleWatch.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/Result/SettleFailLayer.h"
#include "app/scenes/Fight/SkillCensus.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/GeneralsPass/PassRoad.h"
#include "app/scenes/UI/Dungeon/RoomCell.h"
#include "app/scenes/UI/MainCity/Acheron/AcheroCellNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightACrowNode.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightGrabNode.h"
#include "app/scenes/UI/MainCity/Acheron/WarcraftComeLayer.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonLayer.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Friend/FriendLayer.h"
#include "app/scenes/UI/MainCity/GaCha/GaChaLayer.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPalaceLayer.h"
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPlaceRoomNode.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralMap.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerScene.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeComeLayer.h"
#include "engine/base/Format.h"
#include "engine/base/Settings.h"
#include "server/Call.h"
#include "server/families/battles/Campaign.h"
#include "server/families/battles/GodPalace.h"
#include "server/families/battles/SpecialDungeons.h"
#include "server/families/heroes/Temple.h"
#include "server/families/leader/Leader.h"
#include "server/families/social/Friends.h"

namespace {

// In seconds of play: a lull beyond the first counts as a hang, a battle beyond the second as
// endless.
constexpr double longestLull = 60, longestBattle = 900;
constexpr Point aside{20, 20};

// An unset variable gives the default; one that is set but doesn't begin with a number makes
// std::stoull throw.
uint64_t setting(const char* name, uint64_t otherwise) {
    const char* text = std::getenv(name);
    return text ? std::stoull(text) : otherwise;
}

// How a mode is entered and left.
struct Mode {
    std::string name;
    int battlesADay;
    // The hooks are plain function pointers, so the lambdas that fill them can't capture; what
    // they need comes as arguments or from the singletons.
    void (*prepare)(Account&, Random&);            // each morning
    void (*enter)(TestStage&, Random&);            // its screen, as from the city
    void (*setOut)(TestStage&, Random&);           // from there to a team's setup, or into the battle
    bool (*isThere)(TestStage&);                   // on that screen
    bool (*isOver)() = [] { return false; };       // for today, whatever tries are left
    // It may default to isThere because that is declared, and so initialised, before it.
    bool (*isWhereHeFlees)(TestStage&) = isThere;  // out of a battle that he breaks off
};

struct Tally {
    int won = 0, lost = 0, left = 0;
    double seconds = 0;
};

template <class Screen>
bool shows(TestStage& stage) {
    // A team's setup opens over the screen and doesn't close it, so while it is open he doesn't
    // count as back.
    return stage.isOpen<Screen>() && !stage.isOpen<FightChooseLayer>();
}

template <class Place>
bool standsIn(TestStage& stage) {
    return dynamic_cast<Place*>(&stage.scene()) && !stage.isOpen<FightChooseLayer>();
}

// Somebody's eggs may fly across the screen, and take the next tap.
void settle(TestStage& stage) {
    stage.settle();
    while (stage.find("eggs")) stage.wait(0.5);
}

void press(TestStage& stage, std::initializer_list<std::string> names) {
    for (const std::string& name : names) {
        // Each tap settles before the next name is looked up, as that button may stand on a window
        // which this tap opens.
        stage.tap(name);
        settle(stage);
    }
}

bool isCleared(int towerRoom) {
    const MonsTowerData::Room* room = the<MonsTowerData>().getTowerMonsDataById(towerRoom);
    // An unknown room counts as cleared, so that setOut doesn't pick it; for a known one a
    // progress of 1 means beaten.
    return !room || room->progress >= 1;
}

void asIs(Account&, Random&) {}

template <Arena arena>
Mode ladder(std::string name) {
    // The arena is a template parameter and not an argument, because a lambda that captured it
    // wouldn't convert to Mode's function pointers.
    return {.name = std::move(name),
            .battlesADay = 1,  // a cooldown follows
            .prepare = asIs,
            .enter = [](TestStage& stage, Random&) { ArenaSteps::enter(stage, arena); },
            .setOut =
                [](TestStage& stage, Random& whim) {
                    // One of three opponents by chance. Warlords then need their ban before the
                    // start; the single arena needs no further button here.
                    press(stage, {formatText("opponent%d/btn", whim.between(1, 3))});
                    if (arena == Arena::warlords) ArenaSteps::ban(stage, 4);
                    if (arena == Arena::warlords) press(stage, {"btnStart"});
                    if (arena == Arena::fuzion) press(stage, {"btnFIght"});
                },
            .isThere = shows<ArenaLayer>};
}

const std::vector<Mode>& modes() {
    static const std::vector<Mode> all{
        {.name = "campaign",
         .battlesADay = 8,
         .prepare = asIs,
         .enter =
             [](TestStage& stage, Random& whim) {
                 the<DungeonData>().setCurBattelRoomId(formatText("%d_1", whim.between(1, 12)));
                 openMap(stage);
             },
         .setOut =
             [](TestStage& stage, Random& whim) {
                 const auto openRooms = [&] {
                     std::vector<RoomCell*> rooms = stage.all<RoomCell>();
                     std::erase_if(rooms, [](const RoomCell* room) {
                         // Left are the rooms that can be tapped: 30 units or more inside both
                         // side edges, and not locked. The name holds the room's id after its
                         // first four characters.
                         const float x = Stage::middleOf(*room).x;
                         return x < 30 || x > designSize.width - 30 ||
                                the<DungeonData>().isRoomLocked(room->name.substr(4));
                     });
                     return rooms;
                 };
                 const std::string kind = whim.chance(0.3) ? "btnElite" : "btnNormal";
                 if (stage.shows(kind)) press(stage, {kind});
                 std::vector<RoomCell*> rooms = openRooms();
                 // Elite may have no open room yet; then he turns to the normal ones and gathers
                 // again, so that pick has something to choose from.
                 if (rooms.empty()) press(stage, {"btnNormal"}), rooms = openRooms();
                 stage.tap(*whim.pick(rooms));
                 settle(stage);
                 press(stage, {"btnFight"});
             },
         .isThere = standsIn<DungeonScene>},
        {.name = "daily",
         .battlesADay = 1,  // a rest follows a win
         .prepare = asIs,
         .enter = [](TestStage& stage, Random&) { stage.open<ActivityDungeonLayer>(); },
         .setOut =
             [](TestStage& stage, Random& whim) {
                 std::vector<int> open;
                 // A door whose cover shows is shut; one of the others is drawn.
                 for (int trial = 1; trial <= 4; ++trial)
                     if (!stage.shows(formatText("trial%d/cover", trial))) open.push_back(trial);
                 press(stage, {formatText("trial%d/door", whim.pick(open)),
                               formatText("difficulty%d/door", whim.between(1, 5))});
             },
         .isThere = shows<ActivityDungeonLayer>},
        {.name = "stand",
         .battlesADay = 2,
         .prepare = [](Account& player, Random&) { player.state<SpecialDungeons>().worlds["who"].max_cross_step = 99; },
         .enter = [](TestStage& stage, Random& whim) { stage.open<AcheroCellNode>(int(whim.between(1, 2))); },
         .setOut = [](TestStage& stage, Random&) { press(stage, {"goToNode"}); },
         .isThere = shows<AcheroCellNode>},
        {.name = "lair",
         .battlesADay = 1,
         .prepare = [](Account& player, Random&) { player.state<SpecialDungeons>().worlds["mon"].has_play = {}; },
         .enter = [](TestStage& stage, Random&) { stage.open<WarcraftComeLayer>(); },
         .setOut = [](TestStage& stage, Random&) { press(stage, {"goToNode"}); },
         .isThere = shows<WarcraftComeLayer>},
        {.name = "temple",
         .battlesADay = 8,
         .prepare =
             [](Account& player, Random& whim) {
                 Temple& temple = player.state<Temple>();
                 temple.current_god = formatText("%d_god", whim.between(1, 8));
                 temple.current_lv = int(whim.between(1, 3));
             },
         .enter = [](TestStage& stage, Random&) { stage.open<GaChaLayer>(); },
         .setOut = [](TestStage& stage, Random&) { press(stage, {"btnFight"}); },
         .isThere = shows<GaChaLayer>},
        {.name = "palace",
         .battlesADay = 6,
         .prepare = [](Account& player, Random&) { player.state<PalaceCourts>() = {}; },
         .enter =
             [](TestStage& stage, Random& whim) {
                 the<Settings>().set("GodWeapon" + the<UserData>().getUserInfo().uid_, true);
                 // Asked for first, so that the palace opens on the answer; from there he goes
                 // down through a floor and a node to the room of guards.
                 PassRoad::ask(stage, Req::GodPalceInfo);
                 the<Director>().push(FromCity::godWeaponPalace());
                 settle(stage);
                 press(stage, {"goToBtNode", formatText("floor%d", whim.between(1, 3)),
                               formatText("Node_%d", whim.between(1, 3)), "goToNode"});
             },
         .setOut =
             [](TestStage& stage, Random&) {
                 // The arrow points at the next guard.
                 for (int guard = 1; guard <= 6 && !stage.isOpen<FightChooseLayer>(); ++guard)
                     press(stage, {formatText("GodAminRoomBtn%d", guard)});
             },
         .isThere = shows<GodWeaponPlaceRoomNode>,
         .isWhereHeFlees = shows<GodWeaponPalaceLayer>},
        {.name = "pass",
         .battlesADay = 15,
         .prepare = asIs,
         .enter = [](TestStage& stage, Random&) { PassRoad::enter(stage); },
         .setOut =
             [](TestStage& stage, Random&) {
                 // Boxes first: the barrier's number is read only after they are taken.
                 PassRoad::takeBoxes(stage);
                 press(stage, {formatText("barrier%d", the<KillGeneralData>().getBarrierId()), "btnFIght"});
             },
         .isThere = shows<KillGeneralMap>,
         .isOver =
             [] {
                 // Either ends the day early: nobody left to beat, or no hero fit to fight.
                 // Without this check leadOut would look in vain and throw.
                 return the<KillGeneralData>().getBarrierId() == GeneralsPass::allBeaten ||
                        PassRoad::fitHeroes().empty();
             }},
        {.name = "timed",
         .battlesADay = 2,
         .prepare = asIs,
         .enter =
             [](TestStage& stage, Random&) {
                 // Sleeps from noon to noon until the event is on. The new day's data must be
                 // fetched each time, as the check goes by what the client knows.
                 while (!the<UserData>().checkShowTimeCome()) {
                     Days(stage).sleepUntil(12);
                     PassRoad::ask(stage, Req::NewDayInfo);
                 }
                 stage.open<TimeComeLayer>();
             },
         .setOut =
             [](TestStage& stage, Random& whim) {
                 press(stage, {"btnChallenge", formatText("difficulty%d/door", whim.between(1, 5))});
             },
         .isThere = shows<TimeComeLayer>},
        {.name = "tower",
         .battlesADay = 1,
         .prepare = asIs,
         .enter =
             [](TestStage& stage, Random&) {
                 PassRoad::ask(stage, Req::GuildEnterGuild);
                 PassRoad::ask(stage, Req::GuildMonsTowerInfo);
                 the<Director>().push(FromHall::monsterTower());
                 stage.settle();
             },
         .setOut =
             [](TestStage& stage, Random& whim) {
                 std::vector rooms{2, 3, 4};
                 // At least one room is left to pick, because isOver has stopped the day once all
                 // three are cleared.
                 std::erase_if(rooms, isCleared);
                 stage.tap(formatText("room%d", whim.pick(rooms))).settle();
             },
         .isThere = standsIn<MonsTowerScene>,
         .isOver = [] { return isCleared(2) && isCleared(3) && isCleared(4); }},
        {.name = "duel",
         .battlesADay = 3,
         .prepare =
             [](Account& player, Random& whim) {
                 player.state<Friends>().uids = {};
                 // The three draws come from 10 to 39, 40 to 69 and 70 to 99, so no friend comes
                 // twice; a 27 gives 900027.
                 for (const int64_t first : {10, 40, 70})
                     player.state<Friends>().uids.push_back(formatText("9000%d", first + whim.between(0, 29)));
                 player.state<Friends>().fought.clear();
             },
         .enter =
             [](TestStage& stage, Random&) {
                 PassRoad::ask(stage, Req::FriendGetFriendList);
                 stage.open<FriendLayer>();
             },
         .setOut =
             [](TestStage& stage, Random&) {
                 const Account player = stage.savedAccount();
                 // Tries friend after friend until a setup opens, so that three battles a day can
                 // go to three friends.
                 for (const std::string& uid : player.state<Friends>().uids)
                     if (!stage.isOpen<FightChooseLayer>()) press(stage, {"player" + uid + "/btn1"});
             },
         .isThere = shows<FriendLayer>},
        {.name = "strike",
         .battlesADay = 4,
         .prepare = asIs,
         .enter =
             [](TestStage& stage, Random&) {
                 PassRoad::ask(stage, Req::NightStrikeInfo);
                 openNightStrike(stage.scene(), {});
                 stage.settle();
             },
         .setOut =
             [](TestStage& stage, Random& whim) {
                 // The window may still be open from an earlier look, and would cover the
                 // caravans.
                 if (stage.isOpen<NightGrabNode>()) press(stage, {"closeBtnNode"});
                 std::vector<NightACrowNode*> caravans = stage.all<NightACrowNode>();
                 // Kept are others' caravans under way with 4, 5 or more than 6 chests: one with 3
                 // goes, and so does one with 6.
                 std::erase_if(caravans, [](const NightACrowNode* one) {
                     return one->isMe() || one->hasArrived() || one->caravan().chest_cnt < 4 ||
                            one->caravan().chest_cnt == 6;
                 });
                 whim.shuffle(caravans);
                 // Those that he has robbed before are closed to him.
                 for (NightACrowNode* caravan : caravans) {
                     caravan->press();
                     settle(stage);
                     if (the<AcheronData>().getEscortInfo().attacked) {
                         press(stage, {"closeBtnNode"});
                         continue;
                     }
                     if (whim.chance(0.5)) press(stage, {"btnHelper", "candidate1/ground"});
                     // Ends with the first caravan that is open. If none is, no fight is asked
                     // for, and leadOut counts one more look.
                     return press(stage, {"goToNode"});
                 }
             },
         .isThere =
             [](TestStage& stage) { return stage.isOpen<NightACrowNode>() && !stage.isOpen<FightChooseLayer>(); }},
        ladder<Arena::single>("arena"),
        ladder<Arena::warlords>("warlords"),
        ladder<Arena::fuzion>("teams"),
    };
    return all;
}

// A veteran who lives on, and fights each day with others of his heroes.
class Veteran {
public:
    explicit Veteran(uint64_t seed) : whim_(seed), stage_(player(whim_), ArenaSteps::withThreeArenas) {}

    // So many battles of a mode, in as many days as they take.
    void fight(const Mode& mode, int battles, Tally& tally) try {
        while (battles > 0) {
            beginDay(mode);
            mode.enter(stage_, whim_);
            ASSERT_TRUE(mode.isThere(stage_));
            for (int today = 0; today < mode.battlesADay && battles > 0 && !mode.isOver(); ++today) {
                --battles;
                leadOut(mode);
                const End end = fightOut(tally.seconds);
                // A failure inside fightOut ends only the function it happened in, so it is asked
                // for here.
                if (testing::Test::HasFatalFailure()) return;
                ++(end == End::won ? tally.won : end == End::lost ? tally.lost : tally.left);
                stage_.settle().wait(0.3);
                // A battle he broke off may end on another screen: from the palace he lands on its
                // layer, not in the room.
                ASSERT_TRUE((end == End::left ? mode.isWhereHeFlees : mode.isThere)(stage_)) << "after " << int(end);
                // From there setOut wouldn't find its buttons, so the day ends and the next one
                // enters anew.
                if (!mode.isThere(stage_)) break;
            }
        }
    } catch (const std::exception& error) {
        // Also for what the stage throws when something isn't there, so that a picture and the
        // last requests go with the message.
        stuck(error.what());
    }

    // Refusals, warnings and errors. Only a caravan may be lost to others.
    std::vector<std::string> complaints() const {
        std::vector<std::string> lines;
        std::istringstream log(stage_.log());
        // A line that ends in status 200 and code 0 is a success; whatever else the log holds
        // comes back, except for lines of the strike's start.
        for (std::string line; std::getline(log, line);)
            if (!line.ends_with("status 200, code 0") && !line.starts_with(Requests::methodOf(Req::StrikeStart)))
                lines.push_back(line);
        return lines;
    }

private:
    enum class End { won, lost, left };

    static TestAccount player(Random& whim) {
        // The choices are drawn from whim in a fixed order, so one seed gives the same player
        // again. Another draw put in between shifts those that follow, in the battles too.
        return account().full().with([&](Account& player, const Content&) {
            Leader& leader = player.state<Leader>();
            player.property.leader = player.property.avatar_info.avatar = whim.chance(0.5) ? "1_leader" : "2_leader";
            if (whim.chance(0.5)) player.property.shaper = whim.chance(0.5) ? "3_leader" : "4_leader";
            std::vector<std::string> weapons;
            for (const auto& [id, weapon] : leader.godWeapons) weapons.push_back(id);
            if (!weapons.empty()) leader.lgw_deck = whim.pick(weapons);
            // All are set back first, so that the one chosen below is the only one with status 1;
            // the brackets add her if she is missing.
            for (auto& [id, companion] : leader.companions) companion.status = 0;
            auto& companion = leader.companions[formatText("%d_beauty", whim.between(1, 3))];
            companion.unlocked = true;
            companion.status = 1;
            Temple& temple = player.state<Temple>();
            std::vector<std::string> gods;
            for (const auto& [id, god] : temple.gods) gods.push_back(id);
            whim.shuffle(gods);
            // Shuffled ids fill the slots without a repeat; at throws if there are fewer gods than
            // slots.
            for (size_t i = 0; i < temple.god_deck.size(); ++i) temple.god_deck[i] = gods.at(i);
        });
    }

    void beginDay(const Mode& mode) {
        the<Director>().popToRoot();
        // The frame lets the return to the root take effect before its scene is cleared.
        stage_.frame();
        stage_.scene().content().removeChildren();
        Days(stage_).sleepUntil(12);
        stage_.server().withWorld([&](World& world) {
            // A copy: nothing of it counts until keep stores it, so that comes last.
            Account player = world.accounts.byUid().at(the<UserData>().getUserInfo().uid_);
            for (const char* stuff : {"coin", "stamina", "StarStamina"}) player.amountOf(stuff) = 1'000'000;
            mode.prepare(player, whim_);
            player.changedByOthers = true;
            world.accounts.keep(player);
        });
        // The client still holds yesterday's values and learns the changed ones from these
        // answers.
        for (const Request request : {Req::NewDayInfo, Req::DungeonInfo}) PassRoad::ask(stage_, request);
        stage_.settle().scene().content().removeChildren();
    }

    // Through whatever is asked on the way. A caravan may arrive or be robbed by others meanwhile: then to the next.
    void leadOut(const Mode& mode) {
        // One step a turn, chosen by what is open, until the fight's scene stands. Of looks 0 to
        // 19, every fifth goes back if it finds a setup, instead of choosing again, as the
        // opponent may be gone. At 20 it throws, which fight turns into a failure.
        for (int looks = 0; !dynamic_cast<FightScene*>(&stage_.scene()); ++looks) {
            if (looks == 20) throw Stage::NotThere("no battle begins");
            if (stage_.isOpen<TipNode>())
                stage_.tap("rightBtnNode");
            else if (stage_.isOpen<FightChooseLayer>())
                looks % 5 == 4 ? void(stage_.tap("backBtn")) : chooseTeam();
            else
                mode.setOut(stage_, whim_);
            settle(stage_);
        }
    }

    // Another team each time, as far as the mode admits it.
    void chooseTeam() {
        const FightChooseLayer& setup = *stage_.all<FightChooseLayer>().front();
        std::vector<ComHeroHead*> heads = stage_.all<ComHeroHead>();
        std::erase_if(heads, [](const ComHeroHead* head) { return !head->name.starts_with("list_"); });
        whim_.shuffle(heads);
        // A touch toggles: the first round takes out those who stand in the line-up, the second
        // puts others in.
        for (ComHeroHead* head : heads)
            if (setup.lineUp().contains(head->getUcid())) head->triggerTouch();
        const int64_t wanted = whim_.between(1, 7);
        // Slots less empty ones are the heroes placed. With 3 wanted, touches go on until three
        // stand; a hero whom the mode refuses doesn't raise the count, so the next one is tried.
        for (ComHeroHead* head : heads)
            if (Deck::slots - std::ranges::count(setup.lineUp(), "") < wanted) head->triggerTouch();
        stage_.tap("fightBtn");
    }

    static FightDirector& director() { return the<FightDirector>(); }

    End fightOut(double& seconds) {
        // Weak, so it turns null when the scene goes, and the loop can end without touching a dead
        // one.
        const Weak<Scene> battle = stage_.scene();
        // Drawn before the battle: six in ten have our side favoured, seven in ten are hurried on,
        // one in twenty is broken off.
        const bool favoursUs = whim_.chance(0.6), hurries = whim_.chance(0.7), flees = whim_.chance(0.05);
        bool fled = false;
        End end = End::left;
        BattleWatch watch;
        // A turn of open fighting is ten frames of 0.1, so one second.
        for (double played = 0; battle && &stage_.scene() == battle.get(); played += 1, seconds += 1) {
            if (played > longestBattle) return stuck("the battle doesn't end"), end;
            const FightLayer* layer = director().getFightLayer();
            // Noted while it can be seen; once the windows of the end have closed the layer may be
            // gone.
            if (layer && layer->getState() == FightState::win) end = End::won;
            if (layer && layer->getState() == FightState::fail) end = End::lost;
            // No fighting yet, or no longer: words and windows wait for a tap. After the flight
            // too, even if the battle should still count as running.
            if (!layer || !layer->getIsFightState() || fled) {
                pressOn();
                stage_.frame(0.25).frame(0.25);
                continue;
            }
            if (stage_.shows("autoBtn") && !stage_.shows("autoLight") && whim_.chance(0.3)) stage_.tap("autoBtn");
            if (flees && played > 5 && stage_.shows("pauseBtn")) {
                stage_.tap("pauseBtn").settle();
                if (stage_.shows("btnLeave")) stage_.tap("btnLeave").settle();
                fled = true;  // an expedition shows what it has yielded
                continue;
            }
            // The side that is to lose; in a hurried battle about one turn in five strikes one of
            // them with 1e8.
            const Soldiers units = favoursUs ? director().getLiveEnemyArr() : director().getLiveArmyArr();
            if (hurries && !units.empty() && whim_.chance(0.2)) whim_.pick(units)->underBuffAtk(1e8, nullptr);
            for (int frame = 0; frame < 10 && director().getFightLayer(); ++frame) {
                stage_.frame(0.1);
                // A frame can end the battle, so this is asked before the watch looks at it.
                if (!battle || &stage_.scene() != battle.get() || !director().getFightLayer()) break;
                // stuck gives nothing back, so the comma hands on end; fight stops at the recorded
                // failure and doesn't use it.
                if (const std::string fault = watch.fault(0.1); !fault.empty()) return stuck(fault), end;
            }
            if (watch.lull() > longestLull) return stuck("the battle hangs"), end;
        }
        EXPECT_THAT(stage_.takeErrors(), testing::IsEmpty());
        return end;
    }

    void stuck(const std::string& fault) {
        stage_.shot("stuck");
        // The latest request ends on top; the older text is cut to 600 characters at each step, so
        // the message stays short.
        std::string asked;
        for (const TestStage::Sent& sent : stage_.takeSent())
            asked = asked.substr(0, 600).insert(
                0, formatText("%s %s\n", Requests::methodOf(sent.request), sent.fields.dump()));
        // FAIL returns from its function without a value, which is why this is a void one of its
        // own.
        FAIL() << fault << "\n" << BattleWatch::field() << "asked last:\n" << asked;
    }

    // Past the word before a boss, and through the windows of the end.
    void pressOn() {
        // Three times in ten he takes the revival with a random blessing; a battle noted as lost
        // can then still be won, and the later state counts.
        if (stage_.isOpen<SettleFailLayer>() && stage_.shows("bonus1/icon") && whim_.chance(0.3))
            return void(stage_.tap(formatText("bonus%d/icon", whim_.between(1, 5))).tap("Btn2"));
        // One tap a call, on the first of these that shows. Where none of them does, the corner
        // gets the tap.
        for (const char* button : {"rightBtnNode", "btnConfirm", "btnSure", "Btn5", "Btn1"})
            if (stage_.shows(button)) return void(stage_.tap(button));
        stage_.tap(aside);
    }

    // Must stay above stage_: members are initialised in this order, and the stage's player is
    // drawn from it.
    Random whim_;
    TestStage stage_;
};

// Those that are asked for.
std::vector<Mode> chosenModes() {
    std::vector<Mode> chosen = modes();
    // The pattern may match any part of a name: arena fits one mode, while a bare t fits several.
    if (const char* pattern = std::getenv("MODES"))
        std::erase_if(chosen, [&](const Mode& mode) { return !std::regex_search(mode.name, std::regex(pattern)); });
    return chosen;
}

}  // namespace

TEST(RoundTrips, LeadFromEachModesScreenThroughABattleBackToIt) {
    constexpr uint64_t battlesInALife = 20;  // of each mode
    const uint64_t first = setting("BATTLE_SEED", 1), count = setting("BATTLES", 1);
    SkillCensus census;
    std::map<std::string, Tally> tallies;
    // A life spans up to 20 seeds: with BATTLES=50 from seed 1, lives begin with 1, 21 and 41 and
    // fight 20, 20 and 10 battles of each mode.
    for (uint64_t seed = first; seed < first + count && !HasFatalFailure(); seed += battlesInALife) {
        const int battles = int(std::min(battlesInALife, first + count - seed));
        Veteran veteran(seed);
        census.listen();
        for (const Mode& mode : chosenModes()) {
            // The seed is that of the life, not of the single battle, as its battles follow from
            // one another.
            SCOPED_TRACE(formatText("to replay it: BATTLES=%d BATTLE_SEED=%d, in %s", battles, seed, mode.name));
            veteran.fight(mode, battles, tallies[mode.name]);
            if (HasFatalFailure()) break;
        }
        EXPECT_THAT(veteran.complaints(), testing::IsEmpty()) << "in the life that began with " << seed;
    }
    if (count < 100) return;
    for (const auto& [mode, tally] : tallies)
        std::printf("%s: %d won, %d lost, %d left, %.0f s of play each\n", mode.c_str(), tally.won, tally.lost,
                    tally.left, tally.seconds / double(count));
    census.print();
}

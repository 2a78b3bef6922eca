// The random player roams the whole game, from its launch on an empty device. A round's seed also says as whom.
//     PLAYER_TAPS=200000 PLAYER_SEED=1 build/dev/app_tests --gtest_filter='Roaming.For*'
// With PLAYER_DOOR=smithy he always goes back to that door of the city.

#include <gmock/gmock.h>

#include <typeindex>

#include "app/Common/Prompts/JumpFunction.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Graduate.h"
#include "app/Screens/Census.h"
#include "app/Screens/Fortunes.h"
#include "app/Screens/RandomPlayer.h"
#include "app/scenes/Download/DownloadManager.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/Opening/Opening.h"
#include "app/scenes/SLG/MapHistory.h"
#include "app/scenes/UI/Dungeon/DungeonScene.h"
#include "app/scenes/UI/Login/AreaChooseLayer.h"
#include "app/scenes/UI/Login/CreatePlayerLayer.h"
#include "app/scenes/UI/Login/LogonScene.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "app/scenes/UpdateScene.h"
#include "engine/base/Format.h"
#include "engine/base/Trace.h"
#include "engine/device/Window.h"
#include "engine/scene/Input.h"
#include "engine/widgets/Control.h"
#include "rules/Calendar.h"
#include "rules/leader/LeaderEquipment.h"
#include "server/Call.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Army.h"
#include "server/families/leader/Leader.h"
#include "server/families/map/Cities.h"

namespace {

// The climber stands before a room whose first win starts a guide. The lord has a city at war, and leads no guild.
enum class Role { newcomer, veteran, veteranOfALaterEdition, climber, guildMaster, lord };
// In the order of Role, whose values index it. Its length also turns seeds into roles, so a new
// role needs its name at the same place here. Seeds 0 to 5 go through all six, and 6 starts again
// with the newcomer.
constexpr std::array roleNames{"newcomer", "veteran", "veteran of a later edition", "climber", "guild master", "lord"};
constexpr uint64_t roles = roleNames.size();
constexpr int veteransArea = 11;
constexpr int eventsRound = 28 * 24;  // hours

// Every other newcomer has the edition with accounts or another channel's, and every other climber, guild master and
// lord a later one.
AppSettings settingsOf(Role role, uint64_t seed) {
    constexpr std::array editions{"android_qx", "android_en", "ios_en",     "android_qx",
                                  "ios_pelu",   "ios_quail",  "android_hk", "android_cedar"};
    // Dividing by the number of roles gives the group of six that a seed is in, and odd groups are
    // the other ones. Seed 6 is a newcomer in group 1 and gets edition 1 / 2 = 0 of the list; seed
    // 18, in group 3, gets edition 1. Without the second halving only the odd places would be
    // used.
    const bool isOther = seed / roles % 2 == 1, isNewcomer = role == Role::newcomer;
    const bool isLater = role == Role::veteranOfALaterEdition || (isOther && !isNewcomer && role != Role::veteran);
    AppSettings settings{.featureLevel = isLater ? 4 : 1};
    if (isNewcomer && isOther) settings.defaultEdition = editions[seed / roles / 2 % editions.size()];
    return settings;
}

bool isVeteran(Role role) {
    return role != Role::newcomer && role != Role::climber;
}

// A door of the city, or a jump there, and what he rather presses behind it: the last steps of long roads. With more
// behind it, it has more weight.
struct Haunt {
    std::string_view door;
    int weight = 1;
    std::vector<std::string_view> lures{};
};

// Built once and never changed, so what anyHaunt() and hauntNamed() hand out stays valid. Each
// door that a Fortune names has to be here too, because seekFortune() looks it up in this table.
const std::vector<Haunt>& haunts() {
    static const std::vector<Haunt> all{
        {"btnFight", 3},
        {"arena", 5, {"btn", "btnBuy", "btnRank", "rightBtnNode"}},
        {"heroBtn", 4, {"btnUp", "btnPos", "btnHurry", "btnAdd", "btnStrengthen", "comBtnNode", "rightBtnNode"}},
        {"templeBtn", 2, {"btnCompose", "crafting", "rightBtnNode"}},
        {"packBtn", 3, {"btnAction", "btnRight", "btnUse", "btnCompose"}},
        {"smithy", 2, {"tab3", "btnNode1", "btnNode2", "Node_3", "rightBtnNode"}},
        {"tavern"},
        {"market"},
        {"weapon_gacha"},
        {"awardBtn", 2, {"stamina_award", "btnGet", "btnMakeUp", "rightBtnNode"}},
        {"godWeaponBtn"},
        {"gemDigBtn"},
        {"haremBtn", 1, {"btnUnlock", "btnRename", "rightBtnNode"}},
        {"cityLeaderNode", 1, {"btnTitle"}},
        {"playBtn", 3, {"weaponSwitch", "btnUse", "btnBuy", "btnMove", "btnKeep", "btnSure", "rightBtnNode"}},
        {"guild", 4, {"btnApply", "btnReview", "btnFind", "btnAct"}},
        {"worldMap", 3, {"attackBtn", "togeherBtn", "sayFIghtBtn", "findBtn", "btnAct", "rightBtnNode"}},
        {"cityWall", 2, {"tab1", "tab2", "tab3", "btnNode", "addBloodBtn", "upAddNode", "rightBtnNode"}},
        {"palace", 2, {"goToNode", "goToBtNode", "box", "icon", "Btn2"}},
        {"killGeneral", 3, {"barrier1", "barrier2", "box1", "box2", "btnGet"}},
        {"timeComeBtn"},
        {"dailyTrials", 2},
        {"expedition", 4, {"btnSend", "goToNode", "road", "btnHurry", "rightBtnNode"}},
        {"starBtn", 2},
        {"friendBtn", 2},
        {"chat"},
        {"rankings"},
        {"worship", 1, {"btnWeek", "btnBox", "btnNode", "btnSure", "rightBtnNode"}},
        {"activityBtn", 4, {"ar_gacha", "smash_egg", "flash_sale", "btnBuy", "rightBtnNode"}},
        {"luckyWheel"},
        {"luckyGrid"},
        {"snatch", 2},
        {"zhaoCaiBtn"},
        {"timeGachaBtn"},
        {"messageComeBtn", 1, {"btnCompose", "rightBtnNode"}},
        {"card_craft2", 1, {"icon", "btnCompose", "rightBtnNode"}},
        {"happyBtn"},
        {"backAwardBtn"},
        {"wuShengBtn"},
        {"emailBtn"},
        {"recordBtn"},
        {"vipGiftBtn"},
        {"chargeRBtn"},
        {"fristChargeBtn"},
        {"willopenBtn"},
        {"btnStamina"},
        {"btnGold"}};
    return all;
}

const Haunt& anyHaunt(Random& dice) {
    // Draws from 1 to the sum of the weights, then takes off one weight after another until
    // nothing is left. With btnFight at 3 and arena at 5, the draws 1 to 3 end at the first and 4
    // to 8 at the second. As the draw can't exceed the sum, an entry is always found.
    int weights = 0;
    for (const Haunt& one : haunts()) weights += one.weight;
    int64_t left = dice.between(1, weights);
    return *std::ranges::find_if(haunts(), [&](const Haunt& one) { return (left -= one.weight) <= 0; });
}

// Expects a door that is in the table, from PLAYER_DOOR as well; the result is never null.
const Haunt* hauntNamed(std::string_view door) {
    return &*std::ranges::find(haunts(), door, &Haunt::door);
}

TestAccount climber(Random& dice) {
    const std::string room = dice.pick(std::array{"2_5", "2_6", "2_9", "2_10", "3_1", "3_7", "5_4", "6_9", "10_1"});
    TestAccount player = account().room(room).gold(dice.pick(std::array{0, 900'000})).coin(dice.between(0, 5000));
    if (dice.chance(0.5)) player.lv(39);
    // The level is drawn here and kept by value, so the closure needs no dice when it runs. Two
    // draws in three give 60, the third 15.
    return player.with([level = dice.pick(std::array{15, 60, 60})](Account& made) {
        for (auto& [cid, hero] : made.state<Army>().heroes) hero.lv = level;
        made.state<Campaign>().deck = {{"pos_6", "21_card"}, {"pos_5", "20_card"}, {"pos_4", "leader"}};
    });
}

// The full account can't pay for the dearest steps, and lacks what only patience gives.
void enrich(Account& player, const Content& content) {
    player.amountOf("gold") += 50'000'000;
    for (auto& [id, count] : player.stuff) count += 300;
    // The id of the hero makes the name of the patch: 21_card gets 500 more of 21_card_patch. The
    // list below goes by fixed names, whether he owns those cards and weapons or not.
    for (const auto& [cid, hero] : player.state<Army>().heroes) player.stuff[cid + "_patch"] += 500;
    for (const char* missing : {"11_card", "16_card", "13_weapon", "23_weapon", "24_weapon"})
        player.stuff[std::string(missing) + "_patch"] += 500;
    for (const char* fights : {"pvp_fights", "war_fights", "chaos_fights"}) player.today[fights] = 5;
    for (auto& [id, piece] : player.state<Leader>().pieces)
        if (content.table("lweaponidconfig")[piece.lwid]["stage"] == 5) piece.star = LeaderEquipment::stonesReturnFrom;
}

// Nobody offers him a higher VIP level.
void spendAll(Account& player, const Content& content) {
    player.vipLv = int(content.table("vipconfig").size()) - 1;
    player.amountOf("coin") = 0;
}

std::string classNamed(const char* type) {
    // Cuts off the namespaces, so a::B becomes B. Without a colon rfind() gives npos, and npos + 1
    // wraps round to 0, which keeps the whole name.
    const std::string name = readableName(type);
    return name.substr(name.rfind(':') + 1);
}

std::string classOf(const Node& node) {
    return classNamed(typeid(node).name());
}

// Home is the city with nothing open, or in the tutorial whatever place a pointer shows him.
class WholeGame final : public Playground {
public:
    // The order matters: the clock is moved, the handlers are wrapped and the character is drawn
    // before the launch, because the first login turns character_ into the account, in begin().
    // All but the newcomer are then led through the login at once; he stays where the launch has
    // put him.
    WholeGame(Role role, uint64_t seed, Census& census)
        : stage_({.stage = {.seed = seed}, .settings = settingsOf(role, seed)}),
          role_(role),
          dice_(seed),
          census_(census) {
        name = formatText("PLAYER_SEED=%d", seed);
        longestVisit = 300;
        stage_.clock().start += double(dice_.between(0, eventsRound) * Calendar::hour);
        countRequests();
        if (role == Role::climber) character_ = climber(dice_);
        // Of all who aren't newcomers, 0.7 * 0.7 = 49 in a hundred are enriched and 0.7 * 0.3 = 21
        // have spent everything; the rest stay as they are. Roles without a character of their own
        // get a plain account() to change.
        if (role != Role::newcomer && dice_.chance(0.7))
            character_ = character_.value_or(account()).with(dice_.chance(0.7) ? enrich : spendAll);
        stage_.launch();
        if (isVeteran(role)) stage_.pickArea(veteransArea);
        if (role != Role::newcomer) comeBack();
    }

    LoginStage& stage() override { return stage_; }

    // Asks for a game at rest: logged in, with no request under way and no lock on the input. The
    // tutorial's ring comes before the city, because isFreeInTheCity() says no while the pointer
    // shows. Each arrival in the city also runs checkCity(), so that merely asking can fail the
    // test.
    bool atHome() override {
        if (!the<Session>().HASLOGIN || stage_.waitsForServer() || stage_.scene().inputLock.held()) return false;
        if (NewbieDialog::inTutorial() && stage_.shows("guidePointer/guideRing")) return true;
        if (!isFreeInTheCity() || stage_.isOpen<CLayerBase>()) return false;
        checkCity();
        return true;
    }

    // Later lines overrule earlier ones: first any haunt or none, then the favourite of his role,
    // and last a door with a fortune behind it. PLAYER_DOOR takes the place of that last draw. A
    // newcomer leaves before it, so neither the variable nor a fortune reaches him.
    void beginVisit() override {
        haunt_ = dice_.chance(0.7) ? &anyHaunt(dice_) : nullptr;
        if (role_ == Role::climber && dice_.chance(0.2)) haunt_ = hauntNamed(dice_.chance(0.5) ? "palace" : "starBtn");
        if (role_ == Role::guildMaster && dice_.chance(0.6)) haunt_ = hauntNamed("guild");
        if (role_ == Role::lord && dice_.chance(0.6)) haunt_ = hauntNamed(dice_.chance(0.6) ? "worldMap" : "cityWall");
        if (role_ == Role::newcomer) return;
        if (const std::string door = fromEnvironment("PLAYER_DOOR"); !door.empty()) return seekFortune(door);
        if (dice_.chance(0.3)) seekFortune(dice_.pick(fortunes()).door);
    }

    // For a whole visit he goes back to one door of the city, wherever its map has been dragged.
    void setOut() override {
        if (stage_.waitsForServer()) return;
        if (dice_.chance(0.002)) putTheGameAside();
        if (dice_.chance(0.002)) stage_.server().dropChats();
        if (dice_.chance(0.005)) the<Input>().backKey();
        if (dice_.chance(0.002))
            the<Director>().setVisibleSize({designSize.width, dice_.pick(std::array{667.f, 750.f, 1000.f})});
        // Once in five times he stays where he is even in the free city. From an open screen or in
        // the tutorial he doesn't set out at all, so that what he has begun behind the door can go
        // on.
        if (!haunt_ || !isFreeInTheCity() || NewbieDialog::inTutorial() || dice_.chance(0.2)) return;
        const City& city = *ComFunc::getCity();
        // A door is looked for among the city's buttons, with the chat apart, and then as any node
        // of that name. One that is found but hidden is left alone; one that isn't found goes by
        // its name to jumpFunction().
        Control* door = haunt_->door == "chat" ? city.chatButton() : city.button(haunt_->door);
        if (!door) door = dynamic_cast<Control*>(stage_.find(haunt_->door));
        if (door && !door->shown()) return;
        door ? door->triggerTouch() : ComFunc::jumpFunction(haunt_->door);
        stage_.frame(0.05).frame(0.25);
    }

    // Whatever leads into a battle, too.
    bool lures(const Target& target) override {
        const auto isCalled = [&](std::string_view way) { return target.isCalled(way); };
        if (std::ranges::any_of(std::array{"btnFight", "btnFIght", "fightBtn", "btnStart", "btnNext", "door"},
                                isCalled))
            return true;
        if (haunt_ && std::ranges::any_of(haunt_->lures, isCalled)) return true;
        if (!the<Session>().HASLOGIN) return false;
        if (!dynamic_cast<const DungeonScene*>(&stage_.scene())) return false;
        const DungeonData& campaign = the<DungeonData>();
        const std::string won = campaign.getMaxRoomId();
        // Before the first win the id is empty and the lure is room1_1; later it is the room that
        // follows the one given by getMaxRoomId().
        return target.isCalled("room" + (won.empty() ? "1_1" : campaign.getNextRoom(won)));
    }

    // A newcomer may look around in the start scene before he is helped back.
    bool isOut() override {
        if (!isAtTheStart()) return false;
        // Each question in the start scene takes one off. Drawn as 3, the count goes to 2, 1 and
        // 0, and the third question finds him out. When nothing is drawn, 0 drops to -1 and he is
        // out at once. comeBack() sets it to 0 for the next time.
        if (role_ == Role::newcomer && lingers_ == 0 && dice_.chance(0.7)) lingers_ = dice_.between(1, 150);
        return --lingers_ <= 0;
    }

    void comeBack() override {
        lingers_ = 0;
        stage_.waitUntil([&] { return !dynamic_cast<UpdateScene*>(&stage_.scene()); });
        if (isAtTheStart())
            for (AreaChooseLayer* choice : stage_.all<AreaChooseLayer>()) choice->deleteMe();
        try {
            // The condition does the work as well: whenever it is asked, it answers an alert, sees
            // to a download and taps the first way in that is shown and has something inside. It
            // holds as soon as the start is left, and LogonScene with an open CreatePlayerLayer
            // counts as that.
            playOpeningUntil(stage_, [&] {
                stage_.host().pressAlertButton(0);
                if (stage_.isOpen<DownloadManager>()) letItDownload();
                constexpr std::array ways{"leftBtnNode", "closeBtnNode", "guestBtn", "loginBtn", "accountBar"};
                const auto way = std::ranges::find_if(ways, [&](const char* holder) {
                    return stage_.shows(holder) && !stage_.get(holder).children().empty();
                });
                if (isAtTheStart() && way != ways.end()) stage_.tap(*way);
                return !isAtTheStart();
            });
        } catch (const Stage::NotThere& lost) {
            stage_.shot("lost-" + name);
            ADD_FAILURE() << lost.what();
        }
    }

    void look() override {
        const std::vector<Target> targets = targetsOn(stage_.scene());
        const Node* front = targets.empty() ? nullptr : dynamic_cast<CLayerBase*>(targets.back().node);
        if (!front) front = &stage_.scene();
        if (front != front_.get()) {
            for (const Node* screen : stage_.all<CLayerBase>()) ++census_.screens[classOf(*screen)];
            // The name that typeid gives lasts as long as the program, so the server's thread can
            // still read it when the screen itself is gone.
            frontKind_ = typeid(*front).name();
            logInfo("he sees " + classOf(*front));
            if (dice_.chance(0.1)) readTexts();
        }
        front_ = *front;
        countBattle();
        if (dice_.chance(0.001)) stage_.shot();
    }

private:
    // That takes real time.
    void letItDownload() {
        for (const char* button : {"btnSure", "btnRetry"})
            if (stage_.shows(button)) stage_.tap(button);
        // A retry button ends the wait too; the next call from comeBack() then presses it.
        stage_.waitUntil([&] { return !stage_.isOpen<DownloadManager>() || stage_.shows("btnRetry"); }, 60);
    }

    void seekFortune(std::string_view door) {
        haunt_ = hauntNamed(door);
        // Several fortunes may lie behind one door, and one of them is drawn. Where there is none,
        // a fortune drawn earlier stays pending.
        std::vector<const Fortune*> behind;
        for (const Fortune& one : fortunes())
            if (one.door == door) behind.push_back(&one);
        if (!behind.empty()) fortune_ = dice_.pick(behind);
    }

    bool isAtTheStart() {
        Scene* scene = &stage_.scene();
        return dynamic_cast<UpdateScene*>(scene) ||
               (dynamic_cast<LogonScene*>(scene) && !stage_.isOpen<CreatePlayerLayer>());
    }

    bool isFreeInTheCity() {
        if (!stage_.inMainScene() || stage_.scene().inputLock.held()) return false;
        const auto isLeadersPanel = [](const Target& one) { return one.isCalled("cityLeaderNode"); };
        return std::ranges::any_of(targetsOn(stage_.scene()), isLeadersPanel) && !stage_.shows("guidePointer");
    }

    // For minutes or for days, or until it soon strikes twelve or five. He may also just leave it lying there.
    void putTheGameAside() {
        const int64_t now = int64_t(stage_.clock().now()), today = Calendar::dayOf(now);
        const int64_t midnight = Calendar::startOf(today + 1), five = Calendar::startOf(Calendar::dayOf(now, 5) + 1, 5);
        const int64_t soon = dice_.between(1, 60);
        // Four of the eight entries end `soon` before twelve or five, so that the hour strikes
        // while he plays. With midnight 30 away and `soon` at 60 the difference is -30, which the
        // max() below turns into no pause.
        const int64_t pause = dice_.chance(0.05)
                                  ? 8 * Calendar::day  // until he is missed
                                  : dice_.pick(std::array{int64_t{200}, 30 * Calendar::minute, 5 * Calendar::hour,
                                                          26 * Calendar::hour, midnight - now - soon,
                                                          midnight - now - soon, five - now - soon, five - now - soon});
        const bool hides = dice_.chance(0.5);
        if (hides) the<Window>().enteredBackground();
        // Moved between the two window events, so that the whole pause has passed by the time the
        // game comes to the front.
        stage_.clock().played += double(std::max<int64_t>(pause, 0));
        if (hides) the<Window>().enteredForeground();
        stage_.frame();
    }

    void readTexts() {
        for (const std::string& blemish : stage_.blemishes())
            if (blemish.starts_with("a bare key") || blemish.starts_with("no picture"))
                ADD_FAILURE() << classNamed(frontKind_) << " shows " << blemish;
    }

    void countRequests() {
        for (const auto& [request, first] : allRoutes().handlers)
            stage_.server().serve(request, [this, request](Call& call) {
                const std::string method{Requests::methodOf(request)};
                // A fortune waits until the caller's account is in the world. It strikes before
                // the handlers, so that they already meet what it has changed.
                const Fortune* fortune =
                    call.world.accounts.byUid().contains(call.account.uid) ? fortune_.load() : nullptr;
                try {
                    if (fortune) fortune->befall(call);
                    // One request can have several rows in the map, and this one function runs
                    // them all in turn.
                    for (auto [row, end] = allRoutes().handlers.equal_range(request); row != end; ++row)
                        row->second(call);
                } catch (const Refusal& refusal) {
                    ++census_.refusals[method + " over " + classNamed(frontKind_) + ": " + refusal.message];
                    throw;
                }
                // Reached only when nothing has been thrown: after a refusal the fortune stays for
                // the next request.
                if (fortune) fortune_ = nullptr;
                ++census_.requests[method];
                if (request == Req::KREQLOGIN) begin(call);
            });
    }

    // What the first login makes of him.
    void begin(Call& call) {
        // Later logins leave the account as he has played it.
        if (std::exchange(hasBegun_, true)) return;
        if (character_) {
            if (!call.account.hasLeader()) graduate(call.account, call.content());
            character_->applyTo(call.account, call.content());
        }
        if (role_ != Role::lord) return;
        settle(call, int(dice_.between(1, 4)));
        Realm::City& city = ownCity(call);
        city.shieldEnd = 0;
        city.hp = MapRules::wholeWall / 2;
        city.hitAt = call.now;
        gatherMates(call, city);
    }

    void countBattle() {
        const auto* scene = dynamic_cast<NetScene*>(&stage_.scene());
        if (!scene || !scene->bFightScene) return;
        for (const FightLayer* battle : stage_.all<FightLayer>()) {
            const FightState state = battle->getState();
            // exchange() stores the new state in any case, but only a change into win or fail goes
            // on to the count. A victory that is seen in ten looks is counted once.
            if (std::exchange(fightState_, state) == state || (state != FightState::win && state != FightState::fail))
                continue;
            ++census_.waves[formatText("%s/type%d/%s", classOf(*battle), int(the<DungeonData>().getDungeonType()),
                                       state == FightState::win ? "won" : "lost")];
        }
    }

    // A city grows with its player: more heroes walk there, and more doors open. What is left behind shows as ever more
    // of the same in one place.
    void checkCity() {
        constexpr int mostAlike = 60;  // a figure has some thirty bones
        EXPECT_EQ(the<Director>().timeScale, 1);
        std::map<std::pair<const Node*, std::type_index>, int> alike;
        // Grouped by parent and exact type: 61 nodes of one type under one parent fail, while 40
        // under each of two parents pass.
        for (const Node* node : stage_.all<Node>()) ++alike[{node->parent(), typeid(*node)}];
        for (const auto& [kind, count] : alike)
            EXPECT_LE(count, mostAlike) << classNamed(kind.second.name()) << " is left behind in the city";
    }

    NewcomerStage stage_;
    const Role role_;
    Random dice_;
    Census& census_;
    std::optional<TestAccount> character_;
    bool hasBegun_ = false;
    const Haunt* haunt_ = nullptr;
    std::atomic<const Fortune*> fortune_ = nullptr;  // befalls him with his next request
    int64_t lingers_ = 0;                            // taps
    std::atomic<const char*> frontKind_ = "";        // the server's thread tells of it
    Weak<const Node> front_;
    FightState fightState_ = FightState::start;
};

// A newcomer is handed to the pupil at some time, who finishes what is left of the tutorial.
void roam(uint64_t seed, int64_t taps, Census& census) {
    SCOPED_TRACE(formatText("PLAYER_SEED=%d", seed));
    const Role role = Role(seed % roles);
    // Declared before the player, so that at the end he goes first and puts the log sink back
    // while the stage still exists.
    WholeGame game{role, seed, census};
    RandomPlayer player{game, seed};
    if (role == Role::newcomer) {
        // For 4000 taps the draw lies between 80 and 8000, so in about every other round he uses
        // up all of them before the pupil takes over.
        player.play(std::min(taps, Random(seed).between(taps / 50, 2 * taps)));
        if (testing::Test::HasFailure()) return;
        ++census.steps[formatText("%02d", NewbieDialog::getServerStep())];
        Pupil{game.stage()}.followUntil([] { return !NewbieDialog::inTutorial(); }, 1200);
    }
    // A battle may have carried him past the goal; the rest is then below zero, and play() makes
    // no visit.
    player.play(taps - player.taps());
    census.taps[roleNames[size_t(role)]] += player.taps();
}

}  // namespace

using RoamingAs = testing::TestWithParam<uint64_t>;

TEST_P(RoamingAs, AShortRoundFindsNothing) {
    Census census;
    roam(GetParam(), 300, census);
}
// Seeds 1 to 6, as the end of the range is left out: 1 to 5 give the later roles, and 6 gives the
// newcomer.
INSTANTIATE_TEST_SUITE_P(EachRole, RoamingAs, testing::Range(uint64_t{1}, 1 + roles));

// Round after round, with one seed after the other. A round that fails is replayed by its seed with PLAYER_TAPS=1.
TEST(Roaming, ForAsLongAsHeIsTold) {
    constexpr int64_t tapsInARound = 4000;
    const std::string taps = fromEnvironment("PLAYER_TAPS"), firstSeed = fromEnvironment("PLAYER_SEED");
    if (taps.empty()) GTEST_SKIP() << "PLAYER_TAPS is not set";
    Census census;
    // Only finished rounds add their taps, so PLAYER_TAPS=1 still plays a whole round of 4000, and
    // 200000 takes about fifty.
    for (uint64_t seed = firstSeed.empty() ? 1 : std::stoull(firstSeed); census.allTaps() < std::stoll(taps); ++seed) {
        std::cout << "PLAYER_SEED=" << seed << ", after " << census.allTaps() << " taps" << std::endl;  // for a crash
        roam(seed, tapsInARound, census);
        if (HasFailure()) break;
    }
    census.print();
}

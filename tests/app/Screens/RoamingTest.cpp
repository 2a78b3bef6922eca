// The random player roams the whole game, from its launch on an empty device. A round's seed also says as whom.
//     PLAYER_TAPS=200000 PLAYER_SEED=1 build/dev/app_tests --gtest_filter='Roaming.For*'

#include <gmock/gmock.h>

#include "app/Data/Campaign/DungeonData.h"
#include "app/Graduate.h"
#include "app/Screens/RandomPlayer.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/Opening/Opening.h"
#include "app/scenes/UI/Login/CreatePlayerLayer.h"
#include "app/scenes/UI/Login/LogonScene.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "app/scenes/UpdateScene.h"
#include "engine/base/Format.h"
#include "engine/base/Trace.h"
#include "engine/device/Window.h"
#include "engine/widgets/Control.h"
#include "server/Call.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Army.h"

namespace {

// The climber stands before a room whose first win starts a guide.
enum class Role { newcomer, veteran, veteranOfALaterEdition, climber };
constexpr uint64_t roles = 4;
constexpr int veteransArea = 11;

// The city's doors with most behind them stand here more than once.
constexpr std::array haunts{"btnFight", "btnFight",     "arena",     "arena",    "arena",          "arena",
                            "arena",    "heroBtn",      "heroBtn",   "heroBtn",  "templeBtn",      "templeBtn",
                            "packBtn",  "packBtn",      "smithy",    "tavern",   "market",         "armoury",
                            "awardBtn", "godWeaponBtn", "gemDigBtn", "haremBtn", "cityLeaderNode", "playBtn"};

TestAccount climber(Random& dice) {
    const std::string room = dice.pick(std::array{"2_5", "2_6", "2_9", "2_10", "3_1", "3_7", "5_4", "6_9", "10_1"});
    TestAccount player = account().room(room).gold(dice.pick(std::array{0, 900'000})).coin(dice.between(0, 5000));
    if (dice.chance(0.5)) player.lv(39);
    return player.with([level = dice.pick(std::array{15, 60, 60})](Account& made) {
        for (auto& [cid, hero] : made.state<Army>().heroes) hero.lv = level;
        made.state<Campaign>().deck = {{"pos_6", "21_card"}, {"pos_5", "20_card"}, {"pos_4", "leader"}};
    });
}

// The full account can't pay for the dearest steps.
void enrich(Account& player) {
    player.amountOf("gold") += 50'000'000;
    for (auto& [id, count] : player.stuff) count += 300;
    for (const auto& [cid, hero] : player.state<Army>().heroes) player.stuff[cid + "_patch"] += 500;
}

std::string classOf(const Node& node) {
    const std::string name = readableName(typeid(node).name());
    return name.substr(name.rfind(':') + 1);
}

// The ground that he has covered.
struct Census {
    using Counts = std::map<std::string, int64_t>;

    Counts requests;  // that the server has granted
    Counts screens, waves;
    Counts steps;  // of the tutorial, where the pupil took over
    int64_t taps = 0;

    void print() const {
        Counts missed;
        for (const auto& [request, handler] : allRoutes().handlers)
            if (const std::string method{Requests::methodOf(request)}; !requests.contains(method)) missed[method] = 0;
        for (const auto& [title, counts] : {std::pair{"requests granted", requests},
                                            {"requests never granted", missed},
                                            {"screens seen", screens},
                                            {"ends of waves", waves},
                                            {"steps reached alone", steps}}) {
            std::cout << counts.size() << ' ' << title << ':';
            for (const auto& [name, count] : counts) std::cout << ' ' << name << '=' << count;
            std::cout << "\n\n";
        }
        std::cout << taps << " taps\n";
    }
};

// Home is the city with nothing open, or in the tutorial whatever place a pointer shows him.
class WholeGame final : public Playground {
public:
    WholeGame(Role role, uint64_t seed, Census& census)
        : stage_({.stage = {.seed = seed}, .settings = {.featureLevel = role == Role::veteranOfALaterEdition ? 4 : 1}}),
          dice_(seed),
          census_(census) {
        name = formatText("PLAYER_SEED=%d", seed);
        waysOut.insert({"closeNode", "closeBtn", "btnClose", "btnBack", "backBtn", "backBtnNode", "btnLeave", "btnSure",
                        "surBtnNode", "btnConfirm", "Btn5"});
        longestVisit = 300;
        countRequests();
        if (role == Role::climber) character_ = climber(dice_);
        if (role != Role::newcomer && dice_.chance(0.5)) character_ = character_.value_or(account()).with(enrich);
        stage_.launch();
        if (role == Role::veteran || role == Role::veteranOfALaterEdition) stage_.pickArea(veteransArea);
        comeBack();
    }

    LoginStage& stage() override { return stage_; }

    bool atHome() override {
        if (!the<Session>().HASLOGIN || stage_.waitsForServer() || stage_.scene().inputLock.held()) return false;
        if (NewbieDialog::inTutorial() && stage_.shows("guidePointer/guideRing")) return true;
        if (!isFreeInTheCity() || stage_.isOpen<CLayerBase>()) return false;
        checkCity();
        return true;
    }

    void beginVisit() override { haunt_ = dice_.chance(0.7) ? dice_.pick(haunts) : ""; }

    // For a whole visit he goes back to one door of the city, wherever its map has been dragged.
    void setOut() override {
        if (stage_.waitsForServer()) return;
        if (dice_.chance(0.002)) putTheGameAside();
        if (dice_.chance(0.002))
            the<Director>().setVisibleSize({designSize.width, dice_.pick(std::array{667.f, 750.f, 1000.f})});
        if (haunt_.empty() || !isFreeInTheCity() || NewbieDialog::inTutorial() || dice_.chance(0.2)) return;
        Control* door = ComFunc::getCity()->button(haunt_);
        if (!door) door = dynamic_cast<Control*>(stage_.find(haunt_));
        if (!door) return;
        door->triggerTouch();
        stage_.frame(0.05).frame(0.25);
    }

    // Whatever leads into a battle, and the last steps of some long roads.
    bool lures(const Target& target) override {
        const auto isCalled = [&](const char* way) { return target.isCalled(way); };
        if (std::ranges::any_of(std::array{"btnFight", "btnFIght", "fightBtn", "btnStart", "btnNext", "door"},
                                isCalled))
            return true;
        if (haunt_ == "arena") return isCalled("btn") || isCalled("btnBuy") || isCalled("rightBtnNode");
        if (haunt_ == "heroBtn") return isCalled("btnUp");
        if (haunt_ == "playBtn") return isCalled("weaponSwitch");
        if (!the<Session>().HASLOGIN) return false;
        const DungeonData& campaign = the<DungeonData>();
        const std::string won = campaign.getMaxRoomId();
        return target.isCalled("room" + (won.empty() ? "1_1" : campaign.getNextRoom(won)));
    }

    bool isOut() override {
        Scene* scene = &stage_.scene();
        return dynamic_cast<UpdateScene*>(scene) ||
               (dynamic_cast<LogonScene*>(scene) && !stage_.isOpen<CreatePlayerLayer>());
    }

    void comeBack() override {
        stage_.waitUntil([&] { return !dynamic_cast<UpdateScene*>(&stage_.scene()); });
        playOpeningUntil(stage_, [&] {
            if (!std::exchange(stage_.host().alerts, {}).empty()) stage_.host().pressAlertButton(0);
            return !isOut();
        });
    }

    void look() override {
        const std::vector<Target> targets = targetsOn(stage_.scene());
        const Node* front = targets.empty() ? nullptr : dynamic_cast<CLayerBase*>(targets.back().node);
        if (!front) front = &stage_.scene();
        if (front != front_.get()) {
            ++census_.screens[classOf(*front)];
            logInfo("he sees " + classOf(*front));
        }
        front_ = *front;
        countBattle();
        if (dice_.chance(0.001)) stage_.shot();
    }

private:
    bool isFreeInTheCity() {
        if (!stage_.inMainScene() || stage_.scene().inputLock.held()) return false;
        const auto isLeadersPanel = [](const Target& one) { return one.isCalled("cityLeaderNode"); };
        return std::ranges::any_of(targetsOn(stage_.scene()), isLeadersPanel) && !stage_.shows("guidePointer");
    }

    // For minutes or for days.
    void putTheGameAside() {
        the<Window>().enteredBackground();
        stage_.clock().played += dice_.pick(std::array{200, 1800, 5 * 3600, 26 * 3600});
        the<Window>().enteredForeground();
        stage_.frame();
    }

    void countRequests() {
        for (const auto& [request, first] : allRoutes().handlers)
            stage_.server().serve(request, [this, request](Call& call) {
                for (auto [row, end] = allRoutes().handlers.equal_range(request); row != end; ++row) row->second(call);
                ++census_.requests[std::string(Requests::methodOf(request))];
                if (request != Req::KREQLOGIN || !character_) return;
                if (!call.account.hasLeader()) graduate(call.account, call.content());
                std::exchange(character_, {})->applyTo(call.account, call.content());
            });
    }

    void countBattle() {
        const auto* scene = dynamic_cast<NetScene*>(&stage_.scene());
        if (!scene || !scene->bFightScene) return;
        for (const FightLayer* battle : stage_.all<FightLayer>()) {
            const FightState state = battle->getState();
            if (std::exchange(fightState_, state) == state || (state != FightState::win && state != FightState::fail))
                continue;
            ++census_.waves[formatText("%s/type%d/%s", classOf(*battle), int(the<DungeonData>().getDungeonType()),
                                       state == FightState::win ? "won" : "lost")];
        }
    }

    // Its buttons, walkers and toasts come and go, but nothing piles up in it.
    void checkCity() {
        constexpr size_t leeway = 400;
        EXPECT_EQ(the<Director>().timeScale, 1);
        const size_t nodes = stage_.all<Node>().size();
        fewestNodes_ = std::min(fewestNodes_, nodes);
        EXPECT_LE(nodes, fewestNodes_ + leeway) << "things are left behind in the city";
    }

    NewcomerStage stage_;
    Random dice_;
    Census& census_;
    std::optional<TestAccount> character_;  // what his first login makes of him
    std::string haunt_;
    Weak<const Node> front_;
    FightState fightState_ = FightState::start;
    size_t fewestNodes_ = SIZE_MAX / 2;
};

// A newcomer is handed to the pupil at some time, who finishes what is left of the tutorial.
void roam(uint64_t seed, int64_t taps, Census& census) {
    SCOPED_TRACE(formatText("PLAYER_SEED=%d", seed));
    const Role role = Role(seed % roles);
    WholeGame game{role, seed, census};
    RandomPlayer player{game, seed};
    if (role == Role::newcomer) {
        player.play(std::min(taps, Random(seed).between(taps / 50, 2 * taps)));
        if (testing::Test::HasFailure()) return;
        ++census.steps[formatText("%02d", NewbieDialog::getServerStep())];
        Pupil{game.stage()}.followUntil([] { return !NewbieDialog::inTutorial(); }, 1200);
    }
    player.play(taps - player.taps());
    census.taps += player.taps();
}

}  // namespace

using RoamingAs = testing::TestWithParam<uint64_t>;

TEST_P(RoamingAs, AShortRoundFindsNothing) {
    Census census;
    roam(GetParam(), 300, census);
}
INSTANTIATE_TEST_SUITE_P(EachRole, RoamingAs, testing::Range(uint64_t{1}, 1 + roles));

// Round after round, with one seed after the other. A round that fails is replayed by its seed with PLAYER_TAPS=1.
TEST(Roaming, ForAsLongAsHeIsTold) {
    constexpr int64_t tapsInARound = 4000;
    const std::string taps = fromEnvironment("PLAYER_TAPS"), firstSeed = fromEnvironment("PLAYER_SEED");
    if (taps.empty()) GTEST_SKIP() << "PLAYER_TAPS is not set";
    Census census;
    for (uint64_t seed = firstSeed.empty() ? 1 : std::stoull(firstSeed); census.taps < std::stoll(taps); ++seed) {
        std::cout << "PLAYER_SEED=" << seed << ", after " << census.taps << " taps" << std::endl;  // for a crash
        roam(seed, tapsInARound, census);
        if (HasFailure()) break;
    }
    census.print();
}

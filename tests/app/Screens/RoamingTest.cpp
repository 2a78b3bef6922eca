// The random player roams the whole game, from its launch on an empty device. A round's seed also says as whom.
//     PLAYER_TAPS=200000 PLAYER_SEED=1 build/dev/app_tests --gtest_filter='Roaming.For*'

#include <gmock/gmock.h>

#include "app/Data/Campaign/DungeonData.h"
#include "app/Screens/RandomPlayer.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/Opening/Opening.h"
#include "app/scenes/UI/Login/CreatePlayerLayer.h"
#include "app/scenes/UI/Login/LogonScene.h"
#include "app/scenes/UpdateScene.h"
#include "engine/base/Format.h"
#include "engine/base/Trace.h"
#include "engine/device/Window.h"
#include "server/Routes.h"

namespace {

enum class Role { newcomer, veteran, veteranOfALaterEdition };
constexpr uint64_t roles = 3;
constexpr int veteransArea = 11;

std::string classOf(const Node& node) {
    const std::string name = readableName(typeid(node).name());
    return name.substr(name.rfind(':') + 1);
}

// The ground that he has covered.
struct Census {
    using Counts = std::map<std::string, int64_t>;

    Counts requests;  // that the server has granted
    Counts screens, battles;
    int64_t taps = 0;

    void print() const {
        Counts missed;
        for (const auto& [request, handler] : allRoutes().handlers)
            if (const std::string method{Requests::methodOf(request)}; !requests.contains(method)) missed[method] = 0;
        for (const auto& [title, counts] : {std::pair{"requests granted", requests},
                                            {"requests never granted", missed},
                                            {"screens seen", screens},
                                            {"ends of battles", battles}}) {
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
        longestVisit = 400;
        countRequests();
        stage_.launch();
        if (role != Role::newcomer) stage_.pickArea(veteransArea);
        comeBack();
    }

    LoginStage& stage() override { return stage_; }

    bool atHome() override {
        if (!the<Session>().HASLOGIN || stage_.waitsForServer() || stage_.scene().inputLock.held()) return false;
        if (NewbieDialog::inTutorial() && stage_.shows("guideRing")) return true;
        if (!stage_.inMainScene() || stage_.isOpen<CLayerBase>() || stage_.shows("guidePointer")) return false;
        const std::vector<Target> targets = targetsOn(stage_.scene());
        if (std::ranges::none_of(targets, [](const Target& one) { return one.isCalled("cityLeaderNode"); }))
            return false;
        checkCity();
        return true;
    }

    // Now and then he puts the game aside, for minutes or for days.
    void setOut() override {
        if (!dice_.chance(0.002) || stage_.waitsForServer()) return;
        the<Window>().enteredBackground();
        stage_.clock().played += dice_.pick(std::array{200, 1800, 5 * 3600, 26 * 3600});
        the<Window>().enteredForeground();
        stage_.frame();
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
        if (front != front_.get()) ++census_.screens[classOf(*front)];
        front_ = *front;
        countBattle();
        if (dice_.chance(0.001)) stage_.shot();
    }

private:
    void countRequests() {
        for (const auto& [request, first] : allRoutes().handlers)
            stage_.server().serve(request, [&granted = census_.requests, request](Call& call) {
                for (auto [row, end] = allRoutes().handlers.equal_range(request); row != end; ++row) row->second(call);
                ++granted[std::string(Requests::methodOf(request))];
            });
    }

    void countBattle() {
        const auto* scene = dynamic_cast<NetScene*>(&stage_.scene());
        if (!scene || !scene->bFightScene) return;
        for (const FightLayer* battle : stage_.all<FightLayer>()) {
            const FightState state = battle->getState();
            if (std::exchange(fightState_, state) == state || (state != FightState::win && state != FightState::fail))
                continue;
            ++census_.battles[formatText("%s/%d/%s", classOf(*battle), int(the<DungeonData>().getDungeonType()),
                                         state == FightState::win ? "wave won" : "lost")];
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
        player.play(Random(seed).between(taps / 50, taps));
        if (testing::Test::HasFailure()) return;
        ++census.battles[formatText("newcomer at step %02d", NewbieDialog::getServerStep())];
        Pupil{game.stage()}.followUntil([] { return !NewbieDialog::inTutorial(); }, 1200);
    }
    player.play(taps - player.taps());
    census.taps += player.taps();
}

}  // namespace

TEST(Roaming, AsANewcomer) {
    Census census;
    roam(3, 300, census);
}

TEST(Roaming, AsAVeteran) {
    Census census;
    roam(1, 500, census);
}

TEST(Roaming, AsAVeteranOfALaterEdition) {
    Census census;
    roam(2, 500, census);
}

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

#include <gmock/gmock.h>

#include "app/Screens/HomeStage.h"
#include "app/Screens/ScreenTable.h"
#include "engine/base/Format.h"
#include "engine/widgets/Control.h"

namespace {

// Plays the table's screens without sense or patience, on a line that spoils a tenth of all requests. Nothing may
// throw, darkening never adds up, and whatever he has opened, there is a way home.
class RandomPlayer {
public:
    explicit RandomPlayer(uint64_t seed) : stage_({.seed = seed}), dice_(seed) {
        stage_.server().failShare(0.1, seed,
                                  {Fault::refuse(1), Fault::refuse(5), Fault::refuse(7), Fault::refuse(11),
                                   Fault::refuse(15), Fault::late(0.4), Fault::late(3), Fault::lostRequest(),
                                   Fault::lostReply(), Fault::rubbish(), Fault::httpStatus(500)});
        for (const ScreenRow& row : rows_)
            if (std::ranges::count(waysOut_, row.wayOut) == 0) waysOut_.push_back(row.wayOut);
    }

    void play(int64_t taps) {
        const size_t nodesAtHome = stage_.all<Node>().size();
        for (size_t turn = 0; taps_ < taps && !testing::Test::HasFailure(); ++turn) {
            if (turn % rows_.size() == 0) dice_.shuffle(rows_);
            visit(rows_[turn % rows_.size()], taps);
        }
        stage_.wait(5);
        EXPECT_EQ(stage_.all<Node>().size(), nodesAtHome) << "something unseen was left behind";
        std::cout << taps_ << " taps, " << onControls_ << " of them aimed at controls, in " << visits_
                  << " visits with " << requests_ << " requests\n";
    }

private:
    // He stays the longer, the more there is to press, and comes back when he has closed the screen too soon.
    void visit(const ScreenRow& row, int64_t lastTap) {
        SCOPED_TRACE(formatText("%s, from tap %d", row.name, taps_));
        reach(row);
        const int64_t controls = std::min<int64_t>(std::ssize(shownControls()), 10);
        const int64_t until = std::min(lastTap, taps_ + dice_.between(1, 3 + 3 * controls * controls));
        while (taps_ < until) {
            if (stage_.atHome()) reach(row);
            touch();
            idle();
            check();
        }
        goHome();
    }

    void reach(const ScreenRow& row) {
        ++visits_;
        row.reach(stage_);
        idle();
    }

    std::vector<Control*> shownControls() {
        std::vector<Control*> controls = stage_.all<Control>();
        std::erase_if(controls, [](Control* control) { return !control->shown(); });
        return controls;
    }

    Point anywhere() { return {dice_.real(0, stage_.scene().size.width), dice_.real(0, stage_.scene().size.height)}; }

    // Mostly at the controls in front, which are the ones that can be hit.
    Point aim() {
        const std::vector<Control*> controls = shownControls();
        if (controls.empty() || dice_.chance(0.3)) return anywhere();
        ++onControls_;
        const double fromFront = dice_.real() * dice_.real();
        return Stage::middleOf(*controls.rbegin()[long(fromFront * double(controls.size()))]);
    }

    void touch() {
        ++taps_;
        Input& input = the<Input>();
        const Point point = aim();
        input.fingerDown(point);
        switch (dice_.between(1, 12)) {
        case 1: return input.fingerCancelled();
        case 2: stage_.frame().moveTo(anywhere()).release(); return;
        case 3: stage_.wait(dice_.real(0.1, 0.5)).release(); return;
        case 4: stage_.release().tap(point); return;
        default: return input.fingerUp(point);
        }
    }

    // Often no frame passes between two taps.
    void idle() {
        for (int64_t frames = dice_.between(0, 3); frames > 0; --frames) stage_.frame(dice_.real(0, 0.25));
        // Files are read on another thread; time stands still meanwhile, so that a seed plays the same game.
        while (stage_.shows("loadingBox")) stage_.frame(0);
        if (dice_.chance(0.005)) stage_.shot();
    }

    void check() {
        requests_ += stage_.server().takeReceived().size();
        EXPECT_THAT(stage_.takeErrors(), testing::IsEmpty());
        EXPECT_LE(std::ranges::count_if(stage_.all<CLayerBase>(), &CLayerBase::showsDarkCover), 1);
    }

    void goHome() {
        for (int tries = 0; !stage_.atHome(); ++tries) {
            if (tries == 1000) {
                stage_.shot("RandomPlayer-trapped");
                FAIL() << "no way out";
            }
            stage_.tapWayOut(dice_.pick(waysOut_));
            stage_.frame(0.25);
            idle();
        }
        check();
    }

    HomeStage stage_;
    Random dice_;
    ScreenRows rows_ = allScreens();
    std::vector<std::string> waysOut_;
    int64_t taps_ = 0, onControls_ = 0, visits_ = 0;
    size_t requests_ = 0;
};

int64_t numberFromEnvironment(const char* name, int64_t otherwise) {
    const char* text = std::getenv(name);
    return text && *text ? std::stoll(text) : otherwise;
}

}  // namespace

// PLAYER_TAPS and PLAYER_SEED make it a longer game, or another.
TEST(RandomPlayer, BreaksNothingAndAlwaysFindsAWayOut) {
    RandomPlayer(uint64_t(numberFromEnvironment("PLAYER_SEED", 1))).play(numberFromEnvironment("PLAYER_TAPS", 1000));
}

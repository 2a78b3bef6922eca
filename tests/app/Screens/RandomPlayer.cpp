#include "app/Screens/RandomPlayer.h"

#include <gmock/gmock.h>

#include "engine/base/Format.h"

namespace {

std::vector<Fault> everyFault() {
    std::vector<Fault> faults{Fault::late(0.4), Fault::late(3),         Fault::lostRequest(),  Fault::lostReply(),
                              Fault::rubbish(), Fault::httpStatus(500), Fault::httpStatus(502)};
    for (const int code : {1, 5, 7, 11, 12, 14, 15, 20, 30, 99, 404}) faults.push_back(Fault::refuse(code));
    return faults;
}

}  // namespace

RandomPlayer::RandomPlayer(const ScreenRow& row, std::set<std::string> waysOut, uint64_t seed)
    : row_(row), stage_(row.player, {.seed = seed}, row.featureLevel), dice_(seed) {
    waysOut.insert({ScreenRow::outside, "closeBtnNode", "leftBtnNode", "midBtnNode", "netClose", "netConfirm"});
    waysOut_.assign(waysOut.begin(), waysOut.end());
    spoilLine();
}

void RandomPlayer::spoilLine() {
    stage_.server().failShare(0.2, uint64_t(dice_.between(1, 1'000'000)), everyFault());
}

void RandomPlayer::play(std::optional<int64_t> taps) {
    reach();
    lastTap_ = taps.value_or(8 + 8 * std::min<int64_t>(std::ssize(shownControls()), 12));
    while (taps_ < lastTap_ && !testing::Test::HasFailure()) visit();
    for (int frame = 0; frame < 20; ++frame) stage_.frame(0.25);
    EXPECT_FALSE(stage_.holdsMoreThanAtFirst()) << row_.name << " has left something unseen behind";
}

// He comes back when he has closed the screen too soon.
void RandomPlayer::visit() {
    SCOPED_TRACE(formatText("%s, from tap %d", row_.name, taps_));
    for (const int64_t until = std::min(lastTap_, taps_ + dice_.between(1, 100)); taps_ < until;) {
        if (stage_.atHome()) reach();
        touch();
        idle();
        check();
    }
    goHome();
}

void RandomPlayer::reach() {
    try {
        row_.reach(stage_);
    } catch (const Stage::NotThere&) {
        // A request on the way was spoilt, or he has used up what the row counts on: he plays on from there.
    }
    idle();
}

std::vector<Control*> RandomPlayer::shownControls() {
    std::vector<Control*> controls = stage_.all<Control>();
    std::erase_if(controls, [](Control* control) { return !control->shown(); });
    return controls;
}

Point RandomPlayer::anywhere() {
    return {dice_.real(0, stage_.scene().size.width), dice_.real(0, stage_.scene().size.height)};
}

// Mostly at the controls in front, which are the ones that can be hit.
Point RandomPlayer::aim() {
    const std::vector<Control*> controls = shownControls();
    if (controls.empty() || dice_.chance(0.3)) return anywhere();
    const double fromFront = dice_.real() * dice_.real();
    return Stage::middleOf(*controls.rbegin()[long(fromFront * double(controls.size()))]);
}

void RandomPlayer::touch() {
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
void RandomPlayer::idle() {
    for (int64_t frames = dice_.between(0, 3); frames > 0; --frames) stage_.frame(dice_.real(0, 0.25));
    if (!std::exchange(stage_.host().alerts, {}).empty()) stage_.host().pressAlertButton(0);
    if (!the<Session>().HASLOGIN) comeBack();
}

// He has been thrown out, or has logged out.
void RandomPlayer::comeBack() {
    stage_.server().failShare(0, 0, {});
    stage_.logInAgain();
    stage_.enterHome();
    spoilLine();
}

void RandomPlayer::check() {
    EXPECT_THAT(stage_.takeErrors(), testing::IsEmpty());
    EXPECT_LE(std::ranges::count_if(stage_.all<CLayerBase>(), &CLayerBase::showsDarkCover), 1);
}

// By the ways out that he knows, and where those don't help, by trying what is there.
void RandomPlayer::goHome() {
    for (int tries = 0; !stage_.atHome(); ++tries) {
        if (tries == 1500) {
            stage_.shot("trapped-" + row_.name);
            FAIL() << "no way out";
        }
        tries > 300 && tries % 10 == 0 ? void(stage_.tap(aim())) : stage_.tapWayOut(dice_.pick(waysOut_));
        stage_.frame(0.25);
        idle();
    }
    check();
}

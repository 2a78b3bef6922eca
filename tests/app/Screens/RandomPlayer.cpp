/*
 * Drives a game by random touches, drawn from one seeded dice, and fails the test on errors,
 * warnings or a place with no way back. play() cuts the taps into visits; a visit draws a mood and
 * a line, then repeats one cycle of setting out, acting, idling and checking, and at last goes
 * home. The playground decides what lures him, when he is out and what counts as home. Going home
 * overwrites the mood, so each visit has to draw a new one.
 */
#include "app/Screens/RandomPlayer.h"

#include <gmock/gmock.h>

#include "app/Network/NetScene.h"
#include "engine/base/Format.h"
#include "engine/widgets/Control.h"
#include "engine/widgets/TextField.h"

namespace {

// The two codes that end the session come seldom: he would hardly get anywhere.
std::vector<Fault> everyFault() {
    // The sixteen other faults go in three times, which makes 2 + 3 * 16 = 50 entries, with each
    // of these two codes in only one.
    std::vector<Fault> faults{Fault::refuse(20), Fault::refuse(30)};
    for (int times = 0; times < 3; ++times) {
        faults.insert(faults.end(), {Fault::late(0.4), Fault::late(3), Fault::lostRequest(), Fault::lostReply(),
                                     Fault::rubbish(), Fault::httpStatus(500), Fault::httpStatus(502)});
        for (const int code : {1, 5, 7, 11, 12, 14, 15, 99, 404}) faults.push_back(Fault::refuse(code));
    }
    return faults;
}

}  // namespace

std::string fromEnvironment(const char* name) {
    const char* text = std::getenv(name);
    return text ? text : "";
}

RandomPlayer::RandomPlayer(Playground& ground, uint64_t seed) : ground_(ground), stage_(ground.stage()), dice_(seed) {
    // A handler of the server that throws is heard of only here.
    stagesLog_ = redirectLog([this](LogLevel level, std::string_view line) {
        if (level != LogLevel::info) ADD_FAILURE() << ground_.name << " has logged: " << line;
        stagesLog_(level, line);
    });
}

RandomPlayer::~RandomPlayer() {
    // Puts the former sink back, as the constructor's captures `this`.
    redirectLog(stagesLog_);
}

void RandomPlayer::play(int64_t taps) {
    // The goal is fixed on entry, while taps_ goes on counting from call to call. With zero or a
    // negative number no visit is made.
    for (const int64_t lastTap = taps_ + taps; taps_ < lastTap && !testing::Test::HasFailure();)
        visit(std::min(lastTap, taps_ + dice_.between(1, ground_.longestVisit)));
    setLine(0);
}

// A battle that he is in is played to its end.
void RandomPlayer::visit(int64_t lastTap) {
    constexpr int longestBattle = 3000;  // taps
    SCOPED_TRACE(formatText("%s, from tap %d", ground_.name, taps_));
    // Two of the four factors are 1.0: with a worstLine of 0.2, half the draws give a share of
    // 0.2, the others 0.06 or 0.02.
    mood_ = {.line = ground_.worstLine * dice_.pick(std::array{0.1, 0.3, 1.0, 1.0}),
             .haste = dice_.pick(std::array{0.1, 0.3, 0.9}),
             .brave = dice_.chance(0.7),
             .eager = dice_.chance(0.6)};
    setLine(mood_.line);
    ground_.beginVisit();
    while (taps_ < lastTap || (inBattle() && taps_ < lastTap + longestBattle)) {
        ground_.setOut();
        act();
        ++taps_;
        idle();
        check();
        if (testing::Test::HasFailure()) return void(stage_.shot("failed-" + ground_.name));
    }
    goHome();
}

void RandomPlayer::setLine(double spoiltShare) {
    stage_.server().failShare(spoiltShare, uint64_t(dice_.between(1, 1'000'000)), everyFault());
}

bool RandomPlayer::inBattle() {
    const auto* scene = dynamic_cast<NetScene*>(&stage_.scene());
    return scene && scene->bFightScene;
}

Point RandomPlayer::within(Rect box) {
    return {dice_.real(box.left(), box.right()), dice_.real(box.bottom(), box.top())};
}

// What is as wide as a road may have something else at each place.
Point RandomPlayer::pointOn(const Target& target) {
    constexpr float wide = 500;
    return target.box.size.width > wide ? within(target.box) : target.box.center();
}

std::optional<Point> RandomPlayer::guidedPoint() {
    const Node* ring = stage_.find("guidePointer/guideRing");
    return ring && ring->shown() ? std::optional(Stage::middleOf(*ring)) : std::nullopt;
}

std::vector<Target> RandomPlayer::choices() {
    std::vector<Target> targets = targetsOn(stage_.scene());
    if (mood_.brave && inBattle())
        std::erase_if(targets, [](const Target& one) { return one.isCalled("pauseBtn") || one.isCalled("skipBtn"); });
    return targets;
}

// Goes from the strongest pull to the weakest: the guide's ring half the time, now and then any
// place at all, then a lure if he is eager, and otherwise what his curiosity picks. Without
// targets he still touches somewhere, so curiosity is never asked to choose from an empty list.
void RandomPlayer::act() {
    const std::vector<Target> targets = choices();
    if (const std::optional<Point> guided = dice_.chance(0.5) ? guidedPoint() : std::nullopt) return touch(*guided);
    if (targets.empty() || dice_.chance(0.05)) return touch(within({{}, stage_.scene().size}));
    std::vector<Target> lures;
    if (mood_.eager && dice_.chance(0.4))
        std::ranges::copy_if(targets, back_inserter(lures), [&](const Target& one) { return ground_.lures(one); });
    if (!lures.empty()) return touch(pointOn(dice_.pick(lures)));

    const Target& target = curiosity_.choose(targets, dice_);
    logInfo("he aims at " + target.node->parent()->name + "/" + target.node->name);
    if (dynamic_cast<TextField*>(target.node)) {
        stage_.tap(target.box.center());
        return type();
    }
    if (dynamic_cast<Control*>(target.node)) return touch(pointOn(target));
    dice_.chance(0.5) ? swipe(within(target.box)) : touch(within(target.box));
}

void RandomPlayer::touch(Point point) {
    logInfo(formatText("tap %d at %.0f, %.0f", taps_, point.x, point.y));
    Input& input = the<Input>();
    // Without haste the stage makes a whole tap. In haste the finger goes straight to the input,
    // and four draws in ten become something else: cancelled, dragged, held or doubled.
    if (!dice_.chance(mood_.haste)) return void(stage_.tap(point));
    input.fingerDown(point);
    switch (dice_.between(1, 10)) {
    case 1: return input.fingerCancelled();
    case 2: return swipe(point);
    case 3: return hold();
    case 4: stage_.release().tap(point); return;
    default: return input.fingerUp(point);
    }
}

// Some screens show only while a finger rests on what they explain.
void RandomPlayer::hold() {
    stage_.frame(dice_.real(0.1, 0.25)).frame(0.25).frame(dice_.real(0, 0.25));
    ground_.look();
    stage_.release();
}

void RandomPlayer::swipe(Point from) {
    stage_.drag(from, within({{}, stage_.scene().size}), 3 * Stage::frameTime);
}

void RandomPlayer::type() {
    static const std::vector<std::string> words{
        "Zilong", "7",    "0", "-1",        "99999999999999999999", "peachgarden",
        "赵 云😀", "%s%d", " ", "a&b=\"c\"", std::string(300, 'w')};
    for (int64_t letters = dice_.between(0, 20); letters > 0; --letters) the<Input>().keyPressed(Key::backspace);
    stage_.type(dice_.pick(words));
    if (dice_.chance(0.7)) stage_.key(Key::enter);
}

// In haste, often no frame passes between two taps.
void RandomPlayer::idle() {
    if (dice_.chance(mood_.haste)) {
        for (int64_t frames = dice_.between(0, 2); frames > 0; --frames) stage_.frame(dice_.real(0, 0.25));
    } else {
        stage_.frame(0.05).frame(0.2).frame(0.2);
        // A held input lock gets up to 0.6 seconds more after the 0.45 above; the limit keeps a
        // lock that stays from hanging him here.
        for (int frames = 0; frames < 3 && stage_.scene().inputLock.held(); ++frames) stage_.frame(0.2);
    }
    stage_.host().pressAlertButton(0);
    ground_.look();
    if (!ground_.isOut()) return;
    setLine(0);
    ground_.comeBack();
    setLine(mood_.line);
}

void RandomPlayer::check() {
    EXPECT_THAT(stage_.takeErrors(), testing::IsEmpty());
    EXPECT_LE(std::ranges::count_if(stage_.all<CLayerBase>(), &CLayerBase::showsDarkCover), 1);
}

// By the ways out that he knows, and where those don't help, by trying what is there.
void RandomPlayer::goHome() {
    mood_.haste = 0;
    mood_.brave = mood_.eager = false;
    for (int tries = 0; !ground_.atHome(); ++tries) {
        if (tries == 20) setLine(mood_.line = 0);  // or a refusal might throw him out of a trap
        if (tries == 1000) {
            stage_.shot("trapped-" + ground_.name);
            FAIL() << "no way out";
        }
        // Up to try 20 he uses the known ways only; later every fourth try, such as 24 or 28, is a
        // random act. None of this raises taps_, which visit() alone does.
        tries > 20 && tries % 4 == 0 ? act() : tapWayOut();
        idle();
    }
    check();
}

void RandomPlayer::tapWayOut() {
    if (const std::optional<Point> guided = guidedPoint()) return touch(*guided);
    std::vector<Point> ways{{6, stage_.scene().size.height / 2}};  // beside a popup
    // A known way goes in three times, the edge once: with two ways shown, the edge is one entry
    // in seven.
    for (const Target& target : choices())
        if (std::ranges::any_of(ground_.waysOut, [&](const std::string& way) { return target.isCalled(way); }))
            ways.insert(ways.end(), 3, target.box.center());
    touch(dice_.pick(ways));
}

// How a figure wanders, talks and answers a tap.

#include <algorithm>
#include <cmath>

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/HFunc.h"
#include "engine/base/Format.h"
#include "engine/draw/NinePatch.h"
#include "engine/text/Label.h"

namespace {

constexpr double walkingSpeed = 100;  // points a second
// Measured along x only, in points.
constexpr float earshot = 400;

using Tricks = std::array<std::string_view, 5>;
constexpr Tricks heroTricks{"attack", "skill2", "skill3", "skill6", "win"};
constexpr Tricks leaderTricks{"attack", "skill5", "skill42", "skill41", "win"};

// Picks the next x, 200 to 400 points away and cut off at the ends of the range. At or before minx
// the way leads right, at or beyond maxx left, and in between chance decides. From 1400 in a range
// of 400 to 1500, a way of 300 to the right ends at 1500.
float nextStop(float x, float minx, float maxx) {
    const bool toRight = x < maxx && (x <= minx || HFunc::random(0, 100) < 50);
    const float way = float(HFunc::random(500, 1000)) * 0.4f;
    return toRight ? std::min(x + way, maxx) : std::max(x - way, minx);
}

// A random time in seconds, with its limits in hundredths: 100 and 200 stand for 1 to 2 seconds.
double hundredths(int least, int most) {
    return double(HFunc::random(least, most)) / 100;
}

}  // namespace

void ComHeroArmature::setPatrol(float minx, float maxx) {
    bPatrol_ = true;
    minx_ = minx;
    maxx_ = maxx;
    if (armature_) doPatrol();
}

// Owners place the figure after they have set it going, so the way is chosen when the walk begins.
void ComHeroArmature::doPatrol() {
    // walk_ holds the wait at first and then the walk with its pause. Stopping it drops whichever
    // is under way, so a figure has one patrol at a time.
    walk_.stop();
    walk_ = after(hundredths(100, 200), [this] {
        const float way = nextStop(pos.x, minx_, maxx_) - pos.x;
        // Happens when the range has no width, as with minx, maxx and x all at 400; it then waits
        // again instead of walking on the spot.
        if (way == 0) return doPatrol();
        // With a scaleX of -1 the figure looks to the right.
        armature_->scaleX = way > 0 ? -1 : 1;
        move();
        // A way of 300 points takes 3 seconds. The pause after it is drawn here, while the
        // sequence is built, and the last call begins the next round.
        walk_ = run(seq(moveBy(std::abs(way) / walkingSpeed, {way, 0}), call([this] { idle(); }),
                        delay(hundredths(200, 500)), call([this] { doPatrol(); })));
    });
}

void ComHeroArmature::setCityType() {
    // A second call would add another button and enter every line twice.
    if (std::exchange(bCityType_, true)) return;
    constexpr char tapArea[] = "IMGUI/Card/Head/1_card.png";
    auto& button = add<QVButton>(tapArea, tapArea);
    button.setOOP(0);
    button.pos.y = 60;
    button.z = 100;
    button.onClick = [this] { cityHeroCall(); };

    // The row is looked up by the id as it was given, not by the shortened id_.
    const Json row = the<DICT>().getBaseCardByCid(initId_);
    for (int i = 1; i <= 10; ++i)
        if (std::string line = row[formatText("talk%d", i)].toText(); !line.empty()) talkArr_.push_back(line);
    doTalk();
}

void ComHeroArmature::cityHeroCall() {
    if (!armature_) return;
    // The walk must stop, or its next move() or idle() would cut the trick short. In the city,
    // animationEnded() starts the patrol again.
    walk_.stop();
    talk_.stop();
    play(the<Random>().pick(isLeader() ? leaderTricks : heroTricks));
    MusicDirector::playEffectCV(formatText("sound/hero/%s0%d.mp3", HFunc::getCVCid(id_), HFunc::random(1, 2)));
    // The talking rests for 2 seconds, and doTalk() then begins a new interval of its own.
    talk_ = after(2, [this] { doTalk(); });
}

void ComHeroArmature::doTalk() {
    if (talkArr_.empty()) return;
    // The interval is drawn once and repeats unchanged until doTalk() is called again. If a
    // neighbour has a bubble, this turn is skipped, not postponed.
    talk_ = every(double(HFunc::random(5, 10)), [this] {
        if (!neighbourTalks()) say(the<Random>().pick(talkArr_));
    });
}

// Their bubbles would cover each other.
bool ComHeroArmature::neighbourTalks() const {
    return std::ranges::any_of(parent()->children(), [this](Node* other) {
        // A bubble is recognised by the name that say() gives it, so the two must agree. Only
        // children of the same parent are compared.
        return other != this && std::abs(other->pos.x - pos.x) < earshot && other->childByName("talkBg");
    });
}

void ComHeroArmature::say(const std::string& line) {
    if (talkBg_) talkBg_->remove();
    auto text = make<Label>(line, 25);
    text->setBox({250, 0});
    text->setAlign(Align::left);
    // The bubble is made after the text has its box, because its height follows from the wrapped
    // text: 60 points of text give 80.
    auto& bubble = add<NinePatch>("IMGUI/Common/nineKuang8.png", Size{280, text->size.height + 20});
    bubble.name = "talkBg";
    bubble.anchor = {0.5, 0};
    bubble.pos.y = float(HFunc::random(200, 230));
    bubble.add(std::move(text)).pos = bubble.size.center();
    bubble.run(seq(delay(3), removeSelf()));
    talkBg_ = bubble;
}

/*
 * Works through a list of unlocked features, one at a time, over a dimmed background. showNext
 * shows a picture with a turning glow, then fly sends a copy to each target that is still in the
 * tree and, after a fixed wait, calls showNext again. When shown_ reaches the end of the list, the
 * layer removes itself and calls onEnd.
 */
#include "app/scenes/Newbie/UnlockPictures.h"

#include "CommDef.h"
#include "engine/base/Format.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Sprite.h"

namespace {

constexpr int firstId = 1001;
constexpr int pictureNumbers[]{1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 14, 16, 17, 19,
                               21, 20, 22, 33, 24, 25, 26, 27, 28, 29, 30, 32, 23, 37, 38};

constexpr double flight = 0.5, swell = 0.1, shrink = 1.0 / 15;  // seconds

// Back to its own scale, which need not be 1.
void pulse(Node& target) {
    const float x = target.scaleX, y = target.scaleY;
    target.run(seq(scaleTo(swell, 1.2f * x, 1.2f * y), scaleTo(shrink, x, y)));
}

}  // namespace

std::string UnlockPictures::fileOf(int id) {
    // An id below 1001 wraps to a huge index, so one comparison rejects both ends. Id 1012 gives
    // index 11 and picture 14.
    const auto index = size_t(id - firstId);
    return index < std::size(pictureNumbers) ? formatText("IMGUI/Newbie/%d_newpic.png", pictureNumbers[index]) : "";
}

void UnlockPictures::init() {
    name = "unlockPictures";
    add<ColorLayer>(Color::black.withAlpha(150), designSize);
    showNext();
}

Node& UnlockPictures::addPicture(int id) {
    auto& picture = add<Sprite>(fileOf(id));
    picture.name = "unlockPicture";
    picture.pos = GS_SCREEN_CENTER;
    picture.setScale(1.5f);
    return picture;
}

void UnlockPictures::showNext() {
    if (shown_ == pictures_.size()) {
        remove();
        return onEnd();
    }
    // The delayed steps keep this reference, so pictures_ must not change while the layer runs.
    const UnlockPicture& next = pictures_[shown_++];
    auto& glow = add<Sprite>("IMGUI/MainCityRes/LeaderLevelUpRes/backLight.png");
    glow.pos = GS_SCREEN_CENTER;
    glow.setScale(0);
    const auto goOn = [this, &next, &picture = addPicture(next.id)] {
        picture.remove();
        fly(next);
    };
    // The scaling takes 0.4 + 0.6 + 0.5 s, which is the 1.5 s of the turn, so both end together.
    glow.run(seq(together(rotateBy(1.5, 250), seq(scaleTo(0.4, 0.6f), delay(0.6), scaleTo(0.5, 0.2f))), call(goOn),
                 removeSelf()));
}

// The wait is its own, since a target may go before its pulse has ended.
void UnlockPictures::fly(const UnlockPicture& picture) {
    bool flies = false;
    for (const UnlockPicture::Target& target : picture.targets) {
        if (!target.node || !target.node->parent()) continue;
        flies = true;
        const Point place = target.node->box().empty() ? target.node->pos : target.node->box().center();
        const Point goal = target.node->parent()->toNode(*this, place) + target.offset;
        // The target may go during the flight; whileAlive guards the bare reference.
        const auto land = target.node->whileAlive([&node = *target.node] { pulse(node); });
        addPicture(picture.id)
            .run(seq(together(moveTo(flight, goal, ease::in(0.3)), scaleTo(flight, 0.01f)), call(land)));
    }
    // With no target left there is no flight to wait for.
    if (!flies) return showNext();
    after(flight + swell + shrink, [this] { showNext(); });
}

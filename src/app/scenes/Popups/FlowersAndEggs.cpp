/*
 * Adds up the gifts that replies report and turns them into toasts and effects on demand. The
 * handler set in the constructor feeds two counters, and doShowFlowerAndEgg empties them, so
 * replies that arrive between two calls share one toast. The effects are held weakly, which lets
 * showFlower and showEgg see whether one is still running.
 */
#include "app/scenes/Popups/FlowersAndEggs.h"

#include "app/Common/Effects/ComUIArmature.h"
#include "app/Common/Toolkit.h"
#include "app/Network/Replies.h"

namespace {

constexpr int64_t flowersInAGift = 99;
constexpr int64_t mostGifts = 1'000'000'000;
constexpr double petalsFall = 5;  // seconds

// One that stands still on a covered scene doesn't count.
bool plays(const Weak<Node>& effect) {
    return effect && effect->running();
}

}  // namespace

FlowersAndEggs::FlowersAndEggs() {
    the<Replies>().take(*this, Merge::flowersAndEggs, [this](const Json& property) {
        // Negative numbers count as none, and the cap keeps a single reply's gifts times 99 far
        // inside 64 bits.
        flowerNum += std::clamp<int64_t>(property["flower_num"].toInt(), 0, mostGifts);
        eggNum += std::clamp<int64_t>(property["egg_num"].toInt(), 0, mostGifts);
    });
}

void FlowersAndEggs::doShowFlowerAndEgg() {
    if (const int64_t gifts = std::exchange(flowerNum, 0); gifts > 0) {
        // Three gifts are announced as 297 flowers; eggs are counted singly.
        showToast(getLanText("ComFuncGetFlower", gifts * flowersInAGift));
        showFlower();
    }
    if (const int64_t eggs = std::exchange(eggNum, 0); eggs > 0) {
        showToast(getLanText("ComFuncGetEgg") + std::to_string(eggs) + getLanText("singleton"));
        showEgg();
    }
}

void FlowersAndEggs::showFlower() {
    if (plays(flowerNode)) return;
    MusicDirector::playUIEffect("doRose");
    flowerNode = the<Director>().running().content().add<Node>();
    flowerNode->name = "flowers";
    flowerNode->z = Over::gift;
    for (const auto file :
         {"Particle/flower/huaban.plist", "Particle/flower/huaban2.plist", "Particle/flower/huaban4.plist"})
        flowerNode->add<Particles>(file).pos = {675, 430};
    // Once removed, the node no longer blocks the next showFlower.
    flowerNode->run(seq(delay(petalsFall), removeSelf()));
}

void FlowersAndEggs::showEgg() {
    if (plays(comUIArmature)) return;
    auto& eggs = the<Director>().running().content().add<ComUIArmature>("Img/UiSpine/renjidan/renjidan.ExportJson");
    comUIArmature = eggs;
    eggs.name = "eggs";
    eggs.z = Over::gift;
    eggs.setPosition(GS_SCREEN_CENTER);
    // Set on the figure itself, so the captured reference lives as long as the callback's owner.
    eggs.loadback = [&eggs] {
        MusicDirector::playUIEffect("doEgg");
        eggs.doPlay({.playerName = "renjidan", .canTouch = true});
    };
}

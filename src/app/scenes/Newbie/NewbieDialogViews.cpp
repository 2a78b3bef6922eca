/*
 * Puts the guides' visible parts on the running scene: pointer, story, unlock pictures and the
 * lasting hand. Pointer and story share one slot in GuideState, which showView clears before it
 * fills it. The pictures have a slot of their own, by which the guide machine holds back further
 * steps while they play.
 */
#include "CommDef.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/scenes/Newbie/GuideState.h"
#include "app/scenes/Newbie/Hand.h"
#include "app/scenes/Newbie/StoryDialog.h"
#include "app/scenes/Newbie/TouchTint.h"
#include "app/scenes/Newbie/UnlockPictures.h"
#include "engine/scene/Director.h"

namespace NewbieDialog {
namespace {

constexpr char handHolderName[] = "myHand";
constexpr int handHolderZ = 159;

template <class View, class... A>
View& showView(int z, A&&... args) {
    clearNode();
    View& view = the<Director>().running().content().add<View>(std::forward<A>(args)...);
    view.z = z;
    the<GuideState>().view = view;
    return view;
}

}  // namespace

void showTint(const Mortal& owner, GuideStepParams step) {
    step.callback = owner.whileAlive(step.callback);
    if (step.openCallback) step.openCallback = owner.whileAlive(step.openCallback);
    // Read now, since `step` is moved from in the next statement.
    const bool endsGuide = step.myEnd;
    TouchTint& pointer = showView<TouchTint>(Over::pointer, std::move(step));
    if (endsGuide) pointer.onTimeUp = forceRemoveOpen;
    // Nobody can tap a target that has gone, so the tutorial's blocker is lowered and an open
    // guide ends.
    pointer.onTargetLost = [] {
        hideNewbieTouch();
        forceRemoveOpen();
    };
}

void showStoryDialog(const Json& story, const Mortal& owner, Callback<> done, StoryCover cover) {
    // An empty story leaves the view that is up in place and reports its end at once.
    if (story.empty()) return done();
    showView<StoryDialog>(Over::story, story, cover).onEnd = owner.whileAlive(done);
}

void showFightDialog(StoryTime time, const Mortal& owner, Callback<> done) {
    const std::string key = the<DungeonData>().getCurRoomId() + (time == StoryTime::after ? "_after" : "_before");
    showStoryDialog(the<ConfigFunc>().getConfig("npctalk")[key], owner, std::move(done));
}

void clearNode() {
    if (const Weak<Node> view = the<GuideState>().view) view->remove();
}

void addMyHand(Node* node) {
    if (!node) return;
    // A second call for the same node replaces the hand instead of stacking another.
    removeMyHand(node);
    Node& holder = node->add<Node>();
    holder.name = handHolderName;
    holder.z = handHolderZ;
    holder.pos = node->size.center();
    Hand::addRing(holder);
    Sprite& hand = Hand::addHand(holder);
    // Puts the picture's top left corner, near which the fingertip lies, on the node's centre.
    hand.anchor = {0, 1};
    hand.run(Hand::tapping());
}

void removeMyHand(Node* node) {
    if (Node* holder = node ? node->childByName(handHolderName) : nullptr) holder->remove();
}

void NewOpen(UnlockPictureSet pictures, const Mortal& owner, Callback<> done) {
    if (pictures.empty()) return done();
    auto& shown = the<Director>().running().content().add<UnlockPictures>(std::move(pictures));
    shown.z = Over::unlock;
    // If the owner goes while the pictures play, `done` isn't called.
    shown.onEnd = owner.whileAlive(done);
    the<GuideState>().pictures = shown;
}

}  // namespace NewbieDialog

/*
 * Puts a ring and a hand on a target node and decides which touches reach it. After a short wait
 * showHand builds the parts, and from then on follow runs aim every frame, which works out rect_,
 * the ring's spot and the text's place from where the target is now. Touches and Escape both go by
 * rect_, and neither acts on the target until the hand has arrived and set canTouch. Both activate
 * and end call remove before they run a callback.
 */
#include "app/scenes/Newbie/TouchTint.h"

#include "CommDef.h"
#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Language/Language.h"
#include "app/scenes/Newbie/Hand.h"
#include "engine/device/HostBridge.h"
#include "engine/draw/NinePatch.h"
#include "engine/scene/Director.h"
#include "engine/scene/Input.h"
#include "engine/text/DigitLabel.h"
#include "engine/text/Label.h"
#include "engine/widgets/Control.h"

namespace {

constexpr double handAfter = 0.05, flight = 0.25;  // seconds
constexpr Point handOffset{50, -50};
constexpr float smallestTarget = 60;  // points across
constexpr float textWidth = 300;

// Moves each side out by x or y, so a size changes by twice that. Negative values shrink: a width
// of 100 grown by -20 becomes 60.
Rect grown(Rect rect, float x, float y) {
    return {rect.origin - Point{x, y}, {rect.size.width + 2 * x, rect.size.height + 2 * y}};
}

// std::clamp needs a lower bound that isn't above the upper one. A rectangle shrunk to less than
// nothing would break that, so the point then lands on its left or bottom edge.
Point clampedTo(Rect rect, Point point) {
    return {std::clamp(point.x, rect.left(), std::max(rect.left(), rect.right())),
            std::clamp(point.y, rect.bottom(), std::max(rect.bottom(), rect.top()))};
}

// What is written on the target's screen, in world space.
void collectTexts(const Node& node, std::vector<Rect>& texts) {
    // Hidden branches cover nothing, and the pointer must not count its own words as text to be
    // avoided.
    if (!node.visible || dynamic_cast<const TouchTint*>(&node)) return;
    const auto* label = dynamic_cast<const Label*>(&node);
    if (label && !label->text().empty()) texts.push_back(label->toWorld()(label->textBox()));
    if (dynamic_cast<const DigitLabel*>(&node)) texts.push_back(node.worldBox());
    for (const auto& child : node.drawOrder()) collectTexts(*child, texts);
}

std::vector<Rect> textsAround(const Node& target) {
    // Climbs to the nearest CLayerBase, or to the root of the tree if there is none.
    const Node* screen = &target;
    while (screen->parent() && !dynamic_cast<const CLayerBase*>(screen)) screen = screen->parent();
    std::vector<Rect> texts;
    collectTexts(*screen, texts);
    return texts;
}

float hiddenBy(Rect box, const std::vector<Rect>& texts) {
    float area = 0;
    for (const Rect& text : texts) {
        // Rectangles that lie apart can give two negative sides, whose product would count as an
        // area, so each side is cut off at zero.
        const Size common = box.intersected(text).size;
        area += std::max(0.f, common.width) * std::max(0.f, common.height);
    }
    return area;
}

// The target itself, else the front-most control in it that lies under the finger, else its first.
Control* controlOf(Node& node, std::optional<Point> finger) {
    // The search stops at a control, hit or not; what lies inside it isn't looked at.
    if (auto* control = dynamic_cast<Control*>(&node)) return !finger || control->hits(*finger) ? control : nullptr;
    std::vector<Node*> children = node.children();
    if (finger) std::ranges::reverse(children);
    for (Node* child : children)
        if (Control* control = child->visible ? controlOf(*child, finger) : nullptr) return control;
    return nullptr;
}

// A target that takes touches itself is the sole candidate, and gives null if it is no Control.
// Otherwise the finger may have missed the controls inside, since rect_ can be larger than they
// are; then the first visible one is used.
Control* controlToClick(Node& target, Point finger) {
    if (target.touch != TouchMode::off) return dynamic_cast<Control*>(&target);
    Control* underFinger = controlOf(target, finger);
    return underFinger ? underFinger : controlOf(target, {});
}

}  // namespace

void TouchTint::init() {
    name = "guidePointer";
    touch = TouchMode::swallows;
    after(handAfter, [this] { showHand(); });
}

void TouchTint::showHand() {
    // The target may have gone during the wait.
    if (!step_.touchNode) return end(onTargetLost);
    spot_ = &add<Node>();
    if (!step_.text.empty()) addTextBox();
    // Comes after the text box, which it places, and before the hand, whose start is reckoned from
    // spot_->pos.
    aim();

    Sprite& ring = Hand::addRing(*spot_);
    ring.visible = false;
    Sprite& hand = Hand::addHand(*spot_);
    // With a `deleteTime` the hand stays hidden but is still given its flight, because the end of
    // that shows the ring and sets canTouch.
    hand.visible = !step_.deleteTime;
    // The hand is a child of spot_, so taking off spot_->pos makes it start at the middle of the
    // screen.
    hand.pos = GS_SCREEN_CENTER - spot_->pos;
    const auto arrive = [this, &ring] { canTouch = ring.visible = true; };
    hand.run(seq(moveTo(flight, handOffset), call(arrive), Hand::tapping()));

    everyFrame([this](double) { follow(); });
    // Counted from here, so the time includes the hand's flight of 0.25 s.
    if (step_.deleteTime) after(*step_.deleteTime, [this] { end(onTimeUp); });
}

void TouchTint::addTextBox() {
    Owned<Label> label = make<Label>(step_.text, 20);
    label->name = "guideText";
    label->setBox({textWidth, 0});
    label->setAlign(Align::center);
    // Measured after the width and alignment are set, since the frame is cut to the laid-out
    // words: 200 across give a frame of 250.
    const Size words = label->textBox().size;
    textBox_ = &add<NinePatch>("IMGUI/Common/nineKuang10.png", Size{words.width + 50, label->size.height + 40});
    textBox_->name = "guideBox";
    label->pos = textBox_->size.center();
    textBox_->add(std::move(label));
}

void TouchTint::follow() {
    step_.touchNode ? aim() : end(onTargetLost);
}

// What the window shows of the design screen.
Rect TouchTint::window() const {
    // Only a negative SCALEOFFSET() counts: -30 takes 30 off both the top and the bottom.
    return grown({{}, designSize}, 0, std::min(0.f, SCALEOFFSET()));
}

// The ring always lies where a touch counts: in the target's middle when its place is a corner, and at the window's
// edge when the target lies beyond it.
void TouchTint::aim() {
    const Node& target = *step_.touchNode;
    // The target's `pos` is in its parent's space, so it goes through the parent to the world and
    // from there into this layer. Without a parent it is taken as a world position.
    const Affine toHere = toWorld().inverse() * (target.parent() ? target.parent()->toWorld() : Affine());
    const Point place = toHere(target.pos);
    const Rect box = target.wholeBox().empty() ? Rect{place, {}} : toHere(target.wholeBox());
    // Small targets are widened evenly on both sides: a box 20 across gets 20 more on each side
    // and becomes 60, while one of 100 stays as it is.
    rect_ = grown(box, std::max(0.f, smallestTarget - box.size.width) / 2,
                  std::max(0.f, smallestTarget - box.size.height) / 2);

    Point point = place + step_.deltaPt;
    const bool placedByCorner = !target.box().empty() && (target.anchor == Point() || target.ignoresAnchor);
    // A point less than 10 inside the edge of rect_, or outside it, also gives way to the middle.
    if (placedByCorner || !grown(rect_, -10, -10).contains(point)) point = rect_.center();
    spot_->pos = clampedTo(grown(window(), -20, -20), point);
    // When the window's edge has moved the spot, rect_ takes in a square of 60 around it, so that
    // a touch on the ring still counts.
    if (spot_->pos != point) rect_ = rect_.united(grown({spot_->pos, {}}, smallestTarget / 2, smallestTarget / 2));
    if (textBox_) placeTextBox();
}

// The first place that hides nothing that is written there, such as the price of which it speaks, or else little. It
// stays there as long as the target does.
void TouchTint::placeTextBox() {
    // Stores the new point and compares the old one with it. On the first call textFor_ is empty
    // and equals no point, so the search runs.
    if (std::exchange(textFor_, spot_->pos) == spot_->pos) return;
    const Point half = textBox_->size.center();
    const Rect room = grown(window(), -half.x - 1, -half.y - 1);  // for the box's middle
    const std::vector<Rect> texts = textsAround(*step_.touchNode);
    // Stays so if none of the six places fits.
    textBox_->pos = GS_SCREEN_CENTER;
    std::optional<float> leastHidden;
    const Point above{0, 100}, below{0, -150}, right{80 + half.x, 0}, left{-80 - half.x, 0};
    // Zero when the target's x already lies within the room. With a room that starts at 151 and a
    // target at 40 it is 111.
    const Point inward{clampedTo(room, spot_->pos).x - spot_->pos.x, 0};  // for a target near the window's side
    for (const Point offset : {above, below, right, left, above + inward, below + inward}) {
        // The fit is tested without `suitPos`; the shift it adds is then clamped, so it can't push
        // the box out of the window.
        if (!room.contains(spot_->pos + offset)) continue;
        const Point middle = clampedTo(room, spot_->pos + offset + step_.suitPos);
        const float hidden = hiddenBy(toWorld()(Rect{middle - half, textBox_->size}), texts);
        // A tie keeps the earlier place, so the order of the list is the order of preference.
        if (leastHidden && hidden >= *leastHidden) continue;
        leastHidden = hidden;
        textBox_->pos = middle;
    }
}

bool TouchTint::touchBegan(const Touch& finger) {
    // A touch inside rect_ is claimed even before canTouch is set, but does nothing then.
    const bool onTarget = rect_.contains(fromWorld(finger.point));
    if (canTouch && onTarget && step_.touchNode)
        activate(finger);
    else if (canTouch && step_.bSwallow)
        QuickAlert::showDlg(Language::getLanText("FightNewbieTip6"), QuickAlert::Turn::oneAtATime);
    return onTarget || step_.bSwallow;
}

// On a desktop, Escape does what the hand asks for, if that is to leave a screen.
bool TouchTint::backKeyPressed() {
    const Node* node = step_.touchNode.get();
    while (node && !dynamic_cast<const CLayerBase*>(node)) node = node->parent();
    const Node* wayOut = node ? static_cast<const CLayerBase*>(node)->wayOut() : nullptr;
    // A wayOut was found by climbing from the target, so once it is known to be there, touchNode
    // can be used.
    if (!canTouch || !wayOut || !step_.touchNode->holds(*wayOut) || the<HostBridge>().isAndroid()) return false;
    the<Input>().tap(toWorld(rect_.center()));
    return true;
}

// It goes first, so that whatever is called may show the next pointer at once.
void TouchTint::activate(const Touch& finger) {
    remove();
    if (step_.openCallback) return step_.openCallback();
    // Held weakly, because the callback may destroy the control before its own touch is triggered.
    if (const Weak<Control> control = controlToClick(*step_.touchNode, finger.point)) {
        the<Input>().include(*control);
        step_.callback();
        if (control) control->triggerTouch();
    } else {
        Input::showTouchStart(*step_.touchNode, finger);
        step_.callback();
    }
}

void TouchTint::end(const Callback<>& tell) {
    // `tell` refers to a member of this layer, so the call relies on remove not destroying the
    // layer at once.
    remove();
    tell();
}

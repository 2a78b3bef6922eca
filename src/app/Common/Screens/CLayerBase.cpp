#include "app/Common/Screens/CLayerBase.h"

#include <algorithm>

#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Sound/MusicDirector.h"
#include "engine/draw/ColorLayer.h"
#include "engine/scene/Director.h"
#include "engine/scene/Guard.h"

namespace {

// Reaches above and below its screen, so that it fills a window of any shape.
class DarkCover final : public ColorLayer {
public:
    explicit DarkCover(const CLayerBase& screen)
        : ColorLayer(Color::black.withAlpha(200), {designSize.width, designSize.height + 2 * reach}), screen_(screen) {
        pos.y = -reach;
    }

    void draw(Renderer& renderer, const Paint& paint) override {
        if (screen_.showsDarkCover()) ColorLayer::draw(renderer, paint);
    }

private:
    static constexpr float reach = 1500;

    const CLayerBase& screen_;
};

// A scene may open a screen while it is still being built, before it runs.
Node& holderFor(Mortal& opener) {
    if (auto* screen = dynamic_cast<CLayerBase*>(&opener); screen && screen->alive() && !screen->closing())
        return *screen;
    if (auto* scene = dynamic_cast<Scene*>(&opener)) return scene->content();
    return the<Director>().running().content();
}

std::vector<Node*> screensOn(const Node& holder) {
    std::vector<Node*> screens = holder.children();
    std::erase_if(screens, [](Node* node) { return !dynamic_cast<CLayerBase*>(node); });
    return screens;
}

}  // namespace

CLayerBase& CLayerBase::present(Mortal& opener, const std::function<Owned<CLayerBase>()>& build) {
    Node& holder = holderFor(opener);
    const std::vector<Node*> earlier = screensOn(holder);
    Owned<CLayerBase> screen = build();
    screen->opener_ = opener;
    screen->z = std::max({screen->z, popupZ, earlier.empty() ? 0 : earlier.back()->z});
    for (Node* other : screensOn(holder))
        if (std::ranges::count(earlier, other) == 0) other->z = std::max(other->z, screen->z + 1);
    return holder.add(std::move(screen));
}

void CLayerBase::init() {
    touch = TouchMode::swallows;
    if (params_.bDark) darkCoverNode_ = &add<DarkCover>(*this);
    contentNode_ = &add<Layer>();
    initFrame();
    // A step that gives up may have left unmade what the next ones use.
    for (const auto step : {&CLayerBase::initUI, &CLayerBase::setCSBText, &CLayerBase::updateUI})
        if (!closing_) (this->*step)();
    showEnterAnim();
}

void CLayerBase::showEnterAnim() {
    if (closing_) {
        // Not at once: its opener has yet to set `onClose`.
        visible = false;
        contentNode_->after(0, [this] { entryEnded(); });
    } else if (params_.animType == LBAnimType::SCALEOUT) {
        contentNode_->setScale(0.2f);
        contentNode_->run(
            seq(scaleTo(0.3, 1, ease::elasticOut(1)), call([this] { cbEnterAnim(); }), call([this] { entryEnded(); })));
    } else {
        entryEnded();
    }
}

void CLayerBase::entryEnded() {
    canExit_ = true;
    if (closing_) LBExit();
}

void CLayerBase::deleteMe(Changed changed) {
    if (changed == Changed::yes) markChanged();
    if (!std::exchange(closing_, true) && canExit_) LBExit();
}

void CLayerBase::LBExit() {
    if (alive() && (!opener_ || *opener_)) guarded([this] { tellOpener(); });
    remove();
}

void CLayerBase::closeWithSound() {
    MusicDirector::playUIClose();
    deleteMe();
}

Control& CLayerBase::addCloseButton(Node& holder) {
    auto& button = holder.add<UIButtonEx>("IMGUI/Common/close.png");
    button.onClick = [this] { closeWithSound(); };
    return button;
}

void CLayerBase::setDarkCoverVisible(bool shown) {
    if (darkCoverNode_) darkCoverNode_->visible = shown;
}

// Whether it is a screen that brings a dark cover: its own, or a popup's.
bool CLayerBase::darkens(const Node& node) {
    const auto* screen = node.visible ? dynamic_cast<const CLayerBase*>(&node) : nullptr;
    if (!screen) return false;
    if (screen->darkCoverNode_ && screen->darkCoverNode_->visible) return true;
    return std::ranges::any_of(node.drawOrder(), [](const auto& child) { return darkens(*child); });
}

bool CLayerBase::showsDarkCover() const {
    if (!darkCoverNode_ || !darkCoverNode_->shown()) return false;
    for (const Node* node = darkCoverNode_; node->parent(); node = node->parent()) {
        const auto& siblings = node->parent()->drawOrder();
        for (auto inFront = siblings.rbegin(); inFront->get() != node; ++inFront)
            if (darkens(**inFront)) return false;
    }
    return true;
}

// While the frame is still small, the second half of a double tap would lie outside it.
bool CLayerBase::touchBegan(const Touch&) {
    touchedDuringEntry_ = !canExit_;
    return true;
}

void CLayerBase::touchEnded(const Touch& finger) {
    if (frame_ && !closing_ && !touchedDuringEntry_ && !frame_->hits(finger.point)) touchedOutside();
}

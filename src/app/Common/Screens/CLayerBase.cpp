#include "app/Common/Screens/CLayerBase.h"

#include <algorithm>
#include <cmath>

#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Network/HttpComm.h"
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

// Hangs on a node and takes a screen that lies elsewhere along with it.
class Leash final : public Node {
public:
    explicit Leash(Node& screen) : screen_(screen) {}
    ~Leash() override { pull(); }

private:
    // A scene that is being covered has stopped running by now.
    void onExit() override {
        if (screen_ && screen_->parent() && screen_->parent()->running()) pull();
    }
    void pull() {
        if (screen_) screen_->remove();
    }

    Weak<Node> screen_;
};

bool isOrdinaryScreen(const Node& node) {
    return node.z < Over::loading && dynamic_cast<const CLayerBase*>(&node);
}

// Whether a popup on that screen would be out of sight.
bool isHiddenOrCovered(const Node& screen) {
    if (!screen.shown()) return true;
    for (const Node* node = &screen; node->parent(); node = node->parent()) {
        const auto& siblings = node->parent()->drawOrder();
        for (auto inFront = siblings.rbegin(); inFront->get() != node; ++inFront)
            if ((*inFront)->visible && isOrdinaryScreen(**inFront)) return true;
    }
    return false;
}

// What lies on a scene itself, and not in its content, is in front of all the content.
Node& groundOf(Node* node) {
    Node* below = nullptr;
    for (; node; below = std::exchange(node, node->parent()))
        if (auto* scene = dynamic_cast<Scene*>(node)) return below && below->z > 0 ? *scene : scene->content();
    return the<Director>().running().content();
}

// Shrinks a layout that reaches over the window's edge, about the window's middle, wherever it has its anchor.
void fitIntoWindow(Node& layout) {
    constexpr float overhang = 12;  // of the close button, and as much below
    const Point middle = designSize.center();
    const Rect box = layout.box();
    const float reach = std::max(box.top() - middle.y, middle.y - box.bottom()) + overhang;
    const float scale = the<Director>().visibleSize().height / 2 / std::min(reach, middle.y);
    if (scale >= 1) return;
    layout.setScale(scale);
    layout.pos = middle + (layout.pos - middle) * scale;
}

}  // namespace

struct CLayerBase::Place {
    Node* holder;
    Node* host = nullptr;
    Node* from = nullptr;  // the opener, or what a closed one belonged to
};

// A scene or a screen may open one while it is still being built, before it has a parent.
CLayerBase::Place CLayerBase::placeFor(Mortal& opener) {
    Node* from = dynamic_cast<Node*>(&opener);
    for (Node* node = from; node;) {
        auto* screen = dynamic_cast<CLayerBase*>(node);
        if (screen && screen->alive() && !screen->closing_)
            return {isHiddenOrCovered(*screen) ? &groundOf(screen) : screen, screen, from};
        if (screen && screen->host_) {
            node = from = screen->host_.get();
        } else if (!screen && node->alive() && !node->parent() && !dynamic_cast<Scene*>(node)) {
            return {&groundOf(nullptr), node, from};  // a page that is being built
        } else {
            node = node->parent();
        }
    }
    return {&groundOf(from), nullptr, from};
}

int CLayerBase::frontZ(const Node& holder) {
    int front = popupZ;
    for (const auto& child : holder.drawOrder())
        if (child->z < Over::loading || dynamic_cast<const CLayerBase*>(&holder)) front = std::max(front, child->z);
    return front;
}

CLayerBase& CLayerBase::present(Mortal& opener, const Build& build) {
    Place place = placeFor(opener);
    const std::vector<Node*> earlier = place.holder->children();
    int front = frontZ(*place.holder);
    for (const Node* child : earlier)
        if (place.from && child->holds(*place.from)) front = std::max(front, child->z);

    Owned<CLayerBase> screen = build();
    screen->opener_ = opener;
    if (screen->params_.over) {
        screen->z = screen->params_.over;
        return (dynamic_cast<Scene*>(&opener) ? *place.holder : groundOf(nullptr)).add(std::move(screen));
    }
    screen->z = front;
    screen->host_ = place.host;
    if (place.host && place.host != place.holder) place.host->add<Leash>(*screen);
    if (auto* scene = dynamic_cast<Scene*>(place.holder)) screen->pos.y += scene->content().pos.y;
    for (Node* other : place.holder->children())
        if (isOrdinaryScreen(*other) && std::ranges::count(earlier, other) == 0)
            other->z = std::max(other->z, front + 1);
    return place.holder->add(std::move(screen));
}

CLayerBase& CLayerBase::giveWay(const Build& build) {
    closing_ = true;
    CLayerBase& next = present(*this, build);
    const auto handOver = [this, next = Weak(next)] {
        if (!next) return;
        next->opener_ = opener_;
        next->onClose = std::exchange(onClose, nullptr);
        if (changed_ == Changed::yes) next->markChanged();
        if (host_ && !next->host_) (next->host_ = host_)->add<Leash>(*next);
        remove();
    };
    // One that is still being built has yet to be given its opener and its `onClose`.
    if (parent())
        handOver();
    else
        contentNode_->after(0, handOver);
    return next;
}

void CLayerBase::hideWhile(Node& other) {
    hiddenBy_ = other;
    contentNode_->visible = false;
    Node& watch = add<Node>();
    watch.everyFrame([this, &watch](double) {
        if (hiddenBy_) return;
        contentNode_->visible = true;
        watch.remove();
    });
}

Ui CLayerBase::loadCsbFile(std::string_view name) {
    const Ui ui = Ui::load(*contentNode_, name);
    if (!ui_) ui_ = ui;
    return ui;
}

Ui CLayerBase::loadWhole(std::string_view name) {
    const Ui ui = loadCsbFile(name);
    fitIntoWindow(ui.root());
    return ui;
}

void CLayerBase::loadDialog(std::string_view name, Outside closesBy) {
    const Ui ui = loadWhole(name);
    addCloseButton(ui.get("closeBtnNode"));
    closeOnTouchOutside(ui.root(), closesBy);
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

bool CLayerBase::dismiss() {
    if (awaitsAnswer(*this)) return false;
    deleteMe();
    return true;
}

void CLayerBase::closeWithSound() {
    if (dismiss()) MusicDirector::playUIClose();
}

Control& CLayerBase::addCloseButton(Node& holder) {
    auto& button = holder.add<UIButtonEx>("IMGUI/Common/close.png");
    button.name = "btnClose";
    button.onClick = [this] { closeWithSound(); };
    leavesBy(button);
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

void CLayerBase::closeOnTouchOutside(Node& frame, Outside closesBy) {
    frame_ = frame;
    closesBy_ = closesBy;
}

// While the frame is still small, a tap on what it will cover would lie outside it.
bool CLayerBase::touchBegan(const Touch& finger) {
    touchMayClose_ = canExit_;
    if (closesBy_ == Outside::press) judgeOutside(finger);
    return true;
}

void CLayerBase::touchMoved(const Touch& finger) {
    constexpr float tremble = 10;  // points
    const Point way = finger.travel();
    if (closesBy_ == Outside::tap && std::max(std::abs(way.x), std::abs(way.y)) > tremble) touchMayClose_ = false;
}

void CLayerBase::touchEnded(const Touch& finger) {
    if (closesBy_ == Outside::lift || closesBy_ == Outside::tap) judgeOutside(finger);
}

void CLayerBase::judgeOutside(const Touch& finger) {
    if (frame_ && !closing_ && touchMayClose_ && !frame_->hits(finger.point)) touchedOutside();
}

bool awaitsAnswer(const Node& place) {
    return the<HttpComm>().isAwaited([&](const RequestTarget& sender) {
        const auto* node = dynamic_cast<const Node*>(&sender);
        return node && place.holds(*node);
    });
}

bool leaveScene() {
    Scene& scene = the<Director>().running();
    if (awaitsAnswer(scene)) return false;
    the<Director>().pop(scene);
    return true;
}

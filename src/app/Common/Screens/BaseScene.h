#pragma once

#include "app/Network/NetScene.h"
#include "app/Network/RequestTarget.h"

class LoadLayer;
class RollingNode;
class Sprite;

// The frame of the game's full scenes: borders above and below the content on a tall window, the tutorial's blockers,
// the touch view, the marquee, the loading layer and Android's back key. Its content takes no touches for half a second
// after each entry. Overrides of `onEnter`, `onExit` and `fit` call these.
class BaseScene : public NetScene, public RequestTarget {
public:
    BaseScene();

    static BaseScene* current();  // the running scene, when it is one

    bool fillsWindow = false;  // its content reaches beyond the design's height: there are no borders
    bool RedGiftFig = false;   // a scene that shows red gifts; it shows the world's broadcasts too

    template <class T>
    T& addHomeChild(Owned<T> node, int zOrder = 0, std::string_view nodeName = {}) {
        node->z = zOrder;
        if (!nodeName.empty()) node->name = nodeName;
        return content().add(std::move(node));
    }

    // Hidden until the tutorial shows them.
    Node& touchLayer() const { return *touchLayer_; }    // for guided steps
    Node& touchLayer1() const { return *touchLayer1_; }  // for the guides that open a feature
    RollingNode& marquee() const { return *marquee_; }

    // One hold on `inputLock`, which also ends when the scene is left.
    void setTouchViewEnabled(bool blocks) { block_ = blocks ? inputLock.hold() : nullptr; }

    enum class Motion { atOnce, animated };
    void loadProgress(double percent, Motion = Motion::atOnce);  // shows the loading layer
    void loadEnd();

    void fit(Size visibleSize) override;

protected:
    void onEnter() override;
    void onExit() override;
    bool backKeyPressed() override;
    // What the player taps to leave the scene: a node of its content.
    void leavesBy(std::string_view node) { wayOut_ = content().seek(node); }

private:
    Sprite* lowerBar_;
    Sprite* upperBar_;
    Node* touchLayer_;
    Node* touchLayer1_;
    RollingNode* marquee_;
    Weak<Node> touchNode_, wayOut_;
    Weak<LoadLayer> loadLayer_;
    Lock::Token block_;
    bool hearsBackKey_ = false;
};

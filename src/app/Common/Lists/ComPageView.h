#pragma once

#include <array>
#include <optional>

#include "engine/scene/Node.h"

// Shows one page of a row at a time; a swipe or an arrow turns to its neighbour. It has three containers, whatever the
// number of pages, which change roles with each turn, and asks its owner to fill the one that comes up next. The two
// side pages are filled 0.1 s after the first; until then the view ignores touches and turns.
//     const auto fill = [](const ComPageView::Page& page) {
//         page.node.removeChildren();
//         page.node.add<WaveCell>(page.index);
//     };
//     holder.add<ComPageView>(ComPageView::Params{.rect = {{}, {620, 300}}, .maxCnt = 3, .fncb = fill});
class ComPageView : public Node {
public:
    struct Page {
        Node& node;      // of the page's size; it still holds what it was last filled with
        int index;       // to draw, counted from 0 and wrapped round the row's ends, looping or not
        int curIndex;    // that shows in the middle
        bool isChanged;  // the player has just turned to `curIndex`
        bool isRefresh;  // the middle page of a fresh start, or the side page after `leftOrRightNoAction`
    };
    struct Params {
        Rect rect{{}, designSize};
        int maxCnt = 0;  // at least 1
        int curIndex = 0;
        bool bLoop = false;
        bool verticalTouch = false;  // leaves a mostly vertical gesture to the pages
        bool bSwallow = true;
        int limitMin = 0;
        std::optional<int> limitMax;  // none: the last page
        Callback<const Page&> fncb;   // first called while the view is being made
        // True as a slide starts, false when it has sprung back. A turn ends in a fill with `isChanged` instead.
        Callback<bool> touchcb;
    };

    explicit ComPageView(Params);

    int limitMin, limitMax;  // the pages that the player may reach when the row doesn't loop

    int curIndex() const { return curIndex_; }
    int maxCnt() const { return params_.maxCnt; }
    bool canTouch() const { return built_ && !sliding_; }
    Node& leftNode() const { return *containers_[0]; }
    Node& centerNode() const { return *containers_[1]; }
    Node& rightNode() const { return *containers_[2]; }

    // In both, `right` moves the row to the right, to the previous page.
    void setPosRightOrLeft(bool right);    // for arrow buttons
    void leftOrRightNoAction(bool right);  // at once and past the limits, to keep up with another page view
    void setIndexAndRefresh(int index);    // empties all three containers and fills them anew
    void setTouchSwallow(bool swallows) { touch = swallows ? TouchMode::swallows : TouchMode::shares; }

    bool hits(Point world) const override { return params_.rect.contains(fromWorld(world)); }

private:
    enum class Gesture { none, undecided, vertical, horizontal };
    enum class Cause { neighbour, turn, refresh };

    void init() override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override;

    // A `way` is -1 towards the previous page and 1 towards the next.
    float width() const { return params_.rect.size.width; }
    int wrapped(int index) const { return (index % maxCnt() + maxCnt()) % maxCnt(); }
    bool atLimit(int way) const;
    bool barred(int way) const;
    void tellLimit(int way) const;
    void fill(int way, Cause);
    void arrange();
    void rotate(int way, Cause);
    void slideTo(float x, std::function<void()> then);
    void turn(int way);
    void springBack(std::optional<int> refusedWay = {});

    Params params_;
    int curIndex_ = 0;
    Node* strip_ = nullptr;  // at x = 0 while at rest
    std::array<Node*, 3> containers_{};
    bool built_ = false;
    bool sliding_ = false;
    Gesture gesture_ = Gesture::none;
    Point applied_;  // the last point of the finger that the strip has followed
};

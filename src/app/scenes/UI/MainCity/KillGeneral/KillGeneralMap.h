#pragma once

#include "engine/scene/Node.h"

class KillGeneralBoxBtn;
class KillGeneralBuildBtn;
class QVScrollView;

// The way through the pass: fifteen barriers with their boxes on a wide map, and an arrow to what comes next. It shows
// by itself what has changed while a battle or a box lay over it, and is built anew when the course is another one.
class KillGeneralMap final : public Node {
public:
    static constexpr int boxTags = 1000;  // the tag of box 1 is the next

    explicit KillGeneralMap(Callback<int> callback) : callback_(std::move(callback)) {}  // it hears the tapped tag

    void updateBuilds();
    void openBox(int id, Callback<> done);
    void bringUpToDate();
    void showAnew();      // with a record that somebody else has asked for, whatever has changed
    void dropBuildBox();  // the next three come into sight, one after the other
    Node& building(int barrier) const;

private:
    void init() override;
    void onEnter() override { bringUpToDate(); }
    void initBuilds();
    void clearBuilds();
    void updateArrowAndScroll();
    void celebrate();

    Callback<int> callback_;
    QVScrollView* scroll_ = nullptr;
    Node* land_ = nullptr;
    Node* arrow_ = nullptr;
    Weak<Node> party_;
    std::vector<KillGeneralBuildBtn*> buildBtnArr_;
    std::vector<KillGeneralBoxBtn*> boxBtnArr_;
    int oldBarrierId_ = 0, takenBoxes_ = 0;  // as it shows them
    bool enterAgain_ = false;
};

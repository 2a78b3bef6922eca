#pragma once

#include "engine/figure/FigureData.h"
#include "engine/scene/Node.h"

class Sprite;

// A part of a figure, and its child: `pos` is the bone's point in the figure's space. The animation owns its place,
// opacity and visibility; whatever is added to it (particles, an icon) goes along. Of its displays, in slots counted
// from 0, it shows one at a time.
class Bone final : public Node {
public:
    static constexpr int nothing = -1;

    explicit Bone(std::shared_ptr<const FigureData::Bone>);

    // For this figure alone. A picture keeps its own size and takes the anchor that the file gives that slot, or else
    // slot 0. A node is placed as a child of the bone.
    void setDisplay(int slot, std::string_view pictureFile);
    void setDisplay(int slot, Owned<Node>);

    void select(int slot);                // what shows where the animation has no display keys
    void force(std::optional<int> slot);  // whatever the keys say; none hands the choice back
    int display() const { return forced_.value_or(keyed_.value_or(selected_)); }

private:
    friend class Figure;

    void init() override { showDisplay(); }
    void catchUp() override;
    void setKeyed(std::optional<int> slot);
    const FigureData::Display* displayIn(int slot) const;
    void dropNodeIn(int slot);
    void showDisplay();

    std::shared_ptr<const FigureData::Bone> data_;
    std::map<int, FigureData::Display> pictures_;
    std::map<int, Weak<Node>> nodes_;
    Weak<Sprite> sprite_;
    int selected_;
    std::optional<int> keyed_, forced_;
};

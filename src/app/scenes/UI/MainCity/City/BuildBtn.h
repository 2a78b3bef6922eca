#pragma once

#include "app/Common/Buttons/TapControl.h"

class Sprite;

// What can be touched of a building that is painted into the city's map, and its name plate. It shares its touches
// with the map, which is dragged by the same finger.
class BuildBtn final : public TapControl {
public:
    enum class Variant { plain, plateAside };

    explicit BuildBtn(int id, Variant = Variant::plain);

    // Whether another building's sign lies there: a sign is the door of its own building, whatever stands around it.
    std::function<bool(Point world)> isForeignSign;

    Sprite& nameSp() const { return *nameSp_; }
    bool hasSignAt(Point world) const;
    bool getIsTouch(Point) const;  // in its own space
    bool hits(Point world) const override;

private:
    void init() override;
    void pressChanged() override { armShow->visible = pressed(); }
    // Sideways on the screen: the map moves along with the finger.
    Point travelOf(const Touch& finger) const override { return {finger.travel().x, TapControl::travelOf(finger).y}; }

    int id_;
    Variant variant_;
    Rect touchRect, touchRect1;
    Sprite* nameSp_ = nullptr;
    Node* armShow = nullptr;
};

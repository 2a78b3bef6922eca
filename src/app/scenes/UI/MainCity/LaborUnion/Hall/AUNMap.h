#pragma once

#include "app/Common/Screens/Ui.h"

class AUNMapBtn;
class QVScrollView;
class Walkers;

// The grounds of the guild: buildings on a wide picture that scrolls over a slower one, with the player and up to seven
// other members walking about. A button shows or hides those others, which the device remembers.
class AUNMap final : public Node {
public:
    explicit AUNMap(Callback<int> callback) : callback_(std::move(callback)) {}  // it hears the number of a building

    Node& nameOf(int building) const { return *names_.at(building); }  // the name image, which carries the marks
    void updateCreatPlayer();

private:
    void init() override;
    void animate(double) override;
    void addControls();
    void addBuildings();
    void choose(int building);

    Callback<int> callback_;
    QVScrollView* scroll_ = nullptr;
    Node *near_ = nullptr, *far_ = nullptr;
    Walkers* walkers_ = nullptr;
    std::map<int, Node*> names_;
    std::vector<AUNMapBtn*> buildBtnArr;
    bool isChosen_ = false;  // by the touch that ends in this frame
};

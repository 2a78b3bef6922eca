#pragma once

#include "app/Common/Screens/Ui.h"

class AUNMapBtn;
class ComHeroArmature;
class QVScrollView;

// The grounds of the guild: buildings on a wide picture that scrolls over a slower one, with the player and up to seven
// other members walking about. A button shows or hides those others, which the device remembers.
class AUNMap final : public Node {
public:
    explicit AUNMap(Callback<int> callback) : callback_(std::move(callback)) {}  // it hears the number of a building

    Node& nameOf(int building) const { return *names_.at(building); }  // the name image, which carries the marks
    void updateCreatPlayer();

    enum class Others { shown = 1, hidden };
    void setPlayerShow(std::optional<Others> = {});  // none: as the device remembers

private:
    void init() override;
    void animate(double) override;
    void addControls();
    void addBuildings();
    void addWalkers();

    Callback<int> callback_;
    Ui ui_;
    QVScrollView* scroll_ = nullptr;
    Node *near_ = nullptr, *far_ = nullptr, *walkers_ = nullptr;
    std::map<int, Node*> names_;
    std::vector<AUNMapBtn*> buildBtnArr;
    std::vector<ComHeroArmature*> others_;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"

class ComHeroArmature;
class Figure;
struct MineVisitor;

// The mine: the player's leader at a vein of gems, with others strolling behind. A dig runs from its reply through the
// swing and the falling gems to the list of them; meanwhile only the way back is open, and leads past that list.
class GemDigLayer final : public CLayerBase {
private:
    enum class Visitors { shown = 1, hidden = 2 };  // as the device keeps it
    struct Digger {
        ComHeroArmature* body;
        Node* plates;  // name, title and guild
    };

    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;

    void addButtons();
    void showPurse();
    void showFreeDigs();
    void showVisitors(Visitors);
    void addFigures();
    void fadeNames(double seconds) const;
    ComHeroArmature& addFigure(Node& holder, const MineVisitor&, Color);
    Figure& vein();

    void openGems();
    void pickDigs();
    void dig(int64_t times, Shown);
    void setDigging(bool);
    void dropAwards();
    void showFind(Callback<> onClose = {});
    void drop(const std::string& stuffId, Callback<> afterwards);

    std::vector<StandardButton*> controls_;
    Figure* vein_ = nullptr;         // nothing while it loads
    ComHeroArmature* me_ = nullptr;  // the same
    std::vector<Digger> diggers_;    // the nearest first
    Shown price_;                    // of one dig
    bool digging_ = false;
    int nextSide_ = 1;  // of a falling gem: 1 is the right
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Leader/GemBearer.h"

class BtnListNode;

// The gem inlay screen: the worn god weapon or a decoration amid its holes, beside the gems that the player owns. It
// opens holes, takes all gems out and composes all stacks; a tap on a gem opens its cards.
class GemLayer final : public CLayerBase {
public:
    static constexpr char guide[] = "4_2_2_2";

    explicit GemLayer(int tab = 1) : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, bearer_{tab - 1} {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override { updateUI(); }

    void addTabs();
    void showBearer();
    void showHole(Node& place, int number, const GemHole&);
    void fillCell(const Ui& cell, const std::string& gemId);
    void myNewBie();

    void holeTapped(int number);
    void askToOpen(int number);
    void unloadAll();
    void composeAll();

    GemBearer bearer_;
    std::vector<std::string> gemIds_;
    BtnListNode* tabs_ = nullptr;
    GridView* list_ = nullptr;
};

#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Rules/StuffInfo.h"

class ComStuffHead;
class Particles;

// The results of a draw, one by one: a light flies in and bursts into each icon; a hero is revealed, and then walks
// about. A touch speeds up all but the reveals. It fills the screen.
class DrawSequence final : public Layer {
public:
    enum class Highlight { none, shards, wholeOnes };
    struct Show {
        std::vector<StuffInfo> results;
        std::string extraGift;
        Highlight highlight = Highlight::wholeOnes;
        bool onPanel = false;
        Callback<> onEnd;
    };

    void doFlash(Show);
    void killFlash();
    static Point placeOf(int index, int count);  // counted from 0

    bool hits(Point) const override { return true; }

private:
    enum class Mode { notRunning, normal, fast };

    void init() override;
    bool touchBegan(const Touch&) override;
    bool isHighlighted(const StuffInfo&) const;
    void flashAction(int index);
    void IconAcion(int index);
    void reveal(int index);
    void createHero(const StuffInfo&, float x);

    Ui ui_;
    Show show_;
    Mode mode_ = Mode::notRunning;
};

// Names a drawn thing so that it can be read on the landscape: in a pale shade of its colour, on a patch of ink.
ComStuffHead& showNameOnInk(ComStuffHead&);

#pragma once

#include "app/Common/Toolkit.h"

class MainHeroLayer;

// What one tab of the leader screen shows. It is made when its tab is first chosen, and from then on only hidden and
// shown. Its layout has the design size and lies over the screen's: the leader stands around (302, 420) with his
// numbers below y = 140, and the empty panel reaches from (628, 54) to (1204, 696).
class LeaderPage : public UiNode, public RequestTarget {
public:
    virtual void chosenAgain() {}                       // its tab is selected, and not for the first time
    virtual bool showsPicture() const { return true; }  // false: it puts a figure in the picture's place

protected:
    LeaderPage(MainHeroLayer& screen, std::string_view layout) : UiNode(layout), screen_(screen) {}

    MainHeroLayer& screen_;
};

// Each page's own file defines its function.
Owned<LeaderPage> makeEquipPage(MainHeroLayer&);
Owned<LeaderPage> makeDecorationPage(MainHeroLayer&);
Owned<LeaderPage> makeFashionPage(MainHeroLayer&);  // the items have just been refreshed, as before `chosenAgain`
Owned<LeaderPage> makeShaperPage(MainHeroLayer&);

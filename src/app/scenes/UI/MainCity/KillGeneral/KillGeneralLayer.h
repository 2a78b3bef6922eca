#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Network/RequestTarget.h"

class KillGeneralMap;

// The buttons around the map of the pass, and what a tap on the map leads to.
class KillGeneralLayer final : public Node, public RequestTarget {
public:
    void cbKillGeneralMap(int tag);  // of a building or box

private:
    void init() override;
    void onEnter() override;
    void updateUI();

    void cbRequest(Request, const Json&) override;
    void showNewCourse();
    void tapBarrier(int barrier);
    void tapBox(int box);
    void chooseTeam();
    void openBox(int box);
    void showBigBox(int64_t boxCount);
    void findBoxCb();
    void sweep();
    void askReset();

    Ui ui_;
    KillGeneralMap* map_ = nullptr;
};

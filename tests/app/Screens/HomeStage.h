#pragma once

#include "app/Screens/ScreenTable.h"

class BaseScene;

// A player on a full scene that shows nothing but a landscape: where the table's screens are reached from.
class HomeStage : public TestStage {
public:
    explicit HomeStage(const Stage::Options& options = {}) : HomeStage(ScreenRow::wellOff(), options) {}
    explicit HomeStage(const TestAccount&, const Stage::Options& = {}, int featureLevel = 1);

    void enterHome();  // a new home scene, in the place of the running one
    // The home scene runs and takes touches, shows no more than at first, and no request is under way.
    bool atHome();
    // The home scene is gone, as after a logout, or a lost battle's advice has led back to it on a jump that only
    // the city ends.
    bool isAstray();
    bool holdsMoreThanAtFirst() { return all<Node>().size() > nodesAtHome_; }
    void tapWayOut(std::string_view wayOut);  // of a `ScreenRow`; nothing when that node isn't shown

private:
    size_t shownThings();

    Weak<BaseScene> home_;
    size_t shownAtHome_ = 0, nodesAtHome_ = 0;
};

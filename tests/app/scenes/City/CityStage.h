#pragma once

#include "app/TestStage.h"
#include "app/scenes/UI/MainCity/City/City.h"

// A player who has logged in and stands in the city, with the notice board out of the way.
class CityStage : public TestStage {
public:
    explicit CityStage(const TestAccount& player = account().full(), const Options& = {});

    City& city() { return *ComFunc::getCity(); }
    bool isRed(const std::string& door) { return shows(door + "/redTip"); }
    bool isLocked(const std::string& door) { return shows(door + "/littleLock"); }
};

void enterCity(TestStage&);  // the same for any stage that is logged in

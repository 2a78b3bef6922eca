#pragma once

#include "app/TestStage.h"

class BaseScene;

// A well-off player on a full scene that shows nothing but a landscape: where the table's screens are reached from.
class HomeStage : public TestStage {
public:
    explicit HomeStage(const Stage::Options& = {});

    // The home scene runs and takes touches, shows no more than at first, and no request is under way.
    bool atHome();
    void tapWayOut(std::string_view wayOut);  // of a `ScreenRow`; nothing when that node isn't shown
    // Pictures that are shown but missing, and texts that are bare language keys.
    std::vector<std::string> blemishes();

private:
    size_t shownThings();

    Weak<BaseScene> home_;
    size_t shownAtHome_ = 0;
};

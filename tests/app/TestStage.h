#pragma once

#include "app/Session.h"
#include "stage/Stage.h"

// The stage with the game on it: the shipped content on the search path and a loaded session.
class TestStage : public Stage {
public:
    TestStage();
    ~TestStage() override;

private:
    Services game_;
};

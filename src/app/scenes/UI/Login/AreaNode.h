#pragma once

#include "engine/scene/Node.h"

// The chooser's body for a group of ten servers, in two columns. Calls back with the id of an open one that is tapped.
class AreaNode final : public Node {
public:
    static constexpr int groupSize = 10;

    AreaNode(int group, Callback<const std::string&> onChosen) : group_(group), onChosen_(std::move(onChosen)) {}

    // The display positions of a group; groups count from 1.
    static int firstOf(int group) { return (group - 1) * groupSize + 1; }
    static int lastOf(int group) { return group * groupSize; }

private:
    void init() override;

    int group_;
    Callback<const std::string&> onChosen_;
};

#pragma once

#include "app/Common/Lists/TabList.h"

// The award hub's list of entries, as its store holds them.
class AwardList final : public TabList {
public:
    // Reads the store anew. The entry that is selected then is reported, whether it is new or not.
    void updateUI(std::optional<int> select = {});
};

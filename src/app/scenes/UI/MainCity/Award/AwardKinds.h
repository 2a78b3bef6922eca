#pragma once

#include "app/Common/Hub/ActivityPage.h"

// How the award hub shows the entries of one id.
struct AwardKind {
    enum class Title { entry, groundOnly, none };

    std::string_view id;
    std::string_view icon;
    Title title = Title::entry;
    Owned<ActivityPage> (*makePage)(ActivityHost&) = nullptr;

    static const AwardKind& of(std::string_view id);  // an unknown one has a title, and nothing else
};

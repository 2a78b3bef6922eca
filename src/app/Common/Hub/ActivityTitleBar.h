#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Activities/ActivityEntry.h"

// The strip over an event's page: its name, and how long it has left. It takes the place of the hub's own title, 700
// points wide; a page's layout keeps the node at [360, 499].
//     ui_.keep<ActivityTitleBar>("titleBar").show(entry_);
class ActivityTitleBar final : public UiNode {
public:
    ActivityTitleBar() : UiNode("CSB/MainCity/Activity/ActivityTitleBar.csb") {}

    void show(const std::string& title, int64_t endTime);
    void show(const ActivityEntry& entry) { show(entry.myNameNew, entry.value["end_time"].toInt()); }

    // For a page with a countdown alone: "Ends in 3 days, 04:12:09", or that it is over.
    static std::string timeLeft(int64_t seconds);

private:
    void endPulse();
};

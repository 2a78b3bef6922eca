#pragma once

#include "app/Common/Hub/ClaimList.h"

// The rows of an event that counts what the player does, or sells. `kind` is the event's id, and chooses the words.
namespace NewActiveRows {

// On "CSB/MainCity/Activity/dayByDayNode.csb". `act` hears of a tap that leads on; the others are answered here.
void show(const Ui& cell, std::string_view kind, const ClaimRow&, Callback<> act);
std::string getCellNodeDesc(std::string_view kind, const ClaimRow&);  // of an unknown kind: its own "desc"

// From the tap to the claim: what it costs has to be there, and where the player may choose, he does. `claim` hears the
// choice, or nothing where there is none.
void claim(Node& page, const ClaimRow&, Callback<const Json&> claim);

}  // namespace NewActiveRows

// The page of all such events: the title bar, what it is about, and the rows.
class NewActiveMainLayer final : public ClaimListPage {
public:
    explicit NewActiveMainLayer(ActivityHost& host)
        : ClaimListPage(host, "CSB/MainCity/Activity/NewActiveMainLayer.csb",
                        "CSB/MainCity/Activity/dayByDayNode.csb") {}

private:
    void showEntry() override;
    void showRow(const Ui& cell, const ClaimRow&) override;
};

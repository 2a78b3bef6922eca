#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The player's mails, the latest first. Each opens in a popup; awards are claimed, and empty mails deleted, one by one
// or all at once. Opened from the city's left bar.
class EmailLayer final : public CLayerBase {
public:
    EmailLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void showMails();
    void showMail(const std::string& mailId);
    void claimAll();
    void deleteAll();

    GridView* list_ = nullptr;  // from the first reply on
};

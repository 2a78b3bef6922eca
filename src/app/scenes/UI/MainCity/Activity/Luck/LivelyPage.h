#pragma once

#include "app/Common/Hub/ActivityPage.h"
#include "app/Network/RequestTarget.h"

class RecordList;

// The page of an event that the whole area shares. Its layout has the nodes "titleBar" and "record", the latter as
// large as the list of what others have won or bought. Now and then it looks at what has happened since.
class LivelyPage : public ActivityPage, public RequestTarget {
protected:
    using ActivityPage::ActivityPage;

    void initUI() override;
    void showEntry() override;
    void cbRequest(Request, const Json&) override;

    // Buttons that rest from the tap that spends until its result has been shown.
    StandardButton& addButton(std::string_view path, const ButtonLook&, Callback<> onClick);
    void enableBtn(bool);
    void requestRefused(Request) override { enableBtn(true); }

private:
    std::vector<StandardButton*> buttons_;
    bool busy_ = false;
    RecordList* record_ = nullptr;
};

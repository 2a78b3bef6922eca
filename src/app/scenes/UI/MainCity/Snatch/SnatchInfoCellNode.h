#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Events/SnatchData.h"
#include "app/Network/RequestTarget.h"

// One good in one cycle, with the ways to its details and to its shares.
class SnatchInfoCellNode final : public UiNode, public RequestTarget {
public:
    enum class Form { narrow, wide };

    explicit SnatchInfoCellNode(Form form = Form::narrow)
        : UiNode(form == Form::wide ? "CSB/MainCity/Snatch/SnatchWideCell.csb"
                                    : "CSB/MainCity/Snatch/SnatchInfoCellNode.csb"),
          form_(form) {}

    void updateUI(const SnatchGood&);

private:
    void initUI() override;
    void join();
    void cbRequest(Request, const Json&) override;

    Form form_;
    SnatchGood good_;
};

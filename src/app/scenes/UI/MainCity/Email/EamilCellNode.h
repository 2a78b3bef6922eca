#pragma once

#include "app/Common/Screens/Ui.h"

struct EmailModule;

// A mail in the mailbox's list.
class EamilCellNode final : public UiNode {
public:
    EamilCellNode() : UiNode("CSB/MainCity/Email/EamilCellNode.csb") {}

    Callback<> onTap;

    void updateUI(const EmailModule&);

private:
    void initUI() override;
};

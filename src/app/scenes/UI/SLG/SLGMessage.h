#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/WorldMap/SLGData.h"

class GridView;

// The latest reports of the realm, a line each. A tab slides them in and out; at first they are out of sight.
class SLGMessage final : public UiNode {
public:
    SLGMessage() : UiNode("CSB/SLG/SLGMessage.csb") {}

private:
    void initUI() override;
    void updateListView();
    void showUi(bool shown);

    std::vector<SLGData::Message> rows_;
    GridView* list_ = nullptr;
    bool shown_ = false;
};

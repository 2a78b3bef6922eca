#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Social/OrderData.h"

class AOrderLayerBtnList;

// The rankings: their categories and kinds on the left, the first places of one on the right. Each is asked for once.
// Whoever opens it has asked which there are (`MainTotalTops`).
class AOrderLayer final : public CLayerBase {
public:
    explicit AOrderLayer(int category)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, category_(category) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    void choose(const std::string& type);
    void fill(const Ui& row, const Leaderboard::Row&, int index);
    std::string valueLine(const Json& record) const;

    int category_;
    std::string type_, shown_;  // the chosen kind, and the one whose rows are there
    std::map<std::string, Leaderboard> boards_;
    std::vector<Leaderboard::Row> rows_;
    AOrderLayerBtnList* tree_ = nullptr;
    GridView* list_ = nullptr;
};

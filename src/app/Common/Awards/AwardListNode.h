#pragma once

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Lock.h"
#include "engine/scene/Node.h"

class TableCell;
class TableView;

// A row of icons that scrolls sideways. It reaches from the node to the right, and from 20 points below it to 130
// above.
//     holder.add<AwardListNode>(ComFunc::TidyAwardData(row["award"]), AwardListNode::Params{.width = 560});
class AwardListNode : public Node {
public:
    struct Params {
        float width = 420;
        bool isShow = true;    // counts and tooltips
        bool force = false;    // tooltips also without counts
        bool spaced = false;   // an icon every 130 points instead of 120
        bool centred = false;  // a row that is shorter than the width stands in its middle
    };

    explicit AwardListNode(std::vector<StuffInfo> awards = {}) : AwardListNode(std::move(awards), Params{}) {}
    AwardListNode(std::vector<StuffInfo> awards, Params params) : awards_(std::move(awards)), params_(params) {}

    void upDateList(std::vector<StuffInfo> awards);
    void setTouch(bool scrolls);

    TableView& view() const { return *view_; }

protected:
    std::optional<std::vector<StuffInfo>> paid_;  // of an exchange: they stand first, with an arrow after them

private:
    void init() override;
    void reload();
    int arrowRow() const { return paid_ ? int(paid_->size()) : -1; }
    float cellSide() const { return params_.spaced ? 130 : 120; }
    void fill(TableCell&, int row);
    void addParts(TableCell&);

    std::vector<StuffInfo> awards_;
    Params params_;
    TableView* view_ = nullptr;
    Lock::Token standStill_;
};

// What is paid, an arrow, and what is received for it. `upDateList` changes only the latter.
class ExchargeAwardListNode final : public AwardListNode {
public:
    ExchargeAwardListNode(std::vector<StuffInfo> received, const Json& costMap, float width = 420, bool isShow = true);
};

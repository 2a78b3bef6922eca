#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Guild/RedBagData.h"

class ComUIArmature;

// The page of the packets that lie there, the latest first, beside what the player has grabbed. It looks each second
// whether a new one has come.
class UnRedBagSnatchNode final : public UiNode, public RequestTarget {
public:
    UnRedBagSnatchNode() : UiNode("CSB/MainCity/LaborUnion/RedBag/UnRedBagSnatchNode.csb") {}

    void updateUI();

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void infoUpdate();
    void fill(const Ui& row, const RedBagData::Envelope&);
    void showGrab(const Ui& row, const RedBagData::Grab&) const;
    void grab(const RedBagData::Envelope&);

    std::vector<RedBagData::Envelope> packets_;
    std::vector<RedBagData::Grab> grabs_;
    GridView* list_ = nullptr;
    GridView* records_ = nullptr;
    Weak<ComUIArmature> opening_;
    bool wasRed_ = false;
};

// How much each has grabbed of one packet, the most first.
class UnRedBagSnatchOrderNode final : public CLayerBase {
public:
    UnRedBagSnatchOrderNode(std::string sender, const Json& details)
        : CLayerBase{{.bDark = true}}, sender_(std::move(sender)), rows_(details["total"].items()) {}

private:
    void initUI() override;

    const std::string sender_;
    std::vector<Json> rows_;
};

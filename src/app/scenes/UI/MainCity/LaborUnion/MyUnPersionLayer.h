#pragma once

#include "app/Common/Buttons/BtnListNode.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Guild/LaborUnionData.h"

// The guild's members, and those who have applied.
class MyUnPersionLayer final : public CLayerBase {
public:
    MyUnPersionLayer() : CLayerBase{{.bDark = true}} {}

private:
    enum Tab { members = 1, applications };

    void initUI() override;
    void showTab(int tab);
    void showWaiting();

    BtnListNode* tabs_ = nullptr;
};

// The members by their posts. A tap leads to what can be done with one.
class MyUnPersionPerLayer final : public UiNode {
public:
    MyUnPersionPerLayer() : UiNode("CSB/MainCity/LaborUnion/MyUnPersionPerLayer.csb") {}

private:
    void initUI() override;
    void updateUI();
    void showMember(const Ui& row, const GuildMember&, int index);

    std::vector<GuildMember> members_;
    GridView* list_ = nullptr;
};

// The applications, and how the guild seeks members.
class MyUnPersionPCheckLayer final : public UiNode, public RequestTarget {
public:
    MyUnPersionPCheckLayer() : UiNode("CSB/MainCity/LaborUnion/MyUnPersionPCheckLayer.csb") {}

private:
    void initUI() override;
    void updateUI();
    void showApplicant(const Ui& row, const Json&, int index);
    void showRest();
    void refuseAll();

    std::vector<Json> applicants_;
    GridView* list_ = nullptr;
};

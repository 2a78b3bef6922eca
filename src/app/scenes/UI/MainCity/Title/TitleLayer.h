#pragma once

#include "app/Common/Screens/CLayerBase.h"

class GroupList;

// The titles by group, beside the leader who wears one. It shows once the server has listed them, and closes when that
// is refused. The way to a title that the player lacks leads through the city: `onJump` comes before it is taken.
class TitleLayer final : public CLayerBase {
public:
    TitleLayer() : CLayerBase{{.bDark = true}} {}

    Callback<> onJump;

private:
    struct Group {
        std::string tType;
        std::vector<Json> tList;
    };

    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    void showLeader();
    void showGroups();
    void showHeader(const Ui& row, const Group&);
    void showTitle(const Ui& row, const Json& title);
    void showState(const Ui& row, const Json& title);
    void jumpFor(const std::string& type);

    std::vector<Group> groups_;
    GroupList* list_ = nullptr;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Who has done how much in the tower today: the guild's members, or all guilds.
class MonsTowerScoreLayer final : public CLayerBase {
public:
    MonsTowerScoreLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    enum Tab { members = 111, guilds = 222 };
    struct Row {
        std::string rank, name, first, second;
    };

    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override { updateUI(); }
    void showMembers();
    void showGuilds();

    Tab tab_ = members;
    std::vector<Row> rows_;
    GridView* list_ = nullptr;
};

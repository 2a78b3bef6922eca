#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The guilds that have done most for the dragon pulse: in this period, in the last one, and ever. It shows the ranking
// as it was when it opened.
class LoongScoreLayer final : public CLayerBase {
public:
    LoongScoreLayer();

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;

    void select(int tab);
    void showOwnLine(const Json& mine);
    void fill(const Ui& row, const Json& guild, int index);
    void askForMembers(const std::string& guid, const std::string& name);

    const Json ranking_;
    std::string tab_;  // "now", "last" or "history"
    std::vector<Json> rows_;
    GridView* list_ = nullptr;
    std::string asked_;  // the guild whose members were asked for
};

// What the members of one guild have done.
class LoongScoreDetail final : public CLayerBase {
public:
    explicit LoongScoreDetail(std::string guild);

private:
    void initUI() override;

    const std::string guild_;
    std::vector<Json> rows_;
};

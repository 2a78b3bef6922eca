#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Guild/LaborUnionData.h"

// The area's guilds, a page at a time, of which the player may look for a name. A row leads to the guild's card.
class GuildListLayer : public CLayerBase {
protected:
    GuildListLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

    void initUI() override;
    void cbRequest(Request, const Json&) override;
    virtual void fill(const Ui& row, const GuildInfo&) = 0;  // what the two lists offer for a guild

    void showPage();
    void doRequest(int64_t step = 0);

    int64_t idx_ = 1, allnum_ = 10;  // the page that is shown, and their number
    std::string findName_;           // empty: all guilds

private:
    void showGuild(const Ui& row, const GuildInfo&, int index);

    std::vector<GuildInfo> guilds_;
    GridView* list_ = nullptr;
};

// For a player without a guild, who applies, joins at once or founds one. It closes as changed once he has one.
class UNListLayer final : public GuildListLayer {
private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void fill(const Ui& row, const GuildInfo&) override;
    void enterIfMember();
};

// For a member, who looks at the others. Their masters' heads lead to what can be done with a player.
class UNListViewLayer final : public GuildListLayer {
private:
    void fill(const Ui& row, const GuildInfo&) override;
};

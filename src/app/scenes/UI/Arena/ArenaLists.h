#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "rules/battles/ArenaTraits.h"

// A list of an arena's players, which it fetches as it opens. A tap on a row shows that player's card.
class ArenaListLayer : public CLayerBase {
protected:
    ArenaListLayer(Arena arena, Request request, std::string_view rowLayout)
        : CLayerBase{{.bDark = true}}, arena_(arena), request_(request), rowLayout_(rowLayout) {}

    virtual Json takePlayers(const Json& reply) = 0;
    virtual void fill(const Ui& row, const Json& player, size_t index) = 0;  // all but his head, name and power
    void initUI() override;

    Arena arena_;

private:
    void cbRequest(Request, const Json& reply) override;
    void showPlayer(const Ui& row, const Json& player);

    Request request_;
    std::string_view rowLayout_;
    std::vector<Json> players_;
    GridView* list_ = nullptr;
};

// The best fifty.
class PvpRankLayer final : public ArenaListLayer {
public:
    explicit PvpRankLayer(Arena);

private:
    Json takePlayers(const Json& reply) override { return reply; }
    void fill(const Ui& row, const Json& player, size_t index) override;
};

// The player's recent fights, as attacker and as defender.
class PvpRecordLayer final : public ArenaListLayer {
public:
    explicit PvpRecordLayer(Arena);

private:
    void initUI() override;
    Json takePlayers(const Json& reply) override;
    void fill(const Ui& row, const Json& player, size_t index) override;

    Json fights_;
};

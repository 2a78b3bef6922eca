/*
 * Sets up the general team screen for the timed trial: the room, the hint, the saved deck and the
 * start request go in as parameters. The cycle's limit is used twice, for the badge on a hero
 * during the choice and for the list of limited heroes that is stored when the fight starts.
 */
#include "app/scenes/UI/MainCity/TimeCome/TimeComeFightChooseLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeCome.h"

namespace {

bool isLimited(const Json& cycle, std::string_view cid) {
    return TimeCome::isLimited(cycle, the<DICT>().getBaseCardByCid(cid));
}

FightChooseLayer::Params paramsOf(const Json& room, const Json& cycle) {
    auto params = FightChooseLayer::Params::leaderless();
    params.dungeonType = DungeonType::Time;
    params.roomCfg = room;
    params.fullTip = {};
    params.hint = cycle["limit_text"].toText();
    // The handler holds a copy of the cycle, because it is called long after this function has
    // returned.
    params.markOf = [cycle](const CardModule& hero) -> FightChooseLayer::Mark {
        if (!isLimited(cycle, hero.cid_)) return {};
        return {.badge = "IMGUI/Common/50down.png", .badgeAt = {-24, 44}, .badgeBobs = true};
    };
    params.savedDeck = [] { return the<AcheronData>().getMyDeck("time"); };
    params.start = {.request = Req::TimeDungeonStart,
                    .data = {{"room_id", room["room_id"]}},
                    .fightType = FightType(room["fight_type"].toInt(1))};
    return params;
}

}  // namespace

// The parameters are built before cycle_ exists, so paramsOf is a free function and takes the
// constructor's argument.
TimeComeFightChooseLayer::TimeComeFightChooseLayer(const Json& room, const Json& cycle)
    : FightChooseLayer(paramsOf(room, cycle)), cycle_(cycle) {}

void TimeComeFightChooseLayer::saveAndStartFight() {
    std::set<std::string, std::less<>> limited;
    for (const std::string& cid : lineUp())
        if (!cid.empty() && isLimited(cycle_, cid)) limited.insert(cid);
    // Stored before the base class starts the fight. The set replaces the former one even when it
    // is empty, so no hero of an earlier team stays in it.
    the<AcheronData>().setTimeComeLimitDic(std::move(limited));
    FightChooseLayer::saveAndStartFight();
}

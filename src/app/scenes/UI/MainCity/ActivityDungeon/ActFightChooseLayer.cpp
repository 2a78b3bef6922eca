/*
 * Sets up the shared team screen for one daily trial. All of it happens in paramsOf(), which runs
 * before the base class is built and turns the trial and difficulty into room, hint, hero filter,
 * recommendation badge, saved deck and start request.
 */
#include "app/scenes/UI/MainCity/ActivityDungeon/ActFightChooseLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/scenes/Fight/Buff/BaseBFBuff.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonLayer.h"
#include "rules/battles/DailyTrials.h"

namespace {

struct Ground {
    AtkType bestFare{};
    BaseBFBuff::CfgBFBuff buff = BaseBFBuff::none;
};

// The favoured attack is the one the enemies' immunity leaves alone: magic immunity in "fly"
// favours physical heroes, and "food" is the reverse.
Ground groundOf(std::string_view world) {
    if (world == "fly") return {AtkType::Physics, BaseBFBuff::magicImmunity};
    if (world == "food") return {AtkType::Magic, BaseBFBuff::physicalImmunity};
    return {};
}

FightChooseLayer::Params paramsOf(int trialIndex, int difficulty) {
    const DailyTrial& trial = DailyTrial::at(trialIndex);
    const Json room = trial.difficulty(difficulty);
    const Ground ground = groundOf(trial.world);
    auto params = FightChooseLayer::Params::leaderless();
    params.dungeonType = DungeonType::Special;
    params.roomCfg = room;
    params.fullTip = {};
    // Trials count from 1 and the table from 0, so trial 1 reads entry 0.
    params.hint = Language::getLanTable("selfTintArr")[size_t(trialIndex - 1)].toText();
    // Holding the trial by reference works because DailyTrial::at() hands out entries of a static
    // table, which outlive this function. `ground` is a local, so markOf copies it.
    params.admits = [&trial](const CardModule& hero) { return DailyTrials::admits(trial.world, hero.sex_); };
    params.markOf = [ground](const CardModule& hero) -> FightChooseLayer::Mark {
        if (AtkType(hero.ctype_) != ground.bestFare) return {};
        return {.badge = "IMGUI/Common/recommend.png", .badgeAt = {-30, 44}};
    };
    params.savedDeck = [&trial] { return the<AcheronData>().getMyDeck(trial.world); };
    params.start = {.request = Req::DungeonSpecialStart,
                    .data = {{"room_id", room["room_id"]}},
                    .fightType = FightType(room["fight_type"].toInt(1))};
    if (ground.buff != BaseBFBuff::none) params.start->bfBuffId = ground.buff;
    return params;
}

}  // namespace

ActFightChooseLayer::ActFightChooseLayer(int trialIndex, int difficulty)
    : FightChooseLayer(paramsOf(trialIndex, difficulty)) {}

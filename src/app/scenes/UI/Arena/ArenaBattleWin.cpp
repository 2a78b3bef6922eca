/*
 * Fills the victory window for any arena from the fight's result. The arena chooses the layout and
 * the kind of award; showTeam and showRanks then write to widgets by name, so these names and the
 * layouts must change together. initUI loads the layout before anything is filled in.
 */
#include "app/scenes/UI/Arena/ArenaBattleWin.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Arena/FuzionData.h"
#include "app/Openers/Arena.h"
#include "app/scenes/Fight/Result/BattleExits.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/Fight/Result/Fireworks.h"
#include "app/scenes/UI/Arena/ArenaViews.h"

namespace {

const char* layoutOf(Arena arena) {
    if (arena == Arena::single) return "CSB/MainCity/Pvp/PvpBattleWin.csb";
    if (arena == Arena::warlords) return "CSB/MainCity/Pvp/WarlordsBattleWin.csb";
    return "CSB/MainCity/Pvp/Fuzion/FuzionBattleWin.csb";
}

// A rank of 12 and a gain of 3 give "12", the first text, "3" and the second text.
std::string withGain(const Json& rank, const Json& places) {
    return formatText("%d%s%d%s", rank.toInt(), getLanText("Text_PvpBattlewin2"), places.toInt(),
                      getLanText("Text_PvpBattlewin3"));
}

}  // namespace

// Any deciding round other than 3 is taken as 2, which keeps the score and the deck key below
// within range.
ArenaBattleWin::ArenaBattleWin(Arena arena, Json result, int decidingRound)
    : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
      arena_(arena),
      result_(std::move(result)),
      decidingRound_(decidingRound == 3 ? 3 : 2) {}

void ArenaBattleWin::initUI() {
    loadCsbFile(layoutOf(arena_));
    showTeam();
    showRanks();
    const std::string& stuff = ArenaTraits::of(arena_).fightAward;
    ui_.amount("award", stuff, result_["award"][stuff].toInt(), {}, 28);
    const int64_t diamonds = result_["award"]["coin"].toInt();
    // The row for the rank award is hidden when the reply has no "coin" or a zero.
    ui_.show("rankAward", diamonds > 0);
    ui_.amount("diamonds", "coin", diamonds, {}, 28);

    addStatisticsButton(ui_, *this);
    ui_.button("btnSure", {anniu(2), getLanText("T_sure"), 35}, [this] {
        // The first press sets left_; further presses find it set and do nothing.
        if (!std::exchange(left_, true)) exitFight();
    });
    leavesBy(ui_.get("btnSure"));
    ui_.get("light").run(forever(rotateBy(24, 360)));
    showYanhua(contentNode());
    every(1, [this] { showYanhua(contentNode()); });
}

void ArenaBattleWin::showTeam() {
    Json heroes = result_["show_attack_deck"];
    if (arena_ == Arena::single) ui_.keep<ComLeaderHead>("myHead", ArenaViews::ownLeader());
    if (arena_ == Arena::fuzion) {
        // Here the heroes come from the stored defend_deck, under the key "2" or "3", and not from
        // the result.
        heroes = the<FuzionData>().getBaseInfo().defend_deck[std::to_string(decidingRound_)];
        // The winner has 2, and the loser the rounds beyond the second: 2-0 for round 2, 2-1 for
        // round 3.
        ui_.text("score", formatText("%d-%d", 2, decidingRound_ - 2));
    }
    ArenaViews::showHeroes(ui_, heroes, ArenaViews::Names::shown);
}

void ArenaBattleWin::showRanks() {
    const Json rank = result_["rank"];
    ui_.text("newRank", withGain(rank["new_rank"], rank["up_rank"]));
    // The gain is added only if this fight set a new best rank.
    ui_.text("bestRank", rank["is_max_rank"].toBool() ? withGain(rank["max_rank"], rank["max_up_rank"])
                                                      : std::to_string(rank["max_rank"].toInt()));
}

void openArenaBattleWin(Mortal& battle, Arena arena, const Json& result, int decidingRound) {
    open<ArenaBattleWin>(battle, arena, result, decidingRound);
}

/*
 * Plays the opening's battle through the screen and checks who stands on the field at the lines of
 * its talks, which skills are played, and that the way onward stays open. A stage is brought to
 * the first talk; then `watch` samples the units of `FightDirector` and makes one look of
 * `tapWhatTheOpeningShows` in turn, until the fight layer closes. The last test needs no battle
 * and reads the units' data directly.
 */
#include <gmock/gmock.h>

#include "app/Language/Language.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Newbie/FirstBattle/NewbieFightData.h"
#include "app/scenes/Opening/Opening.h"
#include "engine/base/Format.h"

using namespace testing;

namespace {

// The closing `requests()` empties the log, so that a later call reports just what was sent from
// the first talk on.
void toTheFirstTalk(LoginStage& stage) {
    playOpeningUntil(stage, [&] { return stage.shows("storyPanel"); });
    stage.requests();
}

// Gives 0 for words that belong to none of the fifteen lines; under that key they would become an
// extra entry of `standing`.
int numberOfLine(const std::string& words) {
    for (int number = 1; number <= 15; ++number)
        if (words == Language::getLanText("NewbieFightDataTip" + std::to_string(number))) return number;
    return 0;
}

std::string idsOf(const Soldiers& units) {
    std::string ids;
    for (const BaseSoldier* unit : units) ids += (ids.empty() ? "" : " ") + unit->id;
    return ids;
}

// What a player sees who taps only the talks.
struct Viewing {
    std::map<int, std::string> standing;  // at each line of the talks
    std::set<std::string> skills;         // "2 skill3"
    double seconds = 0;
};

// With SHOTS_DIR and a name for them, it leaves a picture of every half second.
Viewing watch(LoginStage& stage, std::string_view film = {}) {
    Viewing seen;
    const FightDirector& director = the<FightDirector>();
    // 600 quarters end a battle that hangs after 150 seconds. The 0.25 must equal the time that
    // one look lets pass.
    for (int quarter = 0; stage.isOpen<FightLayer>() && quarter < 600; ++quarter, seen.seconds += 0.25) {
        const bool talks = stage.shows("storyPanel");
        if (!film.empty() && std::getenv("SHOTS_DIR") && (talks || quarter % 2 == 0))
            stage.shot(formatText("%s-%03d", film, quarter));
        // Later looks at the same line overwrite earlier ones, so the last state before the tap
        // counts. A side without units leaves its half empty, as in " : 31 27 1".
        if (talks)
            seen.standing[numberOfLine(stage.text("storyText"))] =
                idsOf(director.getLiveArmyArr()) + " : " + idsOf(director.getLiveEnemyArr());
        for (const BaseSoldier* unit : director.getLiveSoldierArr())
            if (unit->armature->animation().starts_with("skill"))
                seen.skills.insert(unit->id + " " + unit->armature->animation());
        // With `skipped` the look would press the skip button between the talks and the rest would
        // go unseen.
        tapWhatTheOpeningShows(stage, FirstBattle::watched);
    }
    return seen;
}

}  // namespace

TEST(FirstBattle, TellsItsStoryToTheEndWhateverTheDiceSay) {
    for (const uint64_t seed : {1, 2, 3}) {
        SCOPED_TRACE(seed);
        NewcomerStage stage({.stage = {.seed = seed}});
        toTheFirstTalk(stage);
        const Viewing seen = watch(stage, seed == 1 ? "first" : "");

        EXPECT_THAT(seen.standing, SizeIs(15));
        EXPECT_THAT(seen.standing,
                    IsSupersetOf({Pair(1, "2 13 14 : 31"), Pair(3, "2 13 14 : 31 27"), Pair(4, "2 13 14 : 31 27 1"),
                                  Pair(5, " : 31 27 1"), Pair(9, "a01 a02 : 31"), Pair(15, "a01 a02 : s06")}));
        EXPECT_THAT(seen.skills,
                    IsSupersetOf({"2 skill3", "14 skill6", "27 skill6", "1 skill6", "a01 skill1", "a02 skill1",
                                  "31 skill1", "s06 skill1", "s06 skill2", "a01 skill5", "a02 skill5"}));
        EXPECT_LT(seen.seconds, 70);
        EXPECT_EQ(the<Director>().timeScale, 1);
        // `Each` also accepts an empty list, so no request at all passes too.
        EXPECT_THAT(stage.requests(), Each(Req::MainGetName)) << "the battle itself sends nothing";
        playOpening(stage);
    }
}

TEST(FirstBattle, TheSkipButtonAnswersOnlyBetweenTalks) {
    NewcomerStage stage;
    toTheFirstTalk(stage);
    stage.wait(0.3).tap("skipBtn").frame();
    EXPECT_EQ(numberOfLine(stage.text("storyText")), 2) << "the tap was the talk's";
    playOpeningUntil(
        stage, [] { return the<FightDirector>().getIsFightState(); }, FirstBattle::watched);
    EXPECT_TRUE(stage.click("skipBtn").shows("nameTextField"));
}

TEST(FirstBattle, TheWayGoesOnWhenTheLeadersFallOrTheBeastIsMissing) {
    for (const char* table : {R"({"a01": {"hp": 1}, "a02": {"hp": 1}, "1_card": {"attack": 9000}})",
                              R"({"1_card": {"attack": 900, "hp": 2000}, "a01": {"attack": 900}})"}) {
        SCOPED_TRACE(table);
        NewcomerStage stage;
        playOpeningUntil(stage, [&] { return stage.shows("introCard"); });
        // Set after the launch and before the battle, which then starts with these values.
        stage.setTable("fristfightshow", table);
        toTheFirstTalk(stage);
        // 240 looks of 0.25 seconds make a minute of battle that must still be running;
        // `playOpening` then leaves it by the skip button.
        for (int quarter = 0; quarter < 240; ++quarter) tapWhatTheOpeningShows(stage, FirstBattle::watched);
        ASSERT_TRUE(stage.isOpen<FightLayer>());
        playOpening(stage);
    }
}

TEST(FirstBattle, TheTableOverwritesSingleFieldsOfItsOwnUnitsOnly) {
    using NewbieFightData::getAllSoldierDataById;
    TestStage stage;
    // The first row changes one field, so attack stays 72.532; the second names a card without
    // data of its own and adds nothing.
    stage.setTable("fristfightshow", R"({"13_card": {"hp": 1000}, "5_card": {"cid": "5_card"}})");
    EXPECT_EQ(getAllSoldierDataById("13_card")["hp"].toReal(), 1000);
    EXPECT_EQ(getAllSoldierDataById("13_card")["attack"].toReal(), 72.532);
    EXPECT_EQ(getAllSoldierDataById("14_card")["hp"].toReal(), 612.712);
    EXPECT_FALSE(getAllSoldierDataById("5_card").exists());
    EXPECT_TRUE(getAllSoldierDataById("s06").empty());
    EXPECT_FALSE(NewbieFightData::getTalkByIdx(9).exists());
}

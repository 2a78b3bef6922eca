// Real battles of the campaign's tables, fought on auto by the army that a player has at that room.
// ROOMS='^3_' plays the rooms that match, and prints how each went.

#include <gmock/gmock.h>

#include <cstdlib>
#include <iostream>
#include <regex>

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Openers.h"
#include "app/TestStage.h"
#include "app/scenes/Campaign/FieldArmy.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/Fight/TowerBattle.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/leader/Leader.h"

namespace {

// In the order in which the team's places open: common heroes, and two rare ones after some days of draws.
Deck teamAt(RoomId room) {
    Deck deck;
    deck[6] = Deck::leader;
    if (room > RoomId{1, 1}) deck[3] = "21_card";
    if (room > RoomId{1, 5}) deck[4] = "20_card";
    if (room > RoomId{2, 7}) deck[9] = "17_card";
    if (room > RoomId{5, 8}) deck[1] = "23_card";
    if (room.floor > 7) deck[3] = "15_card";
    if (room.floor > 7) deck[9] = "19_card";
    return deck;
}

// The heroes' levels, stages and skills lag behind the leader's level.
TestAccount playerAt(const std::string& room, int levelsBehind) {
    return account().room(room).with([=](Account& player, const Content& content) {
        // All of the floor is open, and no talk stops the battle.
        for (const auto& [id, row] : content.table("roomsconfig").members())
            if (RoomId::of(id).floor == RoomId::of(room).floor) player.state<Campaign>().rooms[id].star = 3;
        const int level = std::max(1, player.property.lv - levelsBehind);
        if (RoomId::of(room) > RoomId{2, 9})  // whose victory opens them
            for (Leader::Decoration& decoration : player.state<Leader>().decorations) decoration.lv = level;
        std::vector<std::string> heroes;
        for (const std::string& cid : teamAt(RoomId::of(room)))
            if (cid.ends_with("_card")) heroes.push_back(cid);
        FieldArmy::raise(player, content, heroes, level);
    });
}

bool wins(TestStage& stage, const std::string& room, FieldArmy::Answer answer = FieldArmy::Answer::greatBlows) {
    DungeonData& dungeon = the<DungeonData>();
    const Deck team = teamAt(RoomId::of(room));
    RequestTarget sender;
    sender.send(Req::DungeonStart, {{"room_id", room}, {"card_deck", team.toJson()}});
    stage.settle();
    dungeon.setDungeonType(DungeonType::Normal);
    dungeon.setFightType(FightType(dungeon.getRoom(room)->cfg["fight_type"].toInt()));
    dungeon.setAllNowDeck(team);
    the<Director>().push(makeFightScene());
    return FieldArmy::fightOut(stage, Req::DungeonEnd, room, answer);
}

bool wins(const std::string& room, int levelsBehind) {
    TestStage stage{playerAt(room, levelsBehind)};
    return wins(stage, room);
}

// What one fight on auto takes of a room's guard in the guild's tower, of 1.
double towerShare(const std::string& wow, const std::string& campaignRoom) {
    TestStage stage{playerAt(campaignRoom, 2)};
    const double life = double(pushTowerBattle(stage, wow, teamAt(RoomId::of(campaignRoom))));
    stage.waitUntil([&] { return stage.isOpen<FightLayer>(); });
    const FightLayer& battle = *stage.all<FightLayer>().front();
    while (!battle.getIsFightState()) stage.frame(0.2);
    stage.tap("autoBtn");
    int seconds = 0;
    for (; seconds < 200 && !stage.lastSent(Req::GuildMonsEnd).exists(); ++seconds)
        stage.frame(0.24).frame(0.24).frame(0.24).frame(0.24);
    const double share = stage.lastSent(Req::GuildMonsEnd)["dmg"].toReal() / life;
    std::cout << wow << " by " << campaignRoom << ": " << int(100 * share) << " % in " << seconds << " s\n";
    return share;
}

}  // namespace

TEST(TowerBalance, AFightOnAutoTakesASmallShareOfARoom) {
    const std::pair<const char*, const char*> cases[]{
        {"tower1_2", "3_8"}, {"tower3_3", "5_7"}, {"tower5_1", "9_7"}, {"tower7_4", "12_7"}};
    for (const auto& [room, level] : cases) {
        const double share = towerShare(room, level);
        EXPECT_TRUE(share > 0.03 && share < 0.25) << room;
    }
}

TEST(CampaignBalance, AModestArmyWinsItsRooms) {
    std::vector<std::string> rooms{"1_1", "1_3", "1_6", "2_4", "2_5", "3_8", "5_7", "7_14", "9_7", "12_7"};
    if (const char* pattern = std::getenv("ROOMS")) {
        rooms.clear();
        const TestStage stage;
        for (const auto& [id, row] : the<DICT>().serverRoomCfg.members())
            if (std::regex_search(id, std::regex(pattern))) rooms.push_back(id);
    }
    for (const std::string& room : rooms) EXPECT_TRUE(wins(room, 2)) << room;
}

TEST(CampaignBalance, WhoIgnoresAGreatBlowFallsAndIsToldWhatBreaksIt) {
    TestStage stage{playerAt("2_5", 2)};
    EXPECT_FALSE(wins(stage, "2_5", FieldArmy::Answer::nothing));
    stage.waitUntil([&] { return stage.isOpen<StrengthenWay>(); });
    stage.wait(1).shot("design-Result-felled");
    EXPECT_THAT(stage.text("felled"), testing::HasSubstr("Xu Rong"));
    EXPECT_THAT(stage.blemishes(), testing::IsEmpty());
}

TEST(CampaignBalance, NeglectedHeroesLose) {
    EXPECT_FALSE(wins("8_10", 30));
}

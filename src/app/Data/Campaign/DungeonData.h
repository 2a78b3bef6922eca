#pragma once

#include <map>
#include <span>

#include "app/Data/Campaign/OtherModes.h"
#include "app/Data/Campaign/Room.h"
#include "app/Data/Campaign/Wave.h"
#include "app/Data/Temple/DeckGod.h"
#include "engine/base/Weak.h"

struct RoomLock {
    bool locked = false;
    std::string message;  // what opens it
};

enum class LevelTest { counts, skipped };

// Carries one battle of any mode from its team setup to its end, and knows the campaign's rooms and how far the player
// has come in them. The session owns it. An empty room id means no room.
class DungeonData final : public virtual Mortal {
public:
    static constexpr int reviveBonuses = 5;

    DungeonData();

    // The mode and the room of the coming, the running or the last battle.
    void setDungeonType(DungeonType type) { dungeonType = type; }
    DungeonType getDungeonType() const { return dungeonType; }
    void setFightType(FightType type) { fightType = type; }
    FightType getFightType() const { return fightType; }
    void setCurRoomId(std::string roomId);  // it may be another mode's: "who_2"
    const std::string& getCurRoomId() const { return curRoomId; }
    void setCurRoomStar(std::optional<int> stars) { curRoomStar = stars; }
    std::optional<int> getCurRoomStar() const { return curRoomStar; }  // as they were when it became current
    void setCurBattelRoomId(std::string roomId) { curBattelRoomId = std::move(roomId); }
    const std::string& getCurBattelRoomId() const { return curBattelRoomId; }  // for the map to return to

    // The saved deck. It is the mode's own where the mode has one.
    void initMyDeck(const Deck&);
    void clearMyDeck();  // and the battle's
    void setMyDeck(const std::string& unit, int slot);
    Deck getMyDeck(ArenaDeck = ArenaDeck::attack) const;
    Deck getStarDeck() const;

    // The deck that the battle places, and the one that the server is told while a hero is lent.
    void setNowDeck(std::string unit, int slot) { nowDeck[slot] = std::move(unit); }
    void setAllNowDeck(Deck deck) { nowDeck = std::move(deck); }
    void clearNowDeck() { nowDeck = {}; }
    const Deck& getNowDeck() const { return nowDeck; }
    void setPre31Deck(Deck deck) { pre31Deck = std::move(deck); }
    const Deck& getPre31Deck() const { return pre31Deck; }

    // From the `data` of a start reply. It clears the current room: who asked for the start sets it afterwards.
    void setStartInfo(const Json& start, DungeonType monsterTable = DungeonType::None);
    void setStepInfo(std::vector<Wave>);  // their figures join the preload list
    const std::vector<Wave>& getStepInfo() const { return steps; }
    const Json& getDungeonId() const { return dungeon_id; }
    void setCrystalType(Json row) { curCrystalType = std::move(row); }
    const Json& getCrystalType() const { return curCrystalType; }
    static Json getMonsterCfgById(std::string_view id, DungeonType = DungeonType::None);

    // The figures to load before the battle. Ids may repeat.
    void setAllCidArr();  // empties the list, and the battle's deck
    void addToAllCidArr(std::string_view armatureOrCardId);
    const std::vector<std::string>& getAllCidArr() const { return allCidArr; }

    // Paid revives: the number of the next, and how often each bonus (1 to 5) has been chosen.
    void setReviveIdx(int next) { reviveIdx = next; }
    int getReviveIdx() const { return reviveIdx; }
    void setReviveDataByIdx(int bonus) { ++reviveData.at(bonus - 1); }
    int getReviveDataByIdx(int bonus) const { return reviveData.at(bonus - 1); }

    // What every start shares. Answers the start's "pvp_fight_info" after `setBeautyToEnemy`.
    Json setStartInit(const Json& start);
    // The team with its companions written into each of its units.
    [[nodiscard]] static Json setBeautyToEnemy(const Json& team);
    void setEnemyGemOffer(Json offer = {}) { enemyGemOfferData = std::move(offer); }
    const Json& getEnemyGemOffer() const { return enemyGemOfferData; }
    void addOppGodLvData(const Json& godlv);
    // Another player's team is about to fight. Its figures are loaded, and its leader's gods and gems count.
    void meetTeam(std::span<const Json> records);
    // The temple gods of each leader, the player's first.
    const std::vector<std::vector<DeckGod>>& getOppGodLvData() const { return godLvDataArr; }

    // The campaign's rooms. Floor 1 is at index 0.
    void reorgCfg();
    const std::vector<Floor>& getRoomCfg() const { return roomCfg; }
    const Floor* getFloorInfo(int floor) const;
    std::vector<std::vector<Room>> getRoomList(RoomKind) const;  // by floor; both elite kinds are one list
    const Room* getRoom(std::string_view roomId) const;

    // The player's progress, from the "dungeon" block.
    void setUsrDungeonInfo(const Json& block);
    const Json& getUsrDungeonInfo() const { return usrDunInfo; }
    const RoomRecord* getRoomRecord(std::string_view roomId) const;  // null while the room is new to the player
    int starsOfRoom(std::string_view roomId) const;
    int starsOfFloor(int floor) const;
    std::vector<StarChest> chestsOf(int floor) const;
    void setSaoDangResult(Json result) { saoDangResult = std::move(result); }  // of the last sweep
    const Json& getSaoDangResult() const { return saoDangResult; }

    // A room that the table lacks is locked, without a message.
    RoomLock checkLock(std::string_view roomId, LevelTest = LevelTest::counts) const;
    bool isRoomLocked(std::string_view roomId) const { return checkLock(roomId).locked; }
    std::string getLastRoom(std::string_view roomId) const;  // the normal room before it
    std::string getNextRoom(std::string_view roomId) const;
    // Whether a room is open that the player has never entered.
    bool hasNewRoom() const;
    bool hasNewRoomNormal(int floor) const;
    bool hasNewRoomElite(int floor) const;
    // The furthest that is open at any level; the furthest of those numbered up to 10; its floor.
    std::string getNowRoom() const;
    std::string getNowNorRoom() const;
    int getNowFloor() const;
    std::string getMaxRoomId() const;  // the furthest normal room that has been won

private:
    void takeCampaignReplies();
    RoomLock lockOf(const Room&, LevelTest) const;
    bool anyIsNew(const std::vector<Room>&) const;
    template <class Test>
    const Room* furthest(Test) const;

    DungeonType dungeonType = DungeonType::None;
    FightType fightType = FightType::None;
    std::string curRoomId, curBattelRoomId;
    std::optional<int> curRoomStar;
    Deck myDeck, nowDeck, pre31Deck;

    Json dungeon_id, curCrystalType, enemyGemOfferData;
    std::vector<Wave> steps;
    std::vector<std::string> starCids, allCidArr;
    int reviveIdx = 1;
    std::array<int, reviveBonuses> reviveData{};
    std::vector<std::vector<DeckGod>> godLvDataArr;

    std::vector<Floor> roomCfg;
    Json usrDunInfo, saoDangResult;
    std::map<std::string, RoomRecord, std::less<>> records_;
};

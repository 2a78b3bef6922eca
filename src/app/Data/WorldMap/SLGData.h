#pragma once

#include <optional>
#include <set>

#include "app/Data/WorldMap/MapEvents.h"
#include "app/Data/WorldMap/MapRefresh.h"
#include "app/Network/RequestTarget.h"

struct CardModule;

// The world map as the player knows it: its cells, his city there, and what is on its way to and from it. Every request
// of the map's screens goes out through `sendRequest`. The session owns it.
class SLGData : public virtual Mortal {
public:
    SLGData();

    const MapSettings& settings() const;  // read once, after the login has brought the tables

    // ---- Cells ----
    void setMapInfo(const Json& map_info);      // in place of all cells that were known
    void setEvnetPtInfo(const Json& map_info);  // into them
    const std::map<MapCell, MapPlace>& getMapInfo() const { return allmapinfo_; }
    const MapPlace* getMapPosInfo(MapCell) const;  // null for one that wasn't sent

    // ---- The player's city ----
    void setMyCityImmediatelyInfo(const Json& property);
    MapCell getMySPos() const { return pos_; }  // (0, 0) while he has none
    const MapPlace* getMyCityData() const { return getMapPosInfo(pos_); }
    int64_t getMySGRes(std::string_view resource) const;
    bool isWallDamaged() const { return wall_hp_ && *wall_hp_ < MapRules::wholeWall; }
    int64_t wallUpEnd() const { return wall_up_end_; }  // server time at which the wall can be raised again
    struct Slots {
        int64_t all = 0, free = 0;
    };
    Slots getMyEventData() const;  // for marches

    bool moveCityState = false;  // a touch on the map chooses the city's new site
    bool isGoToWall = false;     // the map opens the wall's screen on arrival
    MapCell goal;                // the map opens there, instead of at the city; nowhere after that

    Json getMyFristInfo() const { return reccomend_; }  // what the kingdoms offer a newcomer
    MapCell getFindFightPos() const { return opponent_; }

    // ---- Requests, and when the map refreshes by itself ----
    bool sendRequest(RequestTarget&, Request, const Json& data = {}, std::optional<Shown> = {});
    MapRefresh refresh;

    // ---- Prices, times and the day's counts ----
    static int64_t buyResInfo();                             // of each resource in a bought pack
    int64_t sPosBySPosTime(MapCell from, MapCell to) const;  // seconds
    std::string getMyGuilAdd(int64_t ratePerHour) const;     // "+12", or nothing
    struct DayCount {
        int64_t most = 0, left = 0;
    };
    DayCount getAttackTimeTip() const;
    DayCount getScoutTimeTip() const;
    int64_t getMonsterDropTime() const;  // today's, of `MapRules::dropsADay`
    bool isMonOutRang(const MapPlace&) const;

    // ---- Who may do what ----
    bool isSameGuilOrSameCate(const MapPlace&) const;
    bool canAttackCategory(const MapPlace&) const;
    bool canMoveCategory(const MapPlace&) const;  // the city, while a touch chooses its site
    bool canHelp(const MapPlace&) const;          // a guild mate's city
    bool getLookState(MapCell) const;             // scouted within a day
    // The player's declaration of war on a lord; an ended one at time 0 when there is none.
    MapRules::War warOn(std::string_view lord) const;
    bool getSay72State(std::string_view lord) const;      // declared
    bool getSayHHouerState(std::string_view lord) const;  // but not to be fought yet

    struct RallyState {
        bool may = false;     // start one, or join this:
        bool isMine = false;  // the player leads it,
        std::string leader;   // or this other lord
        std::optional<MapCell> from;
    };
    RallyState getMarshalState(const MapPlace&) const;
    enum class Flag { none, mine, others, guilds };
    Flag getIsShowMarshalFlag(const MapPlace&) const;

    // ---- Heroes on the map ----
    using Decks = std::array<std::array<std::string, MapRules::deckSize>, MapRules::defenceDecks>;
    const Decks& getDeTeam() const { return defenceTeam_; }
    int getTeamId(std::string_view cid) const;         // the defence deck that holds him, from 1; 0 for none
    double getCardBoolBy(std::string_view cid) const;  // what is left of his health, up to 1
    int64_t getHarbTip(const std::vector<std::string>& deck) const;           // herbs to heal those at home
    std::optional<EventLine::Kind> getCardState(std::string_view cid) const;  // attack, liveIn or back; none at home
    size_t getCardStateNum() const { return cardState_.size(); }

    // ---- Marches, rallies and reinforcements ----
    const std::vector<EventLine>& getEventLine() const { return eventLine_; }
    std::vector<EventLine> getBtnEvent() const;    // those that run, the most urgent kinds first
    std::vector<EventLine> getJunQinInfo() const;  // the player's own
    std::string getLiveInEventIdx(MapCell) const;  // of the troop that stays there; empty for none
    std::vector<Muster> getMarshalRecordArr() const;
    std::vector<Muster> getMyHelpInfoArr() const;
    const Muster* getMarshalRecordByPos(MapCell leader, MapCell target) const;
    const Muster* getHelpIn(MapCell city) const;
    bool getMarshalRed() const { return !rallies_.empty(); }
    bool getHelpRed() const { return !helps_.empty(); }
    // Once the halved march is known, a toast tells the time that it has saved.
    void setCdTip(const std::string& idx, int64_t endTime) { halved_ = {idx, endTime}; }

    struct Enemy {
        bool attacks = false;  // or else war is declared on him
        std::string uid;
        int64_t startTime = 0, minTime = 0, endTime = 0;
        MapCell pos;
    };
    std::vector<Enemy> getEnemyInfo() const;
    Json getEnemyInfoUidArray() const;
    Json getEnemyInfoUidByUid(std::string_view uid) const { return enemies_[uid]; }

    // ---- The guild's technologies ----
    struct Technology {
        std::string typ;  // "hurry_troop" or "loot"
        int lv = 1;
        int64_t end_time = 0;
    };
    const std::vector<Technology>& getGuilTechInfo() const { return guildinfo_; }
    int64_t getGuilTechTimes() const { return guildTimes_; }  // accelerations that are left

    // ---- Red tips ----
    bool getSLGWallRed() const { return isOn("slg_can_upgrade_wall"); }
    bool getSLGCollectResRed() const { return isOn("slg_can_collect"); }
    bool getSLGDQRed() const { return isOn("slg_under_attack"); }
    bool getSLGBloodRed() const { return isOn("slg_restore_hp"); }
    bool getSLGGuidTechRed() const { return isOn("can_accelerate_tech"); }
    bool getSLGRed() const;

    struct Message {
        std::string time;  // "14:05"
        std::string type;
        std::string attacker_name, defender_name;
    };
    const std::vector<Message>& getSLGMessage() const { return messages_; }

private:
    bool isOn(std::string_view tip) const;
    void takeReplies();
    void keepCells(const Json& map_info);
    void setSLGMessage(const Json& slg_msg);
    void setGuilTechInfo(const Json& guild);

    // SLGDataEvents.cpp
    void setEventLine();
    // That of an own troop, which waits at its goal as `there` says, and of the same one on its way home.
    EventLine lineOf(std::string_view id, const Json& troop, EventLine::Kind there) const;
    void turnHome(EventLine&, int64_t arrival) const;
    void addLine(EventLine);
    void addMyTroops(const Json& city);
    void addRally(const MapPlace& leaders, const Json& record);
    void addReinforcements(const MapPlace& city);
    void addRallyLine(const Muster&);
    void addMyHelp(const Json& troop);
    void addEnemies(const Json& city);
    void addScouts(const Json& city);
    void noteCardStates();
    void tellHalved();
    MapPlace placeAt(MapCell) const;

    bool isOpen_ = false;
    mutable std::optional<MapSettings> settings_;
    std::map<MapCell, MapPlace> allmapinfo_;
    Json window_;  // the cells that a screen has asked for last
    MapCell pos_, opponent_;
    Json resources_, reccomend_ = Json::object();
    std::optional<int64_t> wall_hp_;
    int64_t wall_up_end_ = 0;

    std::optional<MapSide> mine_;  // known from the first reply with the own city on
    int lord_category_ = 0;
    Decks defenceTeam_;
    std::map<std::string, double, std::less<>> cardBool_;
    std::map<MapCell, int64_t> lookRecord_;  // until when a scout's report is fresh
    struct Declaration : MapRules::War {
        MapCell pos;
    };
    std::map<std::string, Declaration, std::less<>> sayRecord_;

    std::vector<EventLine> eventLine_;
    std::map<std::string, EventLine::Kind, std::less<>> cardState_;
    std::vector<Muster> rallies_, helps_;
    std::optional<std::pair<std::string, int64_t>> halved_;
    Json enemies_ = Json::object();

    std::vector<Technology> guildinfo_;
    int64_t guildTimes_ = 0;
    Json tips_ = Json::object();
    std::vector<Message> messages_;
};

// What a hero's office is worth. Offices count once the world map is open.
namespace Offices {

OfficeGifts giftsOf(int lv);                  // none while the map is closed
bool getNewRed(const CardModule& hero);       // he can be promoted now
bool getNewRed();                             // somebody can
int highest();                                // among the player's heroes, 1 for none
int64_t coolDownEnd(const CardModule& hero);  // when the next promotion is allowed
Json costOf(const CardModule& hero);          // "wood", "stone" and "iron" for the next; nothing at the top
bool canPay(const CardModule& hero);          // for the next

}  // namespace Offices

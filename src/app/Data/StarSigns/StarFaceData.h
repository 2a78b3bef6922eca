#pragma once

#include "app/Data/Module/Catalogue.h"
#include "app/Data/StarSigns/StarFaceModule.h"
#include "engine/base/Weak.h"
#include "rules/Stats.h"

// The player's counters and currencies of the star signs. The regeneration timers advance the first two groups.
struct StarInfo {
    void update(const Json&);

    int64_t s_stamina = 0, refresh_time = 0;
    int64_t left_star_cnt = 0, max_star_cnt = 0, star_cnt_period = 0, refresh_left_star_cnt_time = 0;  // fights
    int64_t souls = 0;
    int64_t buy_star_cnt = 0, max_buy_star_cnt = 0, buy_star_cnt_cost = 0;  // fights bought today
    int64_t refresh_boss_times = 0, total_times = 0, refresh_boss_coin = 0;
    std::vector<std::string> today_card_up;  // the heroes that are boosted today
    Json today_crystal_color;
};

// The boss that waits in a star room.
struct StarBoss {
    void update(const Json&);

    bool hard = false;
    int stage = 1;
    std::string card_id, wid;
    std::vector<std::string> boss_drop;  // star pieces
};

// How far a star piece has been gathered.
struct StarProgress {
    void update(const Json& progress) { *this = {progress["all"].toInt(), progress["got"].toInt()}; }

    int64_t all = 0, got = 0;
};

// What a star room asks for, and how many constellations are lit.
struct StarRoomState {
    int needLv = 0, needRelations = 0;
    int activeInAll = 0, active = 0, relations = 0;

    bool operator==(const StarRoomState&) const = default;
};

// The star signs: rooms, star pieces, the constellations that are lit and their bonus, and the red and green dots.
// The session owns it.
class StarFaceData : public virtual Mortal {
public:
    // From this VIP level on, the victory screen repeats a fight without playing it.
    static constexpr int clearHardVip = 9;

    StarFaceData();

    void updateUserFaceStarInfo(const Json& data);    // a reply's whole data
    void addStarFaceHeroWithTab(const Json& counts);  // pieces that it doesn't list keep theirs

    const Catalogue<StarFaceModule>& getAllUserStarFace();
    bool getAllUserStarFaceActive(std::string_view roomId, std::string_view relationId) const;
    StarRoomState getSomeData(std::string_view roomId);
    bool isUnlocked(const StarFaceModule&) const;
    MainStats getAttributes() const;  // attack and hp of all lit constellations

    const Catalogue<StarFaceHeroModule>& getAllUserStarFaceHero() { return pieces(); }
    const StarFaceHeroModule* getAllUserStarFaceHeroById(std::string_view id) { return findIn(pieces(), id); }
    int64_t returnStarHeroNumById(std::string_view id) { return countOf(getAllUserStarFaceHeroById(id)); }

    void setStarDeck(const Json& deck) { deck_ = deck; }
    const Json& getStarDeck();  // nine empty places while there is none

    void setRedTip();
    bool getRedTip();
    bool getRedTip(std::string_view roomId);
    bool getGreenTip(std::string_view starId);  // the open rooms need more of this piece than the player holds

    // The last star block.
    struct {
        StarInfo star_info;
        Catalogue<MainStats> star_attr;  // by room
        Catalogue<StarBoss> boss;        // by room
    } UserFaceStarInfo;
    Catalogue<StarProgress> starProgress;  // by piece

private:
    Catalogue<StarFaceHeroModule>& pieces();
    bool canLight(const StarFaceModule&, const StarRelation&);
    bool hasFightsToSpare() const;
    int activeInAll() const;

    Catalogue<StarFaceModule> rooms_;
    Catalogue<StarFaceHeroModule> pieces_;
    Catalogue<std::vector<std::string>> active_;  // the lit constellations by room
    std::vector<const StarFaceModule*> redRooms_;
    Json deck_;
};

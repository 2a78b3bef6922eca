#pragma once

#include <functional>
#include <map>

#include "Ledger.h"
#include "app/Data/Campaign/Deck.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Cost.h"
#include "app/Network/RequestTarget.h"
#include "app/scenes/Opening/Opening.h"

struct CardModule;
struct Room;

// A made-up player who does all that the game offers for free, and never tops up. He knows what the client's stores
// know, sends the client's requests, and fights in its battle scene; he taps the screens only while a guide leads him.
class Diligent final : public RequestTarget {
public:
    // What he has met since it was last taken.
    struct Diary {
        int wins = 0, losses = 0, sweeps = 0;  // in the campaign
        int otherWins = 0, otherLosses = 0;    // in the arena and all trials
        int mostLossesInARoom = 0;             // of those on his way; the elite ones can wait
        std::vector<double> battleSeconds;     // of his wins in those rooms
        double secondsPlayed = 0;

        struct Challenge {
            int wins = 0, losses = 0;
            std::map<std::string, int64_t> yields;
        };
        std::map<std::string, Challenge> challenges;  // by mode
    };

    struct Habits {
        double minutesADay = 24 * 60;
        bool reads = false;  // the talks of the tutorial, and looks around
        bool tellsEachBattle = false;
    };
    Diligent(uint64_t seed, Habits);

    void learnTheGame();
    // Of one who reads and looks around, loses each fourth battle, and doesn't know yet where stamina comes from.
    struct FirstSitting {
        double minutes = 0;
        int wins = 0, defeats = 0;
    };
    FirstSitting sitForAnHour();
    void comeBackAt(int day, int hour);  // unless that has passed; day 1 is that of his start
    void play();                         // until his time is up, or nothing is left to do but wait

    Diary takeDiary() { return std::exchange(diary_, {}); }
    Ledger& ledger() { return ledger_; }
    std::string whatHeLacks() const;
    static std::string whatLiesAhead();
    static const UserModule& user() { return the<UserData>().getUserInfo(); }
    static std::vector<const CardModule*> strongest(size_t count);

private:
    // ---- Diligent.cpp
    bool ask(Request, const Json& fields = {});  // answers whether it was granted
    void cbRequest(Request, const Json& reply) override { granted_ = true, reply_ = reply; }
    void followTheGuide();
    void openTheMap();
    void pass(double seconds) { stage_.clock().played += seconds; }
    bool isTired() const { return the<Clock>().steady() >= tiredAt_; }

    // ---- Fighting.cpp
    bool marchOn();
    void loseIn(const Room&);
    bool fightForStars();
    bool sweep();
    void fightInTheArena();
    void faceTheTrial();
    void faceTheDailyTrials();
    static Deck withTheLeader();
    static Deck lineUp(const std::vector<const CardModule*>&, Deck = {});
    bool dares(const std::string& battle) const;
    bool fightIn(const Room&);
    static void lineUpTheBest();  // behind the leader, for modes that are set up as the campaign is
    void setOut();
    bool fightOut(const std::string& battle);
    void useSkills();

    // ---- Challenges.cpp
    void faceTheChallenges();
    void face(const std::string& mode, const std::vector<std::string>& prizes, const std::function<void()>& play);
    void noteChallenge(const std::string& mode, bool won);
    void callTheStars();
    void enterThePalace();
    void stormThePass();
    void faceTheTimedTrial();

    // ---- Company.cpp
    void meetOthers();
    void greetFriends();
    void serveTheGuild();
    void defendThePulse();
    void climbTheTower();
    void fightTheWarlords();
    void sendCaravans();

    // ---- Errands.cpp
    void claimAwards();
    void useTheEvents();
    void tryHisLuck();
    void visitTheCity();
    void openChests();
    void unpack();
    void draw();
    void shop();
    bool findStamina();

    // ---- Raising.cpp
    static size_t placesInTheTeam();
    static std::vector<std::string> favourites();
    static Cost lackingMaterials(const std::vector<std::string>& cids = favourites());
    static int64_t spareGold();
    void composeMaterials();
    void raiseAll();
    void raiseHero(const std::string& cid);
    void armHero(const std::string& cid);
    void polishTreasureOf(const std::string& cid);
    void strengthenGear(const std::string& cid);
    void raiseSkills();
    void raiseLeader();
    void raiseGods();

    // ---- Reigning.cpp
    void reign();
    void hunt();
    void sendDiggers();

    // It is fought again when he has grown, or after a rest.
    struct Setback {
        int64_t power = 0;
        int sitting = 0, times = 0;
    };

    NewcomerStage stage_;
    const Habits habits_;
    const int64_t firstDay_;
    Ledger ledger_{stage_};
    bool granted_ = false;
    Json reply_;  // to what was granted last
    int sitting_ = 0, day_ = 1;
    double tiredAt_ = 0, playedToday_ = 0;  // in seconds, the first on the stage's clock
    double lastBattleSeconds_ = 0;
    std::map<std::string, Setback> setbacks_;
    int64_t sweptPass_ = 0;  // on that morning, as a day's number
    Diary diary_;
};

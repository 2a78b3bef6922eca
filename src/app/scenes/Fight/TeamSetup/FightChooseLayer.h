#pragma once

#include <functional>

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Campaign/Deck.h"
#include "app/Data/Campaign/DungeonType.h"

class ComHeroArmature;
class ComHeroHead;
class ComLeaderHead;
struct CardModule;

// Team setup, before every battle: the formation on the left, the player's heroes on the right, and below them the
// line-up with the leader's skills. Its fight button saves the deck, sends the mode's start request and pushes the
// battle. It closes by its back button, and by itself once that battle is over.
//     open<FightChooseLayer>(*this, FightChooseLayer::Params{.dungeonType = DungeonType::Normal, .roomCfg = room.cfg});
// A mode with rules of its own derives from it and gives its settings; what they can't say, it overrides.
class FightChooseLayer : public CLayerBase {
public:
    // How a hero stands in the list.
    struct Mark {
        std::string badge;  // a picture on his head
        Point badgeAt;
        bool badgeBobs = false;
        bool blocked = false;          // he can't be chosen
        std::optional<double> health;  // of 1, as a bar
    };

    // A mode's own start request. It gets the "card_deck" too, and leaves the campaign's deck alone.
    struct Start {
        Request request;
        Json data;
        FightType fightType = FightType::Normal;
        std::optional<int> bfBuffId;    // the battlefield's
        bool introducesBosses = false;  // heroes who are new to the player, before they fight
    };

    struct Params {
        DungeonType dungeonType = DungeonType::Normal;
        Json roomCfg;                 // "idStr" or "room_id", "fight_type"; in the expedition "myRoodid"
        std::optional<int> pvpIndex;  // the arena's opponent, counted from 1
        Json reqData;                 // fields that the opener has prepared for the start request
        std::string frUid;            // the friend of a duel
        int heroCnt = 4;              // without the leader
        bool isPvpDefend = false;
        float deckPrePos = 600;  // of the leader's head in the strip; the heroes follow it

        // The settings of modes with rules of their own.
        bool hasLeader = true;          // without him, his place goes to a hero
        bool hasSkills = true;          // shows the leader's
        std::optional<int> openPlaces;  // for heroes; none: as many as the player has unlocked
        bool asksIfNotFull = true;
        // Keys of texts: of a team that nothing can enlarge, and of none.
        std::string fullTip = "FightChooseLayerTip2", emptyTip = "ActivityDTip1";
        std::string hint;                                 // over the list
        std::string mainButton = "chuji";                 // a figure
        std::function<std::vector<CardModule>()> heroes;  // to list; none: all, the strongest first
        std::function<bool(const CardModule&)> admits;
        std::function<Mark(const CardModule&)> markOf;
        bool powerByHealth = false;  // a wounded hero counts for less
        std::function<Deck()> savedDeck;
        std::optional<Start> start;

        // A team of up to five heroes.
        static Params leaderless() {
            return {.heroCnt = 5, .deckPrePos = 490, .hasLeader = false, .hasSkills = false, .asksIfNotFull = false};
        }
    };

    explicit FightChooseLayer(Params params) : params_(std::move(params)) {}

    Deck lineUp() const;

protected:
    enum Button { back = 1001, fight = 1003, saveTeam, restraintHelp };
    struct Member {
        std::string id;  // a hero's, or `Deck::leader`
        int slot;
        ComHeroArmature* figure;
    };
    static constexpr float stripPitch = 125;

    // ---- The formation (FightChooseLayer.cpp)
    void initUI() override;
    void initDeck();
    void setLeader();
    virtual int getDefaultVPos() const;  // a free slot
    int getOpenDeck() const;             // how many heroes may fight
    bool getBShowOpenTips() const { return curCnt() >= std::min(getOpenDeck(), params_.heroCnt); }
    void showOpenTips() const;
    virtual void switchPos(Member& dragged, Point dropped);
    void setOneHeroChosen(const std::string& ucid);
    void cbComHeroHead(const std::string& ucid);
    bool getBInSavedDeck(const std::string& ucid) const { return getMyDeck().contains(ucid); }
    Member* memberAt(int slot);
    std::vector<const CardModule*> ownedMembers() const;  // the heroes of the line-up, but for one that is lent
    int curCnt() const;

    // ---- Saving and starting (FightChooseLayerStart.cpp)
    Deck getMyDeck() const;
    bool getBDeckNotFull() const;
    virtual void menuCallback(Button);
    Deck saveDeck();  // answers the one to send
    virtual void saveAndStartFight();
    void saveBattleDeck();                                // and the figures to load for it
    void start(Request, const Json& data, Shown = {});    // the screen takes no tap until it is answered
    void cbRequest(Request, const Json& reply) override;  // enters the battle
    void enterBattle(Owned<Scene>);
    void onEnter() override;

    // ---- List, strip and buttons (FightChooseLayerWidgets.cpp)
    void initCardList();
    void initCardHeadState(ComHeroHead&, const CardModule&);
    void initBottomDeck();
    virtual void setBottomDeck();
    virtual void initBtns();
    void addButtons(std::string_view mainFigure, Button main);
    void showStripHeads(const std::vector<const CardModule*>&);  // null leaves a gap
    void showTotals();
    void checkHeadAoYi(const std::vector<const CardModule*>&);
    void showPower(int64_t);
    int64_t getLeaderPower() const;
    static void showLine(CLayerBase& opener, std::string_view layout, const Json& text);  // until the next touch

    // ---- The leader's skills, and the guide's pointers (FightChooseLayerSkills.cpp)
    void setSkills();
    void initSkLight();
    void setSkLight();
    void myNewBie();

    Params params_;
    std::vector<Member> deckArr;  // in the order of adding, so the leader first
    std::vector<ComHeroHead*> listHeadArr;
    ComLeaderHead* comLeaderHead = nullptr;
    int64_t totalPower = 0;
    bool bInit = false;  // the saved deck is being placed
    bool bEnterDungeon = false;

private:
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch& touch) override { touchEnded(touch); }
    bool letsTouchBelow(const Touch&) override { return !closing() && !starting(); }
    bool starting() const { return startRequest_ && isSending(*startRequest_); }

    void addHero(const std::string& id);
    void placeMembers();
    ComHeroHead* getHeroHeadByUcid(std::string_view ucid) const;
    static void markChosen(ComHeroHead&, bool);
    std::string roomId() const;
    bool showsLuck() const;
    void showCosts();
    void initSideBtns();
    void showEnemyPreView(bool);
    void updateTempleSkill();
    void updateGodWeaponSkill();
    void offerSteps(double delay);

    // On the first visit of one room a hero is lent, to show what the first top-up brings.
    bool getBFirst31() const;
    Deck getFist31Deck() const;
    void checkFirst31();

    std::optional<Request> startRequest_;
    int draggedSlot_ = 0;
};

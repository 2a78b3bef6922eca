#pragma once

#include <optional>
#include <span>

#include "app/Common/Labels/Counter.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/Unlocks.h"

class CityLeaderNode;
class CityMap;

// The hub from which every feature opens: the map with its buildings, the leader's panel and the bars of buttons. Its
// buttons and buildings are the rows of CityEntries.cpp; what it needs of their features is in CityFeatures.h. The
// main scene owns it for a whole login.
class City final : public Node, public RequestTarget {
public:
    static constexpr int TagLBtnBase = 1000, TagLeftBtnBase = 10000, TagRightBtnBase = 10000;
    static constexpr int TagFightBtn = 3000, TagBuyStamina = 4001, TagBuyGold = 4002, TagBuyCoin = 4003,
                         TagWillOpen = 4004;

    // What a tap does, with its sound and its lock: on the bottom or top bar, on the left or right bar, on a building.
    void menuCallback(int tag);
    void cbLeftBtn(int tag);
    void cbRightBtn(int tag);
    void cbCityMap(int building, bool onTreasureTab = false);
    void openMainHero(bool isDec = false);
    void setNotice();  // opens the notice board, unless a guide runs
    // Closes an event's screen after its end, once he has seen what he won there.
    void watchEvent(CLayerBase*, std::function<bool()> runs);

    // Jumps, in CityJumps.cpp. A name that is not in the table does nothing.
    void checkJumpWithType(std::string_view type, const std::string& argument = {});
    void setPoPRootSceneJump(std::string_view type, const std::string& argument = {});  // from any scene
    void doPoPRootSceneJump();
    void checkJump();  // to the growth screen that the advice after a lost battle has chosen

    // In CityRefresh.cpp.
    void update();  // each second
    void refreshInfo();
    void setRedTip();
    void setLittleLock();
    void fit();  // to the window

    // In CityGuide.cpp.
    void myNewBie();
    void cleanCityChildren();
    void closeScreens();  // such as a jump has left open: they would hide what a guide points at

    CityMap& cityMap() const { return *cityMap_; }
    Control* button(std::string_view field) const;  // "heroBtn", or a building: "smithy"
    Control* chatButton() const { return chatBtn_.get(); }

    // While they are open, for whoever must close them before a jump.
    Weak<CLayerBase> heroList, heroTempleList, smithyEqList, mainHeroLayer, shopLayer, haremLayer, backAwardLayer;

    // Each waits for the next opening of its screen.
    std::string gotoShopType, gotoActivityType;
    std::optional<int> exTag;

private:
    enum class Place { top, bottom, left, right, rightColumn, building, none };
    // What is done when a screen closes, besides redrawing the panel, the tips and the locks.
    enum After { nothing = 0, guide = 1, figures = 2, walkers = 4 };

    struct Entry {
        Place place;
        int tag;
        std::string_view name;
        std::string_view picture{};
        std::string_view sound = "gongnengopenBtn";
        std::function<bool(Quiet)> unlocked{};
        std::function<bool()> shown{};
        std::function<bool()> redEachSecond{};
        std::function<bool()> red{};
        std::vector<std::string_view> doubles{};  // the events whose double awards it shows
        std::optional<Request> asks{};            // first, and the action takes the reply
        std::function<void(City&, const Json& argument)> action;

        bool isOpen() const { return !unlocked || unlocked(Quiet::yes); }
    };
    // An entry on the screen.
    struct Door {
        const Entry* entry;
        Control* control;
        Node* face;  // carries the marks
    };
    struct Jump {
        std::string type, argument;
    };

    static std::span<const Entry> entries();
    static std::vector<Entry> barEntries();
    static std::vector<Entry> eventEntries();
    static std::vector<Entry> buildingEntries();

    void init() override;
    void onEnter() override;
    void onExit() override;
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override { jumpEnded(); }

    Door addButton(const Entry&);
    void changeCityMap();
    void willopen();
    void submitExtendInfo();
    void showFBAction() const;

    void tap(std::initializer_list<Place>, int tag, const Json& argument = {});
    void jumpEnded();  // before it led anywhere: what it wanted there is forgotten
    CLayerBase* watch(CLayerBase*, int after = nothing);
    void screenClosed(int after);
    void pickArena(int choice);
    void GoToUn();
    void enterGuild();
    void chargeFrist();
    void openAwards();
    void openActivities();
    void openGiftRecords();

    void refreshStamina();
    void packBars();
    void gachaBiDe();
    void ShowServerTime();

    Ui ui_;
    CityMap* cityMap_ = nullptr;
    std::optional<std::string> mainThemeId;
    CityLeaderNode* cityLeaderNode = nullptr;
    std::vector<Door> doors_;
    Weak<Control> chatBtn_;
    Weak<Control> willopenBtn;
    Node* fightNewFlag = nullptr;
    Label* serverTimeLabel = nullptr;
    int date = 0;  // the guide step that `willopenBtn` shows
    Counter gold_, diamonds_;
    std::optional<Jump> ppScene;
};

namespace ComFunc {
City* getCity();  // none before the main scene
}

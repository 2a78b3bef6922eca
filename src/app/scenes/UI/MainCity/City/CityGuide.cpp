// The city's stops of the tutorial and of the guides that open a feature.

#include "app/Common/Toolkit.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "app/scenes/UI/MainCity/City/CityLeaderNode.h"
#include "app/scenes/UI/MainCity/City/CityMap.h"

namespace {

// Map positions for scrollTo(). Stops that point at a building, or send a picture to one, name the
// position that brings it into view.
constexpr float mapStart = 0, atTavern = -300, atArena = -480;

struct Stop {
    struct Picture {
        int id;
        std::vector<std::string_view> targets;
    };
    // In offerOf(), handOnly becomes `stopNext` and leaves open screens alone, endsGuide becomes
    // `myEnd` and liftsBlock becomes `myPotEnd`. hint sets none of these by itself.
    enum Kind { hint, handOnly, endsGuide, liftsBlock };

    Json step;  // the tutorial's number, or an open guide's id
    int subStep;
    std::string_view anchor;
    std::string_view text{};
    std::vector<Picture> pictures{};
    Kind kind = hint;
    // Empty leaves the map where it is. 0 could not stand for that, because it is a real position,
    // `mapStart`.
    std::optional<float> mapAt{};
    Point offset{};  // of the hand, and of the pictures that fly to the anchor
};

const std::vector<Stop>& stops() {
    using enum Stop::Kind;
    // Rows are filled by position, so one that gives an offset must also spell out its kind and
    // map position. Names and texts are views of string literals, which is what lets the rows be
    // kept for good; a string built at run time would not last.
    static const std::vector<Stop> all{
        {2, 3, "tavern", "Text_GachaTip", {{1001, {"tavern"}}}, hint, atTavern, {0, 50}},
        {3, 2, "btnFight", {}, {{1002, {"heroBtn"}}}, handOnly},
        {4, 3, "playBtn", "CityTipA1", {{1003, {"playBtn"}}}},
        {5, 1, "btnFight", {}, {}, handOnly},
        {6, 1, "btnFight", {}, {}, handOnly},
        {7, 3, "heroBtn", "City_NewTip3", {{1005, {"heroBtn"}}}},
        {8, 1, "btnFight", {}, {}, handOnly},
        {9, 3, "packBtn", "City_NewTip1", {{1006, {"heroBtn", "packBtn"}}}},
        {10, 1, "btnFight", {}, {}, handOnly},
        {11, 1, "btnFight"},
        {12, -2, "btnFight"},
        {13, 3, "awardBtn", "CityTipA2", {{1004, {"awardBtn"}}}},
        {14, 2, "heroBtn", "HeroListTip1", {{1007, {"templeBtn"}}, {1008, {"heroBtn"}}}},
        {15, 1, "btnFight", {}, {}, handOnly},
        {16, 3, "templeBtn", "CityTipA3", {{1009, {"templeBtn"}}}},

        {"2_2_2", 2, "btnFight", {}, {}, liftsBlock},
        {"2_5", 2, "smithy", "CityTipA5", {{1011, {"smithy"}}}, hint, mapStart, {20, 40}},
        {"2_6", 2, "awardBtn", "CityTipA6", {{1028, {"awardBtn"}}}},
        {"2_8", 2, "friendBtn", {}, {{1012, {"friendBtn"}}}, endsGuide},
        {"2_9", 2, "playBtn", "CityTipA7", {{1013, {"playBtn"}}}},
        {"2_10", 2, "arena", "CityTipA8", {{1014, {"arena"}}}, hint, atArena, {0, 40}},
        {"3_4", 2, "guild", "CityTipA9", {{1016, {"recordBtn"}}, {1017, {"guild"}}}, endsGuide, atArena, {10, 10}},
        {"3_8",
         2,
         "dailyTrials",
         "CityTipB1",
         {{1019, {"templeBtn"}}, {1020, {"dailyTrials"}}},
         hint,
         mapStart,
         {0, -10}},
        {"3_9", 2, "dailyTrials", "CityTipB2", {{1021, {"dailyTrials"}}}, hint, mapStart, {0, -10}},
        {"4_2", 2, "dailyTrials", "CityTipB3", {{1022, {"dailyTrials"}}}, hint, mapStart, {0, -10}},
        {"4_4", 2, "starBtn", "CityTipB4", {{1023, {"starBtn"}}}},
        {"4_9", 2, "dailyTrials", "CityTipB5", {{1024, {"dailyTrials"}}}, hint, mapStart, {0, -10}},
        {"5_4", 2, "godWeaponBtn", "CityTipB6", {{1025, {"palace"}}, {1026, {"godWeaponBtn"}}}, hint, atArena},
        {"6_9", 2, "killGeneral", "CityTipB7", {{1027, {"killGeneral"}}}, liftsBlock, mapStart, {10, 10}},
        {"8_2", 2, "worldMap", "SLGFiveTop4", {{1030, {"worldMap"}}}, endsGuide, mapStart, {10, 10}},
        {"10_1", 2, "expedition", {}, {{1029, {"expedition"}}}, hint, mapStart, {10, 10}},
    };
    return all;
}

GuideStepParams offerOf(const Stop& stop, City& city) {
    GuideStepParams offer{.serverStep = stop.step,
                          .myStep = stop.subStep,
                          .touchNode = city.button(stop.anchor),
                          .text = stop.text.empty() ? "" : getLanText(stop.text),
                          .stopNext = stop.kind == Stop::handOnly || NewbieDialog::letsHimGo(),
                          .deltaPt = stop.offset,
                          .myEnd = stop.kind == Stop::endsGuide,
                          .myPotEnd = stop.kind == Stop::liftsBlock};
    // A handOnly stop gets no scroll function, so reaching it closes no screens and moves no map.
    if (stop.kind != Stop::handOnly)
        offer.cityMapScroll = [&city, mapAt = stop.mapAt] {
            city.closeScreens();  // from now on only the target can be touched
            if (mapAt) city.cityMap().scrollTo(*mapAt);
        };
    for (const Stop::Picture& picture : stop.pictures) {
        UnlockPicture& flying = offer.openNewId.emplace_back(UnlockPicture{picture.id, {}});
        // A picture may fly to several buttons, as 1006 does to heroBtn and packBtn. The anchor
        // takes the stop's offset, the palace a fixed {10, 50}, and others a default Point: at
        // "3_8" dailyTrials gets {0, -10} and templeBtn the default.
        for (const std::string_view target : picture.targets)
            flying.targets.push_back({city.button(target), target == stop.anchor ? stop.offset
                                                           : target == "palace"  ? Point{10, 50}
                                                                                 : Point{}});
    }
    return offer;
}

}  // namespace

void City::myNewBie() {
    setRedTip();
    setLittleLock();
    cityLeaderNode->updateUI();
    // The city is hidden while the tutorial is at the server's step 1; the callback below then
    // offers no stops and opens the campaign.
    visible = !NewbieDialog::inTutorial() || NewbieDialog::getServerStep() != 1;
    // All stops are handed over whatever the current step, each with its own step for NewbieDialog
    // to go by. They are built inside the callback, so the buttons are looked up when it runs.
    NewbieDialog::offer(*this, [this] {
        NewbieDialog::resumeInTheCity();
        GuideSteps offers;
        if (visible)
            for (const Stop& stop : stops()) offers.push_back(offerOf(stop, *this));
        else
            menuCallback(TagFightBtn);  // the tutorial begins on the campaign's map
        return offers;
    });
}

void City::closeScreens() {
    // Screens can hang on the city or on a node above it, so the walk goes up to the root. Those
    // at `Over::pointer` or higher stay.
    for (Node* holder = this; holder; holder = holder->parent())
        for (Node* screen : holder->children())
            if (screen->z < Over::pointer && dynamic_cast<CLayerBase*>(screen)) screen->remove();
}

void City::cleanCityChildren() {
    // The flag is cleared as it is read, so one request cleans once. The two pointers are set by
    // openMainHero() and the templeBtn row, and must be empty once their screen is gone.
    if (!std::exchange(NewbieDialog::cleanCity(), false)) return;
    if (mainHeroLayer) mainHeroLayer->remove();
    if (heroTempleList) heroTempleList->remove();
}

/*
 * Lists the hero screens as rows that say how to reach a screen, with which player, and how to
 * leave it. pageOf() taps its way into the hero screen, popupOf() opens a layer directly, and the
 * bond toast is called up by a change of its own. The functions in the rows run later, so they
 * hold copies of their arguments.
 */
#include "app/Data/Heroes/KarmaOrigin.h"
#include "app/Openers.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Heroes/HeroPlayers.h"
#include "app/scenes/UI/HeroSys/Book/HeroBookLayer.h"
#include "app/scenes/UI/HeroSys/Book/HeroPatchLayer.h"
#include "app/scenes/UI/HeroSys/Growth/HeroItemInfo.h"
#include "app/scenes/UI/HeroSys/HeroList.h"

namespace {

TestAccount novice() {
    return account().lv(30).gold(90'000).coin(500).with(raised("21_card", 8, 2, 2)).stuff("13_card_patch", 200);
}

// The later raised() replaces the novice's hero values, star included: it goes back from 2 to the
// default 1. Level 12 and the materials are what the next stage takes.
TestAccount readyForAStage() {
    TestAccount player = novice().with(raised("21_card", 12, 2));
    for (const char* id : {"12_item", "33_item", "34_item", "35_item"}) player.stuff(id, 10);
    return player;
}

// 20_card stands second in the screen's list, so there is a neighbour to swipe to.
ScreenRow pageOf(std::string name, std::string ucid, std::vector<std::string> taps, TestAccount player) {
    return {.name = std::move(name),
            .reach =
                [=](TestStage& stage) {
                    openHero(stage, {ucid, "20_card"}, taps);
                },
            .wayOut = "btnBack",
            .player = std::move(player)};
}

ScreenRow veteran(std::string name, std::vector<std::string> taps) {
    return pageOf(std::move(name), "1_card", std::move(taps), account().full());
}

// For a row whose last tap starts an animation: the look is put off until the result has come to
// rest.
ScreenRow lookedAtLater(ScreenRow row) {
    row.lookAfter = 4;
    return row;
}

// The arguments are captured by value, because the row outlives this call.
template <class Screen, class... A>
ScreenRow popupOf(std::string name, A... args) {
    return {.name = std::move(name),
            .reach = [=](TestStage& stage) { open<Screen>(stage.scene(), args...); },
            .player = novice()};
}

// The cause has to be set before the change is shown, since the toast takes its hero and its first
// line from it.
void toastBond(TestStage&) {
    ComFunc::setKarmaOrg({"21_card", KarmaOrigin::Type::card, KarmaOrigin::Method::star, 1});
    showKarmaChange(Json::parse(R"({"21_card": {"0": {"org_lv": 1, "new_lv": 2}}})"));
}

}  // namespace

SCREENS(Hero) {
    return {popupOf<HeroList>("HeroList"),
            veteran("HeroLevel", {}),
            veteran("HeroSkills", {"btnSkill"}),
            veteran("HeroBonds", {"btnKarma"}),
            pageOf("HeroOtherStats", "21_card", {"btnMore"}, novice()),
            pageOf("HeroJointSkill", "21_card", {"btnSkill", "skill4"}, novice()),
            pageOf("HeroNoviceStar", "21_card", {"btnStar"}, novice()),
            pageOf("HeroNoviceFillUp", "21_card", {"btnStage"}, novice().with(raised("21_card", 12, 2))),
            pageOf("HeroNoviceSkills", "21_card", {"btnSkill"}, novice()),
            pageOf("HeroNoviceBonds", "21_card", {"btnKarma"}, novice()),
            lookedAtLater(pageOf("HeroStageResult", "21_card", {"btnStage", "btnUp"}, readyForAStage())),
            popupOf<HeroBookLayer>("HeroBook", "13_card"),
            popupOf<HeroPatchLayer>("HeroShards", "13_card"),
            popupOf<HeroRecruit>("HeroRecruit", "13_card"),
            popupOf<HeroItemInfo>("HeroItem", "1_item", WeakCallback<int64_t, Shown>{}),
            {.name = "HeroBondToast", .reach = toastBond, .wayOut = ScreenRow::byItself, .player = novice()}};
}

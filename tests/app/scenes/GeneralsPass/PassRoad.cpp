/*
 * Walks the generals' pass for the tests by tapping its real buttons. A usual course is enter(),
 * challenge(), a fight decided by the caller, then comeBack(); the next barrier and the fit heroes
 * are read from KillGeneralData, so the course must be loaded first.
 */
#include "app/scenes/GeneralsPass/PassRoad.h"

#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Network/RequestTarget.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralMap.h"

void PassRoad::ask(TestStage& stage, Request request, const Json& fields) {
    struct Sender final : RequestTarget {
    } sender;
    sender.send(request, fields, anyPrice);
    // The sender is local, so the answer gets its frames before it goes out of scope.
    stage.frames(3);
}

void PassRoad::enter(TestStage& stage) {
    ask(stage, Req::DungeonKillGeneralInfo);
    the<Director>().push(FromCity::killGeneral());
    stage.settle();
}

void PassRoad::challenge(TestStage& stage, const std::vector<std::string>& heroes) {
    Deck deck;
    // Heroes fill positions 6, 3, 9, 5 and 4 in this order; a sixth is left out.
    for (size_t i = 0; i < std::min<size_t>(heroes.size(), 5); ++i) deck[std::array{6, 3, 9, 5, 4}[i]] = heroes[i];
    the<KillGeneralData>().initMyDeck(deck);
    stage.tap("barrier" + std::to_string(the<KillGeneralData>().getBarrierId())).settle();
    stage.tap("btnFIght").settle().tap("fightBtn");
    stage.waitUntil([&] { return stage.isOpen<FightLayer>(); });
}

void PassRoad::comeBack(TestStage& stage) {
    stage.waitUntil([&] { return stage.isOpen<DataRecordShow>() || stage.isOpen<StrengthenWay>(); });
    stage.wait(1.1);
    // Either end screen may appear: one has a button to leave by, the other closes on a tap
    // anywhere.
    stage.isOpen<StrengthenWay>() ? stage.tap("Btn5") : stage.tap(Point{20, 20});
    stage.waitUntil([&] { return stage.isOpen<KillGeneralMap>(); }).settle();
}

void PassRoad::takeBoxes(TestStage& stage) {
    // Ends when openableBox() gives 0.
    while (const int box = the<KillGeneralData>().openableBox())
        stage.tap("box" + std::to_string(box)).wait(1.5).settle().tap("btnGet").settle().tap("btnLeave").wait(2);
}

std::vector<std::string> PassRoad::fitHeroes() {
    std::vector<std::string> heroes;
    for (const CardModule& hero : the<CardData>().getAllUserCardsKG())
        if (the<KillGeneralData>().getBattleCard().of(hero.ucid_) > 0) heroes.push_back(hero.ucid_);
    return heroes;
}

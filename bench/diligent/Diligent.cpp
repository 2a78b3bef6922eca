/*
 * Drives a made-up player through whole days on a simulated clock, from the tutorial to each later
 * sitting. comeBackAt waits for the day and hour and clears the time played if the day is new;
 * play then sets the moment he tires and repeats rounds of errands and battles until then, or
 * until a round finds nothing more to fight. Errands reach the server through ask, which runs the
 * stage until the reply is in, adds the time a person would take, and tells whether cbRequest was
 * called. tiredAt_, playedToday_ and the diary's time are in seconds of that clock.
 */
#include "Diligent.h"

#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Openers.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/BattleExits.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "rules/Calendar.h"
#include "server/Call.h"

namespace {

constexpr double secondsToLook = 1, secondsToAct = 2;  // for a request that only asks, and one with a button to find
constexpr double secondsToRead = 4;
constexpr int64_t staminaForTrials = 40;  // of a day
constexpr int battlesInARow = 5;          // before he looks around in the city again

bool isFree() {
    return !NewbieDialog::inTutorial() && NewbieDialog::getOpenStep() == NewbieDialog::noGuide;
}

}  // namespace

// One seed feeds both the stage and the server's world, so that a run can be repeated. firstDay_
// reads the stage's clock, so stage_ must stay declared before it.
Diligent::Diligent(uint64_t seed, Habits habits)
    : stage_({.stage = {.seed = seed}}), habits_(habits), firstDay_(Calendar::dayOf(int64_t(stage_.clock().now()))) {
    stage_.server().withWorld([&](World& world) { world.random.seed(seed); });
}

void Diligent::learnTheGame() {
    playOpening(stage_);
    ledger_.open();
    Pupil pupil{stage_};
    if (habits_.reads) pupil.beforeTap = [&](const std::string&) { pass(secondsToRead); };
    while (!isFree()) {
        pupil.followUntil([&] { return isFree() || stage_.isOpen<FightLayer>(); }, 300);
        // Read while the battle is still open, so that the seconds are printed for the room in
        // which they were spent.
        const std::string room = the<DungeonData>().getCurRoomId();
        const double start = stage_.clock().now();
        pupil.followUntil([&] { return !stage_.isOpen<FightLayer>(); }, 300);
        if (const double seconds = stage_.clock().now() - start; habits_.tellsEachBattle && seconds > 0)
            std::printf("  %-9s in the tutorial: %.0f s with its talks and result\n",
                        room.empty() ? "trial" : room.c_str(), seconds);
    }
    diary_.secondsPlayed = stage_.clock().played;
}

Diligent::FirstSitting Diligent::sitForAnHour() {
    constexpr double anHour = 3600, lookingAround = 40;
    constexpr int battlesToADefeat = 4;
    FirstSitting sitting;
    // Measured on the clock's whole count, so the time spent in the tutorial is part of this hour.
    tiredAt_ = anHour;
    ++sitting_;
    while (!isTired()) {
        openTheMap();
        for (const auto errand : {&Diligent::claimAwards, &Diligent::visitTheCity, &Diligent::openChests,
                                  &Diligent::unpack, &Diligent::raiseAll})
            (this->*errand)();
        pass(lookingAround);
        const Room* next =
            the<DungeonData>().getRoom(the<DungeonData>().getNextRoom(the<DungeonData>().getMaxRoomId()));
        if (!next || user().stamina_ < next->cfg["stamina"].toInt()) break;
        // After three wins and no defeat the sum is 4, so the fourth battle is lost; then 3 + 1 +
        // 1 is 5, and he fights to win again until the eighth.
        if ((sitting.wins + sitting.defeats + 1) % battlesToADefeat == 0) {
            loseIn(*next);
            ++sitting.defeats;
        } else if (marchOn()) {
            ++sitting.wins;
        } else {
            break;
        }
    }
    playedToday_ = stage_.clock().played;
    sitting.minutes = playedToday_ / 60;
    return sitting;
}

void Diligent::comeBackAt(int day, int hour) {
    // A moment already past gives a negative wait, which is cut to zero. Day 1 at hour 8 is 28,800
    // seconds after the start of his first day.
    pass(std::max(0.0, double(Calendar::startOf(firstDay_ + day - 1) + hour * 3600) - stage_.clock().now()));
    if (std::exchange(day_, day) != day) playedToday_ = 0;
    ledger_.turnTo(day);
    ledger_.skipTime();
    ask(Req::NewDayInfo);
}

void Diligent::play() {
    const double start = stage_.clock().played;
    // With 90 minutes a day and 3,000 seconds already played, he tires 5,400 - 3,000 = 2,400
    // seconds from now.
    tiredAt_ = start + habits_.minutesADay * 60 - playedToday_;
    ++sitting_;
    // Whoever has little time sees to his heroes and marches on before all else.
    const bool isBusy = habits_.minutesADay < 60;
    int found = 0;
    do {
        openTheMap();
        for (const auto errand : {&Diligent::claimAwards, &Diligent::useTheEvents, &Diligent::tryHisLuck,
                                  &Diligent::visitTheCity, &Diligent::openChests, &Diligent::unpack, &Diligent::draw,
                                  &Diligent::shop, &Diligent::raiseAll, &Diligent::reign})
            if (!isTired()) (this->*errand)();
        while (isBusy && !isTired() && (marchOn() || (user().stamina_ > staminaForTrials && sweep()))) raiseAll();
        for (const auto battles : {&Diligent::fightInTheArena, &Diligent::faceTheTrial, &Diligent::faceTheDailyTrials,
                                   &Diligent::faceTheChallenges, &Diligent::meetOthers})
            if (!isTired()) (this->*battles)();
        stage_.takeSent();
        // The first that succeeds ends the chain. Finding stamina counts as a success, so the next
        // turn can march on with it.
        const auto findsMore = [&] { return marchOn() || findStamina() || fightForStars() || sweep(); };
        for (found = 0; found < battlesInARow && !isTired() && findsMore(); ++found)
            for (const auto errand : {&Diligent::claimAwards, &Diligent::unpack, &Diligent::raiseAll})
                (this->*errand)();
    } while (found > 0 && !isTired());
    playedToday_ += stage_.clock().played - start;
    diary_.secondsPlayed += stage_.clock().played - start;
}

bool Diligent::ask(Request request, const Json& fields) {
    // Only cbRequest sets this again, so a refusal leaves it false.
    granted_ = false;
    send(request, fields, anyPrice);
    while (isSending(request)) {
        stage_.frame();
        // The dialog would wait for a tap that nobody gives, so the request is given up with an
        // exception instead.
        if (stage_.shows("netConfirm"))
            throw Stage::NotThere(std::string(Requests::methodOf(request)) + " has failed: " + fields.dump());
    }
    pass(fields.exists() ? secondsToAct : secondsToLook);
    if (!granted_ && habits_.tellsEachBattle)
        std::printf("  refused: %s %s\n", std::string(Requests::methodOf(request)).c_str(), fields.dump().c_str());
    return granted_;
}

void Diligent::followTheGuide() {
    Pupil{stage_}.followUntil(isFree, 300);
    stage_.settle();
}

// Whatever has popped up on the last one goes with it.
void Diligent::openTheMap() {
    exitFightToCity();
    // The frames let the change to the city take effect before the map is pushed on top of it.
    stage_.frames(2);
    the<Director>().push(makeDungeonScene());
    stage_.frames(2);
    while (stage_.waitsForServer()) stage_.frame();
}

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

constexpr double secondsForARequest = 2;  // to find its button

bool isFree() {
    return !NewbieDialog::inTutorial() && NewbieDialog::getOpenStep() == NewbieDialog::noGuide;
}

}  // namespace

Diligent::Diligent(uint64_t seed, bool tellsEachBattle)
    : stage_({.stage = {.seed = seed}}),
      tellsEachBattle_(tellsEachBattle),
      firstDay_(Calendar::dayOf(int64_t(stage_.clock().now()))) {
    stage_.server().withWorld([&](World& world) { world.random.seed(seed); });
}

void Diligent::learnTheGame() {
    playOpening(stage_);
    Pupil pupil{stage_};
    while (!isFree()) {
        pupil.followUntil([&] { return isFree() || stage_.isOpen<FightLayer>(); }, 300);
        const std::string room = the<DungeonData>().getCurRoomId();
        const double start = stage_.clock().now();
        pupil.followUntil([&] { return !stage_.isOpen<FightLayer>(); }, 300);
        if (const double seconds = stage_.clock().now() - start; tellsEachBattle_ && seconds > 0)
            std::printf("  %-9s in the tutorial: %.0f s with its talks and result\n",
                        room.empty() ? "trial" : room.c_str(), seconds);
    }
    diary_.secondsPlayed = stage_.clock().played;
}

void Diligent::comeBackAt(int day, int hour) {
    pass(std::max(0.0, double(Calendar::startOf(firstDay_ + day - 1) + hour * 3600) - stage_.clock().now()));
    ask(Req::NewDayInfo);
}

void Diligent::play(const std::string& untilRoomWon) {
    const double start = stage_.clock().now();
    ++sitting_;
    do {
        openTheMap();
        claimAwards();
        useTheEvents();
        visitTheCity();
        openChests();
        unpack();
        draw();
        shop();
        raiseAll();
        reign();
        fightInTheArena();
        faceTheTrial();
        faceTheDailyTrials();
        faceTheChallenges();
        stage_.takeSent();
    } while (the<DungeonData>().starsOfRoom(untilRoomWon) == 0 &&
             (marchOn() || findStamina() || fightForStars() || sweep()));
    diary_.secondsPlayed += stage_.clock().now() - start;
}

bool Diligent::ask(Request request, const Json& fields) {
    granted_ = false;
    send(request, fields);
    while (isSending(request)) {
        stage_.frame();
        if (stage_.shows("netConfirm"))
            throw Stage::NotThere(std::string(Requests::methodOf(request)) + " has failed: " + fields.dump());
    }
    if (fields.exists()) pass(secondsForARequest);
    if (!granted_ && tellsEachBattle_)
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
    stage_.frames(2);
    the<Director>().push(makeDungeonScene());
    stage_.frames(2);
    while (stage_.waitsForServer()) stage_.frame();
}

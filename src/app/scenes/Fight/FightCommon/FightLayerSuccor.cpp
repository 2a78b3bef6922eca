/*
 * Sends the reinforcements of a wave, either when the field is cleared or on a timer. Both ways
 * lead to showSuccor, which takes the next group from curStepInfo and has sendGroup place it.
 * succorSent_ counts groups that have set out and succorArrived_ those that have come in; the
 * first limits what is sent.
 */
#include "app/Data/Campaign/DungeonData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Soldier/Enemy.h"

namespace {

constexpr float walkInWay = 300;

}  // namespace

int FightLayer::succorGroups() const {
    return curStepInfo.succor_type == SuccorType::none ? 0 : int(curStepInfo.succorArr.size());
}

// Returns true if another group was sent, so the caller knows that the wave isn't over.
bool FightLayer::checkDeadSuccor() {
    if (curAppearType_ != SuccorAppearType::whenCleared || succorSent_ >= succorGroups()) return false;
    showSuccor();
    return true;
}

void FightLayer::startSuccorTick() {
    succorTick_.stop();
    if (curAppearType_ != SuccorAppearType::onTimer || succorSent_ >= succorGroups()) return;
    succorTick_ = after(curAppearDelay_, [this] {
        playFightTip("Reinforce", [this] {
            // The fight may end while the words play, or through showSuccor itself, so the state
            // is checked before sending and again before the next timer.
            if (!getIsFightState()) return;
            showSuccor();
            if (getIsFightState()) startSuccorTick();
        });
    });
}

void FightLayer::showSuccor() {
    if (succorSent_ >= succorGroups()) return;
    const int number = ++succorSent_;
    const std::vector<WaveMonster>& group = curStepInfo.succorArr[size_t(number - 1)];
    sendGroup(group, number);
    // Nobody from an empty or dropping group reports an arrival, so it counts as arrived at once.
    if (group.empty() || curStepInfo.succor_type == SuccorType::dropIn) groupArrived(number);
    // An empty group has no one whose death could settle the fight, so it is judged right away.
    if (group.empty()) judge();
}

void FightLayer::sendGroup(const std::vector<WaveMonster>& group, int number) {
    FightDirector& director = the<FightDirector>();
    // Odd groups come from the right, even ones from the left. Group 1 starts 300 beyond the last
    // column and walks by -300 to its cell; its members take rows 2, 3, 1 and so on.
    const bool fromRight = number % 2 == 1;
    const float way = fromRight ? -walkInWay : walkInWay;
    for (size_t i = 0; i < group.size(); ++i) {
        const bool drops = curStepInfo.succor_type == SuccorType::dropIn;
        const Cell entry =
            drops ? director.getAppearDownPos() : Cell{fromRight ? Cell::columns : 1, int(i + 1) % 3 + 1};
        Enemy& enemy = addEnemy(group[i], FightData::getRealPos(entry) - Point{drops ? 0 : way, 0});
        drops ? enemy.appearDown() : enemy.appearSide(way, [this, number] { groupArrived(number); });
        director.setSoldierInTeam(enemy);
    }
}

void FightLayer::groupArrived(int number) {
    // The maximum keeps the number from falling back when an earlier group's straggler comes in
    // after a later group.
    succorArrived_ = std::max(succorArrived_, number);
    refreshSuccorLabel();
}

void FightLayer::refreshSuccorLabel() {
    // The opening wave counts too, hence the 1 added: three groups make a total of 4.
    if (fightUIBoard && the<DungeonData>().getFightType() == FightType::Defend)
        fightUIBoard->refreshDefendMode(formatText("%d/%d", getSuccorIdx(), succorGroups() + 1));
}

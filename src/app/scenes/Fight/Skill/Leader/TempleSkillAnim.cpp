/*
 * Shows the god of the temple skill just released, then starts the effect that belongs to it.
 * Standing effects pass their frame events on to the leader, while those that walk along the row
 * call doTempleSkill for each cell themselves. All figures are made by addArmature, which notes
 * them weakly in one list, so that the next play can clear what is left of the last.
 */
#include "app/scenes/Fight/Skill/Leader/TempleSkillAnim.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Skill/SkillMemory.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

enum God { thunder = 1, wind, ice, flame, water, earth, war, sky };  // the last digit of the skills 3001 to 3008

constexpr int godZ = -1, effectZ = 1000;
constexpr double setOffDelay = 1, stepTime = 0.15, warDelay = 0.8;

// Strikes the cell, then moves on; past the grid's edge it goes.
void armatureStepMove(Node& effect, const Weak<BaseSoldier>& leader, Cell cell, int direction) {
    // Each step schedules the next through the effect's own actions, so removing the effect ends
    // the walk. Without the leader or the fight it walks on but strikes nothing.
    const FightDirector& director = the<FightDirector>();
    if (leader && director.getIsFightState())
        leader->getBaseSkill().doTempleSkill("ATTACK~BUFF", director.getOneRectAllOpp(cell, *leader));
    effect.visible = true;
    effect.scaleX = float(-direction);
    const Cell next{cell.x + direction, cell.y};
    if (next.onGrid())
        effect.run(seq(moveTo(stepTime, FightData::getRealPos(next)),
                       call([=, &effect] { armatureStepMove(effect, leader, next, direction); })));
    else
        effect.run(seq(moveBy(stepTime, {100 * direction, 0}), removeSelf()));
}

}  // namespace

void TempleSkillAnim::play() {
    removeAnim();
    const SkillRecord* skill = owner_.getBaseSkill().getRealeaseTempleSkill();
    // These bounds keep the last digit between 1 and 8, the gods that the switch knows.
    if (!skill || skill->skId < "3001" || skill->skId > "3008") return;
    const int god = skill->skId.view().back() - '0';
    // Set before any figure is added, since addArmature finds the file by this name. "3004" gives
    // "Templeskill04", and its effect plays "Templeskill04skill".
    name_ = "Templeskill0" + std::to_string(god);
    Figure& apparition = addArmature(owner_, owner_.armNode->pos, godZ);
    apparition.onComplete = [&apparition](const std::string&) { apparition.remove(); };
    apparition.play(name_, Figure::Loop::once);

    const auto showAhead = [this](int distance) { show(addArmature(owner_, {distance * owner_.forward(), 0}, 0)); };
    switch (god) {
    case thunder: return showAhead(100);
    // Two effects leave in opposite directions, and both begin at the leader's own cell.
    case wind: sendAlongRow(1); return sendAlongRow(-1);
    case ice: return showAhead(0);
    case flame: return sendAlongRow(owner_.forward());
    case water: return showAhead(250);
    case earth: return buryRear();
    case war: {
        Figure& host = addArmature(*owner_.parent(), designSize.center(), effectZ);
        // The wait is tied to the figure, which a new play may have removed in the meantime.
        owner_.after(warDelay, host.whileAlive([this, &host] { show(host); }));
        return;
    }
    case sky: return fallOnWeakest();
    }
}

void TempleSkillAnim::removeAnim() {
    // The list is emptied before the removals, and figures that have already gone are skipped.
    for (const auto& node : std::exchange(shown_, {}))
        if (node) node->remove();
}

Figure& TempleSkillAnim::addArmature(Node& parent, Point at, int z) {
    auto& figure = parent.add<Figure>(ArmatureFile::templeSkill(name_));
    figure.pos = at;
    figure.z = z;
    figure.scaleX = owner_.armature->scaleX;
    shown_.emplace_back(figure);
    return figure;
}

void TempleSkillAnim::show(Figure& effect, bool strikes) {
    if (strikes)
        effect.onFrameEvent = [leader = Weak<BaseSoldier>(owner_)](const std::string& events) {
            // Events count only during the leader's own "skill5" animation; if he is interrupted,
            // the effect plays on without striking.
            if (leader && leader->armature->animation() == "skill5") leader->onFrameEvent(events);
        };
    effect.onComplete = [&effect](const std::string&) { effect.remove(); };
    effect.play(name_ + "skill", Figure::Loop::once);
}

void TempleSkillAnim::sendAlongRow(int direction) {
    const std::optional<Cell> from = owner_.cell();
    // Off the grid there is no row to walk, so no effect is made.
    if (!from) return;
    Figure& effect = addArmature(*owner_.parent(), owner_.pos, effectZ);
    // Hidden until armatureStepMove strikes the first cell, a second later.
    effect.visible = false;
    effect.play(name_ + "skill", Figure::Loop::forever);
    owner_.after(setOffDelay,
                 effect.whileAlive([=, this, &effect] { armatureStepMove(effect, owner_, *from, direction); }));
}

// Between the column of the row's farthest opponent and the one before it.
void TempleSkillAnim::buryRear() {
    Figure& effect = addArmature(*owner_.parent(), designSize.center(), effectZ);
    if (const BaseSoldier* farthest = owner_.getSkRangeFunc().getLineFarestSoldier()) {
        // The effect is shifted 40 towards the leader: with the opponent at 600 and the leader at
        // 200, the scale is -1 and the effect stands at 560. With no opponent it stays in the
        // centre and the marked cell is not touched.
        effect.scaleX = farthest->pos.x < owner_.pos.x ? 1 : -1;
        effect.pos.x = farthest->pos.x + 40 * effect.scaleX;
        owner_.getBaseSkill().memory().curVp = FightData::getFTPos({farthest->pos.x, effect.pos.y});
    }
    show(effect);
}

void TempleSkillAnim::fallOnWeakest() {
    const Soldiers chosen = owner_.getSkRangeFunc().getMinMDefenceNumOpp(3);
    owner_.getBaseSkill().memory().curChosenUnAtkerArr = chosen;
    // Only the first figure passes its events on; otherwise the skill would get them once for each
    // unit chosen.
    for (BaseSoldier* unit : chosen) show(addArmature(*unit->realBody().armNode, {}, effectZ), unit == chosen.front());
}

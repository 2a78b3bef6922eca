/*
 * Runs a trap as an endless loop of waiting, warning and attacking. The loop only starts the
 * attack animation; the harm is done by strike() when that animation sends its "ATTACK" event, and
 * the figure goes back to idle when it completes.
 */
#include "app/scenes/Fight/Soldier/PitFall.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/Data/Dict/DICT.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/figure/Particles.h"

namespace {

constexpr double warningTime = 1;

}  // namespace

void PitFall::init() {
    const Json row = the<DICT>().getBasePitfallById(id_);
    // An id without a row leaves an empty node that never strikes.
    if (!row.exists()) return;
    // The row holds a percentage: 20 becomes 0.2.
    attackRate_ = row["attack"].toReal() / 100;
    if (const std::string file = formatText("Img/Fight/particle/%s.plist", id_); the<Files>().exists(file))
        particle_ = file;

    armature_ = &add<Figure>(ArmatureFile::unit(id_));
    armature_->z = 10;
    armature_->onFrameEvent = [this](const std::string& text) {
        if (text == "ATTACK") strike();
    };
    armature_->onComplete = [this](const std::string& animation) {
        if (animation == "attack") armature_->play("idle");
    };
    // With a cd of 5 the warning comes after 4 s and the attack after 5. The last second is waited
    // out even by a trap that doesn't warn, so the period stays the same. A cd below 1 would make
    // the first delay negative.
    run(forever(seq(delay(row["cd"].toReal() - warningTime), call([this, warns = row["warn"].toBool()] {
                        if (warns) warn();
                    }),
                    delay(warningTime), call([this] { armature_->play("attack"); }))));
}

void PitFall::warn() {
    auto& mark = parent()->add<ComArmature>(ArmatureFile::common("extra"));
    mark.pos = pos;
    mark.z = 10;
    mark.playAnim("warning1", warningTime);
}

void PitFall::strike() {
    const FightDirector& director = the<FightDirector>();
    const auto cell = FightData::getFTPos(pos);
    // A place outside the grid has no cell, and then nothing is struck.
    if (!cell || !director.getIsFightState()) return;
    if (!particle_.empty()) {
        auto& particles = add<Particles>(particle_);
        particles.z = 10000;
        particles.removesWhenFinished = true;
    }
    // The share is of getRealHp, not of what the victim has left: 500 at a rate of 0.2 loses 100.
    // No attacker is passed, so nobody is credited.
    for (BaseSoldier* victim : director.getOneRectAllSolider(*cell))
        victim->underBuffAtk(victim->getFightFactor().getRealHp() * attackRate_, nullptr);
}

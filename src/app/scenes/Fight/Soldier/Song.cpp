/*
 * Lets one hero sing for at most `longestSing` before her super skill is released, and keeps the
 * time sung for that strike.
 */
#include "app/scenes/Fight/Soldier/Song.h"

#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr std::string_view singer = "42_card";
constexpr double longestSing = 5;

}  // namespace

bool Song::checkReadyMieSing() {
    if (bSing_ || owner_.getBDead() || owner_.initId != singer) return false;
    owner_.interrupt();
    owner_.playArmatureAnim(owner_.getBAoyi() ? "skill61" : "skill31");
    bSing_ = true;
    owner_.setAtkUpdateLock(true);
    sung_ = 0;
    timer_ = owner_.run(seq(tween(longestSing, [this](double share) { sung_ = share * longestSing; }), call([this] {
                                HeroHead* head = owner_.getFightHead();
                                head ? head->releaseSkill() : owner_.checkReleaseMie();
                                // The release may already have ended the song and cleared
                                // `bSing_`. If not, the song is ended here, which lifts the attack
                                // lock.
                                if (!bSing_) return;
                                end();  // its head has refused
                                owner_.waitForAttack();
                            })));
    return true;
}

void Song::released() {
    singTime_ = bSing_ ? std::optional(sung_) : std::nullopt;
}

void Song::end() {
    // With no song running this does nothing, so it never lifts an attack lock that something else
    // has set.
    if (!std::exchange(bSing_, false)) return;
    owner_.setAtkUpdateLock(false);
    timer_.stop();
}

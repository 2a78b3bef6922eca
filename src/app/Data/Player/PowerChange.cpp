/*
 * Compares the present fight power of the leader and of the watched hero with the last one seen.
 * Merged replies trigger the checks, and each check makes its result the next baseline.
 */
#include "app/Data/Player/PowerChange.h"

#include <utility>

#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Network/Replies.h"
#include "app/Openers.h"
#include "app/Session.h"

namespace {

void compare(std::optional<int64_t>& baseline, int64_t power, PowerOf whose) {
    // The baseline moves even when no banner is shown. From 1200 to 1250 raises one; an empty
    // baseline or an equal power does not.
    const std::optional<int64_t> before = std::exchange(baseline, power);
    if (before && *before != power) showFightPowerChange(*before, power, whose);
}

}  // namespace

PowerChange::PowerChange() {
    the<Replies>().take(*this, Merge::leaderPower, [this](const Json&) { checkLeader(); });
    the<Replies>().take(*this, Merge::heroPower, [this](const Json&) { checkHero(); });
}

void PowerChange::checkLeader() {
    if (!the<Session>().HASLOGIN) return;
    compare(oldPower, the<LeaderData>().getLeaderInfo().getHeroAddInfo().fightPower, PowerOf::leader);
}

void PowerChange::checkHero() {
    const CardModule* hero = the<CardData>().getAllUserCardsByUcid(nowHeroCid);
    if (hero && the<Session>().HASHEROSYS)
        compare(oldHeroPower, hero->getAttributes({}, WithWeapon::yes).fightPower, PowerOf::hero);
}

void PowerChange::watchLeader() {
    // Cleared before the form is set, so that the change of form raises no banner.
    oldPower.reset();
    the<LeaderData>().setShaperLeaderInfo();
    checkLeader();
}

void PowerChange::watchHero(std::string_view cid) {
    nowHeroCid = cid;
    oldHeroPower.reset();
    checkHero();
}

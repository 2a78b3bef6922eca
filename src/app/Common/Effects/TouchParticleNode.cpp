/*
 * Draws a spark where a finger comes down and uses the same touch to notice a change of date.
 * checkNewDay() stores today's date and sends a request if it replaced another one. dayBefore_
 * keeps the old date until an answer clears it, and onExit() puts it back into the session if none
 * came.
 */
#include "app/Common/Effects/TouchParticleNode.h"

#include "app/Data/Rules/GameTime.h"
#include "app/Session.h"
#include "config.h"
#include "engine/figure/Particles.h"

void TouchParticleNode::init() {
    after(0.1, [this] { touch = TouchMode::watches; });
}

bool TouchParticleNode::touchBegan(const Touch& finger) {
    auto& spark = add<Particles>(std::string(COMFILEPATH) + "Particle/touchScreen.plist");
    spark.pos = fromWorld(finger.point);
    spark.removesWhenFinished = true;
    checkNewDay();
    return false;
}

void TouchParticleNode::checkNewDay() {
    Session& session = the<Session>();
    if (!session.HASLOGIN) return;
    const std::string lastSeen = std::exchange(session.NEWDAYINFO, ComFunc::getDateWithZone("%Y%m%d"));
    // With no date stored before, today's is only recorded. As it is stored in either case, later
    // touches of the same day find no difference and send nothing.
    if (!lastSeen.empty() && lastSeen != session.NEWDAYINFO && send(Req::NewDayInfo)) dayBefore_ = lastSeen;
}

// What hasn't come by now is for the next scene's touch view to ask for.
void TouchParticleNode::onExit() {
    if (!dayBefore_.empty()) the<Session>().NEWDAYINFO = dayBefore_;
}

/*
 * Works out from a muster's stamps and the server clock which phase it is in, when that ends and
 * what the player may do, and carries out the chosen act. Nothing is stored here, so the same
 * muster can give another answer a second later. Joining takes the longest way: a rally's
 * question, perhaps one about the peace shield, the choice of heroes, and then the request.
 */
#include "app/scenes/UI/SLG/Marshal/MusterActions.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/SLGScene.h"

namespace {

SLGData& map() {
    return the<SLGData>();
}

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

bool isGathering(const Muster& muster) {
    return muster.back_stamp <= 0 && muster.attack_stamp <= 0;
}

// The city that stands by its key in a reinforcement's requests, and the leader's in a rally's.
void sendWith(CLayerBase& host, Request request, const Muster& muster, const std::vector<std::string>& deck = {},
              std::optional<Shown> shown = {}) {
    // Joining a defence sends only `target`, withdrawing from one only `muster_id`, and a rally's
    // requests send both.
    Json data;
    if (request != Req::slg_join_defend_muster) data = data.with("muster_id", muster.troop_id);
    if (request != Req::slg_withdraw_defende_muster) data = data.with("target", muster.teamleaderPos.key());
    if (!deck.empty()) data = data.with("deck", Json::array({deck.begin(), deck.end()}));
    map().sendRequest(host, request, data, shown);
}

void join(CLayerBase& host, const Muster& muster) {
    SLGScene* scene = SLGScene::current();
    if (!scene) return;
    const Request request = muster.isRally() ? Req::slg_join_attack_muster : Req::slg_join_defend_muster;
    // `muster` is copied because the heroes are chosen after this has returned. An empty deck
    // sends nothing.
    scene->doMarshalAnd(host.whileAlive([&host, muster, request](const std::vector<std::string>& deck, Shown shown) {
        if (!deck.empty()) sendWith(host, request, muster, deck, shown);
    }));
}

}  // namespace

bool MusterActions::isOver(const Muster& muster) {
    // An end of 0 means that no phase is known to end, so it is not over. Otherwise it counts as
    // over one second early: an end of 100 is over at 99, but not at 98.
    const int64_t end = endOfPhase(muster);
    return end > 0 && end - now() <= 1;
}

MusterActions::Act MusterActions::actOf(const Muster& muster) {
    if (isOver(muster)) return Act::none;
    if (!muster.isRally()) {
        if (muster.teamleaderlord == user().uid_) return Act::none;
        if (!muster.haveMe) return Act::join;
        // The player's reinforcements can be called back only after `end_stamp` has passed and
        // while no way back is set. From then on `endOfPhase` counts the waiting time, and the act
        // disappears when that runs out.
        return muster.back_stamp == 0 && muster.end_stamp < now() ? Act::withdraw : Act::none;
    }
    if (!isGathering(muster)) return Act::none;
    if (muster.teamleaderlord == user().uid_) return Act::sendNow;
    return muster.haveMe ? Act::withdraw : Act::join;
}

std::string MusterActions::nameOf(Act act) {
    switch (act) {
    case Act::join: return getLanText("SLGQuone7");
    case Act::withdraw: return getLanText("SLGQuone6");
    case Act::sendNow: return getLanText("SLGmarOne9");
    case Act::none: break;
    }
    return {};
}

int64_t MusterActions::endOfPhase(const Muster& muster) {
    if (!muster.isRally() && !muster.haveMe) return 0;
    // A way back comes before the other stamps, for rallies and reinforcements alike.
    if (muster.back_stamp > 0) return muster.back_stamp;
    if (muster.isRally())
        return isGathering(muster) ? muster.start_stamp + map().settings().attack_muster_prepare_time
                                   : muster.end_stamp;
    // First the time up to `end_stamp`, then the wait after it. With a stamp of 100 and a wait of
    // 50, this gives 100 as long as the clock shows at most 100, and 150 from 101 on.
    return muster.end_stamp >= now() ? muster.end_stamp : muster.end_stamp + map().settings().defend_muster_wait_time;
}

std::string MusterActions::phaseText(const Muster& muster) {
    if (!muster.isRally())
        return muster.teamleaderlord == user().uid_ ? getLanText("SLGQuone9")
                                                    : getLanText("SLGmarOne1") + muster.teamname;
    const char* phase = muster.back_stamp > 0 ? "SLGmarOne8" : isGathering(muster) ? "SLGmarOne6" : "SLGmarOne7";
    return getLanText(phase) + ComFunc::getHourMinSec(endOfPhase(muster) - now()).text();
}

void MusterActions::carryOut(CLayerBase& host, const Muster& muster, Act act) {
    if (act == Act::join) {
        // Checked before any question, so a full muster is turned down at once.
        if (muster.userinfo.size() >= size_t(MapRules::mostTogether)) return showToast(getLanText("SLGmarOne4"));
        if (!muster.isRally()) return join(host, muster);
        const std::string question = getLanText("SLGmarTwo6", MapActions::nameOf(muster.goal));
        open<TipNode>(host, TipNode::okCancel(question, [&host, muster] {
                          // The heroes are chosen only after `setOut` goes on, which is at once
                          // unless the player has to give up his shield for it.
                          MapActions::setOut(host, muster.goal, [&host, muster] { join(host, muster); });
                      }));
    }
    // Withdrawing is sent without a question, while sending a rally off early asks first.
    if (act == Act::withdraw)
        sendWith(host, muster.isRally() ? Req::slg_withdraw_attack_muster : Req::slg_withdraw_defende_muster, muster);
    if (act == Act::sendNow) {
        const std::string question = getLanText("SLGQuone3", MapActions::nameOf(muster.goal));
        open<TipNode>(host, TipNode::okCancel(
                                question, [&host, muster] { sendWith(host, Req::slg_send_attack_muster, muster); }));
    }
}

/*
 * Holds the order of the requests that follow a login and the work that closes it. The caller
 * walks steps(), passes each one to send and calls finish after the last reply; nothing here keeps
 * track of the position.
 */
#include "app/scenes/UI/Login/LoginChain.h"

#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/PowerChange.h"
#include "app/Data/Player/SubmitInfoManager.h"
#include "app/Session.h"

std::span<const Request> LoginChain::steps() {
    // Static, because the returned span only points at the array, which must outlive the call.
    static constexpr Request chain[]{
        Req::GetBaseData,         Req::DungeonInfo,         Req::GWLGWInfo,           Req::StarStarInfo,
        Req::GachaGetGachaInfo,   Req::FriendGetFriendList, Req::ActiveTimeAwardInfo, Req::MainPublicizePic,
        Req::ActiveGetActiveInfo, Req::KREQNotice,          Req::MainActivesTime,     Req::WorshipWorshipInfo,
    };
    return chain;
}

void LoginChain::send(RequestTarget& sender, Request step) {
    // One step carries a field, the time gap of the timed award; the others go out with an empty
    // Json.
    sender.send(step,
                step == Req::ActiveTimeAwardInfo ? Json{{"next_time_gap", ActivityData::getHuNextTime()}} : Json());
}

void LoginChain::finish() {
    SubmitInfoManager::loginEvent();
    the<CardData>().updateCardAttributes();
    the<Session>().HASLOGIN = true;
    the<PowerChange>().watchLeader();
}

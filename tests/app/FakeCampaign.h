/*
 * Stands in for the session's campaign progress in tests: one map settles both answers, since a
 * room is open as soon as it has an entry, even one of zero stars.
 */
#pragma once

#include <map>

#include "app/Data/Campaign/CampaignProgress.h"
#include "app/Session.h"

// A campaign in which only the listed rooms are open.
struct FakeCampaign final : CampaignProgress {
    std::map<std::string, int, std::less<>> stars;

    static FakeCampaign& join() { return the<Session>().add<CampaignProgress, FakeCampaign>(); }

    bool isRoomLocked(std::string_view roomId) const override { return !stars.contains(roomId); }
    int starsOfRoom(std::string_view roomId) const override {
        return isRoomLocked(roomId) ? 0 : stars.find(roomId)->second;
    }
};

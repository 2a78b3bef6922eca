#pragma once

#include <string_view>

// What jumps and local pushes ask of the campaign. Its store offers itself under this name in the session; while there
// is none, no room counts as locked or as cleared.
class CampaignProgress {
public:
    virtual ~CampaignProgress() = default;

    virtual bool isRoomLocked(std::string_view roomId) const = 0;
    virtual int starsOfRoom(std::string_view roomId) const = 0;
};

#pragma once

#include "app/Common/Lists/TabList.h"
#include "app/Common/Screens/CLayerBase.h"

// The player's friends, and on another page those whom he might befriend. It opens on that one while he has none.
// Whoever opens it has asked for the list (`FriendGetFriendList`).
class FriendLayer final : public CLayerBase {
public:
    FriendLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void showPage(int index);
    void chat(const std::string& uid);

    TabList* tabs_ = nullptr;
    int shown_ = -1;
};

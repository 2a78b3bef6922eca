#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

// What a won campaign room has brought, from the reply to its end request. It leaves the battle, or starts the same
// room or the next in the same scene.
class SettleLayer final : public CLayerBase {
public:
    SettleLayer(Json result, int stars)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, data_(std::move(result)), stars_(stars) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    bool letsTouchBelow(const Touch&) override { return !closing() && !bExit && !isSending(Req::DungeonStart); }
    std::string wonRoom() const { return data_["current_room_id"].toText(); }
    void initWinBtns();
    void initGetAward();
    void initStar();
    void fightAgain();
    void goNextDungeon();
    void startRoom(const std::string& roomId);
    void offerTutorial();
    void startOpenGuide();

    Json data_;
    int stars_;
    std::vector<StuffInfo> awards_;
    bool bExit = false;
};

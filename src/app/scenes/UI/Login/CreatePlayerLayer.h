#pragma once

#include "app/Common/Screens/CLayerBase.h"

class Figure;

// What a player without a leader meets on the start scene: the intro card, the first battle, and then the choice of one
// of two leaders and of a name. It stays until the main scene takes the start scene's place.
class CreatePlayerLayer final : public CLayerBase {
public:
    Callback<> onCreated;  // once, when the server has the leader

private:
    void onEnter() override;
    void showIntro();
    void startFirstBattle();
    void returnFromBattle();

    void buildScreen();
    void addLeaderButtons();
    void selectLeader(int number);
    void playVoice() const;
    void showFigure();
    void playNextMovement(Figure&);

    void proposeName();
    void takeNameLists(const Json&);
    void confirm();
    void created();
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override;
    void askForNameLists();

    std::string leaderId = "1_leader";
    std::optional<std::map<std::string, std::vector<std::string>>> nameData;  // "male" and "female"
    size_t proposal_ = 0;                                                     // counted from 1, for both lists
    size_t movement_ = 0;
    bool introShown_ = false, battleEntered_ = false, voiceAllowed_ = false, created_ = false;
};

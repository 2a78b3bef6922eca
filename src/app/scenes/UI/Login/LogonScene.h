#pragma once

#include <optional>

#include "app/Common/Screens/BaseScene.h"
#include "engine/widgets/Layout.h"

class CreatePlayerLayer;
class QXLogonMain;
class QueueLayer;
class UIButtonEx;
class UpdateConfig;

// The start scene, at launch and after every restart. It leads from the film and the title screen through the open id,
// the choice of a server, the login, the tables, a new player's leader and the base data to the main scene. Wherever
// that road is refused, the player is back at the title screen with a button to press.
class LogonScene final : public BaseScene {
public:
    // `pickedArea` stands in for the server that the info server proposes.
    explicit LogonScene(std::string pickedArea = {}) : pickedArea_(std::move(pickedArea)) {}

    void fit(Size visibleSize) override;

private:
    // `waiting`: for the player, at the title screen. `asking`: for a server.
    enum class Road { waiting, asking, queued };

    // The title screen, in LogonScene.cpp.
    void init() override;
    void onEnter() override;
    void onExit() override;
    void playparticle();
    void initLogo();
    void playVideo();
    void initLogin();
    void addLoginTypeButtons();
    void setRoad(Road);
    void backToTitle();

    // Who the player is, in LogonSceneChannel.cpp.
    void multiPlatformLogon();
    void loginChannel();
    void takeAndroidPayload(const std::string&);
    void parseAndroidPayload(const std::string&);
    void takeIosRecord(const Json&);
    void loginQX();
    void cbQXLogonMain();
    void checkOpenId();
    void andoridLogon();
    void updateTime();
    Json openIdFields() const;

    // Up to the login, in LogonSceneLogin.cpp.
    void menuCallback();
    void offerLogin();
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override { roadRefused(); }
    void roadRefused();
    void takeOpenId();
    void ShowLogonList(const std::string& openId);
    void updateUI();
    void updateAreaBtn();
    void chooseArea();
    void cbArea(const std::optional<std::string>& areaId);
    void showQueueLayer() override;

    // From the login to the main scene, in LogonSceneChain.cpp.
    void updateConfig();
    void cbUpdateConfig();
    void requestBaseData();
    void takeChainReply(Request);
    void loadSuccess();

    Node* logonLayer_ = nullptr;
    Layout ui_;  // what lies on the title picture
    Node* logo_ = nullptr;
    UIButtonEx* enterBtn_ = nullptr;
    UIButtonEx* areaBtn_ = nullptr;
    std::vector<UIButtonEx*> loginTypeBtns_;
    Weak<QueueLayer> queue_;
    Weak<UpdateConfig> updater_;
    Weak<QXLogonMain> hub_;
    Weak<CreatePlayerLayer> creation_;

    Road road_ = Road::asking;
    bool filmPlays_ = false;
    std::optional<std::string> P_Opid;
    std::optional<std::string> P_Uid, P_Session, P_Sid, loginTime;  // as the channel has answered
    std::optional<std::string> platformDetail;  // the word of the login-type button that was pressed
    std::string pickedArea_;                    // in the chooser
    std::string loggedInArea_;                  // whose replies the stores hold
    int reqIdx_ = 1;
};

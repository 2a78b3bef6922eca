#pragma once

#include "app/Data/Player/UserData.h"
#include "app/TestStage.h"

// The game from its launch, with a local server that doesn't know the player yet. A character that he makes there
// stands past the tutorial, unless the test is about that.
class LoginStage : public TestStage {
public:
    enum AreaState { closed = 0, busy = 2, full = 4 };

    enum class Tutorial { skipped, played };

    explicit LoginStage(const Options& = {}, Tutorial = Tutorial::skipped);

    LoginStage& launch();                      // and waits until the start scene has come to rest
    LoginStage& click(std::string_view path);  // a tap, and all that follows from it
    LoginStage& pickArea(int id);              // from the title screen, through its group in the chooser

    bool inMainScene();
    bool mayPress(std::string_view button);
    // Presses whatever the road offers until the main scene runs. Answers the names of all nodes shown on the way.
    std::set<std::string> playOn();

    void setAreaState(int id, AreaState);
    void renewTable(const std::string& name);  // the server's copy gains a row "renewed", and so another digest
    std::vector<Request> requests();           // since the last call

    static UserModule& user() { return the<UserData>().getUserInfo(); }

private:
    int renewals_ = 0;
};

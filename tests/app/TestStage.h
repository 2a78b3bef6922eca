#pragma once

#include <set>

#include "app/Common/Screens/CLayerBase.h"
#include "app/MyApp.h"
#include "app/Session.h"
#include "app/TestAccount.h"
#include "server/GameServer.h"
#include "stage/Stage.h"

// For a test that asks the server itself, without a screen that shows a price.
inline constexpr Shown anyPrice{INT64_MAX};

// The stage with the game on it: the real application object, the shipped content and a session with both load
// lists, on an empty scene. Pictures are decoded only when they are drawn, and background loads end within three
// frames. `the<MyApp>().run()` goes on to the start scene.
class TestStage : public Stage {
public:
    struct Options {
        Stage::Options stage;
        AppSettings settings;
        std::function<void()> beforeApp;  // the engine is there: sets up the device as the application will find it
    };

    TestStage() : TestStage(Options{}) {}
    explicit TestStage(const Options&);
    // With the local server, and logged in to it: `TestStage stage{account().gold(500)};`
    explicit TestStage(const TestAccount& player) : TestStage(player, Options{}) {}
    TestStage(const TestAccount&, const Options&);

    // The local server, which starts when it is first asked for. It lives on the stage's clock and in step with its
    // frames: whatever it doesn't hold back (`Fault::late`) arrives in the frame after the request, on any machine.
    GameServer& server();
    Account savedAccount();  // the logged-in player's, as the server has it
    int64_t savedCount(std::string_view stuffId);
    void fail(Request request, const Fault& fault, int times = 1) { server().fail(request, fault, times); }
    bool waitsForServer();
    void logInAgain();  // on a new session and an empty scene, as after a restart of the game

    struct Sent {
        Request request;
        Json fields;
    };
    std::vector<Sent> takeSent();  // since the login or the last call, without resends
    Json lastSent(Request);        // the fields of its latest since the login; nothing when there was none

    // Hands the `data` of a success to the stores, without any server: `stage.merge(R"({"item": {...}})")`.
    void merge(std::string_view data, Request = Req::KREQMERGETAG);
    bool toasted(std::string_view text);  // a plain toast has shown it, now or earlier

    std::vector<std::string> blemishes();  // see Screens/Blemishes.h

    // Opens a screen on the running scene, and lets all come to rest.
    template <class T, class... A>
    T& open(A&&... args) {
        const Weak<T> screen = ::open<T>(scene(), std::forward<A>(args)...);
        settle();
        if (!screen) throw NotThere("the screen has closed by itself");
        return *screen;
    }
    template <class T>
    bool isOpen() {
        return !all<T>().empty();
    }
    // The running scene's nodes of a kind, hidden ones too, in drawing order.
    template <class T>
    std::vector<T*> all() {
        std::vector<T*> found;
        for (Node* node : allNodes())
            if (T* one = dynamic_cast<T*>(node)) found.push_back(one);
        return found;
    }

    // The game's own tables are bound from the start. This puts another in the place of one:
    // `stage.setTable("vipconfig", R"({"0": {...}})")`.
    void setTable(std::string_view name, std::string_view json);

private:
    void passTime(double dt) override;
    bool busy() override;
    void loadData();
    void logIn();
    void noteSent();
    void awaitServer();
    bool chatIsUnderWay();
    void noteToasts();
    std::vector<Node*> allNodes();

    std::set<std::string, std::less<>> toasts_;
    std::vector<Sent> sent_;
    size_t sentTaken_ = 0;
    std::set<int64_t> retryNumbers_;
    std::optional<GameServer> server_;
    Services game_;
};

/*
 * Drives the game for tests from its launch to the main scene, against a local server in the same
 * process. Each step taps a node by its path and then settles, so that steps can be chained and
 * the next one finds the screen at rest. The server's content is changed through its world, and
 * what it has received is handed out as plain requests.
 */
#include "app/scenes/Login/LoginStage.h"

#include "app/Graduate.h"
#include "app/scenes/MainScene.h"
#include "engine/widgets/Button.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"

LoginStage::LoginStage(const Options& options, Tutorial tutorial) : TestStage(options) {
    server();
    if (tutorial == Tutorial::played) return;
    server().serve(Req::KREQLOGIN, [](Call& call) {
        // The regular login handlers run first. An account that has a leader after them is left as
        // it is, so a later login doesn't graduate it again.
        for (auto [row, end] = allRoutes().handlers.equal_range(Req::KREQLOGIN); row != end; ++row) row->second(call);
        if (call.account.hasLeader()) return;
        graduate(call.account, call.content());
        startGuide(call.account, call.content());
    });
}

LoginStage& LoginStage::launch() {
    the<MyApp>().run();
    settle();
    return *this;
}

LoginStage& LoginStage::click(std::string_view path) {
    tap(path).settle();
    return *this;
}

LoginStage& LoginStage::pickArea(int id) {
    // Groups hold ten areas each: area 7 gives (7 + 9) / 10 = 1, area 10 still 1, area 11 gives 2.
    return click("areaBtn").click("group" + std::to_string((id + 9) / 10)).click("area" + std::to_string(id));
}

bool LoginStage::inMainScene() {
    return dynamic_cast<MainScene*>(&scene()) && the<Director>().sceneCount() == 1;
}

bool LoginStage::mayPress(std::string_view button) {
    return shows(button) && get<Button>(button).enabled();
}

std::set<std::string> LoginStage::playOn() {
    std::set<std::string> seen;
    waitUntil([&] {
        // Names are gathered before the tap, so a node that the tap takes away is still in the
        // answer.
        for (const Node* node : all<Node>())
            if (node->shown()) seen.insert(node->name);
        if (shows("netConfirm"))
            tap("netConfirm");
        else if (shows("closeNode"))
            tap("closeNode");
        else if (mayPress("enterBtn"))
            tap("enterBtn");
        return inMainScene();
    });
    return seen;
}

void LoginStage::setAreaState(int id, AreaState state) {
    server().withWorld([&](World& world) {
        const Json areas = world.content.own("areas");
        const std::string key = std::to_string(id);
        world.content.replaceOwn("areas", areas.with(key, areas[key].with("state", int(state))));
    });
}

void LoginStage::renewTable(const std::string& name) {
    server().withWorld([&](World& world) {
        // The count grows with each call, so renewing the same table twice changes its content
        // twice.
        world.content.replaceTable(name, world.content.table(name).with("renewed", ++renewals_).dump());
    });
}

std::vector<Request> LoginStage::requests() {
    std::vector<Request> sent;
    for (const Incoming& in : server().takeReceived()) sent.push_back(in.request.value());
    return sent;
}

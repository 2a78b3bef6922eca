#pragma once

#include <functional>
#include <optional>

#include "app/TestAccount.h"
#include "server/Logic.h"

// One area of the server's logic, for months: its players come by now and then, do a bit of everything that there is,
// and it may be started anew from its records at any moment.
class LongLife {
public:
    LongLife(Path folder, int64_t start);

    std::string enrol(const std::string& name, const TestAccount&);  // his uid
    const Account& saved(const std::string& uid) const { return world->accounts.byUid().at(uid); }
    Area area() const { return world->accounts.area(areaId); }
    Call look(const std::string& uid) { return Call{*world, now, {}, saved(uid)}; }

    // The reply's data; nothing when it was refused, as most is now and then: purses run dry, and others are quicker.
    Json ask(const std::string& uid, Request, const Json& fields = {});
    // He logs in, does what the features offer at that hour, claims some of his mails, and goes.
    void visit(const std::string& uid);
    void restart();

    static constexpr char areaId[] = "1";
    int64_t now;
    std::optional<World> world;
    // Hears of each request that `ask` has sent, with the seconds that it took.
    std::function<void(const std::string& uid, Request, const Json& fields, bool refused, double seconds)> answered;

private:
    const Path folder_;
    const Content content_{programFolder() / "res"};
    int64_t retry_ = 0;
};

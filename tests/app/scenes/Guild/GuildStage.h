#pragma once

#include "app/Data/Guild/LaborUnionData.h"
#include "app/TestStage.h"
#include "rules/Calendar.h"

// A player past the battle that opens the guilds.
inline TestAccount guildSeeker() {
    return account().room("4_1").coin(2000);
}

// Asks the server, and waits for its answer.
class GuildSender final : public RequestTarget {
public:
    explicit GuildSender(TestStage& stage) : stage_(stage) {}

    Json ask(Request request, const Json& data = {}) {
        reply_ = {};
        send(request, data, anyPrice);
        stage_.settle();
        return reply_;
    }

private:
    void cbRequest(Request, const Json& reply) override { reply_ = reply; }

    TestStage& stage_;
    Json reply_;
};

// The first touch of the next day asks for its data.
inline void passMidnight(TestStage& stage) {
    stage.clock().played += double(Calendar::day);
    GuildSender(stage).ask(Req::NewDayInfo);
    stage.wait(0.1).settle();
}

// Founds a guild for the player.
inline void leadGuild(TestStage& stage) {
    GuildSender sender(stage);
    sender.ask(Req::GuildCreateGuild, {{"name", "Testers"}});
    sender.ask(Req::GuildEnterGuild);
}

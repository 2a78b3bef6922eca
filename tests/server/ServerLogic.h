/*
 * Lets a test play as one player at a time by handing requests straight to answerRequest, with no
 * connection between. Enrolling builds an account, keeps it and makes it the sender, whose
 * identity goes into each later request; so enrol comes first, or saved() throws. A reply counts
 * as refused when its rc isn't 0.
 */
#pragma once

#include <gmock/gmock.h>

#include "app/Graduate.h"
#include "app/TestAccount.h"
#include "rules/Calendar.h"
#include "server/Logic.h"
#include "stage/TempFolder.h"

// The server's logic alone, with any number of players in a small area, and a clock that the test sets.
class ServerLogic : public testing::Test {
protected:
    ServerLogic() { world.content.replaceOwn("people", world.content.own("people").with("count", 50)); }

    // Who sends from now on. His uid.
    std::string enrol(const std::string& name, const TestAccount& changes) {
        Account player = world.accounts.draft(name, "1", world.content, now);
        player.property.username = name;
        graduate(player, world.content);
        // Comes after graduate, so that the values a test asks for have the last word.
        changes.applyTo(player, world.content);
        world.accounts.keep(player);
        return sender = player.uid;
    }
    const Account& saved() { return world.accounts.byUid().at(sender); }

    Json answer(Request request, const Json& fields) {
        const Json identity{{"open_id", saved().openId}, {"area_id", "1"}, {"uid", sender}};
        const Incoming in{request, std::string(Requests::methodOf(request)), "", identity.with(fields), ++retry, true};
        return answerRequest(world, allRoutes(), in, now);
    }
    bool refuses(Request request, const Json& fields = {}) { return answer(request, fields)["rc"] != 0; }
    Json ask(Request request, const Json& fields = {}) {
        const Json reply = answer(request, fields);
        EXPECT_EQ(reply["rc"], 0) << Requests::methodOf(request) << ": " << reply["data"]["msg"];
        return reply["data"];
    }

    // Declared before world, which opens its path: members are destroyed in reverse, so the folder
    // outlasts the accounts in it.
    TempFolder saves;
    World world{Content(programFolder() / "res"), Accounts(saves.path()), Random(1), ""};
    int64_t now = Calendar::startOf(20'000) + 8 * Calendar::hour, retry = 0;
    std::string sender;
};

#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Json.h"
#include "engine/base/Lock.h"
#include "engine/base/WeakCallback.h"
#include "engine/scene/Action.h"
#include "engine/scene/Signal.h"

// The background poll, `the<TeamHttpComm>()`: every five seconds, on whatever scene, it asks for the world's news and
// has unconfirmed purchases delivered again. It shows no dialog, resends nothing, and its replies are never merged.
// The city starts it, and it ends with the session.
class TeamHttpComm final : public virtual Mortal {
public:
    // `showNews` is given the data of each reply: its "roll_label" and "notice"; `keepGuild` its "guild", while that is
    // asked for.
    TeamHttpComm(Callback<const Json&> showNews, Callback<const Json&> keepGuild)
        : showNews_(std::move(showNews)), keepGuild_(std::move(keepGuild)) {}
    ~TeamHttpComm() override { timer_.stop(); }

    void doRequestBroadcast(bool on);  // also switches the dragon data off
    // While on, replies bring the guild's dragon data; `onStored` comes after each, as long as its owner lives.
    void setIsGetLoongData(bool on, WeakCallback<> onStored = {});
    // The same for other parts of the guild: `field` asks the server for one, as long as the owner of `onStored` lives.
    void watchGuild(std::string_view field, WeakCallback<> onStored);

    Lock broadcastDisable;  // while it is held, nothing is asked
    Signal<> ticked;        // at every tick all the same

private:
    void tick();
    void sendRequest();
    void dataParse(const Json& reply);

    Callback<const Json&> showNews_, keepGuild_;
    Handle timer_;
    bool canSend = true;
    bool is_getLoongData = false;
    WeakCallback<> loongCallback;
    std::vector<std::pair<std::string, WeakCallback<>>> watchers_;
};

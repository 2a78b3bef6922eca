#pragma once

#include "app/Common/Screens/CLayerBase.h"

struct GuildMember;

// A question about the guild or one of its people. It closes, as changed, once the answer's request has succeeded.
class GuildQuestion : public CLayerBase {
protected:
    struct Params {
        std::string before, name, after;  // the question; the name in gold
        std::string aside;
        Request request;
        Json data{};
        std::string yes{}, no{};  // "Confirm" and "Cancel"
        Json noData{};            // with it, "no" is a request too
    };
    explicit GuildQuestion(Params params) : CLayerBase{{.bDark = true}}, params_(std::move(params)) {}

    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    virtual bool mayGoOn() { return true; }

private:
    void initUI() override;
    void answer(const Json& data);

    const Params params_;
};

// Leaves the guild, or ends it. The hall leads whoever has done so back to the city.
class MyUnExitLayer final : public GuildQuestion {
public:
    MyUnExitLayer();
};
class MyUnDissolveLayer final : public GuildQuestion {
public:
    MyUnDissolveLayer();
};

// Admits an applicant, or refuses him.
class MyUnCheckLayer final : public GuildQuestion {
public:
    explicit MyUnCheckLayer(const Json& applicant);
};

// Expels a member, so many times a day.
class MyUnFireLayer final : public GuildQuestion {
public:
    explicit MyUnFireLayer(const GuildMember&);

private:
    static int64_t left();
    bool mayGoOn() override;
};

// Takes a member's post, makes the deputy the master, or takes the place of a master who has long been away.
class UnTipFriendLayer final : public GuildQuestion {
public:
    enum class Kind { removePost, handOver, replaceMaster };
    UnTipFriendLayer(const GuildMember&, Kind);

private:
    static Params paramsOf(const GuildMember&, Kind);
};

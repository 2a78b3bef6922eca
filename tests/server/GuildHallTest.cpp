/*
 * Plays the guild's group buy and its donations through whole requests and checks the replies and
 * letters that come back. The fixture founds and joins guilds, and whoever was enrolled last stays
 * the sender, so the order of enrolment decides who acts next. Tests speak for somebody else by
 * setting `sender`, and move time by setting `now`, mostly to the edges of an event's window. What
 * falls due in between is seen through the next request.
 */
#include "server/Events.h"
#include "server/ServerLogic.h"

using namespace testing;

namespace {

class GuildHallServer : public ServerLogic {
protected:
    // Opens the guild with no demand on strength, so that a later join() is let in at once instead
    // of waiting for an answer.
    std::string found(const std::string& name) {
        const std::string uid = enrol(name, account().room("4_1").coin(500).gold(100'000));
        ask(Req::GuildCreateGuild, {{"name", name + "s"}});
        ask(Req::GuildEditApplyCondition, {{"apply_condition", {{"on", true}, {"total_strength", 0}}}});
        return uid;
    }
    // The master must already have a guild, as its id is read from his account. The newcomer is
    // the sender afterwards.
    std::string join(const std::string& name, const std::string& master) {
        const std::string guid = world.accounts.byUid().at(master).property.guild_id;
        const std::string uid = enrol(name, account().room("4_1").coin(500));
        ask(Req::GuildApplyGuild, {{"guid", guid}, {"page", 1}});
        return uid;
    }
    void topUp(const std::string& product) {
        ask(Req::MainCreate_Order, {{"item_id", product}, {"channel", "googleplay"}, {"platform", "standalone"}});
    }
};

}  // namespace

TEST_F(GuildHallServer, PaysTheGroupBuysRebateOnceAndByMail) {
    const auto window = *Events::windowOf(world.content.own("events")["guild_groupon"], {}, now);
    // A window that has already begun keeps the present time, so the clock doesn't run backwards.
    now = std::max(now, window.start + Calendar::hour);
    const std::string ann = found("Ann"), bob = join("Bob", ann);
    // Bob joined last and is asking here. Nobody has bought anything yet, so there is no award to
    // claim.
    EXPECT_TRUE(refuses(Req::guild_get_groupon_award, {{"award_id", "1"}}));
    topUp("com.example.threekingdoms.rd.199");
    const Json info = ask(Req::guild_guild_groupon_info)["groupon_info"];
    const int64_t charged = info["my_charged_coin"].toInt();
    EXPECT_GT(charged, 0);
    // Bob's purchase is the whole guild's sum, since Ann has bought nothing.
    EXPECT_EQ(info["guild_charged_coin"], charged);
    EXPECT_EQ(info["award"][0]["can_get"], false) << "too few have joined";

    // No request falls into the month after the end, so the rebate has to be made good by the
    // first one that follows.
    now = window.end + 30 * Calendar::day;
    const auto rebates = [&](const std::string& uid) {
        sender = uid;
        std::vector<Json> found;
        for (const Json& mail : ask(Req::MailGetMails)["mails"].items())
            if (mail["title"] == "What we bought together") found.push_back(mail["award"][0]["coin"]);
        return found;
    };
    // A twentieth, cut to whole coins: 300 charged give 15. The tiny addend keeps a product that
    // lands just under a whole number from losing a coin. ElementsAre also demands that there is
    // exactly one letter.
    EXPECT_THAT(rebates(bob), ElementsAre(Json(int64_t(double(charged) * 0.05 + 1e-6))));
    EXPECT_THAT(rebates(ann), IsEmpty()) << "she has topped up nothing";
    EXPECT_TRUE(refuses(Req::guild_guild_groupon_info));
}

TEST_F(GuildHallServer, MailsWhatTheGroupBuysBuyersHaveEarnedAndNotClaimed) {
    const auto window = *Events::windowOf(world.content.own("events")["guild_groupon"], {}, now);
    now = std::max(now, window.start + Calendar::hour);
    // The declarations run from left to right, so Cid is the sender when he leaves Old's guild
    // below and joins Ann's on the same day.
    const std::string old = found("Old"), ann = found("Ann"), bob = join("Bob", ann), cid = join("Cid", old);
    ask(Req::GuildQuit);
    ask(Req::GuildApplyGuild, {{"guid", world.accounts.byUid().at(ann).property.guild_id}, {"page", 1}});
    for (const std::string& uid : {ann, bob, cid}) {
        sender = uid;
        topUp("com.example.threekingdoms.rd.199");
    }
    const Json tier = world.content.own("guild_hall")["group_buy"]["awards"][0]["award"];
    // The loop ended with Cid, so it is he who claims, and the other two leave their award
    // unclaimed.
    EXPECT_EQ(ask(Req::guild_get_groupon_award, {{"award_id", "1"}})["award_show"][0], tier)
        << "he has changed guilds today";

    now = window.end + Calendar::hour;
    // Gives the award of the first such letter, or an empty value without one, which then fails
    // the comparisons below.
    const auto lettersAward = [&](const std::string& uid) {
        sender = uid;
        for (const Json& mail : ask(Req::MailGetMails)["mails"].items())
            if (mail["title"] == "What we bought together") return mail["award"];
        return Json();
    };
    // Cid's letter holds one thing, because he has claimed the tier himself. For the others the
    // tier follows in second place.
    EXPECT_EQ(lettersAward(cid).size(), 1u);
    for (const std::string& uid : {ann, bob}) EXPECT_EQ(lettersAward(uid)[1], tier);
}

TEST_F(GuildHallServer, OffersTheGroupBuyEachDayInAnAreaOfFullAccounts) {
    const Json areas = world.content.own("areas");
    world.content.replaceOwn("areas", areas.with("1", areas["1"].with("full_account", true)));
    found("Ann");
    // Seven days in a row meet every day of the week once, whichever day the clock starts on.
    for (int day = 0; day < 7; ++day, now += Calendar::day) ask(Req::guild_guild_groupon_info);
}

TEST_F(GuildHallServer, DonationsRaiseTheGuildAndDoubleOnTheirDay) {
    found("Ann");
    const auto donated = [&] {
        const Json reply = ask(Req::GuildMyDonate, {{"donate_type", "stone"}});
        return reply["award_show"][0]["guildToken"].toInt();
    };
    const auto window = *Events::windowOf(world.content.own("events")["all_doule_award"]["guild"], {}, now);
    // Inside the window a donation of stone brings 100 tokens, twice the 50 of the ordinary day
    // tested below.
    now = window.start + Calendar::hour;
    const auto guildExp = [&] { return ask(Req::GuildEnterGuild)["guild"]["guild_info"]["exp"].toInt(); };
    const int64_t expBefore = guildExp();
    EXPECT_EQ(donated(), 100);
    EXPECT_EQ(guildExp(), expBefore + 20);
    now = window.end + Calendar::hour;
    EXPECT_EQ(donated(), 50);
    // The 100 of the doubled day are no longer in today's sum.
    EXPECT_EQ(ask(Req::GuildMyDonateTop)["api_return"]["total"][0]["donate_system"]["today_guildToken"], 50);
    EXPECT_TRUE(refuses(Req::GuildMyDonate, {{"donate_type", "marble"}}));
}

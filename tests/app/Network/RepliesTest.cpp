/*
 * Feeds made-up replies to Replies and checks who hears them, in which order and with what data.
 * Listener signs up at each Merge place and records the arrivals, so a case can compare its record
 * with the places expected. The other cases look at what Replies keeps in its own members, at the
 * tips, at the form of awards and at the value that succeed returns. The last one checks the
 * request table that all of them rely on.
 */
#include <gmock/gmock.h>

#include "app/Network/Replies.h"
#include "stage/Stage.h"

using testing::ElementsAre;
using testing::ElementsAreArray;

namespace {

// Listens at every place of the merge.
struct Listener {
    // The loop counts from 0 to karmaChange, so the enumerators must run without gaps and
    // karmaChange must stay the last: a place added behind it would not be heard. The handlers
    // hold this, so a Listener must stay where it was built.
    Listener() {
        for (int place = 0; place <= int(Merge::karmaChange); ++place)
            replies.take(replies, Merge(place), [this, place](const Json& what) {
                reached.push_back(Merge(place));
                given[Merge(place)] = what;
            });
    }

    // The places beyond those that every reply reaches.
    std::vector<Merge> reachedBy(Request request, std::string_view data) {
        // The data must parse, as the result is dereferenced unchecked.
        replies.succeed(request, *Json::read(data, "data"));
        // Each of these must have been reached just once. Taking them out leaves the others in the
        // order of their arrival.
        for (const Merge always : {Merge::cards, Merge::user, Merge::shardTips, Merge::mapThrottle})
            EXPECT_EQ(std::erase(reached, always), 1u);
        return reached;
    }

    Replies replies;
    std::vector<Merge> reached;
    std::map<Merge, Json> given;
};

}  // namespace

TEST(Replies, AFullReplyPassesEveryPlaceInOrderWithItsBranchAfterTheOwnCity) {
    Listener listener;
    size_t reachedBeforeBranch = 0;
    // Notes how many places were reached when the request's own handler runs; the 1 expected below
    // means that it comes between the first place and the second.
    listener.replies.on(listener.replies, {Req::GemGemOut},
                        [&](const Json&) { reachedBeforeBranch = listener.reached.size(); });
    const Json data = Json::parse(R"({"karma_lv_change": {"1_card": 2}, "client_message": {"lv_up": 0},
        "next_red_gift_time": 1, "property": {"red_point": {}}, "beauty_info": 2, "usual_award": 3, "return_info": 4,
        "time_award": 5, "active": 6, "god_weapons": 7, "star": 8, "leader": 9, "treasure": 10, "gitem": 11, "god": 12,
        "casern": 13, "cards": 14, "armor": 15, "weapon": 16, "card_patch": 17, "weapon_patch": 18, "item": 19})");
    listener.replies.succeed(Req::GemGemOut, data);

    // The places count from 0, so the last one plus 1 is their number.
    ASSERT_EQ(listener.reached.size(), size_t(Merge::karmaChange) + 1);
    EXPECT_TRUE(std::ranges::is_sorted(listener.reached));
    EXPECT_EQ(reachedBeforeBranch, 1u);
    // Some places are handed only their own member, here the 18 of weapon_patch, while star gets
    // the whole data.
    EXPECT_EQ(listener.given[Merge::weaponPatch], Json(18));
    EXPECT_EQ(listener.given[Merge::star], data);
}

TEST(Replies, APlaceIsReachedOnlyByWhatConcernsIt) {
    // The lists leave out the four places that reachedBy removes. A member of the data may decide,
    // as treasure does, or the request alone, as MainUseTitle does with empty data, or both: the
    // same lv_up reaches levelUp after DungeonSpecialClear but not after DungeonSpecialEnd.
    const struct {
        Request request;
        const char* data;
        std::vector<Merge> reached;
    } cases[] = {
        {Req::GetBaseData, R"({"karma_lv_change": {}, "client_message": {}, "active_type": {}})", {}},
        {Req::GetBaseData, R"({"cards": {}})", {Merge::armorTips, Merge::heroPower}},
        {Req::GetBaseData, R"({"treasure": {}})", {Merge::treasure, Merge::heroPower}},
        {Req::GetBaseData, R"({"gitem": {}})", {Merge::gitem, Merge::leaderPower}},
        {Req::MainUseTitle, "{}", {Merge::leaderPower}},
        {Req::StarCallFace, "{}", {Merge::heroAttributes}},
        {Req::DungeonSpecialClear, R"({"client_message": {"lv_up": {}}})", {Merge::leaderPower, Merge::levelUp}},
        {Req::DungeonSpecialEnd, R"({"client_message": {"lv_up": {}}})", {Merge::leaderPower}},
        {Req::CardEatItem, R"({"karma_lv_change": {"1_card": 2}})", {Merge::karmaChange}},
        {Req::CardStarUp, R"({"karma_lv_change": {"1_card": 2}})", {}},
    };
    // Each case gets a new Listener, so that no arrivals are left over from the case before.
    for (const auto& [request, data, reached] : cases)
        EXPECT_THAT(Listener().reachedBy(request, data), ElementsAreArray(reached))
            << Requests::methodOf(request) << data;
}

TEST(Replies, HoldsPopupsBackForTheScreensThatShowThemLater) {
    Replies replies;
    replies.succeed(Req::DungeonEnd, Json::parse(R"({"client_message": {"lv_up": {"lv": 7}}})"));
    replies.succeed(Req::CardStageUp, Json::parse(R"({"karma_lv_change": {"1_card": 2}})"));
    // Nobody has signed up here: the infos are read from the members in which succeed has left
    // them.
    EXPECT_EQ(replies.userLvUpInfo["lv"].toInt(), 7);
    EXPECT_EQ(replies.karmaChangeInfo["1_card"].toInt(), 2);
}

TEST(Replies, APropertyWithoutRedPointsSwitchesOnlySomeTipsOff) {
    Replies replies;
    bool mail = false, guild = false;
    replies.onRedPoint(replies, "mails", [&](const Json& on) { mail = on.toBool(); });
    replies.onRedPoint(replies, "guild", [&](const Json& on) { guild = on.toBool(); });
    const auto tipsAfter = [&](const char* data) {
        replies.setUserData(Json::parse(data));
        return std::pair(mail, guild);
    };
    // Each call builds on the tips that the one before has left, so the order of these lines
    // matters.
    EXPECT_EQ(tipsAfter(R"({"property": {"red_point": {"mails": true, "guild": 1}}})"), std::pair(true, true));
    // Without a property both tips stay as they are.
    EXPECT_EQ(tipsAfter("{}"), std::pair(true, true));
    // A property that lacks red_point switches mails off but leaves guild on.
    EXPECT_EQ(tipsAfter(R"({"property": {}})"), std::pair(false, true));
    // An empty red_point does switch guild off: a tip that it doesn't name counts as off.
    EXPECT_EQ(tipsAfter(R"({"property": {"red_point": {}}})"), std::pair(false, false));
    // A name that isn't known, here mail for mails, throws when the handler is registered.
    EXPECT_THROW(replies.onRedPoint(replies, "mail", {}), std::logic_error);
}

TEST(Replies, AwardsAlwaysArriveAsAListOfMaps) {
    // A single map is wrapped in a list, a list stays as it is, and an empty map becomes an empty
    // list, not a list with an empty map in it.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"coin": 5})", R"([{"coin": 5}])"}, {R"([{"a": 1}, {"b": 2}])", R"([{"a": 1}, {"b": 2}])"}, {"{}", "[]"}};
    for (const auto& [sent, seen] : cases) {
        Replies replies;
        Json awards;
        replies.on(replies, {Req::ShopBuy}, [&](const Json& data) { awards = data["award_show"]; });
        replies.succeed(Req::ShopBuy, {{"award_show", Json::parse(sent)}});
        EXPECT_EQ(awards, Json::parse(seen));
    }
}

TEST(Replies, SomeResultsComeFromAnotherMemberAndNoneIsAnEmptyObject) {
    Replies replies;
    // For gachaPreview the result is candidates, even beside an api_return; when it is missing,
    // the result is an empty object. ShopBuy takes api_return from the same data.
    EXPECT_EQ(replies.succeed(Req::gachaPreview, {{"api_return", 1}, {"candidates", 2}}), Json(2));
    EXPECT_EQ(replies.succeed(Req::gachaPreview, {{"api_return", 1}}), Json::object());
    EXPECT_EQ(replies.succeed(Req::ShopBuy, {{"api_return", 1}, {"candidates", 2}}), Json(1));
}

TEST(Replies, AStoreThatThrowsKeepsTheReplyFromNoOther) {
    Stage stage;
    Listener listener;
    // This is a second handler at the place where the Listener already listens, so both the same
    // place and the later ones are put to the test.
    listener.replies.take(listener.replies, Merge::item, [](const Json&) { throw DataError("an unknown item"); });
    EXPECT_THAT(listener.reachedBy(Req::ShopBuy, R"({"item": {}, "card_patch": {}})"),
                ElementsAre(Merge::item, Merge::cardPatch));
    // The exception isn't lost either: the stage has noted it as one error.
    EXPECT_EQ(stage.takeErrors().size(), 1u);
}

TEST(Requests, NoTwoShareAMethod) {
    // The index in the table doubles as the Request, so the rows must follow the order of the
    // enum. If two rows had the same method, byMethod could give back only one of them, and the
    // other row would fail.
    for (size_t i = 0; i < std::size(Requests::table); ++i)
        EXPECT_EQ(Requests::byMethod(Requests::table[i].method), Request(i)) << Requests::table[i].method;
}

/*
 * Builds a table of guild screens, where a row holds a name, a function that brings a stage to the
 * screen and, in many rows, the node that leads out again. Most rows come from one template that
 * enters the guild, sends the listed requests in order and then opens the layer with its
 * arguments. Rows that need a tap, a pushed scene or invented answers write out their own function
 * instead. Data has to be on the stage before the layer opens, so requests and merges always come
 * ahead of the opening.
 */
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Guild/TripodData.h"
#include "app/Openers/GuildHall.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Guild/GuildStage.h"
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongPopups.h"
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongScoreLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tripod/MyUnTripodLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tripod/MyUnTripodOrderLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagSendNode.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagSnatchNode.h"

namespace {

void enterGuild(TestStage& stage) {
    GuildSender(stage).ask(Req::GuildEnterGuild);
}

// A screen of a veteran's guild that opens once these are answered.
template <class T, class... A>
ScreenRow after(const std::string& name, std::vector<Request> requests, const char* wayOut, A... args) {
    // Everything is captured by value, because the function runs long after this call has returned
    // and its parameters are gone. A reference capture would dangle.
    return {.name = name,
            .reach =
                [=](TestStage& stage) {
                    enterGuild(stage);
                    // Requests go out in the order of the list, so the TripodRanking row asks
                    // GuildPray first and GuildAllPrayTop second. An empty list still leaves the
                    // guild entered.
                    for (const Request request : requests) GuildSender(stage).ask(request);
                    open<T>(stage.scene(), args...);
                },
            .wayOut = wayOut,
            .player = account().full()};
}

}  // namespace

SCREENS(GuildEvents) {
    constexpr char close[] = "closeBtnNode";
    const Json weekBox{{"guildToken", 300}, {"coin", 30}};
    // The guilds stand in falling order of score, 4200 down to 40, and the DragonScores row relies
    // on the second one being the player's own.
    const Json scores = Json::array({{{"guid", "1"},
                                      {"guild_name", "Dragonfire"},
                                      {"score", 4200},
                                      {"member_award", {{"coin", 150}, {"guildToken", 1500}}}},
                                     {{"guid", "2"},
                                      {"guild_name", "WhiteTiger"},
                                      {"score", 3100},
                                      {"member_award", {{"coin", 120}, {"guildToken", 1200}}}},
                                     {{"guid", "3"},
                                      {"guild_name", "PeachOath"},
                                      {"score", 900},
                                      {"member_award", {{"coin", 100}, {"guildToken", 1000}}}},
                                     {{"guid", "4"},
                                      {"guild_name", "IronCrane"},
                                      {"score", 40},
                                      {"member_award", {{"coin", 80}, {"guildToken", 800}}}}});
    const Json fighters = Json::array(
        {{{"uid", "1"}, {"name", "Lei Tianyou"}, {"lv", 61}, {"jifen", 210}, {"member_award", {{"coin", 200}}}},
         {{"uid", "2"}, {"name", "An Ting"}, {"lv", 58}, {"jifen", 90}, {"member_award", {{"coin", 180}}}}});
    return {
        after<MyUnTripodLayer>("Tripod", {Req::GuildMyGuildTripod, Req::GuildPray}, "closeNode"),
        after<MyUnTripodResultLayer>("TripodResult", {Req::GuildPray}, close),
        after<MyUnTripodBoxNode>("TripodWeekBox", {}, ScreenRow::outside, weekBox),
        after<MyUnTripodOrderLayer>("TripodRanking", {Req::GuildPray, Req::GuildAllPrayTop}, ScreenRow::outside),
        after<UnRedBagLayer>("RedPackets", {}, close),
        {.name = "RedPacketsGrab",
         .reach =
             [](TestStage& stage) {
                 // The second tab cannot be reached through the layer's arguments, so the page is
                 // opened, left to settle and then tapped.
                 enterGuild(stage);
                 open<UnRedBagLayer>(stage.scene());
                 stage.settle().tap("tab2");
             },
         .player = account().full()},
        after<UnRedBagSelectNode>("RedPacketTiers", {}, close, 2),
        after<UnRedBagSnatchOrderNode>(
            "RedPacketGrabbers", {}, close, "Lei Tianyou",
            Json{{"total", Json::array({{{"name", "Ann"}, {"lv", 40}, {"red_envelope", {{"gold", 7000}}}}})}}),
        {.name = "DragonPulse",
         .reach =
             [](TestStage& stage) {
                 enterGuild(stage);
                 GuildSender(stage).ask(Req::GuildMyLoongSystem);
                 // This screen is pushed as a scene of its own instead of being laid over the
                 // current one, which is why the template does not fit. The answer about the
                 // dragon is asked for before the push.
                 the<Director>().push(FromHall::dragonPulse({}));
                 stage.settle();
             },
         .wayOut = "btnBack",
         .player = account().full()},
        after<LoongBoxLayer>("DragonBox", {Req::GuildMyLoongSystem}, "btnLeave"),
        after<SeeThroughLayer>("SeeThrough", {Req::GuildMyLoongSystem}, close),
        {.name = "DragonScores",
         .reach =
             [=](TestStage& stage) {
                 enterGuild(stage);
                 // The player's own entry repeats scores[1]: rank 2, score 3100 and the same
                 // award. Reordering the guilds means changing the rank and score here too, as
                 // only the award is looked up.
                 const Json board{{"top20", scores},
                                  {"me", {{"rank", 2}, {"score", 3100}, {"member_award", scores[1]["member_award"]}}}};
                 stage.merge(Json{{"api_return", {{"now", board}}}}.dump(), Req::GuildsLoongTop);
                 open<LoongScoreLayer>(stage.scene());
             },
         .player = account().full()},
        {.name = "DragonFighters",
         .reach =
             [=](TestStage& stage) {
                 // The merged answer brings all the fighters this row supplies, so it enters no
                 // guild and names no player.
                 stage.merge(Json{{"api_return", {{"total", fighters}}}}.dump(), Req::SingleGuildLoongTop);
                 open<LoongScoreDetail>(stage.scene(), "WhiteTiger");
             }},
    };
}

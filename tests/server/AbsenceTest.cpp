/*
 * Checks that an account ends up the same whether it rests untouched during an absence or is
 * loaded and kept again every hour. One object plays an evening through requests, then moves the
 * clock on and returns the account as JSON; a comparison walks both results and names the paths
 * that differ. The order within the evening matters, since a fight can be ended only after its
 * start has left a running battle.
 */
#include "server/ServerLogic.h"
#include "server/families/battles/Battles.h"
#include "server/families/heroes/Army.h"
#include "server/families/map/Realm.h"

using namespace testing;

namespace {

enum class Meanwhile { nobodyCalls, aFriendCalls };

// Ann signs in for ten days, spends an evening with something of everything, finishes none of it, and stays away. It is
// a day on which the events of luck and the week of the featured draw begin.
class Evening : public ServerLogic {
public:
    Evening() {
        constexpr int days = 10;
        now = Calendar::startOf(20'020 - days, 20);
        bob = enrol("Bob", account().full());
        ann = enrol("Ann", account().full().coin(1'000'000));
        ask(Req::KREQLOGIN);
        // Leaves the clock on day 20'020 after ten sign-ins; the eleventh belongs to the evening
        // itself.
        for (int day = 0; day < days; ++day, now += Calendar::day) signIn();
        signIn();
        visitTheArenasAndTrials();
        tryHerLuck();
        serveHerGuild();
        march();
    }
    // A fixture built by hand rather than by TEST_F has to supply the body that testing::Test
    // leaves pure.
    void TestBody() override {}

    // Her account, once she has read her letters.
    Json backAfter(int days, Meanwhile meanwhile) {
        const int64_t back = now + days * Calendar::day;
        // Strictly less, so that the last call comes an hour before the return: 23 calls for one
        // day, 839 for 35.
        while (meanwhile == Meanwhile::aFriendCalls && now + Calendar::hour < back) {
            now += Calendar::hour;
            callAsFriend();
        }
        now = back;
        // The calls have left bob as the sender, and these requests must come from ann.
        sender = ann;
        for (const Request request : {Req::KREQLOGIN, Req::GetBaseData, Req::MailGetMails}) ask(request);
        Account found = saved();
        found.receipts = {};  // they tell how many requests the server has had
        return Accounts::saved(found);
    }

private:
    // What he does to her account keeps it as it is by then.
    void callAsFriend() {
        sender = bob;
        ask(Req::MainNoticeWorld);
        Call call{world, now, {}, saved()};
        call.player(ann).changedByOthers = true;
        world.accounts.keep(call.player(ann));
    }

    void signIn() {
        ask(Req::GetBaseData);
        // The award goes by the day of the month, so each sign-in asks for another one.
        ask(Req::ActiveGetUsualAward, {{"award_type", "month_award"}, {"award_id", Calendar::dateOf(now).day}});
    }

    void visitTheArenasAndTrials() {
        ask(Req::PvpGetPvpInfo);
        ask(Req::WarlordsGetWarInfo);
        ask(Req::StartEscort, {{"guard", ""}});
        ask(Req::DungeonKillGeneralInfo);
        ask(Req::DungeonKillGeneralStart, {{"barrier_id", 1}, {"card_deck", {{"pos_1", heroes().front()}}}});
        // The id is read from the battle that the start has just saved, so each end has to follow
        // its own start.
        ask(Req::DungeonKillGeneralEnd,
            {{"dungeon_id", battle()}, {"res", 1}, {"my_deck", Json::object()}, {"enemy_deck", Json::object()}});
        for (int guard = 4; guard <= 6; ++guard) {
            ask(Req::GodPalceFightStart,
                {{"room_id", "3_1"}, {"step", guard}, {"multiply", 1}, {"card_deck", {{"pos_6", "leader"}}}});
            ask(Req::GodPalceFightEnd, {{"dungeon_id", battle()}, {"result", 1}});
        }
    }

    void tryHerLuck() {
        ask(Req::gachaLimitGacha, {{"is_ten", true}});
        ask(Req::ActiveRollLuckyWheel, {{"num", 10}});
        for (const Json& good : ask(Req::Active_LotteryInfo)["lottery_info"]["award"].items())
            ask(Req::Active_BuyLottery, {{"good_id", good["good_id"]}, {"cnt", 1}, {"cycle", good["cycle"]}});
    }

    void serveHerGuild() {
        ask(Req::GuildPray);
        ask(Req::GuildMyDonate, {{"donate_type", "stone"}});
        const Json rooms = ask(Req::GuildMonsTowerInfo)["mons_tower_info"]["tower_info"]["monster_info"];
        ask(Req::GuildMonsStart, {{"wow", rooms[1]["wow"]}, {"card_deck", {{"pos_1", heroes().front()}}}});
        ask(Req::GuildMonsEnd, {{"wow", rooms[1]["wow"]}, {"dmg", 100'000}});
    }

    // To the first ore that her heroes are strong enough for.
    void march() {
        ask(Req::SlgChooseCategory, {{"category", 1}});
        Call call{world, now, {}, saved()};
        const MapCell home = *cityOf(call, ann);
        std::vector<std::string> team = heroes();
        // Cuts the list to five, or fills it up with empty names if fewer heroes are strong
        // enough.
        team.resize(5);
        // Tries the square of 19 by 19 cells around her city, column by column. refuses stands
        // last in the condition because it sends the attack itself: the first one accepted is the
        // march, and the search stops there.
        for (int x = -9; x <= 9; ++x)
            for (int y = -9; y <= 9; ++y)
                if (const MapCell cell{home.x + x, home.y + y};
                    cell.isOnMap() && placeAt(call, cell).isOre() &&
                    !refuses(Req::SlgAttack, {{"target", cell.key()}, {"deck", toJson(team)}}))
                    return;
        ADD_FAILURE() << "no ore is near";
    }

    int64_t battle() { return saved().state<RunningBattle>().id; }
    std::vector<std::string> heroes() {
        std::vector<std::string> strong;
        for (const auto& [cid, hero] : saved().state<Army>().heroes)
            if (hero.lv >= 60) strong.push_back(cid);
        return strong;
    }

    std::string ann, bob;
};

// Names what differs, for an account is long.
void expectSame(const std::string& at, const Json& one, const Json& other) {
    if (one == other) return;
    if (!one.isObject() || !other.isObject()) {
        ADD_FAILURE() << at << ": " << one.dump() << "\nbut with calls of friends: " << other.dump();
        return;
    }
    // Takes the keys of both sides, so that a member which only one of them has is reported too.
    // Arrays are not entered but compared whole.
    std::set<std::string> keys;
    for (const Json& either : {one, other})
        for (const auto& [key, value] : either.members()) keys.insert(key);
    for (const std::string& key : keys) expectSame(at + '/' + key, one[key], other[key]);
}

}  // namespace

TEST(Absence, EndsAlikeWhetherAFriendHasCalledEachHourOrNobodyHas) {
    // Each case builds two new evenings, since backAfter moves the clock and changes what is
    // saved.
    for (const int days : {1, 8, 35})
        expectSame(std::to_string(days) + " days", Evening{}.backAfter(days, Meanwhile::nobodyCalls),
                   Evening{}.backAfter(days, Meanwhile::aFriendCalls));
}

/*
 * Plays a player's visits against the server's own code, in one process and without a network. A
 * Visit runs through a fixed list of errands, whose requests pass through LongLife::ask to
 * answerRequest; the reply's data comes back, and the answered hook, if set, hears of each
 * outcome. A refused request yields an empty Json and the errands mostly carry on, so refusals are
 * a normal part of a visit. Time is simulated: now moves with the requests of a visit, and the
 * saved account is read again between them to see what they changed.
 */
#include "LongLife.h"

#include <algorithm>
#include <ctime>

#include "app/Graduate.h"
#include "rules/Calendar.h"
#include "server/families/battles/Battles.h"
#include "server/families/guild/DragonField.h"
#include "server/families/guild/RedPackets.h"
#include "server/families/heroes/Army.h"
#include "server/families/map/Realm.h"
#include "server/families/player/Mailbox.h"
#include "server/families/social/Friends.h"

namespace {

// One visit. What he does follows from his uid and the hour.
class Visit {
public:
    // The seed is the time plus the code of the uid's last character: 1000 and a uid ending in
    // '7', which is 55, give 1055. The uid must not be empty, and uid_ must be declared before
    // dice_, which reads it after the move.
    Visit(LongLife& life, std::string uid)
        : life_(life), uid_(std::move(uid)), dice_(uint64_t(life.now) + uid_.back()) {}

    void play() {
        for (const Request request : {Req::KREQLOGIN, Req::GetBaseData, Req::NewDayInfo, Req::MainTotalTops})
            ask(request);
        ask(Req::MainCreate_Order,
            {{"item_id", "com.example.threekingdoms.rd.199"}, {"channel", "googleplay"}, {"platform", "standalone"}});
        // The order matters in places: reign chooses a category for a player without a city, and
        // march gives up at once if he has none.
        const std::vector<void (Visit::*)()> errands{
            &Visit::readMails,       &Visit::claimAwards,      &Visit::fightInTheCampaign,
            &Visit::fightInTheArena, &Visit::meetOthers,       &Visit::chat,
            &Visit::serveTheGuild,   &Visit::climbTheTower,    &Visit::reign,
            &Visit::march,           &Visit::takePartInEvents, &Visit::tryHisLuck,
            &Visit::escort,          &Visit::takeTrials,       &Visit::shop};
        for (const auto errand : errands) {
            (this->*errand)();
            ask(Req::MainNoticeWorld);
        }
    }

private:
    // The clock moves before the request, so two requests of a visit never share a second.
    // LongLife::ask leaves the clock alone, and whoever calls it directly has to move it himself.
    Json ask(Request request, const Json& fields = {}) {
        life_.now += 5;
        return life_.ask(uid_, request, fields);
    }
    void askAll(std::initializer_list<Request> requests) {
        for (const Request request : requests) ask(request);
    }
    const Account& me() const { return life_.saved(uid_); }
    // To be read after the start of a fight has been answered, as its end must name the battle
    // that the start has saved.
    int64_t battle() const { return me().state<RunningBattle>().id; }

    std::vector<std::string> heroes(size_t most) const {
        std::vector<std::string> ids;
        for (const auto& [cid, hero] : me().state<Army>().heroes)
            if (ids.size() < most) ids.push_back(cid);
        return ids;
    }
    // Numbers the places from 1 in the order of the heroes: two heroes give pos_1 and pos_2. With
    // fewer heroes than asked for the deck is shorter, and with none it is an empty object.
    Json deck(size_t most = 5) const {
        std::vector<Json::Member> places;
        for (const std::string& cid : heroes(most)) places.push_back({"pos_" + std::to_string(places.size() + 1), cid});
        return Json::object(places);
    }

    // Some he never claims.
    void readMails() {
        // A letter with an award is claimed or left alone, but not deleted; only those without one
        // are ever deleted here.
        for (const Json& mail : ask(Req::MailGetMails)["mails"].items())
            if (mail["is_award"].toBool() ? dice_.chance(0.7) : dice_.chance(0.3))
                ask(mail["is_award"].toBool() ? Req::MailGetAward : Req::MailDelete, {{"mail_id", mail["mail_id"]}});
    }

    void claimAwards() {
        askAll({Req::BuyGetStamimaFree, Req::MainGetRedGift, Req::ActiveGetJoyInfo, Req::ActiveGetReturnInfo});
        std::vector<Json> due;
        // Walks the reply to any depth and gives each row the name of the nearest key above it
        // that isn't "award": in {"login": {"award": [rows]}} the rows get the type "login". Lists
        // are searched for rows but not entered further. It is a std::function because it calls
        // itself.
        const std::function<void(const std::string&, const Json&)> gather = [&](const std::string& type,
                                                                                const Json& of) {
            for (const Json& row : of.isArray() ? of.items() : std::vector<Json>{})
                if (row["can_get"].toBool() && !row["has_got"].toBool())
                    due.push_back({{"award_type", type}, {"award_id", row["award_id"]}});
            for (const auto& [key, value] : of.isObject() ? of.members() : std::vector<Json::Member>{})
                gather(key == "award" ? type : key, value);
        };
        for (const Json& page : ask(Req::ActiveGetUsualActiveInfo)["usual_award"].items()) gather("", page);
        // Claims are sent after the whole reply has been searched, so they rest on one state of
        // the awards.
        for (const Json& claim : due) ask(Req::ActiveGetUsualAward, claim);
    }

    void fightInTheCampaign() {
        ask(Req::DungeonStart, {{"room_id", "1_1"}, {"card_deck", deck()}});
        ask(Req::DungeonEnd, {{"dungeon_id", battle()}, {"star", 3}});
        ask(Req::DungeonClear, {{"room_id", "1_1"}, {"user_stamina", true}, {"times", 1}});
    }

    void fightInTheArena() {
        ask(Req::PvpGetPvpInfo);
        // Four heroes at most, as the leader takes a place of his own.
        const Json team = deck(4).with("pos_9", "leader");
        const Json fight = ask(Req::PvpStartFight, {{"opp_index", 1}, {"attack_deck", team}});
        ask(Req::PvpEndFight, {{"fight_uuid", fight["api_return"]["fight_uuid"]}, {"res", int(dice_.chance(0.5))}});
        ask(Req::PvpRecord);
        fightTheWarlords();
    }

    void fightTheWarlords() {
        const Json arena = ask(Req::WarlordsGetWarInfo);
        // A refusal comes back as an empty Json, and without the arena's data there is no opponent
        // to name.
        if (!arena.exists()) return;
        const Json opponent = arena["api_return"]["opponents"][1][0]["uid"];
        const Json card = ask(Req::MainUserDeckMessage, {{"deck_type", "war"}, {"other_uid", opponent}});
        // Empties the first four occupied places and keeps the others: of six heroes, four become
        // "" and two stay. Places without a hero are dropped and use up no ban. unitOf gets the id
        // out of an entry, since his own deck holds bare ids and the opponent's holds objects with
        // a cid.
        const auto afterBans = [](const Json& team, auto unitOf) {
            std::vector<Json::Member> places;
            for (int bans = 4; const auto& [place, unit] : team.members())
                if (const Json id = unitOf(unit); id.exists() && id != "")
                    places.push_back({place, bans-- > 0 ? "" : id});
            return Json::object(places);
        };
        const Json fight =
            ask(Req::WarlordsStartFight,
                {{"opp_index", 1},
                 {"time_id", ask(Req::WarlordsMinusWarTimes)["api_return"]["time_id"]},
                 {"me_choice_deck", afterBans(arena["war"]["defend_pos_deck"], [](const Json& hero) { return hero; })},
                 {"oppo_choice_deck",
                  afterBans(card["api_return"]["war_fight_info"], [](const Json& unit) { return unit["cid"]; })}});
        ask(Req::WarlordsEndFight,
            {{"fight_uuid", fight["api_return"]["fight_uuid"]}, {"res", int(dice_.chance(0.5))}});
        ask(Req::WarlordsRecord);
    }

    void meetOthers() {
        askAll({Req::FriendGetFriendList, Req::FriendGetRecommendFriends, Req::GiftGiftInfo, Req::WorshipWorshipInfo,
                Req::WorshipKneelOther});
        for (const char* board : {"total_strength", "popular"}) ask(Req::MainSingleTop, {{"top_type", board}});
        // A copy, so the requests below can't change the list while it is in use; a friend
        // accepted on the next line isn't in it yet.
        const Friends friends = me().state<Friends>();
        if (!friends.offered.empty() && dice_.chance(0.3)) ask(Req::FriendAddFriend, {{"fid", friends.offered[0]}});
        if (friends.uids.empty()) return;
        const std::string other = dice_.pick(friends.uids);
        ask(Req::GiftGiveGift, {{"gift_id", 1}, {"other_uid", other}});
        ask(Req::GiftOtherGiftInfo, {{"other_uid", other}});
        ask(Req::FriendFightStart, {{"other_uid", other}, {"card_deck", deck()}});
        ask(Req::ChatSendSay, {{"listener", other}, {"say", "How are you?"}});
        // Makes room in a long list by dropping its first friend, one a visit at most.
        if (friends.uids.size() > 20) ask(Req::FriendDelFriend, {{"fid", friends.uids.front()}});
    }

    void chat() {
        ask(Req::ChatSendSay, {{"listener", "world"}, {"say", "Who needs a guild?"}});
        ask(Req::ChatSendSay, {{"listener", "guild"}, {"say", "Good day"}});
    }

    void serveTheGuild() {
        ask(Req::CheckGuildInfo);
        // Asked before ownGuild looks for the guild, so a player who gets in now can already take
        // part in this visit.
        if (me().property.guild_id.empty()) ask(Req::GuildAutoEnterGuild);
        ask(Req::GuildSearchGuild, {{"page", 1}});
        ask(Req::GuildShakeTree, {{"shake_type", "1"}});
        askAll({Req::GuildEnterGuild, Req::GuildMyGuildTripod, Req::GuildPray, Req::GuildDayPrayTop,
                Req::GuildMyGuildTree, Req::GuildPickTreeGold, Req::GuildGuildLog, Req::GuildTechInfo,
                Req::GuildsLoongTop, Req::guild_guild_groupon_info});
        ask(Req::GuildMyDonate, {{"donate_type", "stone"}});
        ask(Req::GuildAccelerateTech, {{"tech", "loot"}});
        ask(Req::GuildSendRedEnvelope, {{"red_type", "gold_1"}});
        ask(Req::GuildMyRedEnvelope);
        const Guild* guild = ownGuild();
        if (!guild) return;
        // The loop runs over the copy in area_, so taking a packet on the server doesn't disturb
        // it. A packet is asked for only if it still waits for him at the time reached by then.
        for (const auto& [id, packet] : guild->state<RedPackets>().packets)
            if (packet.waitsFor(uid_, life_.now)) ask(Req::GuildGetRedEnvelope, {{"red_id", id}});
        ask(Req::GuildMyLoongSystem);
        // ownGuild is called again to see what the requests since have changed. It replaces area_,
        // so guild from above must not be used from here on.
        for (const DragonField::Monster& monster : ownGuild()->state<DragonField>().monsters)
            if (monster.until == 0 && dice_.chance(0.2))
                ask(Req::GuildLoongClear, {{"index", monster.pos}, {"mon_type", monster.kind}});
    }

    void climbTheTower() {
        const Json info = ask(Req::GuildMonsTowerInfo)["mons_tower_info"];
        for (const Json& room : info["tower_info"]["monster_info"].items()) {
            // One hero for each room; a start that is refused doesn't keep the end from being
            // sent.
            ask(Req::GuildMonsStart, {{"wow", room["wow"]}, {"card_deck", deck(1)}});
            ask(Req::GuildMonsEnd, {{"wow", room["wow"]}, {"dmg", 100'000}});
        }
        ask(Req::GuildUnlockMonBox, {{"idx", 1}});
        ask(Req::GuildOpenMonBox, {{"idx", 1}, {"box_type", "free"}, {"speed_up", 0}});
        for (const auto& [item, count] : ask(Req::GuildSpoilInfo)["spoil_info"]["mon_spoil"].members())
            ask(Req::GuildSpoilApply, {{"item", item}});
    }

    void reign() {
        // Only a player without a city chooses; later visits keep the one he has.
        if (!realm().cities.contains(uid_)) ask(Req::SlgChooseCategory, {{"category", dice_.between(1, 4)}});
        askAll({Req::SlgSlgInfo, Req::SlgcollectResources, Req::SlgWallLvUp, Req::SlgRestoreWallHp});
        ask(Req::RestoreDeckHp, {{"deck", toJson(heroes(5))}});
    }

    // Against whatever lies around his city, and along with his guild's rallies.
    void march() {
        // A copy, so that city and the rallies below stay valid while the requests change the
        // server's map. It also means that rallies opened during this errand aren't joined.
        const Realm known = realm();
        const Realm::City* city = known.cities.find(uid_);
        if (!city) return;
        const MapCell home = MapCell::at(city->at);
        std::vector<Json> cells;
        for (int x = -4; x <= 4; ++x)
            for (int y = -4; y <= 3; ++y) cells.push_back(MapCell{home.x + x, home.y + y}.key());
        ask(Req::SlgBlockInfo, {{"target_pos", Json::array(cells)}});
        // Every gathering rally in the area is tried, whoever leads it; whether he may join is
        // left to the server.
        for (const auto& [id, rally] : known.rallies)
            if (rally.phase() == Realm::gathering)
                ask(Req::slg_join_attack_muster, {{"muster_id", id}, {"deck", team()}});
        // Cells off the map and empty ones use up a try as well, so there may be far fewer than
        // twelve attacks. Four scouts at most go out, and monsters cost none, because the count is
        // lowered only for other places.
        for (int tries = 0, scouts = 4; tries < 12; ++tries) {
            const MapCell cell{home.x + int(dice_.between(-9, 9)), home.y + int(dice_.between(-9, 9))};
            if (!cell.isOnMap()) continue;
            // Looked up anew for each try, since the attacks before it may have changed what lies
            // there.
            Call call = life_.look(uid_);
            const RealmPlace place = placeAt(call, cell);
            if (place.kind.empty()) continue;
            if (place.isCity()) ask(Req::SlgDeclareWar, {{"target_uid", place.lord}});
            if (!place.isMonster() && scouts-- > 0) ask(Req::SlgScoute, {{"target", cell.key()}});
            // Monsters are met with a rally of his own, all else with a plain attack. team is
            // worked out for each attack from the heroes still at home, so it shrinks as troops
            // leave and may end up empty.
            ask(place.isMonster() ? Req::slg_start_attack_muster : Req::SlgAttack,
                {{"target", cell.key()}, {"deck", team()}});
        }
    }

    void takePartInEvents() {
        ask(Req::ActiveGetActiveInfo);
        // A copy, because claiming an award may change the running events during the loop.
        const Participations events = me().state<Participations>();
        for (const auto& [id, part] : events.running) {
            if (dice_.chance(0.5)) ask(Req::ActiveHaveALook, {{"award_type", id}});
            // What is left unclaimed here stays due, which is what LetterWatch::expect looks for
            // among the offers without a cost.
            for (const Offer& offer : Activities::offersOf(me(), life_.world->content, id))
                if (offer.due() && dice_.chance(0.4))
                    ask(Req::ActiveGetAward, {{"award_type", id},
                                              {"award_id", offer.id},
                                              {"item_id", offer.award.empty() ? "" : offer.award.members()[0].key}});
        }
    }

    void tryHisLuck() {
        const Json goods = ask(Req::Active_LotteryInfo)["lottery_info"]["award"];
        // If the lottery is refused, goods is empty: nothing is bought and no detail is asked for.
        for (const Json& good : goods.items())
            if (dice_.chance(0.3))
                ask(Req::Active_BuyLottery, {{"good_id", good["good_id"]}, {"cnt", 1}, {"cycle", good["cycle"]}});
        if (goods.size() > 0) ask(Req::Active_LotteryDetail, {{"good_id", 1}, {"cycle", 1}});
        askAll({Req::Active_MyLotteryInfo, Req::Active_MyHitLog, Req::ActiveGetJackpotInfo, Req::ActiveRollJackpot,
                Req::ActiveLuckyWheelRank, Req::Active_RollLuckyGrid, Req::ARGachaInfo, Req::gachaLimitGachaInfo});
        ask(Req::ActiveRollLuckyWheel, {{"num", 10}});
        ask(Req::ActiveBuySmashHammer, {{"cnt", 1}});
        ask(Req::ActiveSmashEgg, {{"pos", dice_.between(1, 9)}});
        ask(Req::KREQ_ActiveExchange_LuckyWheel, {{"award_id", "1"}});
        ask(Req::KREQ_ActiveBuy_FlashSale, {{"award_id", "1"}});
        for (const Request draw : {Req::gachaLimitGacha, Req::WeaponGacha, Req::GachaGoldGacha})
            ask(draw, {{"is_ten", 0}});
    }

    void escort() {
        const Json road = ask(Req::NightStrikeInfo)["night_strike_info"]["opponents"];
        ask(Req::ViewRecords);
        ask(Req::RefreshEscortChest, {{"refresh", ""}});
        ask(Req::GetEscortCandidates);
        ask(Req::StartEscort, {{"guard", ""}});
        // Without an opponent on the road there is nothing to strike. Otherwise the first one's
        // key leads to his escort, whose id the strike needs.
        if (road.empty()) return;
        const Json target = ask(Req::EscortInfo, {{"target", road.members()[0].key}})["escort_info"]["escort_id"];
        ask(Req::StrikeStart, {{"target", target}, {"accomplice", ""}});
        ask(Req::StrikeEnd, {{"ret", 1}});
    }

    void takeTrials() {
        const Json course = ask(Req::DungeonKillGeneralInfo)["kill_general"];
        // The barrier comes from the course as just told, so each visit goes on from where the
        // player stands.
        ask(Req::DungeonKillGeneralStart, {{"barrier_id", course["barrier"]}, {"card_deck", deck()}});
        ask(Req::DungeonKillGeneralEnd,
            {{"dungeon_id", battle()}, {"res", 1}, {"my_deck", Json::object()}, {"enemy_deck", Json::object()}});
        if (dice_.chance(0.5)) ask(Req::DungeonOpenKillGeneralBox, {{"box_id", course["barrier"]}});

        ask(Req::GodPalceInfo);
        const std::string court = "1_" + std::to_string(dice_.between(1, 3));
        // Each guard is a battle of its own: battle() is read anew after each start.
        for (int guard = 1; guard <= 6; ++guard) {
            ask(Req::GodPalceFightStart,
                {{"room_id", court}, {"step", guard}, {"multiply", 1}, {"card_deck", {{"pos_6", "leader"}}}});
            ask(Req::GodPalceFightEnd, {{"dungeon_id", battle()}, {"result", 1}});
        }
        if (dice_.chance(0.5)) ask(Req::GodPalceOpenBox);

        ask(Req::DungeonSpecialStart, {{"room_id", "who_1"}, {"card_deck", {{"pos_6", "leader"}}}});
        ask(Req::DungeonSpecialEnd, {{"dungeon_id", battle()}, {"star", 3}, {"cross_step", 5}});
        // Rooms come from the content table, so a row added there is visited without a change
        // here.
        for (const auto& [room, row] : life_.world->content.table("facesconfig").members()) {
            ask(Req::StarRefreshBoss, {{"sroom_type", room}});
            ask(Req::StarDungeonEnd, {{"sroom_type", room}, {"res", 1}});
        }
    }

    void shop() {
        askAll({Req::ShopShopInfo, Req::MainGetChargeInfo});
        ask(Req::BuyBuyGold, {{"num", 1}});
    }

    // By value, so that pointers a caller takes into his copy outlive his requests.
    Realm realm() const { return std::as_const(*life_.world).accounts.area(LongLife::areaId).state<Realm>(); }
    Json team() {
        Call call = life_.look(uid_);
        const std::set<std::string> out = heroesOut(realmOf(call), uid_);
        // All heroes are listed before those on the road are taken out. Were five picked first,
        // the same five would be found out after the first march and none would be left. With
        // eight heroes and five out, the team is the other three.
        std::vector<std::string> home = heroes(SIZE_MAX);
        std::erase_if(home, [&](const std::string& cid) { return out.contains(cid); });
        home.resize(std::min<size_t>(home.size(), 5));
        return toJson(home);
    }
    // The pointer leads into area_, which keeps the guild alive while requests go on, but only
    // until the next call. It is null if he has no guild there.
    const Guild* ownGuild() {
        area_ = life_.area();
        return std::as_const(area_).state<GuildsOfArea>().of.find(me().property.guild_id);
    }

    LongLife& life_;
    const std::string uid_;
    Random dice_;
    Area area_;
};

}  // namespace

// now and folder_ must be set before restart, which seeds the world's dice with the one and opens
// the accounts in the other.
LongLife::LongLife(Path folder, int64_t start) : now(start), folder_(std::move(folder)) {
    restart();
}

void LongLife::restart() {
    // The old world has to go first: emplace gets a finished World, so without this two of them
    // would have the same folder open for a moment. What was held in memory alone is lost, as when
    // a server stops.
    world.reset();
    world.emplace(World{content_, Accounts(folder_), Random(uint64_t(now)), ""});
}

std::string LongLife::enrol(const std::string& name, const TestAccount& changes) {
    Account player = world->accounts.draft(name, areaId, world->content, now);
    player.property.username = name;
    graduate(player, world->content);
    // Applied after graduate, so that the test's own changes win where both set the same thing.
    changes.applyTo(player, world->content);
    world->accounts.keep(player);
    return player.uid;
}

Json LongLife::ask(const std::string& uid, Request request, const Json& fields) {
    // The open_id is taken from the saved account, so the uid must belong to an enrolled player.
    const Json identity{{"open_id", saved(uid).openId}, {"area_id", areaId}, {"uid", uid}};
    const Incoming in{request, std::string(Requests::methodOf(request)), "", identity.with(fields), ++retry_, true};
    const std::clock_t begun = std::clock();  // the processor's time: others may be busy on the machine
    const Json reply = answerRequest(*world, allRoutes(), in, now);
    // In seconds, and for the answer alone: putting the request together and the hook's own work
    // don't count.
    const double took = double(std::clock() - begun) / CLOCKS_PER_SEC;
    const bool refused = reply["rc"] != 0;
    // Called for refusals too, and before the reply is returned, so a watcher sees the world as
    // this request left it.
    if (answered) answered(uid, request, fields, refused, took);
    return refused ? Json() : reply["data"];
}

// A new Visit each time, so the dice start again from the current hour and nothing but the saved
// world carries over.
void LongLife::visit(const std::string& uid) {
    Visit(*this, uid).play();
}

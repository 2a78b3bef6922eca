/*
 * Plays the map of the realm through requests: lords settle, gather, declare war, rally,
 * reinforce, make peace and heal. A request acts for `sender` at `now`; tests move `now` forward,
 * and the next request settles what has happened on the map since, so a question has to come
 * before the saved state is read. Where requests would refuse a situation or not bring it about, a
 * test writes it into the realm through a Call and keeps it. The last test lets the same ten days
 * pass in small steps, in one leap and from copied saves, and wants the same end.
 */
#include "server/ServerLogic.h"
#include "server/families/guild/Guilds.h"
#include "server/families/map/Fights.h"
#include "server/families/map/MapClock.h"
#include "server/families/player/Mailbox.h"
#include "server/people/Fighters.h"
#include "server/people/People.h"

using namespace testing;

namespace {

class ServerRealm : public ServerLogic {
protected:
    ServerRealm() { world.content.replaceOwn("people", world.content.own("people").with("count", 240)); }

    // Made from the time and the account as they are now, so tests take another look after moving
    // `now`, changing the sender or asking for something.
    Call look() { return Call{world, now, {}, saved()}; }

    // A veteran with a city in that kingdom. His uid.
    std::string settle(const std::string& name, int kingdom) {
        // Leaves the new lord as the sender. Tests use this in one declaration, `ann =
        // settle(...), annsCity = home(), bob = settle(...)`, whose parts run from left to right.
        const std::string uid = enrol(name, account().full().stuff("coin", 10'000));
        ask(Req::SlgChooseCategory, {{"category", kingdom}});
        return uid;
    }
    Json map(const Json& cells = Json::array({})) {
        return ask(Req::SlgBlockInfo, {{"target_pos", cells}})["map_info"];
    }
    std::string home() { return ask(Req::SlgSlgInfo)["property"]["city_pos"].toText(); }
    Json city() { return map()[home()]; }
    // Counts through a request, so whatever was due home by `now` is in it.
    int64_t held(const char* stuff) { return ask(Req::SlgSlgInfo)["property"]["city_resource"][stuff].toInt(); }

    // The nearest place of a kind that `fits`.
    template <class F>
    RealmPlace nearest(F fits) {
        Call call = look();
        const MapCell from = MapCell::at(home());
        RealmPlace best;
        int least = INT_MAX;
        for (int x = from.x - 59; x <= from.x + 59; ++x)
            for (int y = from.y - 59; y <= from.y + 59; ++y) {
                // Distance is the sum of both axes and stays below 60. Once a place at 12 fits,
                // others at 12 or more aren't even worked out, so the first one found wins a tie.
                // The sender's own cell is left out, and if nothing fits, a place as yet unfilled
                // comes back.
                const int distance = std::abs(x - from.x) + std::abs(y - from.y);
                if (distance == 0 || distance >= std::min(least, 60)) continue;
                if (const RealmPlace place = placeAt(call, {x, y}); fits(call, place)) least = distance, best = place;
            }
        return best;
    }
    RealmPlace freeOre(int lv) {
        return nearest([&](Call& call, const RealmPlace& place) {
            return place.isOre() && place.lv == lv && !holderOf(call, place);
        });
    }

    std::vector<std::string> letters() {
        ask(Req::SlgSlgInfo);
        std::vector<std::string> titles;
        for (const Letter& letter : saved().state<Mailbox>().letters) titles.push_back(letter.title);
        return titles;
    }
    // The first letter of that title, or an empty text, on which a HasSubstr then fails.
    std::string letter(const std::string& title) {
        ask(Req::SlgSlgInfo);
        for (const Letter& letter : saved().state<Mailbox>().letters)
            if (letter.title == title) return letter.text;
        return "";
    }

    // The sender joins the guild of another, who has logged in and so leads one.
    void joinGuildOf(const std::string& master) {
        // Goes past the requests for entering a guild. Both the player and the area are kept, as
        // joining concerns both.
        Call call = look();
        admit(call, *guildOf(call, master), sender);
        world.accounts.keep({&call.account}, {&call.area()});
    }
    void leaveGuild() {
        Call call = look();
        partFrom(call, *guildOf(call, sender), sender, Parting::left);
        world.accounts.keep({&call.account}, {&call.area()});
    }
    void defendWith(const std::string& hero) {
        // Names all five decks with five places each, so nothing of an earlier defence is left:
        // the hero stands alone in the first and the others are empty.
        const Json empty = toJson(std::vector<std::string>(5)),
                   one = toJson(std::vector<std::string>{hero, "", "", "", ""});
        ask(Req::SlgSetDefendDecks, {{"decks", {{"1", one}, {"2", empty}, {"3", empty}, {"4", empty}, {"5", empty}}}});
    }
    // Also lets the time of preparation pass, so the sender may attack on return. The lord must be
    // past his newcomer's peace, otherwise the declaration is refused.
    void declareWarOn(const std::string& lord) {
        ask(Req::SlgDeclareWar, {{"target_uid", lord}});
        now += mapSettings(look()).war_prepare_period;
    }

    struct Rally {
        std::string ann, cid, bob;
        Json named;  // for who joins or leads it
    };
    // Ann calls it against his city. Cid is of her guild.
    Rally callRallyOnBob() {
        const std::string ann = settle("Ann", 1), annsCity = home();
        ask(Req::KREQLOGIN);  // and leads a guild
        const std::string cid = settle("Cid", 1);
        joinGuildOf(ann);
        const std::string bob = settle("Bob", 2), bobsCity = home();
        // A day ends the newcomers' peace, under which the declaration would be refused.
        now += Calendar::day;
        sender = ann;
        declareWarOn(bob);
        // The answer lists rallies under the leader's city and there by target, which is why the
        // id is found by `annsCity` and then `bobsCity`. The rally is called but not sent: on
        // return Ann is the sender, and Cid has yet to join.
        const Json cells = ask(Req::slg_start_attack_muster, {{"target", bobsCity}, {"deck", best}})["map_info"];
        const Json id = cells[annsCity]["muster_troop"][bobsCity]["troop_id"];
        return {ann, cid, bob, {{"muster_id", id}, {"target", annsCity}}};
    }

    int64_t powerOf(const std::string& cid) { return Fighters(saved(), world.content).powerOf(cid); }
    void setHerbs(int64_t count) {
        Account player = saved();
        player.amountOf("herb") = count;
        world.accounts.keep(player);
    }

    // `best` and `second` share no hero, so a lord can have both on the road at once, and neither
    // has 22_card, which tests leave at home as a weak defender.
    const Json best = toJson(std::vector<std::string>{"1_card", "2_card", "8_card", "9_card", "13_card"});
    const Json second = toJson(std::vector<std::string>{"14_card", "20_card", "27_card"});
};

}  // namespace

TEST_F(ServerRealm, WithinTenMinutesOfANewcomerAreOresAndMonstersThatHeCanBeatAndSomeThatHeCant) {
    enrol("Ann", account());
    Call call = look();
    const double newcomers = 5000;  // the power of a team at level 42
    // For each kingdom it takes the first two sites, one further on and the last, and sorts what
    // lies within the range by kind and by whether 5000 is enough. A site of exactly that power
    // counts as too strong.
    for (int kingdom = 1; kingdom <= 4; ++kingdom)
        for (const int number : {0, 1, 100, Land::newcomersSites - 1}) {
            const MapCell home = Land::newcomersSite(kingdom, number);
            EXPECT_EQ(Land(call).kingdomOf(home), kingdom);
            std::map<std::string, std::pair<int, int>> prey;  // that he can beat, and can't
            for (int x = home.x - 59; x <= home.x + 59; ++x)
                for (int y = home.y - 59; y <= home.y + 59; ++y) {
                    const int64_t way = MapRules::marchTime(mapSettings(call), home, {x, y});
                    const RealmPlace place = placeAt(call, {x, y});
                    if (way >= mapSettings(call).mon_attack_range || place.kind.empty() || place.isCity()) continue;
                    const char* table = place.isMonster() ? "slgmonconfig" : "mineconfig";
                    const Json row = world.content.table(table)[std::to_string(place.lv)];
                    auto& [weaker, stronger] = prey[place.kind];
                    ++(row["fight_power"].toReal() < newcomers ? weaker : stronger);
                }
            EXPECT_EQ(prey.size(), 5u);
            for (const auto& [kind, count] : prey) {
                EXPECT_GT(count.first, 3) << kind << " around " << home.key();
                EXPECT_GT(count.second, 3) << kind << " around " << home.key();
            }
        }
}

TEST_F(ServerRealm, EachLordLivesWhereTheMapShowsHim) {
    enrol("Ann", account());
    Call call = look();
    const Land land(call);
    int lords = 0;
    // Walks the map cell by cell, counted from 1, and asks the other way round for each lord
    // found. As cityOf gives one cell, a lord shown in two places would fail at one of them. The
    // count below keeps an empty map from passing.
    for (int x = 1; x <= MapRules::size; ++x)
        for (int y = 1; y <= MapRules::size; ++y)
            if (const std::string lord = land.at({x, y}).lord; !lord.empty()) {
                ++lords;
                ASSERT_EQ(land.cityOf(lord), (MapCell{x, y})) << lord;
            }
    EXPECT_GT(lords, 4000);
}

TEST_F(ServerRealm, WhoHasNoCityLooksAroundAndChoosesOnce) {
    enrol("Ann", account().full());
    const Json gifts = ask(Req::SlgReccomendCategory)["reccomend"]["init_res"];
    EXPECT_EQ(gifts.size(), 4u);
    EXPECT_TRUE(ask(Req::SlgBlockInfo, {{"target_pos", Json::array({"0,0"})}})["map_info"].empty());
    EXPECT_TRUE(refuses(Req::SlgAttack, {{"target", "5,5"}, {"deck", best}}));
    // The gifts are listed by kingdom, and the third one's is paid in herbs on top of what the
    // player already has.
    const int64_t before = held("herb");
    const Json chosen = ask(Req::SlgChooseCategory, {{"category", 3}});
    EXPECT_EQ(chosen["property"]["city_resource"]["herb"], before + gifts["3"].toInt());
    EXPECT_EQ(city()["category"], 3);
    EXPECT_EQ(city()["lord"], sender);
    EXPECT_TRUE(refuses(Req::SlgChooseCategory, {{"category", 2}}));
}

TEST_F(ServerRealm, ATroopGathersComesHomeAndLeavesTheOreEmptier) {
    settle("Ann", 1);
    const RealmPlace ore = freeOre(5);
    const Json there{{"target", ore.cell.key()}, {"deck", best}};
    const int64_t before = held(ore.kind.c_str()),
                  whole = map(Json::array({ore.cell.key()}))[ore.cell.key()]["resources"][ore.kind].toInt();
    const Json troops = ask(Req::SlgAttack, there)["map_info"][home()]["my_troop"];
    ASSERT_EQ(troops.size(), 1u);
    EXPECT_TRUE(refuses(Req::SlgAttack, {{"target", freeOre(4).cell.key()}, {"deck", best}})) << "they are on the road";
    EXPECT_TRUE(refuses(Req::SlgMigrate)) << "with heroes away";

    const std::string id = troops.members()[0].key;
    const int64_t way = troops[id]["end_stamp"].toInt() - now;
    EXPECT_TRUE(refuses(Req::SlgWithdraw, {{"troop_id", id}})) << "it isn't there yet";
    // Arrival plus two hours of gathering. The withdrawn troop then needs `way` again to come
    // home, and the stores grow only after that: at a speed of 500 an hour, by 1000.
    now += way + 2 * Calendar::hour;
    EXPECT_EQ(map(Json::array({ore.cell.key()}))[ore.cell.key()]["occupied_by"], sender);
    ask(Req::SlgWithdraw, {{"troop_id", id}});
    EXPECT_EQ(held(ore.kind.c_str()), before) << "it still marches";
    now += way;
    const int64_t speed = world.content.table("mineconfig")["5"]["gather_speed"].toInt();
    EXPECT_EQ(held(ore.kind.c_str()), before + 2 * speed);
    EXPECT_TRUE(city()["my_troop"].empty());
    const Json left = map(Json::array({ore.cell.key()}))[ore.cell.key()];
    EXPECT_EQ(left["occupied_by"], "");
    EXPECT_LT(left["resources"][ore.kind].toInt(), whole - speed);
}

TEST_F(ServerRealm, GoesOnWithoutALordWhoseAccountIsGone) {
    settle("Ann", 1);
    const std::string there = home();
    Call call = look();
    Realm& realm = realmOf(call);
    // All three moments of this march lie in the past: it set out at 90 before `now`, arrived at
    // 60 and came back at 30 before, with wood for a lord who has no account. The next request has
    // to settle it without paying anybody and then drop it.
    realm.troops[realm.newId()] = {.lord = "1999999",
                                   .from = there,
                                   .target = there,
                                   .start = now - 90,
                                   .end = now - 60,
                                   .back = now - 30,
                                   .loot = {{"wood", 5}}};
    world.accounts.keep({&call.account}, {&call.area()});
    EXPECT_EQ(home(), there);
    Call later = look();
    EXPECT_TRUE(realmOf(later).troops.empty());
}

TEST_F(ServerRealm, WarIsDeclaredPreparedAndFoughtBetweenTwoPlayers) {
    const std::string ann = settle("Ann", 1), annsCity = home(), bob = settle("Bob", 2), bobsCity = home();
    const int64_t stores = 100'000;
    // Bob is the sender after settling last, so this is his account. With a known 100'000 of iron,
    // what is missing after the battle is what Ann must receive.
    Account rich = saved();
    rich.amountOf("iron") = stores;
    world.accounts.keep(rich);
    const Json siege{{"target", bobsCity}, {"deck", best}}, war{{"target_uid", bob}};

    sender = ann;
    EXPECT_TRUE(refuses(Req::SlgDeclareWar, war)) << "newcomers are at peace";
    now += Calendar::day;
    EXPECT_TRUE(refuses(Req::SlgAttack, siege)) << "no war was declared";
    ask(Req::SlgScoute, {{"target", bobsCity}});
    EXPECT_EQ(city()["scout_time"].size(), 1u);
    ask(Req::SlgDeclareWar, war);
    EXPECT_TRUE(refuses(Req::SlgDeclareWar, war));
    EXPECT_TRUE(refuses(Req::SlgAttack, siege)) << "he may still prepare";
    now += mapSettings(look()).war_prepare_period;
    EXPECT_THAT(letters(), Contains("Scout's report"));

    // Bob keeps only weak heroes at home.
    sender = bob;
    EXPECT_THAT(letters(), Contains("War!"));
    defendWith("22_card");
    const std::string defence = std::to_string(powerOf("22_card"));

    sender = ann;
    const int64_t before = held("iron");
    ask(Req::SlgAttack, siege);
    EXPECT_EQ(city()["attack_cnt"], 1);
    sender = bob;
    EXPECT_EQ(city()["enemy_troop"].size(), 1u);
    EXPECT_TRUE(ask(Req::SlgSlgInfo)["property"]["red_point"]["slg_under_attack"].toBool());

    // The exact moment of arrival. Bob's poll settles the battle, and `lost` is taken from his
    // stores; Ann sees the same amount only after her troop's way back, which the later hour
    // covers.
    now += MapRules::marchTime(mapSettings(look()), MapCell::at(annsCity), MapCell::at(bobsCity));
    const Json polled = ask(Req::MainNoticeWorld)["property"];
    EXPECT_LT(polled["wall_hp"].toInt(), MapRules::wholeWall);
    const int64_t lost = stores - polled["city_resource"]["iron"].toInt();
    EXPECT_GT(lost, 0);
    EXPECT_THAT(letter("Our city was plundered"),
                HasSubstr("Our heroes: a strength of " + defence + ", of which they lost 100%"));
    EXPECT_FALSE(ask(Req::SlgSlgInfo)["property"]["red_point"]["slg_under_attack"].toBool());
    sender = ann;
    EXPECT_EQ(held("iron"), before) << "the spoils are on their way";
    now += Calendar::hour;
    EXPECT_EQ(held("iron"), before + lost);
}

TEST_F(ServerRealm, AMadeUpLordLosesHisStoresAndHisWallAndThenHasPeace) {
    settle("Ann", 1);
    const RealmPlace rival = nearest([&](Call& call, const RealmPlace& place) {
        return place.isCity() && People::isMadeUp(place.lord) && !isOwnSide(call, sender, place);
    });
    const std::string there = rival.cell.key();
    declareWarOn(rival.lord);
    Call before = look();
    // The stores are read before the first attack. In the loop below the request inside `refuses`
    // is the attack itself: one goes out every quarter of an hour until the ruined city has peace
    // and the next is refused. The quarter has to cover the way there and back, since heroes still
    // on the road would be refused as well and end the loop too early.
    const int64_t stores = openStoresOf(before, rival.lord)["iron"], iron = held("iron");
    while (!refuses(Req::SlgAttack, {{"target", there}, {"deck", best}})) now += Calendar::hour / 4;
    EXPECT_NEAR(double(held("iron") - iron), double(stores), 100) << "as much as the last could carry";
    const Json city = map(Json::array({there}))[there];
    EXPECT_EQ(city["wall_ruined"], 1);
    EXPECT_GT(city["war_avoid_end"].toInt(), now);
}

TEST_F(ServerRealm, AWarFollowsACityThatMoves) {
    const std::string ann = settle("Ann", 1), bob = settle("Bob", 2), before = home();
    now += Calendar::day;
    sender = ann;
    ask(Req::SlgDeclareWar, {{"target_uid", bob}});
    sender = bob;
    ask(Req::SlgMigrate);
    const std::string there = home();
    ASSERT_NE(there, before);
    sender = ann;
    // The war is listed by Bob's uid and not by a cell, so the place inside it must be that of the
    // new city.
    EXPECT_EQ(city()["war_declare_time"][bob]["pos"].toText(), there);
}

TEST_F(ServerRealm, WhoRalliesAgainstACityHasNoPeaceMeanwhile) {
    const std::string ann = settle("Ann", 1), bob = settle("Bob", 2), bobsCity = home();
    now += Calendar::day;
    sender = ann;
    ask(Req::SlgDeclareWar, {{"target_uid", bob}});
    now += mapSettings(look()).war_prepare_period;
    ask(Req::slg_start_attack_muster, {{"target", bobsCity}, {"deck", best}});
    // The rally has been called but hasn't marched, and that is enough to forbid peace.
    EXPECT_TRUE(refuses(Req::SlgWarAvoid));
}

TEST_F(ServerRealm, WhoMarchesOnACityThatHasMadePeaceIsToldSo) {
    const auto [ann, cid, bob, named] = callRallyOnBob();
    sender = cid;
    ask(Req::slg_join_attack_muster, named.with("deck", best));
    sender = ann;
    ask(Req::slg_send_attack_muster, named);

    sender = bob;
    ask(Req::SlgWarAvoid);
    // Bob's peace begins while they are on the road, so they arrive at a city they may not fight,
    // and Cid is told as well as Ann, who leads.
    now += 2 * Calendar::hour;
    for (const std::string& marcher : {ann, cid}) {
        sender = marcher;
        EXPECT_THAT(letter("A peace shield"), HasSubstr("the city of Bob"));
    }
}

TEST_F(ServerRealm, ARallySlaysAMonsterAndItsSpoilsComeByMail) {
    settle("Ann", 4);
    const RealmPlace lair = nearest([](Call&, const RealmPlace& place) { return place.isMonster() && place.lv == 4; });
    const Json hunt{{"target", lair.cell.key()}, {"deck", best}};
    EXPECT_TRUE(refuses(Req::SlgAttack, hunt)) << "nobody attacks a monster alone";
    const Json cells = ask(Req::slg_start_attack_muster, hunt)["map_info"];
    EXPECT_TRUE(cells[lair.cell.key()]["attacked_by_muster"][sender].exists());
    const Json rally = cells[home()]["muster_troop"][lair.cell.key()];
    EXPECT_EQ(rally["userinfo"].size(), 1u);
    EXPECT_TRUE(refuses(Req::SlgAttack, {{"target", freeOre(4).cell.key()}, {"deck", best}}));
    ask(Req::slg_send_attack_muster, {{"muster_id", rally["troop_id"]}, {"target", home()}});
    // The range limits the time of a march to a monster, so twice that covers the way there and
    // back.
    now += 2 * mapSettings(look()).mon_attack_range;
    EXPECT_THAT(letters(), Contains("The hunt is won"));
    EXPECT_EQ(city()["mon_p_drop_cnt"], 1);
    EXPECT_TRUE(city()["muster_troop"].empty());
    EXPECT_EQ(map(Json::array({lair.cell.key()}))[lair.cell.key()]["building_type"], "");
    for (const auto& [cid, hero] : city()["card_info"].members())
        EXPECT_GT(hero["hp"].toInt(), 0) << "the winners live";
}

TEST_F(ServerRealm, GuildMatesJoinARallyLeaveItAndReinforceACity) {
    const std::string ann = settle("Ann", 1), annsCity = home();
    ask(Req::KREQLOGIN);  // and leads a guild
    const std::string bob = settle("Bob", 1);
    const Json help{{"target", annsCity}, {"deck", best}};
    EXPECT_TRUE(refuses(Req::slg_join_defend_muster, help)) << "he is in no guild";
    joinGuildOf(ann);

    sender = ann;
    const RealmPlace lair = nearest([](Call&, const RealmPlace& place) { return place.isMonster() && place.lv == 8; });
    const Json rallies = ask(Req::slg_start_attack_muster, {{"target", lair.cell.key()}, {"deck", best}})["map_info"];
    const Json named{{"muster_id", rallies[annsCity]["muster_troop"][lair.cell.key()]["troop_id"]},
                     {"target", annsCity}};
    const auto joined = [&] { return map()[annsCity]["muster_troop"][lair.cell.key()]["userinfo"][bob].exists(); };

    sender = bob;
    EXPECT_FALSE(joined());
    ask(Req::slg_join_attack_muster, named.with("deck", best));
    EXPECT_TRUE(joined());
    // `best` waits in the rally, so the same heroes can't be lent to Ann's city. After leaving and
    // joining again Bob marches with them, and for the reinforcement after the hunt he uses
    // `second`.
    EXPECT_TRUE(refuses(Req::slg_join_defend_muster, help)) << "with heroes of the rally";
    EXPECT_TRUE(refuses(Req::slg_send_attack_muster, named)) << "he doesn't lead it";
    ask(Req::slg_withdraw_attack_muster, named);
    EXPECT_FALSE(joined());
    ask(Req::slg_join_attack_muster, named.with("deck", best));
    sender = ann;
    ask(Req::slg_send_attack_muster, named);
    now += 2 * mapSettings(look()).mon_attack_range;
    EXPECT_THAT(letters(), Contains("The hunt is won"));
    sender = bob;
    EXPECT_THAT(letters(), Contains("The hunt is won"));

    const auto sentOut = [&] { return amountIn(saved().deeds.today, "map_march"); };
    const int64_t before = sentOut();
    EXPECT_GT(before, 0) << "a rally is a march";
    const Json sent = ask(Req::slg_join_defend_muster, {{"target", annsCity}, {"deck", second}})["map_info"][home()];
    EXPECT_EQ(sentOut(), before + 1);
    const Json troop = sent["my_reinforce_troop"].members().front().value;
    const Json muster{{"muster_id", troop["troop_id"]}};
    EXPECT_TRUE(refuses(Req::slg_withdraw_defende_muster, muster)) << "it isn't there yet";
    // Moves to the very moment of arrival: from then on Bob's troop counts among Ann's helpers and
    // may be called back, which was refused while it marched.
    now = troop["end_stamp"].toInt();
    EXPECT_EQ(map()[annsCity]["other_reinforce_troop"].members().front().value["uid"], bob);
    Call present = look();
    EXPECT_GT(garrisonOf(present, ann).helpers, 0);
    ask(Req::slg_withdraw_defende_muster, muster);
    now += Calendar::hour;
    EXPECT_TRUE(city()["my_reinforce_troop"].empty());
    EXPECT_TRUE(map()[annsCity]["other_reinforce_troop"].empty());

    ask(Req::slg_join_defend_muster, {{"target", annsCity}, {"deck", second}});
    now += Calendar::hour;
    EXPECT_FALSE(city()["my_reinforce_troop"].empty());
    sender = ann;
    // Ann moves her city away from under Bob's troop, which then goes home without a request of
    // his.
    ask(Req::SlgMigrate);
    now += Calendar::hour;
    sender = bob;
    EXPECT_TRUE(city()["my_reinforce_troop"].empty()) << "there is nothing to defend any more";
}

TEST_F(ServerRealm, WhoJoinsARallyAgainstACityGivesUpHisPeaceWhenItMarchesAndPlundersToo) {
    const auto [ann, cid, bob, named] = callRallyOnBob();
    sender = bob;
    defendWith("22_card");
    sender = cid;
    ask(Req::SlgWarAvoid);
    ask(Req::slg_join_attack_muster, named.with("deck", best));
    ask(Req::slg_withdraw_attack_muster, named);
    // Joining, leaving and joining again must leave Cid's peace alone; it ends when Ann sends the
    // rally, without any request of his own. Then he is an attacker like her, and the plunder
    // counts for both.
    ask(Req::slg_join_attack_muster, named.with("deck", best));
    EXPECT_GT(city()["war_avoid_end"].toInt(), now);

    sender = ann;
    ask(Req::slg_send_attack_muster, named);
    sender = cid;
    EXPECT_LE(city()["war_avoid_end"].toInt(), now);
    now += 2 * Calendar::hour;
    for (const std::string& plunderer : {ann, cid}) {
        sender = plunderer;
        EXPECT_THAT(letters(), Contains("Victory!"));
        EXPECT_EQ(amountIn(saved().deeds.total, "map_plunder"), 1);
    }
}

TEST_F(ServerRealm, WhoHasLeftHisGuildStillSeesItsRallyAndLeavesIt) {
    const std::string ann = settle("Ann", 1), annsCity = home();
    ask(Req::KREQLOGIN);
    settle("Bob", 1);
    const std::string bob = sender;
    joinGuildOf(ann);
    sender = ann;
    const std::string lair =
        nearest([](Call&, const RealmPlace& place) { return place.isMonster() && place.lv == 4; }).cell.key();
    const Json rallies = ask(Req::slg_start_attack_muster, {{"target", lair}, {"deck", best}})["map_info"];
    const Json named{{"muster_id", rallies[annsCity]["muster_troop"][lair]["troop_id"]}, {"target", annsCity}};
    sender = bob;
    ask(Req::slg_join_attack_muster, named.with("deck", best));
    leaveGuild();
    EXPECT_TRUE(map()[annsCity]["muster_troop"][lair]["userinfo"][bob].exists());
    ask(Req::slg_withdraw_attack_muster, named);
    // Ann's rally still stands, but once out of it Bob, no longer of her guild, doesn't see it.
    // None of his heroes are away any more, so the move of his city at the end can go through.
    EXPECT_TRUE(map()[annsCity]["muster_troop"].empty());
    EXPECT_TRUE(refuses(Req::slg_join_attack_muster, named.with("deck", best))) << "he is a stranger now";
    ask(Req::SlgMigrate);
}

TEST_F(ServerRealm, AMarchOnAFreeOreTakesNothingOnceSomebodyWasQuicker) {
    const std::string ann = settle("Ann", 1);
    const Json there{{"target", freeOre(5).cell.key()}, {"deck", best}};
    settle("Bob", 1);
    ask(Req::SlgAttack, there.with("free_ore", true).with("deck", second));
    now += Calendar::hour / 2;

    sender = ann;
    // `free_ore` says she wants it only while it is free: the refusal costs her neither an attack
    // nor her peace. The same request without it is an attack on Bob and costs both.
    EXPECT_TRUE(refuses(Req::SlgAttack, there.with("free_ore", true)));
    EXPECT_EQ(city()["attack_cnt"], 0);
    EXPECT_GT(city()["war_avoid_end"].toInt(), now);
    ask(Req::SlgAttack, there);
    EXPECT_EQ(city()["attack_cnt"], 1);
    EXPECT_LE(city()["war_avoid_end"].toInt(), now);
    EXPECT_TRUE(refuses(Req::SlgWarAvoid)) << "while he marches on somebody";
    now += Calendar::hour / 2;
    EXPECT_EQ(map(Json::array({there["target"]}))[there["target"].toText()]["occupied_by"], ann);
    ask(Req::SlgWarAvoid);
}

TEST_F(ServerRealm, ALordWithoutAGuildDoesntFightHimselfForAnOre) {
    settle("Ann", 1);
    const std::string ore = freeOre(5).cell.key();
    ask(Req::SlgAttack, {{"target", ore}, {"deck", best}});
    EXPECT_TRUE(refuses(Req::SlgAttack, {{"target", ore}, {"deck", second}})) << "the first is on its way there";
    Call call = look();  // a save may have both
    // The request refuses a second march on the same ore, so the troop is put into the realm
    // directly. It arrives at an ore its own lord holds and must end there without a fight, which
    // shows in heroes that are all whole.
    sendTroop(call, {.lord = sender, .target = ore, .team = {{"14_card", {powerOf("14_card"), MapRules::wholeHero}}}});
    world.accounts.keep(call.area());
    now += Calendar::hour;
    EXPECT_THAT(letters(), Contains("The site is in good hands"));
    EXPECT_EQ(map(Json::array({ore}))[ore]["occupied_by"], sender);
    for (const auto& [cid, hero] : city()["card_info"].members()) EXPECT_EQ(hero["hp"], MapRules::wholeHero) << cid;
}

TEST_F(ServerRealm, WhoHelpsInAMatesCityHearsHowItWent) {
    const std::string ann = settle("Ann", 1), annsCity = home();
    ask(Req::KREQLOGIN);
    settle("Bob", 1);
    joinGuildOf(ann);
    now += Calendar::day;
    ask(Req::slg_join_defend_muster, {{"target", annsCity}, {"deck", best}});
    now += Calendar::hour;
    const RealmPlace rival = nearest([&](Call& call, const RealmPlace& place) {
        return place.isCity() && People::isMadeUp(place.lord) && !isOwnSide(call, ann, place);
    });
    Call call = look();
    // Ann's own decks are emptied, so the defence rests on Bob's troop. The attacker's strength of
    // 1000 is set here, so the letter to Bob can be checked to the number.
    realmOf(call).cities[ann].decks.clear();
    sendTroop(call, {.lord = rival.lord, .target = annsCity, .team = {{"1_card", {1000, MapRules::wholeHero}}}});
    world.accounts.keep(call.area());
    now += Calendar::hour;
    EXPECT_THAT(letter("Our help has held a city"), HasSubstr("Theirs: a strength of 1000, of which they lost 100%"));
}

TEST_F(ServerRealm, OnlyTheWoundedAtHomeLightTheHealTip) {
    settle("Ann", 1);
    Call call = look();
    realmOf(call).cities[sender].decks["1"] = {"1_card"};
    realmOf(call).cities[sender].wounds["1_card"] = {9000, now};
    world.accounts.keep(call.area());
    const auto isLit = [&] { return ask(Req::SlgSlgInfo)["property"]["red_point"]["slg_restore_hp"].toBool(); };
    EXPECT_TRUE(isLit());
    // `best` takes 1_card away with its wound, and the tip must go out although the hero isn't
    // healed.
    ask(Req::SlgAttack, {{"target", freeOre(4).cell.key()}, {"deck", best}});
    EXPECT_FALSE(isLit());
}

TEST_F(ServerRealm, ADeckOfMoreThanFiveIsRefusedUnread) {
    settle("Ann", 1);
    const Json endless = toJson(std::vector<std::string>(6, "1_card"));
    EXPECT_TRUE(refuses(Req::SlgAttack, {{"target", freeOre(4).cell.key()}, {"deck", endless}}));
}

TEST_F(ServerRealm, HerbsHealAsFarAsTheyGo) {
    settle("Ann", 1);
    Call call = look();
    realmOf(call).cities[sender].wounds["1_card"] = {0, now};
    world.accounts.keep(call.area());
    const int64_t need = int64_t(std::ceil(MapRules::herbsOf(double(powerOf("1_card")), 0)));
    ASSERT_GT(need, 2);
    // Suppose `need` is 10. With 5 herbs the hero, who starts from 0, gets about half his health
    // and none are left, so a second try is refused. With 10 more, just the missing half is paid
    // for, and some remain.
    setHerbs(need / 2);
    ask(Req::RestoreDeckHp, {{"deck", best}});
    EXPECT_EQ(held("herb"), 0);
    EXPECT_NEAR(double(city()["card_info"]["1_card"]["hp"].toInt()), 5000, 1500);
    EXPECT_TRUE(refuses(Req::RestoreDeckHp, {{"deck", best}}));
    setHerbs(need);
    ask(Req::RestoreDeckHp, {{"deck", best}});
    EXPECT_GT(held("herb"), 0);
    EXPECT_EQ(city()["card_info"]["1_card"]["hp"], MapRules::wholeHero);
}

namespace {

// Ten days of a player who set out at their beginning, and what has become of him and the realm.
class TenDays : public ServerRealm {
public:
    using ServerRealm::saves;
    using ServerRealm::world;

    // An empty body makes the class concrete, so the test below can hold two of these at once as
    // plain objects. Googletest doesn't run SetUp or TearDown for them.
    void TestBody() override {}

    void begin() {
        settle("Ann", 1);
        ask(Req::KREQLOGIN);
        ask(Req::SlgAttack, {{"target", freeOre(8).cell.key()}, {"deck", best}});
        const RealmPlace lair =
            nearest([](Call&, const RealmPlace& place) { return place.isMonster() && place.lv == 9; });
        ask(Req::slg_start_attack_muster, {{"target", lair.cell.key()}, {"deck", second}});
    }
    Json live(int64_t step) { return live(world, step); }
    Json live(World& in, int64_t step) {
        // `now` stays where it is; the requests carry `moment` instead. That lets `once` live the
        // ten days twice, in its own world and in the copied one, from the same start. A step of
        // ten minutes makes 1440 requests, one of ten days a single one, and both finish exactly
        // at `end` because the step divides the ten days.
        const int64_t end = now + 10 * Calendar::day;
        const Json identity{{"open_id", saved().openId}, {"area_id", "1"}, {"uid", sender}};
        for (int64_t moment = now + step; moment <= end; moment += step) {
            const Incoming question{Req::MainNoticeWorld, "main.notice_world", "", identity, ++retry, true};
            EXPECT_EQ(answerRequest(in, allRoutes(), question, moment)["rc"], 0);
        }
        const Account& player = in.accounts.byUid().at(sender);
        std::vector<std::string> letters;
        // The time goes into the text, so an event that is settled for the wrong moment spoils the
        // comparison even if its outcome is right.
        for (const Letter& letter : player.state<Mailbox>().letters)
            letters.push_back(Calendar::write("%d. %H:%M ", letter.sent) + letter.text);
        const Area area = in.accounts.area("1");
        return {{"realm", toJson(area.state<Realm>())}, {"stuff", toJson(player.stuff)}, {"letters", toJson(letters)}};
    }
};

}  // namespace

TEST(RealmsTime, EndsAlikeHoweverOftenSomebodyLooksAndAfterAKill) {
    TenDays often, once;
    often.begin();
    once.begin();
    // What a killed server leaves behind.
    TempFolder left;
    // Must happen before `once.live`, which goes on in that world and would carry its saves beyond
    // the start.
    std::filesystem::copy(once.saves.path(), left.path(),
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    World killed{Content(programFolder() / "res"), Accounts(left.path()), Random(1), ""};
    // The content is loaded afresh and knows nothing of the fixture's 240 people, which have to be
    // the same for both worlds to end alike.
    killed.content.replaceOwn("people", once.world.content.own("people"));

    const Json end = once.live(10 * Calendar::day);
    EXPECT_GT(end["letters"].size(), 3u);
    EXPECT_EQ(often.live(10 * Calendar::minute), end);
    EXPECT_EQ(once.live(killed, 10 * Calendar::day), end);
}

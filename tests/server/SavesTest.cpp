// What a save holds that the server can't use: it costs nobody else anything.

#include <gmock/gmock.h>

#include <regex>

#include "server/GameServer.h"
#include "server/ServerLogic.h"
#include "server/Stranger.h"
#include "server/families/heroes/Army.h"
#include "server/records/Database.h"
#include "server/services/ChatRoom.h"
#include "stage/TempFolder.h"

using namespace testing;

namespace {

// The servers and accounts of one test share the accounts.db in this folder, so what the first of
// them keeps there can be changed before the next one reads it.
class Saves : public Test {
protected:
    // As if every second god, hero, item and so on, all events and all packets had been called otherwise.
    void outgrow(const std::string& owner) {
        // Each pair is a pattern and what takes its place, run in turn over the raw JSON, so keys
        // and values change alike. "21_card" becomes "9921_card" and "gold_1" becomes
        // "old_gold_1", while "20_card" stays, its number being even.
        constexpr std::pair<const char*, const char*> names[] = {
            {R"re("(\d*[13579]_(?!relation)[a-z]\w*)")re", R"("99$1")"},  // a set's texts must stay in their order
            {R"re("(\w+)":\{"start")re", R"("old_$1":{"start")"},
            {R"re("((gold|stone)_\d)")re", R"("old_$1")"}};
        Database database(folder / "accounts.db");
        std::vector<Database::Row> rows;
        database.eachRow([&](const Database::Row& row) {
            if (row.owner != owner) return;
            rows.push_back(row);
            for (const auto& [known, gone] : names)
                rows.back().text = std::regex_replace(rows.back().text, std::regex(known), gone);
        });
        // Written after the walk, so that the table doesn't change while eachRow still reads it.
        database.write(rows);
    }

    TempFolder folder;
    // The server's clock option reads this member at each call, so adding to it moves a running
    // server's time as well.
    int64_t now = Calendar::startOf(20'000) + 20 * Calendar::hour;
};

// A connection without a network: what is sent to it is dropped, and it remembers only whether it
// was closed.
struct Peer final : HttpServer::Socket {
    explicit Peer(std::string target) : asked{"GET", std::move(target), ""} {}
    const HttpServer::Request& request() const override { return asked; }
    void send(std::string) override {}
    void close() override { isClosed = true; }

    const HttpServer::Request asked;
    bool isClosed = false;
};

}  // namespace

TEST_F(Saves, ThatNameWhatTheTablesNoLongerHaveStopNobody) {
    const GameServer::Options options{.saves = folder.path(), .now = [this] { return double(now); }, .seed = 1};
    // Declared outside the first world, as the uid is still needed once that server is gone.
    Json veteran;
    GameServer(options).withWorld([&](World& world) {
        world.content.replaceOwn("people", world.content.own("people").with("count", 100));
        Stranger stranger(world, now);
        stranger.send({Req::GuildEnterGuild, "look at the dragon pulse", {}}, now);
        veteran = stranger.identity();
    });
    // The first server was a temporary and ended with its statement, so the rows change between
    // two runs, not under a running one.
    outgrow("account/" + veteran["uid"].toText());
    outgrow("area/11");

    GameServer(options).withWorld([&](World& world) {
        const Json tower = world.content.own("tower"), dragon = world.content.own("dragon");
        // The tower keeps its first floor, and the dragon one kind and one wave, so that saved
        // progress can point past the end of the tables.
        world.content.replaceOwn("tower", tower.with("floors", Json::array({tower["floors"][0]})));
        world.content.replaceOwn("dragon", dragon.with({{"kinds", {{"1", dragon["kinds"]["1"]}}},
                                                        {"waves", Json::array({Json{{"1", 5}}})}}));
        // Counted up before each request, so no two of them carry the same number.
        int64_t retry = 1'000'000;
        const auto ask = [&](const Account& player, Request request, const Json& fields = {}) {
            const Json identity{{"open_id", player.openId}, {"area_id", player.areaId}, {"uid", player.uid}};
            const std::string method(Requests::methodOf(request));
            const Incoming in{request, method, "", identity.with(fields), ++retry, true};
            EXPECT_EQ(answerRequest(world, allRoutes(), in, now)["rc"], 0) << player.uid << ' ' << method << fields;
        };
        // Guards the loops below: an account that wasn't loaded would be asked nothing there, and
        // so could fail nothing.
        EXPECT_EQ(world.accounts.byUid().size(), 2u);
        // The steps add up: 20:00, 22:00, 01:00 on the next day, and 01:00 a week after that.
        for (const int hours : {0, 2, 3, 7 * 24}) {  // it is eight in the evening
            now += hours * Calendar::hour;
            // Walks a copy, as the requests may change the accounts during the loop.
            for (const auto& [uid, player] : std::map(world.accounts.byUid())) {
                ask(player, Req::KREQLOGIN);
                ask(player, Req::GuildMyRedEnvelope);
                ask(player, Req::GuildEnterGuild);
                for (const auto& board : allRoutes().boards)
                    ask(player, Req::MainSingleTop, {{"top_type", board.type}});
            }
        }
    });
}

// Each row has an owner of its own, so that a failure names the one at fault.
TEST_F(Saves, OfEarlierVersionsAreReadWhole) {
    const Json earlier = *readJsonFile(programFolder() / "../../tests/server/EarlierSaves.json");
    std::vector<Database::Row> rows;
    for (const auto& [kind, id] : {std::pair{"account", "uid"}, {"area", "id"}})
        for (const auto& [name, row] : earlier.need(kind).members()) {
            const std::string owner = std::string(kind) + '/' + name;
            // The row under the empty name is the owner's main row. Another gets a bare main row
            // with just its id, and is itself stored under its name by the next line.
            rows.push_back({owner, "", (name.empty() ? row : Json()).with(id, name).dump()});
            if (!name.empty()) rows.push_back({owner, name, row.dump()});
        }
    // This database is closed at the end of the statement, before Accounts opens the folder.
    Database(folder / "accounts.db").write(rows);

    const Accounts accounts(folder.path());
    for (const auto& [name, row] : earlier["account"].members()) EXPECT_TRUE(accounts.byUid().contains(name)) << name;
    for (const auto& [name, row] : earlier["area"].members()) {
        Area area;
        area.id = name;
        EXPECT_TRUE(accounts.canRead(area)) << name;
    }
}

using OlderPlayer = ServerLogic;

TEST_F(OlderPlayer, HasTheTreasureOfARebornHeroBackAtLogin) {
    enrol("Ann", account().given("41_card").with([](Account& saved) {
        saved.state<Army>().treasures["bell"] = {.kind = "1_treasure", .used_by = "41_card"};
    }));
    ask(Req::KREQLOGIN);
    // at() throws if login dropped the treasure instead of freeing it, so that fails the test too.
    EXPECT_EQ(saved().state<Army>().treasures.at("bell").used_by, "");
}

// Its game is still open, and connects again.
TEST_F(Saves, ThatCantBeReadKeepTheirPlayersFromTheChatAlone) {
    const Content content(programFolder() / "res");
    std::string uid;
    {
        // The block ends these accounts before the file is written to from outside and read anew.
        Accounts accounts(folder.path());
        const Account player = accounts.draft("Ann", "1", content, now);
        accounts.keep(player);
        uid = player.uid;
    }
    // Spoils the main row of Ann's area, not her account: "?" is no JSON.
    Database(folder / "accounts.db").write({{"area/1", "", "?"}});
    const World world{content, Accounts(folder.path()), Random(1), ""};
    ChatRoom room(world, {});
    const auto peer = std::make_shared<Peer>("/Ann/chat/?uid=" + uid);
    EXPECT_NO_THROW(room.opened(peer));
    // Without this, a room that simply let the player in would pass as well.
    EXPECT_TRUE(peer->isClosed);
    EXPECT_NO_THROW(room.tellNews()) << "the others are told on";
}

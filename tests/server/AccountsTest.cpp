/*
 * Tests how accounts and areas are kept in a database file: what becomes a row, what survives a
 * killed process, what happens to text that can't be read, and how older files are taken over. The
 * fixture holds the accounts in an optional so that a test can close them, touch the file directly
 * and open them again. That order is needed, because the file admits one program at a time.
 */
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "server/Accounts.h"
#include "server/Content.h"
#include "server/Refusal.h"
#include "stage/TempFolder.h"

namespace {

struct City {
    std::string lord;
    int64_t walls = 0;
    RECORD(lord, walls)
};

// A state with a field of its own and a map of entries. Each city is stored in a row named
// realmOfTests/cities/ plus its id, apart from the row of the state itself.
struct Realm {
    SAVED_AS("realmOfTests")
    int64_t age = 0;
    Rows<City> cities;
    RECORD(age, cities)
};

class AccountsTest : public testing::Test {
protected:
    AccountsTest() { open(); }

    void open() {
        accounts.reset();
        accounts.emplace(folder.path());
    }

    // What a program that is no server writes, while none runs.
    void writeRow(const Database::Row& row) {
        // Leaves the accounts closed; a test has to call open before it uses them again.
        accounts.reset();
        Database(folder / "accounts.db").write({row});
    }

    std::string newPlayer(std::string_view openId) {
        Account made = accounts->draft(openId, "1", content, 0);
        made.state<Realm>().age = 7;
        accounts->keep(made);
        return made.uid;
    }

    // Declared before accounts, so that the accounts are closed before the folder's own end.
    TempFolder folder;
    const Content content{programFolder() / "res"};
    std::optional<Accounts> accounts;
};

// Keeps two players and an area in step for as long as it lives, and tells of each step once it is confirmed.
[[noreturn]] void countUntilKilled(const Path& folder, int report) {
    Accounts accounts(folder);
    Account first = accounts.byUid().at("1"), second = accounts.byUid().at("2");
    Area area = accounts.area("1");
    for (int64_t n = first.exp + 1;; ++n) {
        // One number goes to three places in a single keep: the first player's exp, the second's
        // age and a new city. After a kill they must agree, and the count of cities must equal the
        // number too.
        first.exp = second.state<Realm>().age = area.state<Realm>().cities[std::to_string(n)].walls = n;
        accounts.keep({&first, &second}, {&area});
        // A write of eight bytes to a pipe isn't split, so the reader gets whole numbers.
        if (write(report, &n, sizeof n) != sizeof n) _exit(1);
    }
}

}  // namespace

TEST(Rows, AreAMapWhoseCopiesDifferInWhatWasChanged) {
    std::mt19937 random(1);
    Rows<int64_t> rows;
    std::map<std::string, int64_t> expected;
    std::vector<std::pair<Rows<int64_t>, std::map<std::string, int64_t>>> copies;
    for (int64_t i = 0; i < 1000; ++i) {
        const std::string id = std::to_string(random() % 100);
        if (random() % 3)
            rows[id] = expected[id] = i;
        else
            EXPECT_EQ(rows.erase(id), expected.erase(id) > 0);
        if (i % 200 == 0) copies.push_back({rows, expected});
    }
    for (const auto& [now, itsEntries] : copies) {
        EXPECT_THAT(now, testing::ElementsAreArray(itsEntries));
        EXPECT_EQ(now.size(), itsEntries.size());
        // Compares each copy with each, in both directions and also with itself. Playing the
        // reported differences onto the entries of before has to yield those of now: value is null
        // for an entry that went, old for one that is new.
        for (auto [before, changed] : copies) {
            now.eachDifference(before, [&](const std::string& id, const int64_t* value, const int64_t* old) {
                EXPECT_EQ(old != nullptr, changed.contains(id));
                if (value)
                    changed[id] = *value;
                else
                    changed.erase(id);
            });
            EXPECT_EQ(changed, itsEntries);
        }
    }
    // The loop erases the entry it stands on and still has to reach the rest.
    for (const auto& [id, value] : rows) rows.erase(id);
    EXPECT_TRUE(rows.empty());
}

TEST_F(AccountsTest, CopiesKeepTheirStatesApart) {
    Account one;
    one.state<Realm>().cities["1"].walls = 1;
    Account other = one;
    EXPECT_TRUE(other.hasStatesLike(one));
    other.state<Realm>().cities["1"].walls = 2;
    EXPECT_FALSE(other.hasStatesLike(one));
    EXPECT_EQ(std::as_const(one).state<Realm>().cities.find("1")->walls, 1);
}

TEST_F(AccountsTest, EntriesComeAndGoAsRowsOfTheirOwn) {
    Area area = accounts->area("1");
    for (int i = 0; i < 5; ++i) area.state<Realm>().cities[std::to_string(i)] = {"Lu Bu", i};
    accounts->keep(area);
    area.state<Realm>().cities.erase("2");
    area.state<Realm>().cities["3"].lord = "Liu Bei";
    accounts->keep(area);
    accounts.reset();

    std::vector<std::string> names;
    Database(folder / "accounts.db").eachRow([&](const Database::Row& row) { names.push_back(row.name); });
    // The row without a name is the area itself. Age is still 0, and no row realmOfTests is
    // expected.
    EXPECT_THAT(names, testing::ElementsAre("", "realmOfTests/cities/0", "realmOfTests/cities/1",
                                            "realmOfTests/cities/3", "realmOfTests/cities/4"));
    open();
    EXPECT_EQ(Accounts::saved(accounts->area("1")), Accounts::saved(area));
}

TEST_F(AccountsTest, AKillLosesNothingThatWasConfirmedAndASecondProgramIsRefused) {
    for (const char* uid : {"1", "2"}) {
        Account player;
        player.uid = uid;
        accounts->keep(player);
    }
    for (int round = 0; round < 3; ++round) {
        // The parent must let go of the file, or the child couldn't open it.
        accounts.reset();
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = fork();
        if (child == 0) countUntilKilled(folder.path(), ends[1]);
        // With the parent's own writing end open, the last read loop would never see the end of
        // the pipe.
        close(ends[1]);
        int64_t confirmed = 0;
        // Twenty reports prove that the child holds the file by the time a second program tries.
        for (int i = 0; i < 20; ++i) ASSERT_EQ(read(ends[0], &confirmed, sizeof confirmed), sizeof confirmed);
        try {
            const Accounts second(folder.path());
            ADD_FAILURE() << "two programs have one file";
        } catch (const std::exception& refusal) {
            EXPECT_THAT(refusal.what(), testing::HasSubstr("Another program"));
        }
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(ends[0], &confirmed, sizeof confirmed) > 0) {
        }
        close(ends[0]);

        open();
        const int64_t reached = accounts->byUid().at("1").exp;
        // The kill may fall between a keep and its report: 57 can be kept while 56 was the last
        // number told.
        EXPECT_GE(reached, confirmed);
        EXPECT_EQ(accounts->byUid().at("2").state<Realm>().age, reached);
        EXPECT_EQ(std::as_const(*accounts).area("1").state<Realm>().cities.size(), size_t(reached));
    }
}

TEST_F(AccountsTest, LeavesAloneWhatItCannotReadWhole) {
    const std::string uid = newPlayer("Lord");
    const Json own = toJson(accounts->byUid().at(uid));
    // In turn: JSON cut short, an unknown member, a value of the wrong type, an unknown state, and
    // a wrong type in the account's own row.
    const std::pair<std::string, std::string> damages[] = {
        {"realmOfTests", R"({"age": 1)"},
        {"realmOfTests", R"({"age": 7, "elephants": 3})"},
        {"realmOfTests/cities/1", R"({"walls": "high"})"},
        {"elephants", "{}"},
        {"", own.with("purse", "spilt").dump()},
    };
    for (const auto& [name, text] : damages) {
        const std::string owner = "account/" + uid;
        // Lays down a good state first, so that the one damaged row is all that is wrong in this
        // round.
        writeRow({owner, "realmOfTests", R"({"age": 7})"});
        writeRow({owner, name, text});
        open();
        try {
            accounts->find("Lord", "1");
            ADD_FAILURE() << name << text;
        } catch (const Refusal& refusal) {
            EXPECT_THAT(refusal.message, testing::HasSubstr(owner)) << "no new character takes its place";
        }
        EXPECT_EQ(accounts->find("Lord", "2"), nullptr);
        EXPECT_NE(accounts->draft("Duke", "1", content, 0).uid, uid);
        accounts.reset();
        Database(folder / "accounts.db").eachRow([&](const Database::Row& row) {
            if (row.name == name) EXPECT_EQ(row.text, text);
        });
        // Empties the row again, or this damage would spoil the next round.
        writeRow({owner, name, ""});
    }
    writeRow({"account/" + uid, "", own.with("titles", Json()).dump()});
    open();
    EXPECT_NE(accounts->find("Lord", "1"), nullptr) << "one from before a member was added still reads";

    writeRow({"area/1", "", "?"});
    open();
    EXPECT_THROW(accounts->area("1"), std::runtime_error);
}

TEST_F(AccountsTest, SaysWhyTheyCannotBeWritten) {
    folder.write("file", "");
    try {
        const Accounts below(folder / "file/accounts");
        ADD_FAILURE();
    } catch (const std::exception& error) {
        EXPECT_THAT(error.what(), testing::StartsWith("The saved accounts can't be written: "));
    }
}

TEST_F(AccountsTest, TakesOverTheFilesOfOldAndKeepsThemAside) {
    const std::string uid = newPlayer("Lord");
    const Json receipt{{"retrytime", 5}, {"method", "main.pay"}, {"data", R"({"msg": "paid"})"}};
    const Json old = Accounts::saved(accounts->byUid().at(uid)).with("receipts", Json::array({receipt}));
    const Json realm =
        Json::parse(R"({"id": "3", "realmOfTests": {"age": 9, "cities": {"1": {"lord": "Cao Cao", "walls": 2}}}})");
    accounts.reset();
    std::filesystem::remove(folder / "accounts.db");
    folder.write(uid + ".json", old.dump());
    folder.write("1000002.json", "{");
    folder.write("areas/3.json", R"({"id": "3"})");
    // The journal holds a fuller version of the area than its file does, and the journal has to
    // win.
    folder.write("journal", Json{{"areas/3.json", realm}}.dump());

    // The first start takes the files over, the second finds the database already there, and both
    // must give the same.
    for (int start = 0; start < 2; ++start) {
        open();
        const Account& lord = accounts->byUid().at(uid);
        EXPECT_EQ(toJson(lord.property), old["property"]);
        EXPECT_EQ(lord.state<Realm>().age, 7);
        EXPECT_EQ(lord.receipts.begin()->second.data["msg"], Json("paid"));
        EXPECT_EQ(Accounts::saved(accounts->area("3")), realm.with("caughtUpTo", 0));
        // The number of the unreadable 1000002.json counts as taken.
        EXPECT_EQ(accounts->draft("Duke", "1", content, 0).uid, "1000003");
    }
    EXPECT_EQ(*readJsonFile(folder / "before-the-database" / (uid + ".json")), old);
    EXPECT_FALSE(exists(folder / (uid + ".json")));
    // A file that couldn't be read stays where it was instead of moving aside.
    EXPECT_EQ(readFile(folder / "1000002.json"), "{");
}

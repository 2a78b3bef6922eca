/*
 * Checks how the game settles, at login, which configuration tables it already has and which it
 * must download. The server's list gives a digest for each table, and a copy shipped with the game
 * or cached on disk is registered only if it matches. Shipped and cached files are enciphered, so
 * the tests write them with the same key. Each login starts a new session, which shows what was
 * really kept on disk.
 */
#include <gmock/gmock.h>

#include "app/Data/Dict/CfgListData.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/LoadFile.h"
#include "app/TestStage.h"
#include "engine/base/Digest.h"
#include "engine/base/Xxtea.h"
#include "server/services/ServedTables.h"

using namespace testing;

namespace {

// The blanks would be lost if a table were cached as anything but the text that was served.
const std::string listed = R"({ "version": 2 })", stale = R"({ "version": 1 })";

// Holds the stage and the steps of a login. The order in logIn matters: the new session comes
// first, then the data load, and setBaseData has to compare the list before the tables still
// needed can be asked for.
struct CheckList : Test {
    TestStage stage;

    static std::string enciphered(std::string_view text) { return xxteaEncipher(text, DEFAULT_MD5KEY); }
    static Path cacheFolder() { return the<Files>().writable() / "dunMar/ipa_config"; }
    static void put(const Path& file, std::string_view bytes) { *writeFile(the<Files>().writable() / file, bytes); }
    static Json registered(std::string_view name) { return the<ConfigFunc>().getConfig(name); }

    static std::vector<std::string> logIn(const Json& checkList = {{"my_table", md5Hex(listed)}}) {
        the<MyApp>().newSession();
        LoadFile::requireDataLoad(the<Session>());
        the<CfgListData>().setBaseData(checkList);
        return the<CfgListData>().getNeedUpdateList();
    }
};

}  // namespace

// The list made by the local server must match the shipped files one for one, so nothing is left
// to download.
TEST_F(CheckList, TheShippedSetIsWhatTheLocalServerLists) {
    const ServedTables served;
    EXPECT_THAT(logIn(served.checkList()), IsEmpty());
    EXPECT_EQ(registered("mainconfig"), Json::parse(served.text("mainconfig").value()));
    EXPECT_FALSE(served.text("../check_list.json"));
}

// A shipped copy counts only if the shipped list names the wanted digest and the file itself has
// it; otherwise the cached copy is tried. A file that cannot be deciphered, or a cached one in
// plain text, makes the table a download.
TEST_F(CheckList, OnlyACopyOfTheListedVersionIsRegistered) {
    const struct {
        const char* what;
        std::string shippedAs, shipped, cached;
        bool isLocal;
    } cases[] = {
        {"shipped, beside an old cache", listed, enciphered(listed), enciphered(stale), true},
        {"shipped file changed, cache right", listed, enciphered(stale), enciphered(listed), true},
        {"shipped file changed, cache old", listed, enciphered(stale), enciphered(stale), false},
        {"old shipped set, cache right", stale, enciphered(stale), enciphered(listed), true},
        {"the shipped list denies its file", stale, enciphered(listed), "", false},
        {"damaged or plain files", listed, enciphered(listed).substr(3), listed, false},
    };
    for (const auto& [what, shippedAs, shipped, cached, isLocal] : cases) {
        SCOPED_TRACE(what);
        put("dunMar/res/ipa_config/configList", enciphered(Json{{"my_table", md5Hex(shippedAs)}}.dump()));
        put("dunMar/res/ipa_config/my_table", shipped);
        put("dunMar/ipa_config/my_table", cached);
        EXPECT_EQ(logIn(), isLocal ? std::vector<std::string>() : std::vector<std::string>{"my_table"});
        // The table is listed as my_table but registered without the underscore.
        EXPECT_EQ(registered("mytable"), isLocal ? Json::parse(listed) : Json());
    }
}

TEST_F(CheckList, ADownloadServesTheNextLoginToo) {
    EXPECT_THAT(logIn(), ElementsAre("my_table"));
    // The text 404 is valid JSON but no object, so it is refused like the page and the empty body.
    for (const char* body : {"<html>Not found</html>", "", "404"})
        EXPECT_FALSE(the<CfgListData>().takeDownload("my_table", body)) << body;
    EXPECT_FALSE(registered("mytable").exists());

    EXPECT_TRUE(the<CfgListData>().takeDownload("my_table", listed));
    EXPECT_EQ(registered("mytable"), Json::parse(listed));
    EXPECT_EQ(readFile(cacheFolder() / "my_table"), enciphered(listed));
    // The second login begins a new session, so the table can only come from the enciphered file
    // written by the download.
    EXPECT_THAT(logIn(), IsEmpty());
    EXPECT_EQ(registered("mytable"), Json::parse(listed));
}

// The file outside has the listed content, yet its table is still asked for, so it was not read.
// The empty name is dropped from the list.
TEST_F(CheckList, NamesFromTheServerNeverLeaveTheCacheFolder) {
    put("dunMar/outside", enciphered(listed));
    const std::string digest = md5Hex(listed);
    EXPECT_THAT(logIn({{"../outside", digest}, {"", digest}, {".", digest}}), ElementsAre("../outside", "."));

    // The text differs from what the outside file holds, so a write through this name would show
    // in the next check.
    EXPECT_TRUE(the<CfgListData>().takeDownload("../outside", stale));
    EXPECT_EQ(readFile(cacheFolder() / "../outside"), enciphered(listed));
}

TEST_F(CheckList, NoListIsAnEmptyOne) {
    EXPECT_THAT(logIn(Json()), IsEmpty());
    EXPECT_EQ(readFile(cacheFolder() / "configList"), enciphered("{}"));
    EXPECT_FALSE(registered("mainconfig").exists());
}

TEST_F(CheckList, WithoutACacheFolderShippedTablesAndDownloadsStillServe) {
    // A plain file in this place keeps the folder from being created, so the download can be held
    // only in memory.
    put("dunMar/ipa_config", "a file in the folder's place");
    const Json list{{"mainconfig", ServedTables().checkList()["mainconfig"]}, {"my_table", md5Hex(listed)}};
    EXPECT_THAT(logIn(list), ElementsAre("my_table"));
    EXPECT_TRUE(the<CfgListData>().takeDownload("my_table", listed));
    EXPECT_TRUE(registered("mainconfig").exists());
    EXPECT_TRUE(registered("mytable").exists());
}

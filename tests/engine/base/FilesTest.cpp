/*
 * Exercises file access on real temporary folders. It covers the order of the search paths, names
 * that try to leave them, and writes that either replace a file as a whole or fail without traces.
 */
#include <gmock/gmock.h>

#include <thread>

#include "engine/base/Files.h"
#include "stage/TempFolder.h"

using testing::StartsWith;

TEST(Files, SearchInOrderAndNeverOutside) {
    const TempFolder folder;
    folder.write("update/a.txt", "new");
    // A folder of that name comes first in the search but must be passed over; the empty file
    // behind it still counts as found.
    folder.write("update/b.txt/inner", "a folder is no file");
    folder.write("shipped/a.txt", "old");
    folder.write("shipped/b.txt", "");
    const Path secret = folder.write("secret", "!");
    Files files(folder / "writable");
    files.addSearchPath(folder / "update");
    files.addSearchPath(folder / "shipped");

    EXPECT_EQ(files.read("a.txt"), "new");
    EXPECT_EQ(files.read("b.txt"), "");
    for (const char* name : {"c.txt", "", "../secret", secret.c_str()}) EXPECT_FALSE(files.exists(name)) << name;
    EXPECT_EQ(files.readJson("c.json").error(), "c.json: no such file");
    EXPECT_THAT(files.readJson("a.txt").error(), StartsWith("a.txt line 1: "));
}

TEST(Files, JudgeNamesFromOutside) {
    // Inside means that the name cannot lead out of its folder, and any ".." is refused, even in
    // "a/../b", which would end up inside. Plain further demands a single name without folders.
    const struct {
        std::string name;
        bool inside, plain;
    } cases[]{
        {"card_config", true, true}, {"a/b.png", true, false}, {".", true, false},          {"..", false, false},
        {"a/../b", false, false},    {"a/..", false, false},   {"/a", false, false},        {"..\\a", false, false},
        {"c:a", false, false},       {"", false, false},       {{"a\0b", 3}, false, false},
    };
    for (const auto& [name, inside, plain] : cases) {
        EXPECT_EQ(staysInside(name), inside) << name;
        EXPECT_EQ(isPlainName(name), plain) << name;
    }
}

TEST(Files, ReadersSeeAReplacedFileWhole) {
    const TempFolder folder;
    const Path path = folder / "new/file";
    const std::string versions[]{std::string(10, 'a'), std::string(5000, 'b')};
    // The file must exist before the reader starts, because a failed read matches neither version
    // and counts as torn.
    ASSERT_TRUE(writeFile(path, versions[0]));
    std::atomic<int> torn = 0;
    std::jthread reader([&](std::stop_token stop) {
        while (!stop.stop_requested())
            if (const auto bytes = readFile(path); bytes != versions[0] && bytes != versions[1]) ++torn;
    });
    for (int i = 0; i < 100; ++i) ASSERT_TRUE(writeFile(path, versions[i % 2]));
    // The reader is still running here; the jthread's destructor stops and joins it.
    EXPECT_EQ(torn, 0);
}

TEST(Files, AFailedWriteSaysWhyAndLeavesNoDraft) {
    const TempFolder folder;
    folder.write("taken/inner", "");
    EXPECT_THAT(writeFile(folder / "taken", "x").error(), StartsWith((folder / "taken: ").string()));
    // Only the folder "taken" may remain, so a leftover draft would make the count 2.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 1);
    EXPECT_EQ(readFile(folder / "taken"), std::nullopt);
}

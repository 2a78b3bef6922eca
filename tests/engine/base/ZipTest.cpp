/*
 * Unpacks archives made in memory over a small folder tree and then compares the whole tree, name
 * by name and byte by byte. The archive lies in one temporary folder and the target in another, so
 * the comparison also catches whatever lands beside game/. Archives that are refused or stopped
 * must leave the tree as it was.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "engine/base/Zip.h"
#include "stage/Mutations.h"
#include "stage/TempFolder.h"

namespace {

using Tree = std::map<std::string, std::string>;

struct ZipTest : testing::Test {
    TempFolder downloads, device;
    const Tree before{{"game/res/a.txt", "old"}, {"game/res/kept.txt", "kept"}};

    ZipTest() {
        for (const auto& [name, bytes] : before) device.write(name, bytes);
    }

    Status unpack(const std::string& bytes, std::stop_token stop = {}) {
        std::ofstream(downloads / "p.zip", std::ios::binary) << bytes;
        return unpackZip(downloads / "p.zip", device / "game/", stop);
    }

    // Paths are relative to the device folder, one level above game/, and folders without files
    // leave no trace here.
    Tree tree() const {
        Tree files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(device.path()))
            if (!entry.is_directory()) files[entry.path().lexically_relative(device.path())] = *readFile(entry);
        return files;
    }
};

TEST_F(ZipTest, UnpacksOverWhatIsThere) {
    const std::string large(100'000, 'x');
    EXPECT_EQ(unpack(zipOf({{"res/", ""}, {"res/a.txt", "new"}, {"res/深/b", large}, {"empty", ""}})).error(), "");
    EXPECT_EQ(
        tree(),
        (Tree{{"game/res/a.txt", "new"}, {"game/res/kept.txt", "kept"}, {"game/res/深/b", large}, {"game/empty", ""}}));
}

TEST_F(ZipTest, OneWrongNameRefusesTheWholeArchive) {
    const Path absolute = device / "evil";
    // The good entry comes first, so the comparison also proves that no file is written before a
    // later name is refused. The name below kept.txt would need a file to be a folder.
    for (const char* name : {"../evil", "res/../../evil", "..\\evil", absolute.c_str(), "res/kept.txt/x", "."}) {
        EXPECT_THAT(unpack(zipOf({{"res/a.txt", "new"}, {name, "!"}})).error(), testing::StartsWith("p.zip: ")) << name;
        EXPECT_EQ(tree(), before) << name;
    }
}

TEST_F(ZipTest, StoppedItChangesNothing) {
    std::stop_source stopper;
    stopper.request_stop();
    EXPECT_FALSE(unpack(zipOf({{"res/a.txt", "new"}}), stopper.get_token()));
    EXPECT_EQ(tree(), before);
}

TEST_F(ZipTest, DamagedArchivesGiveAnErrorOrTheTrueBytes) {
    const std::string text = std::string(200, 'a') + "the end";
    int refused = 0;
    for (const std::string& bytes : mutationsOf(zipOf({{"res/a.txt", text}, {"b", "short"}}), 3000)) {
        // With game/ gone, an empty tree after an error means that this archive wrote nothing.
        std::filesystem::remove_all(device / "game");
        const Status unpacked = unpack(bytes);
        refused += !unpacked;
        ASSERT_TRUE(unpacked || (unpacked.error().starts_with("p.zip: ") && tree().empty())) << unpacked.error();
        for (const auto& [name, content] : tree())
            ASSERT_TRUE(name.starts_with("game/") && (content == text || content == "short")) << name << content;
    }
    // Without this the loop would pass even if damage were hardly ever noticed.
    EXPECT_GT(refused, 2000);
}

}  // namespace

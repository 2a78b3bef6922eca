/*
 * Checks that settings and passwords survive on disk, each in its own file. Some tests start a
 * second stage or open a fresh Settings on the same file, so that what they read comes from the
 * disk and not from memory.
 */
#include <gmock/gmock.h>

#include "engine/base/Settings.h"
#include "stage/Stage.h"

namespace fs = std::filesystem;

TEST(Settings, OutliveTheRunWithPasswordsApart) {
    const TempFolder folder;
    // The length is given because the zero byte would otherwise end the text: five single bytes
    // and three for the character.
    const std::string awkward("\"\\\n\xff\0关", 8);
    {
        // This stage must be gone before the next one opens the same folder, hence the block.
        Stage stage{{.writable = folder.path()}};
        the<Settings>().set("name", awkward);
        the<Settings>().set("uid", INT64_MAX);
        the<Settings>().set("musicVolume", 0.35);
        the<Settings>().set("setting", true);
        the<Settings>().set("gone", 1);
        the<Settings>().remove("gone");
        the<Passwords>().set("liubei", "peach garden");
    }
    Stage stage{{.writable = folder.path()}};
    const Settings& settings = the<Settings>();
    EXPECT_EQ(settings.getText("name"), awkward);
    EXPECT_EQ(settings.getInt("uid"), INT64_MAX);
    EXPECT_DOUBLE_EQ(settings.getReal("musicVolume"), 0.35);
    EXPECT_TRUE(settings.getBool("setting"));
    // Passwords must not turn up among the ordinary settings.
    EXPECT_FALSE(settings.has("gone") || settings.has("liubei") || settings.getBool("gone"));
    EXPECT_EQ(settings.getText("gone"), "");
    EXPECT_EQ(the<Passwords>().getText("liubei"), "peach garden");
    // Only the owner may read or write the passwords.
    EXPECT_EQ(fs::status(folder / "passwords.json").permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST(Settings, ReachTheDiskWithinASecondWithoutBeingAsked) {
    Stage stage;
    the<Settings>().set("openId", "7");
    the<Passwords>().set("liubei", "peach garden");
    // Nothing calls flush, so the values must have been saved by the running stage.
    stage.wait(1.1);
    EXPECT_EQ(Settings(the<Files>().writable() / "settings.json").getText("openId"), "7");
    EXPECT_TRUE(Settings(the<Files>().writable() / "passwords.json").has("liubei"));
}

TEST(Settings, StartAfreshFromADamagedFile) {
    const TempFolder folder;
    // The text is cut off inside a string and can't be parsed.
    const Path file = folder.write("settings.json", R"({"openId": "7)");
    Stage stage{{.writable = folder.path()}};
    EXPECT_THAT(stage.log(), testing::HasSubstr("settings.json is damaged"));
    EXPECT_FALSE(the<Settings>().has("openId"));
    the<Settings>().set("openId", "8");
    EXPECT_TRUE(the<Settings>().flush());
    EXPECT_EQ(Settings(file).getText("openId"), "8");
}

TEST(Settings, TryAgainAfterAFailedFlush) {
    Stage stage;
    const TempFolder folder;
    const Path obstacle = folder.write("sub", "a file where the folder should be");
    // The parent of this path is a file, so no folder can be made there until it is removed.
    Settings settings(obstacle / "settings.json");
    settings.set("a", 1);
    EXPECT_FALSE(settings.flush());
    fs::remove(obstacle);
    // The failed flush must have kept the value as unsaved, or this one would have nothing to
    // write.
    EXPECT_TRUE(settings.flush());
    EXPECT_EQ(Settings(obstacle / "settings.json").getInt("a"), 1);
}

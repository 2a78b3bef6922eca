/*
 * Feeds word lists to CommandLine::parse and checks both ways it can end: the merged settings of a
 * good line and the error text of each bad one. Each test writes its input files into a TempFolder
 * of its own and passes that folder's paths among the words.
 */
#include <gmock/gmock.h>

#include "program/CommandLine.h"
#include "stage/TempFolder.h"

using testing::HasSubstr;
using testing::Not;
using Words = std::vector<std::string>;

TEST(CommandLine, ArgumentsHoldOverTheSettingsFileAndThatOverTheDefaults) {
    TempFolder folder;
    folder.write("data/client.json", R"({"infoUrl": "http://file.test", "requestTimeout": 4, "BTrace": true})");
    // Only the first "=" after --set parts name from value, so the one in "/a=b" stays in the
    // address.
    const CommandLine line =
        *CommandLine::parse(Words{"--set", "infoUrl=https://words.test/a=b", "--data", folder / "data", "--window",
                                  "1024x768", "--shot", "a.png", "--headless"});
    // Both the words and the file give infoUrl, and the words win. The slash at the end is added
    // by the parsing.
    EXPECT_EQ(line.settings.infoUrl, "https://words.test/a=b/");
    EXPECT_EQ(line.settings.requestTimeout, 4);
    EXPECT_TRUE(line.settings.BTrace);
    // Neither the words nor the file name signKey, so its 27 characters come from the defaults.
    EXPECT_EQ(line.settings.signKey.size(), 27u);
    EXPECT_EQ(line.window, Size(1024, 768));
    EXPECT_TRUE(line.headless);
    EXPECT_EQ(line.frames, 60) << "a shot needs an end";
}

TEST(CommandLine, SaysWhatIsWrongWithoutRepeatingASecret) {
    TempFolder folder;
    folder.write("list.json", "[1]");
    folder.write("broken.json", "{");
    // The values to be kept out of the message are spelled "secret", so a single check finds them
    // in whatever row they leak.
    const std::pair<Words, std::string> cases[]{
        {{"--window", "1024"}, "--window"},
        {{"--set", "featureLevel=5"}, "1 to 4"},
        {{"--window", "0x768"}, "--window"},
        {{"--window", "99999x768"}, "--window"},
        {{"--frames", "3.5"}, "--frames"},
        {{"--wait", "soon"}, "--wait"},
        {{"--shot"}, "--shot needs a value"},
        {{"--set=signKey=secret"}, "no option --set"},
        {{"--set", "secret"}, "NAME=VALUE"},
        {{"--set", "signKey=secret"}, "signKey must have 27"},
        {{"--set", "MD5KEY=secret"}, "MD5KEY must have 16"},
        {{"--set", "signkey=secret"}, "signkey is no setting"},
        {{"--set", "infoUrl=file:///secret"}, "infoUrl must start"},
        {{"--set", "requestTimeout=soon"}, "requestTimeout"},
        {{"--settings", folder / "absent.json"}, "absent.json"},
        {{"--settings", folder / "broken.json"}, "broken.json"},
        {{"--settings", folder / "list.json"}, "list.json: settings must be an object"},
    };
    for (auto [words, complaint] : cases) {
        // The folder goes in front because "--shot" must stay the last word: with "--data" behind
        // it, it would no longer lack a value.
        words.insert(words.begin(), {"--data", folder / "data"});
        const std::string error = CommandLine::parse(words).error();
        EXPECT_THAT(error, HasSubstr(complaint));
        EXPECT_THAT(error, Not(HasSubstr("secret")));
    }
}

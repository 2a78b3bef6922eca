/*
 * Checks that names used by code, layouts and resources lead to something that exists, first for
 * the real project and then for a small made-up one with known gaps. The real checks read the
 * project's content and the res folder beside the test program, so that folder must have been
 * built before.
 */
#include "stage/TempFolder.h"
#include "tools/content/check/Missing.h"
#include "tools/content/pictures/Painter.h"

namespace {

// The test program is expected two folders below the project's root.
Path projectFolder() {
    return programFolder().parent_path().parent_path();
}

TEST(Content, LacksNothingThatIsNamed) {
    // Each line becomes a failure of its own, so one run lists everything that is missing.
    for (const std::string& line : missingContent(projectFolder(), programFolder() / "res")) ADD_FAILURE() << line;
}

TEST(Content, PeopleAreDrawnWithTheNamesEpithetsAndCountriesOfTheirRows) {
    const Path content = projectFolder() / "content";
    Output output({});
    const Painter painter(content, output, {});
    const std::tuple<std::string, std::string, const char*, const char*> cases[] = {
        {"cardconfig", "hero/", "name", "called"},      {"cardconfig", "hero/", "belong", "land"},
        {"cardconfig", "hero/", "card_desc2", "title"}, {"cardnameconfig", "hero/", "name", "called"},
        {"godconfig", "god/", "name", "called"},
    };
    for (const auto& [table, sets, field, parameter] : cases)
        for (const auto& [id, row] : readJsonFile(content / "tables" / (table + ".json"))->members())
            if (!id.ends_with("_leader"))  // no picture letters a leader's name
                EXPECT_EQ(painter.set(sets + id)[parameter], row[field]) << table << " " << id;
}

TEST(MissingContent, IsListedWithFileAndLine) {
    const TempFolder project;
    for (const char* file : {"res/UI/here.png", "res/UI/1_body.png", "res/CSB/Shop.json", "res/sound/ui/tap.mp3",
                             "content/tables/heroes.json"})
        project.write(file, "{}");
    project.write("content/texts/en/all.json", R"({"Yes": "Yes"})");
    project.write("content/wanted.json",
                  R"({"shared": ["UI/here.png", "UI/back.png"], "absent": {"shot.png": "saved"}})");
    project.write("content/layouts/CSB/Shop.json",
                  "// \"a.png\"\n"
                  R"(["here.png", "@Yes", "@Maybe", "@@home"])");
    project.write("res/Fig/a.ExportJson", R"({"picture": "Fig/arm.png"})");
    project.write("res/fire.plist", R"({"picture": "flame.png"})");
    // Nothing here may be reported: CSB/Shop.csb is answered by Shop.json, shot.png is excused by
    // wanted.json, and body.png fits the end of 1_body.png. Names in comments don't count.
    project.write("src/app/Fine.cpp", R"code(
        f("UI/here.png", "CSB/Shop.csb", "UI/%s.png", ".png", "shot.png", folder + "here.png", id + "body.png");
        /* "a.png" */ f(R"(a "raw.png")", "say \"b.png\""); // "c.png"
        playUIEffect("tap"); getLanText("Yes"); getLanText("Tip" + n); getConfig("heroes");)code");
    project.write("src/Wrong.cpp", R"code(/* one
        two */ f('"', 10'000, "UI/gone.png", "ere.png", "CSB/Gone.csb");
        playFightEffect("tap"); getLanText(
            "No", 1); rows = table("rooms");)code");
    EXPECT_THAT(
        missingContent(project.path(), project / "res"),
        testing::ElementsAre(R"(src/Wrong.cpp:2: no file "UI/gone.png")", R"(src/Wrong.cpp:2: no file "ere.png")",
                             R"(src/Wrong.cpp:2: no file "CSB/Gone.csb")", R"(src/Wrong.cpp:3: no sound "tap")",
                             R"(src/Wrong.cpp:4: no text "No")", R"(src/Wrong.cpp:4: no table "rooms")",
                             R"(content/wanted.json:1: no file "UI/back.png")",
                             R"(content/layouts/CSB/Shop.json:2: no file "here.png")",
                             R"(content/layouts/CSB/Shop.json:2: no text "@Maybe")",
                             R"(Fig/a.ExportJson:1: no file "Fig/arm.png")", R"(fire.plist:1: no file "flame.png")"));
}

}  // namespace

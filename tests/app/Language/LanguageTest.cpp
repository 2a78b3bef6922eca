/*
 * Checks that texts are found by key and formatted, and how the text files of several folders are
 * merged into one table. The first test goes through the global functions, the second builds
 * tables directly on its own two folders.
 */
#include <gmock/gmock.h>

#include "app/Language/Language.h"
#include "app/Language/LanguageTable.h"
#include "app/TestStage.h"

using namespace Language;
using namespace testing;

TEST(Language, AKeyGivesItsTextOrItself) {
    TestStage stage;
    stage.addFile("texts/en/test.json", R"({"bought": "%s x%d in %0.2d s, 100%%", "posts": ["Master", "Deputy"]})");
    stage.addFile("texts/cn/test.json", R"({"onlyChinese": "你好"})");
    // The files were added after the stage was built, so the table has to be built anew to hold
    // them.
    renew<LanguageTable>(the<Files>());

    EXPECT_EQ(getLanText("bought", "Wine", 3, 7), "Wine x3 in 07 s, 100%");
    // Without arguments nothing is formatted, so even `%%` stays doubled.
    EXPECT_EQ(getLanText("bought"), "%s x%d in %0.2d s, 100%%");
    EXPECT_EQ(getLanTable("posts")[1].toText(), "Deputy");
    EXPECT_EQ(getLanText("onlyChinese"), "onlyChinese");
    EXPECT_FALSE(getLanTable("onlyChinese").exists());
    EXPECT_EQ(getLanText(""), "");
    EXPECT_EQ(getLanText(), "sos");
}

TEST(Language, UpdatedTextsHideShippedOnesAndFaultsCostNoOtherText) {
    TempFolder update, shipped;
    shipped.write("texts/en/a.json", R"({"hello": "Old", "kept": "Kept", "moved": "Old"})");
    shipped.write("texts/en/b.json", R"({"bye": "Farewell"})");
    update.write("texts/en/a.json", R"({"hello": "New"})");
    update.write("texts/en/new.json", R"({"moved": "New"})");
    Files files(update.path());
    files.addSearchPath(update.path());
    files.addSearchPath(shipped.path());
    const Json merged{{"hello", "New"}, {"kept", "Kept"}, {"moved", "New"}, {"bye", "Farewell"}};
    EXPECT_EQ(LanguageTable(files).all(), merged);
    // `moved` stands in files of different names, but in different folders, so it is no fault.
    EXPECT_THAT(LanguageTable(files).faults(), IsEmpty());

    // The cut file costs only itself: `bye` still comes from the shipped `b.json`. The shipped
    // `c.json` repeats that key within one folder, so the earlier file wins and the second fault
    // names both.
    update.write("texts/en/b.json", R"({"bye": "Cut o)");
    shipped.write("texts/en/c.json", R"({"bye": "Again"})");
    const LanguageTable faulty(files);
    EXPECT_EQ(faulty.all(), merged);
    EXPECT_THAT(faulty.faults(),
                ElementsAre(HasSubstr("b.json"), AllOf(HasSubstr("c.json /bye"), HasSubstr("b.json /bye"))));
}

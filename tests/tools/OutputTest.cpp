#include "stage/TempFolder.h"
#include "tools/content/Output.h"
#include "tools/content/Work.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

class ContentOutput : public testing::Test {
protected:
    Output fresh(std::string_view res = "res") const {
        return Output({folder / res, {folder / "real", folder / "later"}, folder / "cache"});
    }
    Output::Job costly(const std::string& name, const std::string& recipe) {
        return {name, "table:1", [=] { return recipe; },
                [this](const std::string& taken) { return taken + " no. " + std::to_string(++made); }};
    }

    TempFolder folder;
    int made = 0;
};

TEST_F(ContentOutput, WritesOnlyWhatChangedAndDeletesWhatNobodyAdds) {
    Output first = fresh();
    for (const char* name : {"same", "changed", "lost", "old/deep/stale"}) first.add(name, "here", "1");
    first.write();
    std::filesystem::remove(folder / "res/lost");

    Output second = fresh();
    second.add("same", "here", "1");
    second.add("changed", "here", "2");
    second.add("lost", "here", "1");
    second.add("old", "here", "a file where a folder was");
    const Output::Summary summary = second.write();

    EXPECT_EQ(summary.written, 3);
    EXPECT_EQ(summary.deleted, 1);
    EXPECT_THAT(filesBelow(folder / "res"), ElementsAre("changed", "lost", "old", "same"));
    EXPECT_EQ(readFile(folder / "res/changed"), "2");
}

TEST_F(ContentOutput, MakesACostlyFileOnceForAllCheckouts) {
    for (const auto& [res, recipe, bytes] : {std::tuple{"res", "cat", "cat no. 1"},
                                             {"other", "cat", "cat no. 1"},
                                             {"res", "dog", "dog no. 2"},
                                             {"res", "cat", "cat no. 1"}}) {
        Output output = fresh(res);
        output.add(costly("a.png", recipe));
        output.write();
        EXPECT_EQ(readFile(folder / res / "a.png"), bytes);
    }
}

TEST_F(ContentOutput, ARealFileReplacesItsStandInForAsLongAsItIsThere) {
    const auto built = [&] {
        Output output = fresh();
        output.add(costly("ui/a.png", "drawn"));
        output.write();
        return readFile(folder / "res/ui/a.png");
    };
    const Path real = folder.write("real/ui/a.png", "real"), later = folder.write("later/ui/a.png", "later");
    EXPECT_EQ(built(), "later");
    std::filesystem::remove(later);
    EXPECT_EQ(built(), "real");
    std::filesystem::remove(real);
    EXPECT_EQ(built(), "drawn no. 1");
}

TEST_F(ContentOutput, RefusesNamesGivenTwiceOrOutsideTheFolder) {
    Output output = fresh();
    output.add("a", "one:1", "");
    EXPECT_THAT([&] { output.add("a", "two:2", ""); },
                ThrowsMessage<DataError>(AllOf(HasSubstr("two:2"), HasSubstr("one:1"))));
    EXPECT_THROW(output.add("../a", "three:3", ""), DataError);
}

TEST_F(ContentOutput, IsCurrentOnlyAfterACompleteRunOfTheSameInputs) {
    const auto stamp = [&] { return stampOf({folder / "content"}); };
    Output output = fresh();
    output.copy("a", folder.write("content/a", "1"));
    EXPECT_FALSE(output.isCurrent(stamp()));
    output.write(stamp());
    EXPECT_TRUE(output.isCurrent(stamp()));

    folder.write("content/a", "22");
    EXPECT_FALSE(output.isCurrent(stamp()));
    output.write(stamp());
    std::filesystem::remove(folder / "res/a");
    EXPECT_FALSE(output.isCurrent(stamp()));

    output.add({"b", "table:7", []() -> std::string { throw DataError("no ink"); }});
    EXPECT_THAT([&] { output.write(stamp()); }, ThrowsMessage<DataError>("table:7: no ink"));
    EXPECT_FALSE(output.isCurrent(stamp()));
    EXPECT_EQ(readFile(folder / "res/a"), "22");
}

}  // namespace

/*
 * Runs Output against a temporary folder and checks what it writes, deletes, takes from its cache
 * and refuses. One Output is one run: it reads the ledger and lists res when constructed, so files
 * are changed first, then come fresh(), the jobs and write(). Later runs in a test build on the
 * ledger, res and cache that earlier ones left.
 */
#include "stage/TempFolder.h"
#include "tools/content/Cache.h"
#include "tools/content/Output.h"
#include "tools/content/Steps.h"
#include "tools/content/Work.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

class ContentOutput : public testing::Test {
protected:
    // Of the two real folders the later one wins. Runs with different res folders share one cache,
    // as two checkouts would.
    Output fresh(std::string_view res = "res") const {
        return Output({folder / res, {folder / "real", folder / "later"}, folder / "cache"});
    }
    // The number in the bytes counts what was really made, so a copy from the cache is known by
    // its old number. The maker runs on write()'s cores and made is a plain int, so give a run
    // just one costly file.
    Output::Job costly(const std::string& name, const std::string& recipe) {
        return {name, "table:1", [=] { return Output::Recipe{recipe}; },
                [this](const std::string& taken) { return taken + " no. " + std::to_string(++made); }};
    }

    TempFolder folder;
    int made = 0;
};

// The three written files are changed, lost and old; same has its old key. The one deleted is
// old/deep/stale, whose emptied folders go uncounted and free the name old for a file.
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

// The last round returns to cat: the ledger of res then knows only dog, but the cache still has
// no. 1.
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

// Ending with no. 1 shows that the drawn file wasn't made while a real one took its place.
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

TEST_F(ContentOutput, AStepRestsOnlyAfterACompleteRunOfTheSameInputs) {
    bool hasInk = true;
    const auto ran = [&] {
        // Tells whether the step copies had to run its function. The step other has a constant
        // stamp, so its file must survive the runs in which it rests.
        bool asked = false;
        Output output = fresh();
        output.step("other", "1", [&] { output.add("kept", "other:1", "1"); });
        output.step("copies", stampOf({folder / "content"}), [&] {
            asked = true;
            output.copyFolder("ui", folder / "content");
            if (!hasInk) output.add({"b", "table:7", []() -> Output::Recipe { throw DataError("no ink"); }});
        });
        output.write();
        return asked;
    };
    const std::pair<std::function<void()>, const char*> changes[] = {
        {[&] { folder.write("content/a", "1"); }, "1"},
        {[&] { folder.write("content/a", "22"); }, "22"},
        {[&] { std::filesystem::remove(folder / "res/ui/a"); }, "22"},
        {[&] { folder.write("real/ui/a", "real"); }, "real"},
        {[&] { std::filesystem::remove(folder / "real/ui/a"); }, "22"},
    };
    for (const auto& [change, bytes] : changes) {
        change();
        EXPECT_TRUE(ran()) << bytes;
        EXPECT_FALSE(ran()) << bytes;
        EXPECT_EQ(readFile(folder / "res/ui/a"), bytes);
        EXPECT_THAT(filesBelow(folder / "res"), ElementsAre("kept", "ui/a"));
    }

    hasInk = false;
    folder.write("content/a", "333");
    // The failed run still writes the other file, 333, but notes the step as failed in the ledger,
    // so the second run tries again and throws the same.
    for (int run = 0; run < 2; ++run) EXPECT_THAT(ran, ThrowsMessage<DataError>("table:7: no ink"));
    EXPECT_EQ(readFile(folder / "res/ui/a"), "333");
}

TEST_F(ContentOutput, ANameOfAStepThatRestsIsTakenAllTheSame) {
    const auto build = [&](const std::string& first, const std::string& second) {
        Output output = fresh();
        output.step("first", first, [&] { output.add(first, "first:1", ""); });
        output.step("second", second, [&] { output.add(second, "second:2", ""); });
        output.write();
    };
    build("a", "b");
    // Here first runs and second rests, so keep() finds the clash; in the next line first rests
    // and add() finds it. The throw comes before write(), so the ledger is still that of the first
    // build.
    EXPECT_THAT([&] { build("b", "b"); }, ThrowsMessage<DataError>(HasSubstr("first:1: \"b\" is given twice")));
    EXPECT_THAT([&] { build("a", "a"); }, ThrowsMessage<DataError>(HasSubstr("second:2: \"a\" is given twice")));
}

TEST_F(ContentOutput, AnEditReachesEveryStepThatReadsIt) {
    const auto build = [&] {
        Output output = fresh();
        Workshop workshop(folder / "content", folder / "code", output);
        runSteps(workshop, "program");
        output.write();
    };
    folder.write("content/palette.json", R"({"jade": "#00aa00"})");
    folder.write("content/particles/all.json", R"([{"name": "fire", "count": 1, "life": 1, "color": "{jade}"}])");
    build();
    folder.write("content/palette.json", R"({"jade": "#00bb0080"})");
    folder.write("content/layouts/CSB/Shop.json", "{}");
    build();
    EXPECT_THAT(readSource(folder / "res/fire"), HasSubstr("#00bb0080"));
    EXPECT_EQ(readFile(folder / "res/CSB/Shop.json"), "{}");
}

TEST_F(ContentOutput, AFullCacheLosesWhatWasAskedForLongestAgo) {
    const Cache cache{folder / "cache"};
    int hours = 9;
    for (const char* key : {"wanted", "forgotten", "recent"}) {
        cache.keep(key, "ten bytes.");
        // Makes the files 8, 7 and 6 hours old; find() then renews wanted. Three times 10 bytes
        // and the 9 of "cat no. 1" make 39, so removing forgotten, by then the oldest, is enough
        // to fit into 30.
        last_write_time(cache.folder / key, last_write_time(cache.folder / key) - std::chrono::hours(--hours));
    }
    cache.find("wanted");

    Output output({.res = folder / "res", .cache = cache.folder, .cacheBytes = 30});
    output.add(costly("a.png", "cat"));
    output.write();
    EXPECT_THAT(filesBelow(cache.folder), ElementsAre(testing::EndsWith(".png"), "recent", "wanted"));
}

}  // namespace

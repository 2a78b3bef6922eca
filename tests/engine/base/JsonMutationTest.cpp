/*
 * Damages a sample reply in thousands of ways and checks that each result is either refused with a
 * line number or is a value that survives reading, conversion, writing and parsing again.
 */
#include <gmock/gmock.h>

#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "stage/Mutations.h"

namespace {

void readInEveryWay(const Json& value) {
    formatText("%d %.1f %s %d", value, value, value, value.toBool());
    for (const Json& item : value.items()) readInEveryWay(item);
}

}  // namespace

TEST(Json, DamagedTextGivesAnErrorWithItsLineOrAValueThatCanBeWrittenAgain) {
    const std::string sample = R"({"rc": 0, // a comment
        "data": {"name": "关\u7fbd\ud83d\ude00\n", "ids": [1, -2.5e30, "17", 18446744073709551615, 1e308],
        /* another */ "deck": [[{"on": true}, null, false],], "uid": 9223372036854775807}})";
    int refused = 0;
    for (const std::string& text : mutationsOf(sample, 5000)) {
        const Result<Json> read = Json::read(text, "reply");
        refused += !read;
        if (!read) {
            ASSERT_THAT(read.error(), testing::StartsWith("reply line "));
            continue;
        }
        readInEveryWay(*read);
        ASSERT_TRUE(Json::read(read->dump(), "again")) << text;
    }
    // More than half must be refused, or the damage would hardly test the error path.
    EXPECT_GT(refused, 2500);
    // Such deep nesting must end in an error and not exhaust the stack.
    EXPECT_FALSE(Json::read(std::string(100'000, '['), "deep"));
}

/*
 * Pins down how JSON values are read, converted, changed and compared. Lenient reads fall back to
 * a default, while the strict ones throw an error that names the file and the path to the value.
 */
#include <gmock/gmock.h>

#include "engine/base/Json.h"

using testing::HasSubstr;
using testing::StrEq;
using testing::ThrowsMessage;

TEST(Json, AbsentAndNullReadAsNothingUnlikeFalseAndZero) {
    const Json row = Json::parse(R"({"null": null, "no": false, "zero": 0, "list": [1]})");
    // Looking up a member or index that isn't there gives another absent value, so lookups can be
    // chained without checks.
    for (const Json& nothing : {row["null"], row["absent"], row["absent"]["deeper"][3], row["list"][1], row[0]}) {
        EXPECT_FALSE(nothing.exists());
        EXPECT_EQ(nothing.toInt(7), 7);
        EXPECT_EQ(nothing.toText(), "");
    }
    for (const Json& falsy : {row["no"], row["zero"]}) {
        EXPECT_TRUE(falsy.exists());
        // The default applies to absent values only, so a real false or 0 wins over it.
        EXPECT_FALSE(falsy.toBool(true));
    }
}

TEST(Json, NumbersAndTextsConvertBothWays) {
    // Here -1 is the fallback of toInt, returned for "21_card" and for 1e300, which is beyond 64
    // bits. Fractions are cut towards zero. 9007199254740993 is 2^53 + 1, which would lose its
    // last digit on the way through a double.
    const struct {
        const char* json;
        int64_t whole;
        const char* text;
    } cases[] = {
        {"21", 21, "21"},
        {R"(" 21")", 21, " 21"},
        {R"("-2.9")", -2, "-2.9"},
        {R"("21_card")", -1, "21_card"},
        {R"("nan")", -1, "nan"},
        {"3.0", 3, "3"},
        {"0.1", 0, "0.1"},
        {"1.0001", 1, "1.0001"},
        {"0.333333333333333333", 0, "0.33333333333333"},
        {"1e15", 1'000'000'000'000'000, "1000000000000000"},
        {R"("9007199254740993")", 9'007'199'254'740'993, "9007199254740993"},
        {"1e300", -1, "1e+300"},
        {"[1]", -1, ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Json::parse(c.json).toInt(-1), c.whole) << c.json;
        EXPECT_EQ(Json::parse(c.json).toText(), c.text) << c.json;
    }
}

TEST(Json, BuildsAndChangesCopiesInOrder) {
    const Json data{
        {"z", 1}, {"deck", {{"pos_1", "leader"}}}, {"none", Json()}, {"a", Json::array({true, 2.5, "\"\n"})}};
    EXPECT_EQ(data.dump(), R"({"z":1,"deck":{"pos_1":"leader"},"a":[true,2.5,"\"\n"]})");
    // A null value removes its member, a changed one keeps its place and a new one goes to the
    // end.
    EXPECT_EQ(data.with("z", Json()).with({{"b", 2}, {"deck", 3}}).dump(), R"({"deck":3,"a":[true,2.5,"\"\n"],"b":2})");
    // The original still has "z", since with() returns a changed copy.
    EXPECT_EQ(data["z"].toInt(), 1);
    EXPECT_EQ(Json::parse(R"({"a": [2.0], "b": 1})"), Json::parse(R"({"b": 1, "a": [2]})"));
    EXPECT_NE(Json::parse(R"({"a": 2})"), Json::parse(R"({"a": "2"})"));
}

TEST(Json, AMemberOutlivesItsDocument) {
    // The parsed document is a temporary that is gone after this statement.
    const Json name = Json::parse(R"({"user": {"name": "a name too long to be stored in place"}})")["user"]["name"];
    EXPECT_EQ(name.toText(), "a name too long to be stored in place");
}

TEST(Json, ErrorsNameTheirPlace) {
    const Json shop = *Json::read("// wares\n{\"items\": [{}, {\"cost\": \"abc\"},]}", "shop.json");
    EXPECT_THAT([&] { shop["items"][1]["cost"].needInt(); },
                ThrowsMessage<DataError>(StrEq(R"(shop.json /items/1/cost: "abc" is not a number)")));
    EXPECT_THAT([&] { shop["items"][0].need("cost"); },
                ThrowsMessage<DataError>(StrEq(R"(shop.json /items/0: "cost" is missing)")));
    EXPECT_THAT(Json::read("{\n\"a\": 1\n\"b\": 2}", "shop.json").error(), HasSubstr("shop.json line 3"));
    EXPECT_FALSE(Json::parse(std::string(100'000, '[')).exists());
}

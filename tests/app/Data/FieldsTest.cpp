/*
 * Checks how single values, lists, maps and records are copied out of JSON. Server data goes
 * through take and taken, which keep the old value when nothing usable is there; configuration
 * goes through configure and needRow, which throw a DataError naming the place.
 */
#include <gmock/gmock.h>

#include "app/Data/Module/Fields.h"

using namespace testing;

namespace {
// FieldsAre below matches the members in declaration order and needs all of them, so a new member
// here must be added there too.
struct Office {
    int lv = 1;
    int64_t up_time = 0;

    void update(const Json& record) {
        take(lv, record["lv"]);
        take(up_time, record["up_time"]);
    }
};
}  // namespace

TEST(Fields, ANumberIsTakenOnlyWhenOneIsThere) {
    // The fallback is 7. Zero is a real number and replaces it, numeric text is accepted, and a
    // value beyond int is clamped to INT_MAX instead of wrapping.
    const std::pair<const char*, int> cases[] = {
        {"12", 12},   {R"("12")", 12}, {"0", 0},  {"null", 7},
        {R"("")", 7}, {R"("abc")", 7}, {"{}", 7}, {"5000000000", INT_MAX},
    };
    for (const auto& [json, expected] : cases) EXPECT_EQ(taken(Json::parse(json), 7), expected) << json;
}

TEST(Fields, ListsAndMapsAreReplacedWhileRecordsAreMerged) {
    std::vector<std::string> deck{"old"};
    take(deck, Json());
    EXPECT_THAT(deck, ElementsAre("old"));
    take(deck, Json::parse(R"(["a", 2, ""])"));
    EXPECT_THAT(deck, ElementsAre("a", "2", ""));

    std::map<std::string, int64_t> cost{{"old", 1}};
    take(cost, Json::parse(R"({"gold": "5"})"));
    EXPECT_THAT(cost, ElementsAre(Pair("gold", 5)));
    take(cost, Json::array());
    EXPECT_THAT(cost, IsEmpty());

    std::optional<Office> office;
    take(office, Json());
    EXPECT_FALSE(office);
    take(office, {{"lv", 3}});
    // The second record lacks lv, so the 3 from the first must survive.
    take(office, {{"up_time", 99}});
    EXPECT_THAT(office, Optional(FieldsAre(3, 99)));
}

TEST(Fields, WrongConfigurationNamesItsPlace) {
    const Json table = *Json::read(R"({"1_card": {"lv": "12", "cost": [1, "abc"], "name": {}}})", "cardconfig");
    const Json row = needRow(table["1_card"], "cardconfig", "1_card");
    int lv = 1;
    configure(lv, row["lv"]);
    configure(lv, row["absent"]);
    EXPECT_EQ(lv, 12);

    // The field is taken by value, so each call works on its own copy and the message is the only
    // result compared.
    const auto fails = [&](auto field, const char* key, const char* message) {
        EXPECT_THAT([&] { configure(field, row[key]); }, ThrowsMessage<DataError>(StrEq(message)));
    };
    fails(std::vector<int>(), "cost", R"(cardconfig /1_card/cost/1: "abc" is not a number)");
    fails(std::vector<int>(), "lv", R"(cardconfig /1_card/lv: "12" is not a list or a map)");
    fails(std::string(), "name", "cardconfig /1_card/name: {} is not a text");
    fails(false, "lv", R"(cardconfig /1_card/lv: "12" is not true or false)");
    EXPECT_THAT([&] { needRow(table["9_card"], "cardconfig", "9_card"); },
                ThrowsMessage<DataError>(HasSubstr("9_card")));
}

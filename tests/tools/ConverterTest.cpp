/*
 * Checks that nested text tables survive being flattened to one key per text and rebuilt.
 */
#include <gtest/gtest.h>

#include "tools/content/texts/Converter.h"

TEST(TextsConverter, ATableComesBackFromItsTranslatorAsItWent) {
    const Json table = Json::parse(R"({"Tip_1": "Say \"hi\"\n", "Posts": ["Master", "Deputy"],
        "Tabs": {"pvp_week": ["Weekly", [85, 43, 0]]}, "Rows": [[1, "Wind"], {"name": "Ice"}]})");
    const Json flat = flattenTexts(table);
    // One entry per leaf: 1 for Tip_1, 2 for Posts, 4 for Tabs, 3 for Rows.
    EXPECT_EQ(flat.size(), 10u);
    EXPECT_EQ(flat["Tip_1"], table["Tip_1"]);
    EXPECT_EQ(flat["Posts_zxc_2_2_qwer_"], Json("Deputy"));
    EXPECT_EQ(flat["Tabs_zxc_pvp_week_zxc_2_2_qwer_1_3_qwer_"], Json(85));
    EXPECT_EQ(Json::parse(textsFile(rebuildTexts(flat))), table);
}

TEST(TextsConverter, WritesSortedKeysAndKeepsTheLengthOfLists) {
    const Json flat{{"b_zxc_2_3_qwer_", "two"}, {"a_zxc_x", "x"}, {"a_zxc_10", "ten"}, {"a_zxc_9", "nine"}};
    // Place 2 of 3 leaves empty texts around it, and 9 sorts before 10 by its value.
    EXPECT_EQ(textsFile(rebuildTexts(flat)), R"({
    "a": {
        "9": "nine",
        "10": "ten",
        "x": "x",
    },
    "b": [
        "",
        "two",
        "",
    ],
}
)");
}

TEST(TextsConverter, RefusesAPlaceOutsideItsList) {
    // In turn: below the first place, past the last, without a length, and a number too big.
    for (const char* key : {"a_zxc_0_3_qwer_", "a_zxc_4_3_qwer_", "a_zxc_1_qwer_", "a_zxc_1_99999999999_qwer_"})
        EXPECT_THROW(rebuildTexts({{key, "text"}}), DataError) << key;
}

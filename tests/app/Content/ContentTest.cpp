/*
 * Checks the game's own tables and files for references that lead nowhere, missing icons, shared
 * names and fighters that cannot fight. Three of the tests walk the tables row by row and name the
 * id of what fails; another applies the rule files through References. The last one gives
 * References small invented tables with known mistakes, to show that the checker finds them and
 * says where they are.
 */
#include <gmock/gmock.h>

#include "app/Content/References.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/StuffInfo.h"
#include "app/TestStage.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"
#include "app/scenes/Newbie/FirstBattle/NewbieFightData.h"

namespace {

using namespace testing;

Path projectFolder() {
    // Holds only while the program's folder lies two levels below the project's.
    return programFolder().parent_path().parent_path();
}

std::vector<Path> filesBelow(const Path& folder, std::string_view extension) {
    std::vector<Path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(projectFolder() / folder))
        if (entry.path().extension() == extension) files.push_back(entry);
    // An extension that matches nothing would otherwise leave nothing to check, and the test would
    // pass.
    EXPECT_FALSE(files.empty()) << folder;
    return files;
}

}  // namespace

TEST(Content, EveryReferenceLeadsSomewhere) {
    TestStage stage;
    References references;
    for (const Path& file : filesBelow("content/references", ".json")) references.addRules(*readJsonFile(file));
    for (const std::string& fault : references.faults()) ADD_FAILURE() << fault;
}

TEST(Content, EveryThingHasItsIcon) {
    TestStage stage;
    stage.merge(R"({"item": {"1_item": 1}})");  // the item store fills with its first reply
    for (const std::string table : {"itemconfig", "armorconfig", "lweaponidconfig"}) {
        const Json rows = the<ConfigFunc>().getConfig(table);
        for (const auto& [id, row] : rows.members()) {
            // Goes by way of getStuffInfoById, so this tests the picture that the rules give for
            // the id, not a column of the row.
            const std::string picture = ComFunc::getStuffInfoById(id).picture_;
            EXPECT_TRUE(!picture.empty() && the<Files>().exists(picture)) << id << " lacks " << picture;
        }
    }
}

// Else he is sent to the market for what his god lacks, and buys something for a hero.
TEST(Content, NoTwoThingsShareAName) {
    TestStage stage;
    stage.merge(R"({"item": {"1_item": 1}})");
    std::map<std::string, std::string> idsByName;
    for (const char* table : {"itemconfig", "cardconfig", "gostitem", "starconfig", "beautyconfig", "beautyfoodconfig",
                              "weaponconfig", "treasureconfig", "armorconfig", "lweaponidconfig", "lgweaponconfig"}) {
        const Json rows = the<ConfigFunc>().getConfig(table);
        // An empty table has no names to clash and would pass unnoticed.
        EXPECT_GT(rows.size(), 0) << table;
        for (const auto& [id, row] : rows.members()) {
            const std::string name = ComFunc::getStuffInfoById(id).fullName();
            // emplace leaves an existing entry alone, so first still holds the earlier id and the
            // message can name both. An id that stands in two tables is reported too, against
            // itself.
            const auto [first, isNew] = idsByName.emplace(name, id);
            EXPECT_TRUE(isNew) << first->second << " and " << id << " are both called \"" << name << '"';
        }
    }
}

// Whom a table sends into battle can walk there, and strike.
TEST(Content, EveryFighterIsWhole) {
    TestStage stage;
    const auto check = [](const std::string& id, const CardInfo& info) {
        const FightFactorModule& base = info.base;
        EXPECT_TRUE(base.baseSpeed_ >= 50 && base.atkCD_ > 0 && base.atkRange_ > 0) << id << " can't fight";
        EXPECT_TRUE(base.baseHp_ > 0 && base.baseAttack_ > 0 && base.baseHitRight_ > 0) << id << " is no match";
        // A card needs a level above zero in each of its first three skills. The range takes for
        // granted that skLvArr has at least three entries.
        if (id.ends_with("_card"))
            EXPECT_GT(*std::ranges::min_element(info.skLvArr.begin(), info.skLvArr.begin() + 3), 0)
                << id << " has no skills";
    };
    const auto rows = [](std::string_view table) { return the<ConfigFunc>().getConfig(table).members(); };
    for (const auto& [id, row] : rows("chargeheroconfig")) check(id, CardInfo::ofLentHero(row));
    // Only the id is used from these rows. The record comes from NewbieFightData, and the presence
    // of leader_id decides which reader fits it.
    for (const auto& [id, row] : rows("fristfightshow")) {
        const Json record = NewbieFightData::getAllSoldierDataById(id);
        check(id, record["leader_id"].exists() ? CardInfo::ofLeaderRecord(record) : CardInfo::ofHeroRecord(record));
    }
    for (const char* table : {"dungeonmonsterconfig", "monmonsterconfig"})
        for (const auto& [id, row] : rows(table)) check(id, CardInfo::ofMonster(row));
}

TEST(Content, BrokenReferencesAreFoundAndPlaced) {
    TestStage stage;
    stage.addFile("Head/1.png", "a picture");
    stage.setTable("heroes", R"({"1_card": {"tip": "quTip"}, "2_card": {"tip": "lost"}})");
    // pos_2 shows that an empty value is no fault. boss names an unknown hero, but no rule covers
    // it, so 8_card does not appear among the faults.
    stage.setTable("rooms", R"({"1_1": {"pos_1": "1_card", "pos_2": "", "pos_3": "9_card", "boss": "8_card",
                                        "award": {"gold": 1, "1_card_patch": 1, "9_card_patch": 1, "silver": 1}}})");
    References references;
    // A "#" checks keys, a "*" matches any key, a list asks for all its rules, and a bar offers
    // alternatives. Head/1.png satisfies 1_card, so %k is the id without its ending. Under $prize,
    // gold passes as a listed word and 1_card_patch as a hero's id with _patch added.
    references.addRules(Json::parse(R"({
        "heroes/#": ["heroes", "file Head/%k.png"],
        "heroes/*/tip": "text",
        "rooms/*/pos_*": "heroes",
        "rooms/*/award/#": "$prize",
        "rooms/*/bos": "heroes",
        "$prize": "word gold coin | heroes + _patch",
    })"));
    // The order counts as well. The last fault comes from the rule for "bos": a rule that matches
    // no value is reported itself, so a misspelled path cannot silently check nothing.
    EXPECT_THAT(references.faults(),
                ElementsAre(R"(heroes /2_card: "2_card" leads to no file Head/%k.png)",
                            R"(heroes /2_card/tip: "lost" leads to no text)",
                            R"(rooms /1_1/pos_3: "9_card" leads to no heroes)",
                            HasSubstr(R"("9_card_patch" leads to no $prize)"),
                            HasSubstr(R"("silver" leads to no $prize)"), "rooms/*/bos: no table has such a value"));
}

/*
 * Drives ComStuffHead icons and their StuffInfoTip on a TestStage and reads back picture names,
 * texts, colours and boxes. Each test declares its stage before it builds a StuffInfo from an id,
 * then hands the record to an icon, either a new one or one that is refilled through updateUI. The
 * touch tests go through press, wait, check and release: a tooltip is expected after 0.35 s of
 * holding and not yet after 0.25 s. Two tests walk through the data tables and a large set of
 * kinds to find icons that fall back to the placeholder.
 */
#include <gmock/gmock.h>

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Icons/StuffInfoTip.h"
#include "app/Data/Companions/HaremModule.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Colors.h"
#include "app/Data/Temple/TempleModule.h"
#include "app/TestStage.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

namespace {

using namespace testing;

// Shown when a record has no picture or names one that can't be found. picturesOf reports it as
// "jntb".
constexpr char placeholder[] = "IMGUI/Common/jntb.png";

StuffInfo award(const std::string& id, int64_t count = 1) {
    return ComFunc::getAwardInfo({id, count});
}

// Overrides the quality after the lookup, so that a test can count on a certain case picture
// whatever the table says: quality 6 must give scase6.
StuffInfo ofQuality(const std::string& id, int quality) {
    StuffInfo stuff = award(id);
    stuff.quality_ = quality;
    return stuff;
}

// The bare names of the pictures that it shows, from the back to the front.
std::vector<std::string> picturesOf(const Node& icon) {
    // Looks at direct children alone, so pictures nested deeper, such as those inside a label, are
    // not listed. Hidden sprites are skipped: an icon may keep an old mark as long as it doesn't
    // show it.
    std::vector<std::string> names;
    for (const Node* child : icon.children())
        if (const auto* sprite = dynamic_cast<const Sprite*>(child); sprite && sprite->visible)
            names.push_back(Path(sprite->file()).stem());
    return names;
}

ComStuffHead& addIcon(TestStage& stage, StuffInfo stuff, Point place = {600, 200}) {
    auto& icon = stage.add<ComStuffHead>(std::move(stuff));
    icon.pos = place;
    stage.wait(0.15);
    return icon;
}

TEST(ComStuffHead, OneIconShowsEachThingInTurnWithoutTheMarksOfTheLast) {
    TestStage stage{account()};
    // The quality of a skill is left as the data gives it, while the weapon's is forced to 6 to
    // get the same case as the first item and still a different name colour, because it is
    // refined.
    StuffInfo refined = ofQuality("31_weapon", 6), lostSkill = the<CardData>().getBaseCardByCid("1_card").skills_[0];
    StuffInfo hero = award("19_card"), token = award("19_card_message"), lost = ofQuality("1_item", 0);
    refined.refinelv_ = 2;
    hero.init_star_ = token.init_star_ = 2;
    // Neither record has a picture file that exists. The item then shows the placeholder, but the
    // skill is expected to find its own picture, 1_a, all the same.
    lost.picture_ = lostSkill.picture_ = "lost.png";
    // Pictures are listed from back to front. Quality 0 still gets scase1, while quality 7 gets no
    // case at all. Two initial stars mean star_01 twice, and the messageIcon of the token comes
    // after them.
    const struct {
        StuffInfo stuff;
        std::vector<std::string> pictures;
        Color name;
    } cases[] = {
        {ofQuality("1_item", 6), {"scase6", "1_item"}, QualityColor::yellow},
        {refined, {"scase6", "31_weapon", "babyRefineAdd", "weaponImg1"}, QualityColor::orange},
        {token, {"scase5", "19_card", "star_01", "star_01", "messageIcon"}, Color::white},
        {award("19_card_patch"), {"scase5", "19_card", "scaseCover"}, Color::white},
        {hero, {"scase5", "19_card", "star_01", "star_01"}, Color::white},
        {lostSkill, {"skillCase", "1_a"}, Color::white},
        {lost, {"scase1", "jntb"}, Color::white},
        {ofQuality("1_item", 7), {"1_item"}, QualityColor::yellow},
        {award("no_such_thing"), {"scase1", "jntb"}, Color::white},
        {StuffInfo::ofPicture("IMGUI/Stuff/Item/add.png"), {"scase1", "add"}, Color::white},
        {{}, {"jntb"}, Color::white},
    };
    // One icon takes the rows in order, so a mark left over from the row before would appear as an
    // extra name. The patch row, for example, follows the token and must have lost both its stars
    // and its messageIcon.
    auto& icon = stage.add<ComStuffHead>().showName();
    for (const auto& [stuff, pictures, name] : cases) {
        SCOPED_TRACE(stuff.myId_);
        icon.updateUI(stuff);
        EXPECT_EQ(picturesOf(icon), pictures);
        EXPECT_EQ(icon.getNameLabel().style().color, name);
    }
}

TEST(ComStuffHead, ACountIsGreenWhenItCoversTheCost) {
    TestStage stage;
    auto& icon = stage.add<ComStuffHead>();
    // Reads the number label piece by piece. The flag tells only that a piece isn't white, which
    // here stands for a covered cost. It is a lambda because the pieces must be fetched again
    // after each updateUI.
    const auto pieces = [&] {
        std::vector<std::pair<std::string, bool>> read;
        for (Node* piece : stage.get("numLb").children()) {
            const auto& label = dynamic_cast<Label&>(*piece);
            read.emplace_back(label.text(), label.style().color != Color::white);
        }
        return read;
    };
    // Owning exactly the cost is enough: 10 of 10 is coloured.
    icon.updateUI(award("gold", 10)).showNum(10);
    EXPECT_THAT(pieces(), ElementsAre(Pair("10", true), Pair("/10", false)));
    // The text is cut and not rounded, so 1999 reads 1.9K, and the comparison uses the full
    // numbers: 1999 is below 2000 and stays white.
    icon.updateUI(award("gold", 1999)).showNum(2000);
    EXPECT_THAT(pieces(), ElementsAre(Pair("1.9K", false), Pair("/2K", false)));
    // A new record drops the cost of the last one, so no "/2K" may remain behind the 7.
    icon.updateUI(award("gold", 7));
    EXPECT_THAT(pieces(), ElementsAre(Pair("7", false)));
}

TEST(ComStuffHead, AGodWeaponTakesTheLookOfThePlayersForm) {
    TestStage stage;
    // Set before the icon is made, since the icon takes its look from the player's form when it is
    // filled.
    the<UserData>().getUserInfo().shaper_ = "4_leader";
    auto& icon = addIcon(stage, award("1_lgweapon")).showName();
    icon.addLongCall();
    EXPECT_THAT(picturesOf(icon), Contains("401_lgweapon"));
    stage.press(icon.pos).wait(0.35);
    EXPECT_THAT(stage.text("eTitle"), StartsWith("Mountain Cleaver"));
    stage.release();

    // An empty form brings back the weapon's own picture and name, even though the player's form
    // is still 4_leader.
    icon.showGodOtherShaper({});
    EXPECT_THAT(picturesOf(icon), Contains("1_lgweapon"));
    EXPECT_THAT(icon.getNameLabel().text(), StartsWith("Heaven's Edge"));
}

TEST(ComStuffHead, OnlyATooltipOrATravelledFingerStopsTheTap) {
    TestStage stage;
    auto& icon = addIcon(stage, award("gold"));
    int taps = 0, longPresses = 0;
    icon.onClick = [&] { ++taps; };
    icon.addLongCall();

    // A finger may travel 10 and still tap; from 11 on it doesn't, as the next gesture shows.
    stage.press(icon.pos).moveTo(icon.pos + Point{10, 0}).release();
    EXPECT_EQ(taps, 1);
    // The same 11 also cancels the long press, so holding for 0.4 s opens nothing.
    stage.press(icon.pos).moveTo(icon.pos + Point{11, 0}).wait(0.4);
    EXPECT_FALSE(stage.isOpen<StuffInfoTip>());
    // Releasing the travelled finger must not count as a tap. The new press is checked at 0.25 s,
    // before the tooltip is due.
    stage.release().press(icon.pos).wait(0.25);
    EXPECT_FALSE(stage.isOpen<StuffInfoTip>());
    // Brings the hold to 0.35 s, where the tooltip opens; a move of 5 is too short to close it.
    stage.wait(0.1).moveTo(icon.pos + Point{5, 0});
    EXPECT_TRUE(stage.isOpen<StuffInfoTip>());
    stage.release();
    EXPECT_FALSE(stage.isOpen<StuffInfoTip>());
    // With the tooltip already open, travelling 11 closes it before the finger is lifted.
    stage.press(icon.pos).wait(0.35).moveTo(icon.pos + Point{0, 11});
    EXPECT_FALSE(stage.isOpen<StuffInfoTip>());
    stage.release();
    // Three gestures have ended since the first tap, and none of them added to the count.
    EXPECT_EQ(taps, 1);

    // A handler given here takes the place of the tooltip. Holding for a whole second calls it
    // once, without repeats, and as no tooltip opened the release still taps: taps goes from 1 to
    // 2.
    icon.addLongCall([&] { ++longPresses; });
    stage.press(icon.pos).wait(1).release();
    EXPECT_EQ(longPresses, 1);
    EXPECT_EQ(taps, 2);
}

TEST(ComStuffHead, ItsTooltipStaysOnTheScreenAndGoesWithIt) {
    TestStage stage{TestStage::Options{.stage = {.window = {1334, 667}}}};
    // Close to the left edge, close to the right edge, and in the middle, where the text is made
    // eleven or more lines tall.
    for (const Point place : {Point{40, 100}, Point{1300, 490}, Point{667, 400}}) {
        StuffInfo stuff = award("gold");
        for (int i = 0; place.y == 400 && i < 10; ++i) stuff.desc_ += "\nAnother line.";
        auto& icon = addIcon(stage, stuff, place);
        icon.addLongCall();
        stage.press(icon.toWorld({})).wait(0.35);
        const Rect tip = stage.all<StuffInfoTip>().at(0)->worldBox();
        // The intersection equals the tooltip's box only if no part of it lies outside the window.
        EXPECT_EQ(tip.intersected({{}, {1334, 667}}), tip);
        // The tall tooltip is exempt: it must fit the screen but may cover the icon.
        if (place.y != 400) EXPECT_FALSE(tip.contains(icon.toWorld({})));
        // The icon goes while the finger is still down, and its tooltip must go with it. The
        // release afterwards leaves no touch behind for the next round.
        icon.remove();
        EXPECT_FALSE(stage.isOpen<StuffInfoTip>());
        stage.release();
    }
}

TEST(StuffInfoTip, CountsWhatThePlayerOwnsAndGrowsWithItsText) {
    TestStage stage{account().gold(500).stuff("19_card_patch", 7)};
    const struct {
        // A row without a count expects the number to be hidden. An empty titleEnd accepts any
        // title.
        std::string id, titleEnd, count;
    } cases[] = {{"gold", "Gold", "500"}, {"19_card_patch", " Shard", "7"}, {"19_card", ""}, {"1_weapon", "Sword"}};
    for (const auto& [id, titleEnd, count] : cases) {
        auto& tip = stage.add<StuffInfoTip>(award(id, 3));
        EXPECT_THAT(stage.text("eTitle"), EndsWith(titleEnd));
        // A hidden number is read as an empty text. The 3 of the award must not appear: gold shows
        // the 500 of the account.
        EXPECT_EQ(stage.shows("eNum") ? stage.text("eNum") : "", count) << id;
        EXPECT_EQ(tip.size.height - stage.get("desc").size.height, 156);
        tip.remove();
    }
}

TEST(ComStuffHead, EveryThingOfTheTablesHasItsOwnPictureAndAName) {
    TestStage stage{account()};
    const DICT& dict = the<DICT>();
    auto& icon = stage.add<ComStuffHead>();
    for (const Json& table :
         {dict.serverBaseCardDict, dict.serverBaseItemDict, dict.serverbaseEquipDict, dict.serverBaseTempleItemDict,
          dict.serverBaseStarFaceHero, dict.serverbaseArmorDict, dict.serverBaseWeaponBaby, dict.serverBaseLweapon,
          dict.serverLgWeaponCfg, dict.serverHaremCfg, dict.haremItemCfg, dict.serverGetWayCfg}) {
        // With an empty table the loop below would check nothing and still pass.
        ASSERT_FALSE(table.empty());
        for (const auto& [id, row] : table.members()) {
            icon.updateUI(award(id));
            EXPECT_NE(icon.headSp().file(), placeholder) << id;
            EXPECT_NE(icon.getNameLabel().text(), "???") << id;
        }
    }
}

TEST(ComStuffHead, AllKindsSideBySide) {
    TestStage stage{account().full()};
    const DICT& dict = the<DICT>();
    const auto first = [](const Json& table) { return table.members().at(0).key; };
    std::vector<StuffInfo> things;
    // The order matters, because lines further down pick things by index: 5 is 1_item, 9 is
    // 19_card, 12 is 46_weapon, 14 is 17_treasure. Ids that begin with g, gold and guild_exp, get
    // a large count and the rest get 3.
    for (const char* id :
         {"gold", "coin", "statima", "guild_exp", "wood", "1_item", "1_box", "101_gem", "2_ititle", "19_card",
          "19_card_patch", "19_card_message", "46_weapon", "37_weapon_patch", "17_treasure", "5_lgweapon"})
        things.push_back(award(id, id[0] == 'g' ? 12'500 : 3));
    // These follow at 16 to 21, so 16 is the first armour and 17 the first row of
    // serverBaseLweapon.
    for (const Json& table : {dict.serverbaseArmorDict, dict.serverBaseLweapon, dict.serverBaseTempleItemDict,
                              dict.serverBaseStarFaceHero, dict.serverHaremCfg, dict.haremItemCfg})
        things.push_back(award(first(table)));
    things[12].refinelv_ = things[14].refinelv_ = 12;
    things.emplace_back(the<CardData>().getBaseCardByCid("1_card").skills_[0]);
    things.emplace_back(the<LeaderData>().getLeaderInfo().decorations_.begin()->second);
    things.emplace_back(HaremPetModule(first(dict.serverHaremPetCfg)));
    things.emplace_back(TempleModule(first(dict.serverBaseTempleDict)));

    stage.add<ColorLayer>(Color::hex(0x22262e));
    std::vector<ComStuffHead*> icons;
    const auto add = [&](const StuffInfo& thing) -> ComStuffHead& {
        auto& icon = stage.add<ComStuffHead>(thing).showName();
        // Nine icons to a row; icon 10 lands in column 1 of row 1, at 95 + 143 = 238 and 675 - 182
        // = 493. The sums are unsigned: the fourth row sits at 129, and a fifth would wrap round
        // instead of going below zero.
        icon.pos = {95 + icons.size() % 9 * 143, 675 - icons.size() / 9 * 182};
        icon.addLongCall();
        return *icons.emplace_back(&icon);
    };
    for (const StuffInfo& thing : things) add(thing).showCardAnime().showNum();
    stage.wait(0.15);
    // Runs before the variants below are added, so just the plain icons are held and compared with
    // their tooltips.
    for (ComStuffHead* icon : icons) {
        SCOPED_TRACE(icon->stuffInfo().myId_);
        EXPECT_NE(icon->headSp().file(), placeholder);
        stage.press(icon->pos).wait(0.35);
        EXPECT_THAT(stage.text("eTitle"), StartsWith(icon->stuffInfo().name_));
        stage.release();
    }

    // A copy, so the icon already on the stage keeps its record.
    StuffInfo starred = things[17];
    starred.star_ = 9;
    add(starred).showMaxStar().showLWeaponStar();
    add(things[9]);
    add(things[12]).showLv("Lv.40").setNewTip(true);
    add(things[16]).showEquipedLb(true);
    add(things[5]).showNum(2);
    add(things[5]).showNum(20).setDarkEx(true);
    add(things[14]).setDark();
    stage.frame().shot("icons");
    // Icon 10 is the 19_card_patch. The finger stays down, since a release would close the tooltip
    // before the picture is taken.
    stage.press(icons[10]->pos).wait(0.35).shot("icons-tooltip");
}

}  // namespace

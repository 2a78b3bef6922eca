/*
 * Plays the battle's named animations and checks that something can be seen about halfway through.
 * An animation gets a strip of five clipped windows with a figure in each, and a single frame
 * carries the figures to five different moments. Five strips fill a sheet, which is then shot.
 */
#include <gtest/gtest.h>

#include "app/Common/Figures/ArmatureFile.h"
#include "app/TestStage.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Figure.h"

// Each animation that the battle plays by name is there, and shows something. With SHOTS_DIR each leaves a film strip.
TEST(BattleShows, AreAllThereAndCanBeSeen) {
    struct Reel {
        std::string file;
        std::vector<std::string> animations;
        Size stage;  // that it plays on, around its origin
    };
    // A smaller stage size shows the figure larger, so FB001 and extra stand here twice, once for
    // animations that need the full design size and once for others.
    const Reel reels[] = {
        {ArmatureFile::common("FB001"),
         {"ready go", "Reinforce", "MyReinforce", "KO", "winBg", "failBg", "win"},
         designSize},
        {ArmatureFile::common("FB001"), {"rotateLight", "star1", "star2", "star3"}, {890, 500}},
        {ArmatureFile::common("extra"), {"bossCome", "lowHP"}, designSize},
        {ArmatureFile::common("extra"), {"warning1", "befall", "revive", "pvpBottom"}, {890, 500}},
        {ArmatureFile::common("effect"), {"critical", "attackVoid", "criticalVoid"}, {710, 400}},
        {ArmatureFile::common("blast"), {"blast"}, {710, 400}},
        {ArmatureFile::common("flashlight"),
         {"flashlight", "flashlight-diguang", "flashlight2", "flashlight-diguang2", "lighteffect"},
         {710, 400}},
        {ArmatureFile::common("touchArrow"), {"zhunxin"}, {267, 150}},
        {ArmatureFile::common("Zdzz"), {"ZzCome", "ZzGo"}, {267, 150}},
        {ArmatureFile::shapeshift("a02"), {"a02Shapeshift"}, {2000, 1125}},
    };
    constexpr int frames = 5, stripsOnASheet = 5;
    constexpr Size cell{designSize.width / frames, designSize.height / stripsOnASheet};
    TestStage stage;
    int strips = 0;
    for (const auto& [file, animations, size] : reels) {
        for (const std::string& animation : animations) {
            std::vector<Figure*> figures;
            for (int i = 0; i < frames; ++i) {
                Node& window = stage.add<Node>();
                window.size = cell;
                // Strips fill a sheet from the top: after 6 strips, 6 % 5 + 1 puts the next
                // window's origin two cell heights below the upper edge.
                window.pos = {cell.width * i, designSize.height - cell.height * (strips % stripsOnASheet + 1)};
                window.clips = true;
                Node& ground = window.add<Sprite>("IMGUI/BattleField/fightBg/1.jpg");
                ground.pos = cell.center();
                ground.setScale(0.3f);
                Figure& figure = *figures.emplace_back(&window.add<Figure>(file));
                figure.pos = cell.center();
                figure.setScale(cell.width / size.width);
                // A frame advances a figure by speed times frameTime, so figure i lands at (i +
                // 0.6) / 5 of the length: 0.12, 0.32, 0.52, 0.72 and 0.92. This avoids the very
                // start and end, where an effect may show nothing.
                figure.speed = figure.lengthOf(animation) * (i + 0.6) / frames / Stage::frameTime;
                figure.play(animation);
            }
            stage.frame();
            // The strip remains on the stage while later ones play, and must hold its moments
            // until the sheet is shot.
            for (Figure* figure : figures) figure->stop();
            EXPECT_FALSE(figures[frames / 2]->bounds().empty()) << animation;
            // The reels name 30 animations, which makes six full sheets. Strips beyond a multiple
            // of five would get no picture, as a sheet is shot only once it is full.
            if (++strips % stripsOnASheet == 0) stage.shot("shows" + std::to_string(strips / stripsOnASheet));
        }
    }
}

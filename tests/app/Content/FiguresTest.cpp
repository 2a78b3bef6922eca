/*
 * Loads the built figures, plays their animations and takes pictures of them. BuiltFigures plays
 * the animations of the figure files through and compares what is heard with the events in the
 * data. Another test holds some units to what a battle relies on: their bones, their facing and
 * the events of their attack. FilmStrips sets moments of an animation side by side and asks that
 * the poses differ. Throughout, a figure's speed is chosen so that one frame carries it to the
 * wanted time.
 */
#include <gmock/gmock.h>

#include "app/Content/Resources.h"
#include "app/TestStage.h"
#include "engine/draw/ColorLayer.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Figures.h"
#include "engine/text/Label.h"

namespace {

using namespace testing;

const Color ground{196, 190, 156};

std::string unit(const std::string& id) {
    return "Img/Fight/armature/Hero/" + id + "/" + id + ".ExportJson";
}

// Its events, then how it came to its end.
std::vector<std::string> playThrough(Stage& stage, Figure& figure, const std::string& animation) {
    std::vector<std::string> heard;
    figure.onFrameEvent = [&](const std::string& text) { heard.push_back(text); };
    figure.onComplete = [&](const std::string&) { heard.emplace_back("ended"); };
    // A looping animation does not complete by itself, so it is stopped after its first round; the
    // frames that follow would add further loops to heard.
    figure.onLoopComplete = [&](const std::string&) {
        heard.emplace_back("looped");
        figure.stop();
    };
    // At this speed one frame covers the whole length, so three are enough to hear the events and
    // the end.
    figure.speed = figure.lengthOf(animation) / Stage::frameTime;
    figure.play(animation);
    stage.frames(3);
    return heard;
}

// The figures are dealt into lots, which run side by side.
constexpr size_t lots = 8;
using BuiltFigures = TestWithParam<size_t>;
// The parameter is a lot's first index: lot 3 takes files 3, 11, 19 and so on.
INSTANTIATE_TEST_SUITE_P(Content, BuiltFigures, Range(size_t(0), lots));

TEST_P(BuiltFigures, LoadAndPlayEachAnimationThrough) {
    TestStage stage;
    const std::vector<std::string> files = resourcesEndingIn({".ExportJson"});
    // With more files than lots, no lot is left without a figure.
    ASSERT_GT(files.size(), lots);
    stage.add<ColorLayer>(ground);
    for (size_t i = GetParam(); i < files.size(); i += lots) {
        SCOPED_TRACE(files[i]);
        const auto data = the<Figures>().get(files[i]);
        ASSERT_THAT(data->animations, Not(IsEmpty()));
        for (const FigureData::Bone& bone : data->bones)
            for (const FigureData::Display& display : bone.displays) EXPECT_TRUE(display.picture) << display.file;
        Figure& figure = stage.add<Figure>(files[i]);
        for (const auto& [name, animation] : data->animations) {
            // The events in the order of the data, then the one way of ending that fits the
            // animation.
            std::vector<std::string> expected;
            for (const FigureData::Event& event : animation.events) expected.push_back(event.text);
            expected.emplace_back(animation.loops ? "looped" : "ended");
            EXPECT_EQ(playThrough(stage, figure, name), expected) << name;
        }
        // Without speed the figure holds still for the lot's picture.
        figure.speed = 0;
        figure.play(figure.hasAnimation("idle") ? "idle" : data->animations.begin()->first);
        // i / lots is the figure's number within its lot, and a row holds five. Number 7 is in
        // column 2 of row 1, at 670, 265. Number 15 comes back to the place of number 0.
        figure.pos = {150 + i / lots % 5 * 260, 510 - i / lots / 5 % 3 * 245};
    }
    stage.shot("lot" + std::to_string(GetParam()));
}

TEST(ContentFigures, UnitsFaceLeftAndGiveTheBattleWhatItAsksFor) {
    // The expected lists give the events of one attack in order, so a unit that strikes five
    // times, like a02, has five entries before its end.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"13", {"ATTACK", "ended"}},
        {"8", {"SHOT", "ended"}},
        {"9", {"SHOT", "ended"}},
        {"38", {"ATTACK", "ATTACK", "ended"}},
        {"a02", {"ATTACK", "ATTACK", "ATTACK", "ATTACK", "ATTACK", "ended"}},
        {"M01", {"ATTACK", "ended"}},
        {"s06", {"ATTACK", "ended"}},
    };
    TestStage stage;
    for (const auto& [id, attack] : cases) {
        SCOPED_TRACE(id);
        Figure& figure = stage.add<Figure>(unit(id));
        for (const char* bone : {"bHit", "BUFF", "HP", "SHOT", "FL"}) ASSERT_TRUE(figure.bone(bone)) << bone;
        // The units face left, so a shot starts on the negative side of the origin.
        EXPECT_LT(figure.bone("SHOT")->pos.x, 0);
        EXPECT_GT(figure.bone("HP")->pos.y, figure.bone("bHit")->pos.y);
        EXPECT_EQ(playThrough(stage, figure, "attack"), attack);
        for (const char* name : {"idle", "move"}) EXPECT_THAT(playThrough(stage, figure, name), ElementsAre("looped"));
        for (const char* name : {"dead", "win"}) EXPECT_THAT(playThrough(stage, figure, name), ElementsAre("ended"));
        figure.remove();
    }
}

constexpr size_t stripsOnASheet = 4, framesInAStrip = 8;

// Evenly spread, but the nearest gives way to each event.
std::vector<FigureData::Event> momentsOf(const FigureData::Animation& animation) {
    std::vector<FigureData::Event> moments;
    // A loop ends where it starts, so its length is cut into 8 and the end left out. Other
    // animations are cut into 7, which puts the last frame at the end.
    const float gap = animation.length / (framesInAStrip - (animation.loops ? 0 : 1));
    for (size_t i = 0; i < framesInAStrip; ++i) moments.push_back({gap * float(i), ""});
    for (const FigureData::Event& event : animation.events)
        moments[std::min(size_t(event.time / gap + 0.5f), framesInAStrip - 1)] = event;
    return moments;
}

// Answers how many different poses the strip shows.
size_t addStrip(Stage& stage, Node& strip, const std::string& file, const std::string& animation) {
    std::vector<Figure*> frames;
    for (const auto& [time, event] : momentsOf(the<Figures>().get(file)->animations.at(animation))) {
        const Point place{110 + 160 * frames.size(), 0};
        Figure& figure = *frames.emplace_back(&strip.add<Figure>(file));
        figure.pos = place;
        // Each figure gets its own speed, so the single frame below brings it to its own moment.
        figure.speed = time / Stage::frameTime;
        figure.play(animation);
        // frames already counts the new figure, so size 1 means the first one, which bears the
        // animation's name. The others bear their event's text, empty for the evenly spread
        // moments.
        strip.add<Label>(frames.size() == 1 ? animation : event, 18, Color{60, 30, 20}).pos = place - Point{0, 12};
    }
    stage.frame();
    std::set<std::vector<float>> poses;
    for (Figure* figure : frames) {
        figure->stop();
        figure->catchUp();
        std::vector<float> pose;
        for (const Node* bone : figure->children())
            pose.insert(pose.end(), {bone->pos.x, bone->pos.y, bone->rotation, bone->scaleX, float(bone->opacity)});
        // The set keeps equal poses once, so an animation that does not move would count as 1.
        poses.insert(pose);
    }
    return poses.size();
}

struct Reel {
    std::string file;
    // The scale applies to the figures of a strip and not to their labels; lift raises the strip
    // above the bottom of its row.
    float scale = 0.85, lift = 24;
};
using FilmStrips = TestWithParam<Reel>;
const Reel reels[] = {
    {unit("M01")},
    {unit("6")},
    {unit("13")},
    {unit("19")},
    {unit("9")},
    {unit("17")},
    {unit("2")},
    {unit("a01")},
    {unit("b01"), 0.65},
    {unit("s06"), 0.42},
    {unit("Totem01")},
    {unit("z001")},
    {unit("x001")},
    {"Img/UiSpine/longmaibaoxiang/longmaibaoxiang.ExportJson", 0.5, 70},
    {"Img/UiSpine/SLGMarch/SLGMarch.ExportJson"},
    {"Img/Fight/armature/Common/bHit/bHit.ExportJson", 1, 90},
};
// The bare file name becomes the test's name, and gtest wants these to be unique, so a file can
// stand in the reels only once.
INSTANTIATE_TEST_SUITE_P(Content, FilmStrips, ValuesIn(reels),
                         [](const auto& reel) { return Figures::bareName(reel.param.file); });

TEST_P(FilmStrips, ShowEveryAnimationMoving) {
    TestStage stage;
    const auto& [file, scale, lift] = GetParam();
    const auto data = the<Figures>().get(file);
    ASSERT_THAT(data->animations, Not(IsEmpty()));
    auto animation = data->animations.begin();
    for (int number = 1; animation != data->animations.end(); ++number) {
        Node& sheet = stage.add<ColorLayer>(ground);
        // row runs from 3 down to 0, which fills the sheet from the top: the first strip stands at
        // 540 plus lift. The animation advances here and not in the outer loop, so the next sheet
        // goes on where this one was full.
        for (size_t row = stripsOnASheet; row-- > 0 && animation != data->animations.end(); ++animation) {
            Node& strip = sheet.add<Node>();
            strip.pos = {0, 180 * row + lift};
            // At least half of the eight frames must differ, which leaves room for animations that
            // hold a pose.
            EXPECT_GE(addStrip(stage, strip, file, animation->first), 4) << animation->first;
            // The labels are children of the strip as well and keep their size.
            for (Node* frame : strip.children())
                if (dynamic_cast<Figure*>(frame)) frame->scaleX = frame->scaleY = scale;
        }
        stage.shot(Figures::bareName(file) + "-" + std::to_string(number));
        sheet.remove();
    }
}

}  // namespace

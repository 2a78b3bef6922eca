/*
 * Draws small scenes whose right colours can be worked out by hand and checks them in a shot. The
 * tests go from order, tint and blending through filtering and clips to draw calls, texture memory
 * and errors. The fixture's helpers place plain rectangles from their lower left corner and
 * sprites around their middle. One point is one pixel here, so probes can sit right at an edge.
 */
#include "engine/draw/Clips.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Pixels.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/ScrollView.h"

namespace {

constexpr Color black = Color::black, white = Color::white;

struct RendererTest : testing::Test {
    Stage stage;
    Node& root = stage.scene().content();

    ColorLayer& box(Node& parent, Point pos, Color color, Size size = {40, 40}) {
        return addAt<ColorLayer>(parent, pos, color, size);
    }
    // Far larger than the view, so what can be seen of it is the shape of the clip around it.
    ColorLayer& flood(Node& parent, Color color) { return box(parent, {-2000, -2000}, color, {4000, 4000}); }
    // Makes a new picture each time, even for the same colour, so none is shared between sprites.
    Sprite& solid(Point pos, Color color, int side = 40) {
        return addAt<Sprite>(root, pos, Picture(Image(side, side, color)));
    }
};

TEST_F(RendererTest, DrawsByZWithNegativeChildrenUnderTheirParent) {
    ColorLayer& parent = box(root, {100, 100}, red);
    box(parent, {-20, 0}, green).z = -1;
    box(parent, {20, 0}, blue).z = 2;
    // Added last but with the lower z: where the two overlap, from 130 to 160, blue stays on top.
    box(parent, {30, 0}, yellow).z = 1;
    // The green child hides the red box completely, and both vanish with the invisible parent.
    box(box(root, {200, 100}, red), {}, green).parent()->visible = false;
    expectPixels(
        stage.shot(),
        {{{90, 110}, green}, {{110, 110}, red}, {{135, 110}, blue}, {{165, 110}, yellow}, {{210, 110}, black}});
}

TEST_F(RendererTest, OpacityTintAndGreyReachChildrenOnlyWhereANodeSaysSo) {
    const auto family = [this](float x, const std::function<void(Node&)>& change) {
        Node& parent = addAt<Node>(root, {x, 0});
        parent.opacity = 128;
        parent.tint = yellow;
        change(parent);
        box(parent, {}, white);
    };
    // Nothing is passed on here, so even a parent with no opacity leaves its child plain white.
    family(0, [](Node& parent) { parent.grey = Grey::filter, parent.opacity = 0; });
    family(100, [](Node& parent) { parent.passesOpacity = true; });
    family(200, [](Node& parent) { parent.passesTint = true; });
    // Grey goes along with the tint. Yellow then becomes 0.299 * 255 + 0.587 * 255 = 226 in each
    // channel.
    family(300, [](Node& parent) { parent.passesTint = true, parent.grey = Grey::filter; });
    expectPixels(stage.shot(),
                 {{{9, 9}, white}, {{109, 9}, {128, 128, 128}}, {{209, 9}, yellow}, {{309, 9}, {226, 226, 226}}});
}

TEST_F(RendererTest, GreyLooksAndBlends) {
    box(root, {}, {0, 0, 100}, {600, 100});
    Sprite& stone = solid({50, 50}, {200, 100, 50});
    // Stone ignores the node's tint and opacity: 0.4 * (200 + 100 + 50) = 140, although the
    // opacity is 0.
    stone.grey = Grey::stone, stone.tint = red, stone.opacity = 0;
    // The picture's own alpha still counts. White is cut off at 255, and half of it over half of
    // the blue gives (128, 128, 178).
    solid({150, 50}, white.withAlpha(128)).grey = Grey::stone;
    Sprite& filtered = solid({250, 50}, green);
    // Green weighs 0.587, so it turns to 150. Half of that is 75, with 50 of the blue behind it
    // added in the last channel.
    filtered.grey = Grey::filter, filtered.opacity = 128;
    // Additive leaves the background whole, 100 + 100 = 200 in blue; the same picture blended
    // normally at 450 gives 100 + 50.
    solid({350, 50}, {200, 0, 200, 128}).blend = Blend::additive;
    solid({450, 50}, {200, 0, 200, 128});
    box(root, {530, 30}, red).grey = Grey::stone;
    expectPixels(stage.shot(), {{{50, 50}, {140, 140, 140}},
                                {{150, 50}, {128, 128, 178}},
                                {{250, 50}, {75, 75, 125}},
                                {{350, 50}, {100, 0, 200}},
                                {{450, 50}, {100, 0, 150}},
                                {{550, 50}, {102, 102, 102}}});
}

TEST_F(RendererTest, MagnifiedPicturesShowNeitherFringesNorTheirNeighbours) {
    box(root, {}, white, {100, 100});
    const Image halfClear = imageOf(2, 2, [](int column, int) { return column ? Color::clear : white; });
    // Each pixel becomes 40 points wide, with a soft change between white and clear. If the clear
    // pixel's own colour were mixed in, a dark line would show on the white box.
    addAt<Sprite>(root, {50, 50}, Picture(halfClear)).setScale(40);
    // The green picture reaches from 260 to 340. Its outermost pixels are probed, where filtering
    // could pull in colour from pictures stored beside it.
    for (int i = 0; i < 3; ++i) solid({200 + 100 * i, 50}, i == 1 ? green : red, 2).setScale(40);
    expectPixels(stage.shot(), {{{50, 50}, white}, {{260, 10}, green}, {{339, 89}, green}});
}

TEST_F(RendererTest, APictureBetweenPixelsIsFilteredAlsoAmongOnesThatAreNot) {
    solid({200, 50}, red);
    Sprite& moving = addAt<Sprite>(root, {50, 50}, Picture(quarters()));
    solid({300, 50}, red);
    expectPixels(stage.shot(), {{{49, 60}, red}, {{50, 60}, green}});
    // The border between red and green now runs through the middle of pixel 50, so it takes half
    // of each. The still pictures drawn before and after must not decide how this one is filtered.
    moving.pos.x += 0.5f;
    expectPixels(stage.shot(), {{{50, 60}, {128, 128, 0}}});
}

TEST_F(RendererTest, FineStripesShownSmallBlendEvenly) {
    // One column in four is white, so the even mean is 255 / 4 = 64. At this scale a pixel spans
    // about eight columns, and reading only a few of them would give light and dark bands.
    const Image stripes = imageOf(256, 256, [](int column, int) { return column % 4 ? black : white; });
    addAt<Sprite>(root, {100, 100}, Picture(stripes)).setScale(0.13f);
    const Image shot = stage.shot();
    for (int x = 88; x < 112; ++x) expectPixels(shot, {{{x, 100}, {64, 64, 64}}});
}

TEST_F(RendererTest, RectangleClipsNestAndTurn) {
    Node& outer = addAt<Node>(root, {100, 100});
    outer.clips = true, outer.size = {200, 200};
    flood(outer, red);
    Node& diamond = addAt<Node>(outer, {200, 100});
    // Its middle lies on the outer clip's right edge, at (300, 200), and its corners are about 71
    // points away. So (255, 245) is outside it, while (300, 200) is inside it but cut off by the
    // outer clip.
    diamond.clips = true, diamond.size = {100, 100}, diamond.anchor = {0.5, 0.5}, diamond.rotation = 45;
    flood(diamond, green);
    box(outer, {190, 190}, blue);
    // Drawn after both clips, so it shows only if they were undone.
    box(root, {400, 100}, yellow);
    expectPixels(stage.shot(), {{{99, 150}, black},
                                {{100, 150}, red},
                                {{240, 200}, green},
                                {{255, 245}, red},
                                {{300, 200}, black},
                                {{299, 299}, blue},
                                {{299, 300}, black},
                                {{410, 110}, yellow}});
}

TEST_F(RendererTest, AListFadesWhereItGoesOnButNotAtTheScreensEdge) {
    const auto addList = [this](Point pos) -> ScrollView& {
        ScrollView& list = addAt<ScrollView>(root, pos, Size{200, 200}, Direction::both);
        list.setContentSize({400, 400});
        flood(list.content(), white);
        return list;
    };
    // The first list has room around it; the second touches the lower edge of the screen.
    ScrollView &inside = addList({100, 100}), &atTheEdge = addList({400, 0});
    const Color half{128, 128, 128};
    // At the start the content goes on to the right and below, so only those sides fade, to half
    // about 12 points in. The second list goes on below as well but stays white there.
    expectPixels(stage.shot(), {{{101, 298}, white}, {{200, 112}, half}, {{287, 200}, half}, {{500, 1}, white}});
    // At the far end the fading sides are the other two, left and top.
    inside.scrollTo({200, 200});
    atTheEdge.scrollTo({0, 200});
    expectPixels(stage.shot(), {{{298, 101}, white}, {{200, 287}, half}, {{112, 200}, half}, {{500, 187}, half}});
}

TEST_F(RendererTest, AListThatGoesOnByAFewPointsStaysWholeAtEveryScale) {
    Node& front = addAt<Node>(root, {320, 240});
    ScrollView& list = addAt<ScrollView>(front, {-201, -174}, Size{548, 420});
    // Only 15 points more than the list shows. The probe lies 174 points above the list's lower
    // edge, where no fade may reach, whatever the scale rounds to.
    list.setContentSize({548, 435});
    flood(list.content(), white);
    for (float scale = 0.8f; scale < 1; scale += 0.01f) {
        SCOPED_TRACE(scale);
        front.setScale(scale);
        expectPixels(stage.shot(), {{{320, 240}, white}});
    }
}

TEST_F(RendererTest, ShapedClipsCutPicturesAndTouchesAlike) {
    struct Target : ColorLayer {
        using ColorLayer::ColorLayer;
        int touches = 0;
        bool touchBegan(const Touch&) override { return ++touches; }
    };
    // The 200 is the width across: the point (115, 285) is 120 from the middle and already
    // outside.
    DiscClip& disc = addAt<DiscClip>(root, {200, 200}, 200);
    flood(disc, red);
    const Image topLeft =
        imageOf(80, 80, [](int column, int row) { return white.withAlpha(column < 40 && row < 40 ? 99 : 20); });
    PictureClip& mask = disc.add<PictureClip>(Picture(topLeft));
    // The threshold is about 38 of 255, between the two alphas of 99 and 20. Only the picture's
    // upper left quarter lets the target through.
    mask.alphaThreshold = 0.15f;
    Target& target = addAt<Target>(mask, {-200, -200}, green, Size{400, 400});
    target.touch = TouchMode::swallows;
    flood(addAt<DiscClip>(root, {310, 310}, 20), blue);  // finds the stencil as clean as the first did

    const Point opaque{180, 220}, faint{180, 180}, besideMask{280, 200}, besideDisc{115, 285};
    // Inverting swaps inside and outside of the mask, also beside its picture, but the disc around
    // it still cuts both.
    for (const bool inverted : {false, true}) {
        mask.inverted = inverted;
        const Color in = inverted ? red : green, out = inverted ? green : red;
        const Image shot = stage.shot();
        expectPixels(shot, {{opaque, in}, {faint, out}, {besideMask, out}, {besideDisc, black}, {{310, 310}, blue}});
        for (const Point point : {opaque, faint, besideMask, besideDisc}) {
            target.touches = 0;
            stage.tap(point);
            // The target must take a touch exactly where its green can be seen.
            EXPECT_EQ(target.touches == 1, shot.colorAt(point) == green) << point.x << ", " << point.y;
        }
    }
}

TEST_F(RendererTest, ManyPicturesTakeOneCallAndThoseOutOfViewNone) {
    for (int i = 0; i < 100; ++i) {
        solid({i * 10, 100}, Color{uint8_t(i), 0, 0}).blend = i % 2 ? Blend::additive : Blend::normal;
        // The top edge is at -1, just below the view.
        solid({i * 10, -21}, red);
    }
    // Turned, it reaches about 28 points from its middle and so to x 3; unturned it would end at
    // -5. It is the one quad beyond the hundred.
    solid({-25, 300}, red).rotation = 45;  // only its tip shows
    expectPixels(stage.shot(), {{{0, 300}, red}});
    EXPECT_EQ(the<Renderer>().stats().drawCalls, 1);
    EXPECT_EQ(the<Renderer>().stats().quads, 101);
}

TEST_F(RendererTest, PicturesOfSeveralPagesStillTakeOneCall) {
    for (int i = 0; i < 20; ++i)
        addAt<Sprite>(root, {50 + i * 10, 20}, Picture(Image(511, 511, {uint8_t(i), 9, 9}))).setRegion({{}, {10, 10}});
    stage.shot();  // in which the atlas grows
    expectPixels(stage.shot(), {{{50, 20}, {0, 9, 9}}, {{240, 20}, {19, 9, 9}}});
    EXPECT_EQ(the<Renderer>().stats().drawCalls, 1);
}

// Far more pixels than the atlas holds, within one frame too, while one picture stays throughout.
TEST_F(RendererTest, TextureMemoryStaysBoundedAsScreensComeAndGo) {
    solid({20, 20}, yellow);
    stage.shot();
    // Seventy pictures of 511 x 511 at 4 bytes a pixel are about 73 million bytes, more than the
    // 64 MiB allowed below. Some must make way within the frame without spoiling what was already
    // drawn. The second round checks that few pictures still come out right afterwards.
    for (const int pictures : {70, 10}) {
        Node& screen = root.add<Node>();
        addAt<Sprite>(screen, {600, 400}, Picture(Image(600, 600, blue)));
        for (int i = 0; i < pictures; ++i) {
            Sprite& sprite = addAt<Sprite>(screen, {50 + i * 10, 20}, Picture(Image(511, 511, {uint8_t(i * 3), 9, 9})));
            sprite.setRegion({{}, {10, 10}});
        }
        const Image shot = stage.shot();
        expectPixels(shot, {{{20, 20}, yellow}, {{600, 400}, blue}});
        for (int i = 0; i < pictures; ++i) expectPixels(shot, {{{50 + i * 10, 20}, {uint8_t(i * 3), 9, 9}}});
        screen.remove();
        stage.frame();
    }
    stage.shot();
    EXPECT_LE(the<Renderer>().stats().textureBytes, 64u << 20);
}

TEST_F(RendererTest, ANodeThatThrowsWhileItDrawsSpoilsNoOther) {
    struct Broken : Node {
        void draw(Renderer&, const Paint&) override { throw std::runtime_error("broken"); }
    };
    // It throws inside an open clip. Unless that clip is undone, the box at (100, 100) would be
    // cut off by the little disc.
    root.add<DiscClip>(10).add<Broken>();
    box(root, {100, 100}, red);
    expectPixels(stage.shot(), {{{110, 110}, red}});
    EXPECT_EQ(stage.takeErrors().size(), 1u);
}

// The small one stands for all that a screen shows besides its background.
TEST_F(RendererTest, SpreadsWhatIsNewOverFramesButNotInAShot) {
    const auto expectAtMiddle = [](const Image& shot, Color seen) { expectPixels(shot, {{{500, 400}, seen}}); };
    const auto show = [&] {
        root.removeChildren();
        // Added first and very large, so it uses up what one frame takes in and the small red one
        // has to wait for the next.
        solid({500, 400}, green, 1024);
        solid({500, 400}, red, 100);
    };
    show();
    // Draws single frames through the engine, since a shot shows everything at once.
    for (const Color seen : {green, red, red}) {
        *stage.engine().draw();
        expectAtMiddle(the<Renderer>().readFrame(), seen);
    }
    show();
    expectAtMiddle(stage.shot(), red);
}

}  // namespace

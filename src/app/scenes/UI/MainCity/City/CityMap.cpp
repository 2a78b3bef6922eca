/*
 * Builds the city's landscape from a theme and keeps its layers moving together. The constructor
 * picks the theme by fashion, and `init` makes the three layers before it puts buildings, figures
 * and particles on them. Only the front layer lies in the scroll view; in each frame the other two
 * are placed according to its position. Taps on buildings pass through `cbBuildBtn`, which lets
 * one through per frame, to the callback given at construction. The street's walkers start when
 * the scene is entered, not in `init`.
 */
#include "app/scenes/UI/MainCity/City/CityMap.h"

#include "app/Common/Lists/QVScrollView.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "engine/base/Random.h"
#include "engine/draw/FrameAnimation.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Particles.h"

namespace {

// The narrower a layer, the less it travels. While the front moves by 486, the middle moves by 370
// and the back by 120.
constexpr float frontWidth = 1820, middleWidth = 1704, backWidth = 1454, middleY = 330;
// The values serve as indices into the arrays of layers and into a theme's animations, so their
// order must match those. `sky` is known to `addLife` alone; a building must not use it.
enum Depth { front, middle, back, sky };

// In the front layer. Walkers lie about 1,900.
constexpr int animationZ = 3, buildingZ = 4, particleZ = 5, overWalkersZ = 3000;

struct Site {
    int id;
    Depth layer;
    Point point;
};
// Each id becomes a key in `buildBtnArr`, so it may stand here only once.
constexpr Site sites[] = {
    {12, front, {1060, 330}}, {1, front, {360, 306}},  {2, front, {570, 339}},  {3, front, {393, 512}},
    {4, front, {1296, 348}},  {7, front, {1617, 214}}, {9, front, {817, 379}},  {10, front, {1652, 344}},
    {13, front, {100, 350}},  {14, front, {240, 500}}, {5, middle, {520, 193}}, {6, middle, {1100, 230}},
    {8, middle, {863, 206}},  {11, back, {540, 610}},
};

struct Emitter {
    std::string_view file;
    Depth layer;
    Point point;
    float scale = 1;
};

// Shifts each axis on its own by a random amount, up to `x` or `y` to either side.
Point near(Point point, int x, int y) {
    return point + Point{the<Random>().between(-x, x), the<Random>().between(-y, y)};
}

}  // namespace

// What a theme leaves out keeps its default. With two animations given, the third is empty and the
// back layer gets no figure.
struct CityMap::Theme {
    std::vector<std::string_view> fashions;
    std::string folder;
    std::string_view figure;
    std::array<std::string_view, 3> animations;  // by layer
    std::vector<Emitter> emitters{};
    bool birds = false, kites = false;
    bool buildingsOverWalkers = false;
    float campShift = 0;
    BuildBtn::Variant plates = BuildBtn::Variant::plain;
};

const CityMap::Theme& CityMap::themeOf(std::string_view cityFashion) {
    // Static, because the map holds a reference to its theme for as long as it lives. The first
    // entry must stay first, as it is the fallback.
    static const Theme themes[] = {
        {.fashions = {},
         .folder = "IMGUI/MainCityRes/City/",
         .figure = "Img/UiSpine/ZCDH/ZCDH.ExportJson",
         .animations = {"ZCDH1", "ZCDH2", "ZCDH3"},
         .emitters = {{"Particle/city/mliuye.plist", sky, {667, 0}},
                      {"Particle/city/yancong1.plist", front, {388, 395}, 0.5f},
                      {"Particle/city/taohua1.plist", middle, {950, 120}, 1.5f}},
         .birds = true},
        {.fashions = {"1_fashion", "15_fashion"},
         .folder = "IMGUI/MainCityRes/City/CitySuit/citySuit1/",
         .figure = "Img/UiSpine/ZCDH1/ZCDH1.ExportJson",
         .animations = {"ZCDH1", "ZCDH2", "ZCDH3"},
         .emitters = {{"Particle/city/particle1/xuehua.plist", sky, {667, 375}},
                      {"Particle/city/particle1/pyan3.plist", front, {660, 225}, 0.5f},
                      {"Particle/city/particle1/qiqiu1.plist", middle, {950, 120}, 1.5f}},
         .buildingsOverWalkers = true,
         .campShift = -18,
         .plates = BuildBtn::Variant::plateAside},
        {.fashions = {"2_fashion", "16_fashion"},
         .folder = "IMGUI/MainCityRes/City/CitySuit/citySuit2/",
         .figure = "Img/UiSpine/ZCDH2/ZCDH2.ExportJson",
         .animations = {"ZCDH1", "ZCDH2"},
         .kites = true,
         .buildingsOverWalkers = true,
         .campShift = -18},
        {.fashions = {"17_fashion", "18_fashion", "19_fashion"},
         .folder = "IMGUI/MainCityRes/City/CitySuit/citySuit3/",
         .figure = "Img/UiSpine/ZCDH3/ZCDH3.ExportJson",
         .animations = {"ZCDH31", "ZCDH32", "ZCDH33"},
         .emitters = {{"Particle/city/particle3/xh.plist", front, {500, 395}},
                      {"Particle/city/particle3/xh01.plist", front, {600, 395}},
                      {"Particle/city/particle3/xh02.plist", front, {800, 395}}},
         .birds = true},
    };
    // "16_fashion" finds the third entry, the one with kites. The first entry lists no fashions,
    // so it is reached only when nothing matches.
    for (const Theme& theme : themes)
        if (std::ranges::count(theme.fashions, cityFashion) > 0) return theme;
    return themes[0];
}

CityMap::CityMap(std::string_view cityFashion, Callback<int> callback)
    : theme_(themeOf(cityFashion)), callback_(std::move(callback)) {}

void CityMap::init() {
    n3Node = &add(makeLayer("n3", backWidth));
    n2Node = &add(makeLayer("n2", middleWidth));
    n2Node->pos.y = middleY;
    scroll = &add<QVScrollView>(QVScrollView::Params{{{}, designSize}, Direction::horizontal});
    n1Node = &scroll->addScrollNode(makeLayer("n1", frontWidth));
    n1Node->clips = true;  // what overhangs would move the ends of the way
    scroll->setBounceable(false);
    scroll->setHWidth(frontWidth);
    scroll->setTouchSwallowEnabled(false);
    setAnimating(true);  // in every frame, so that the layers glide as one
    // Both calls need the layer pointers set above.
    addBuildings();
    addLife();
}

// The back layer hangs from the top, and has no holes.
Owned<Node> CityMap::makeLayer(const std::string& name, float width) const {
    const bool isBack = name == "n3";
    Owned<Node> layer = make<Node>();
    layer->name = name + "Node";
    layer->size = {width, designSize.height};
    // The left half is held by its left edge at 0 and the right half by its right edge at `width`.
    // The back layer's halves are held by their tops at the full height, the others by their
    // bottoms at 0.
    for (const int right : {0, 1}) {
        auto& half = layer->add<Sprite>(theme_.folder + name + (right ? "BgR" : "BgL") + (isBack ? ".jpg" : ".png"));
        half.anchor = {right, isBack};
        half.pos = {right * width, isBack * designSize.height};
    }
    return layer;
}

void CityMap::addBuildings() {
    // In the order of `Depth`.
    Node* const layers[] = {n1Node, n2Node, n3Node};
    for (const auto& [id, layer, point] : sites) {
        // `building(12)` is then null, so callers must be ready for that.
        if (id == 12 && GAME_OPEN) continue;
        auto& building = layers[layer]->add<BuildBtn>(id, theme_.plates);
        // Only building 5 moves with the theme: a shift of -18 takes it from 520 to 502.
        building.pos = point + Point{id == 5 ? theme_.campShift : 0, 0};
        // Walkers have a z of 2000 less their y, for example 1900 at y 100. A z of 4 puts the
        // building behind them and 3000 in front.
        building.z = theme_.buildingsOverWalkers ? overWalkersZ : buildingZ;
        building.onClick = [this, tapped = id] { cbBuildBtn(tapped); };
        // Looks through the buildings when it is called, not now, so those placed later in this
        // loop count as well.
        building.isForeignSign = [this](Point world) {
            return std::ranges::any_of(buildBtnArr, [&](const auto& other) { return other.second->hasSignAt(world); });
        };
        buildBtnArr[id] = &building;
    }
}

BuildBtn* CityMap::building(int id) const {
    const auto found = buildBtnArr.find(id);
    return found == buildBtnArr.end() ? nullptr : found->second;
}

// Buildings that overlap all hear the finger lift, the one in front first.
void CityMap::cbBuildBtn(int id) {
    const uint64_t frame = the<Director>().frameCount();
    // The first report in a frame stores its number and passes. A second in the same frame finds
    // that number already there and is dropped, so one tap opens one building.
    if (std::exchange(lastReportFrame_, frame) != frame) callback_(id);
}

void CityMap::scrollTo(float x) {
    // A movement still running would carry the layer away from `x` again.
    n1Node->stopAllActions();
    scroll->scrollTo({x, 0});
    // Moves the other layers at once, not only with the next frame.
    onScroll();
}

// All three reach their right ends together.
void CityMap::onScroll() {
    // Runs from 0 to -1. At -243 it is -0.5, which puts the middle layer at -185 and the back one
    // at -60.
    const float share = n1Node->pos.x / (frontWidth - designSize.width);
    n2Node->pos.x = share * (middleWidth - designSize.width);
    n3Node->pos.x = share * (backWidth - designSize.width);
}

void CityMap::onEnter() {
    // Entered again, the city keeps the walkers it has. While `first_newbie_` is set there are
    // none, and `refreshMoveGuy` does nothing either.
    if (!bSetMoveGuy && !the<UserData>().getUserInfo().first_newbie_) setMoveGuy();
    doMyPause();
}

void CityMap::addLife() {
    // The fourth is the map itself, so what hangs in the sky stays in place while the layers
    // scroll.
    Node* const layers[] = {n1Node, n2Node, n3Node, this};
    constexpr Point middles[] = {{910, 375}, {852, 45}, {727, 375}};
    for (const Depth layer : {front, middle, back}) {
        if (theme_.animations[layer].empty()) continue;
        auto& life = layers[layer]->add<Figure>(theme_.figure);
        life.play(theme_.animations[layer]);
        life.pos = middles[layer];
        life.z = animationZ;
    }
    for (const Emitter& emitter : theme_.emitters) {
        auto& particles = layers[emitter.layer]->add<Particles>(emitter.file);
        particles.pos = emitter.point;
        particles.setScale(emitter.scale);
        particles.z = particleZ;
    }
    if (theme_.kites) addKites();
    if (!theme_.birds) return;
    // The first birds all wait 1; those sent later by the timer each draw their own wait.
    sendBirds(1);
    every(2, [this] { sendBirds({}); });
}

void CityMap::sendBirds(std::optional<double> wait) {
    std::vector<std::string> frames;
    for (int frame = 1; frame <= 8; ++frame)
        frames.push_back(formatText("IMGUI/MainCityRes/City/bird/bird%04d.png", frame));
    Random& random = the<Random>();
    for (auto count = random.between(1, 3); count > 0; --count) {
        auto& bird = n2Node->add<FrameAnimation>(frames, 1 / 15.0);
        bird.pos = {400, -200};
        const double flight = random.between(144, 216) / 10.0;
        const Point first = near({1800, 400}, 200, 80), second = near({2000, 700}, 150, 80);
        // A wait drawn here lies between 0 and 4, in steps of 0.2, and a flight lasts from 14.4 to
        // 21.6. The birds shrink to 0.3 as they rise, and remove themselves at the end; without
        // that they would pile up, as the timer keeps sending more.
        bird.run(seq(delay(wait.value_or(random.between(0, 20) * 0.2)),
                     together(bezierTo(flight, first, second, near({1500, 940}, 120, 90)), scaleTo(flight, 0.3f)),
                     removeSelf()));
    }
}

void CityMap::addKites() {
    const auto fly = [this](Node& layer, Point from, Point to) {
        auto& kite = layer.add<Sprite>(theme_.folder + "ZCDH2-feiji.png");
        kite.pos = from;
        // Mirrored only when it flies to the right.
        kite.flipX = to.x > from.x;
        kite.run(forever(seq(moveTo(50, to), place(from))));
    };
    // The two cross in opposite directions on different layers. Each jumps back to its start after
    // a crossing.
    fly(*n3Node, {0, 650}, {2000, 650});
    fly(*n2Node, {2000, 200}, {0, 200});
}

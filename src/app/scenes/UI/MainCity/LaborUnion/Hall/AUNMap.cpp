/*
 * Builds the guild's hall from a near ground that scrolls and a far one that trails behind it,
 * sets the buildings on them and reports the number of a tapped one through callback_. Plain
 * buttons and animated buildings come from two tables, but both end in choose() and both enter
 * their name image in names_, where marks and locks are hung. The walking figures appear only when
 * updateCreatPlayer() is called.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNMap.h"

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Figures/Walkers.h"
#include "app/Common/Lists/QVScrollView.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNMapBtn.h"
#include "engine/base/Random.h"

namespace {

constexpr Size mapSize{2000, 750};
constexpr float pictureScale = 1.469f;
constexpr float startX = -333;
constexpr int walkersZ = 10;

const std::string pictures = "IMGUI/MainCityRes/LaborUnionRes/";

// Positions are those of the ground the building stands on, near or far; namePlace and touchMiddle
// are measured from the building itself.
struct Spot {
    int building;
    std::string_view picture, nameImage;
    bool isNear;
    Size touchSize;  // none: the picture's
    Point touchMiddle;
    Point place, namePlace;
};
constexpr Spot controls[] = {
    {8, "unKeji.png", "8.png", true, {120, 180}, {}, {540, 480}, {0, -66}},
    {4, "unGateBtn.png", "2.png", true, {350, 456}, {}, {1000, 530}, {0, -120}},
    {5, "unPerBtn.png", "6.png", true, {200, 240}, {0, -10}, {1300, 380}, {0, 128}},
    {6, "unMessageBtn.png", "1.png", true, {}, {}, {380, 360}, {0, 104}},
    {7, "", "7.png", false, {100, 200}, {0, -10}, {380, 600}, {0, 72}},
};

constexpr AUNMapBtn::Look buildings[] = {
    {1, "moneyTree-idle", "moneyTree-move", "5.png", {{-100, 80}, {200, 200}}, {1400, 410}, {0, 60}},
    {2, "ding-idle", "ding-move", "4.png", {{-70, -40}, {180, 230}}, {680, 295}, {10, 200}},
    {3, "unshoppersion", "unshoppersion", "3.png", {{-140, -20}, {200, 300}}, {1650, 290}, {-40, 240}},
};
constexpr int moneyTree = 1;

// A ground consists of two pictures anchored at their lower left corner: half 1 stands at x = 0
// and half 2 at 1000, the middle of the map.
Owned<Node> makeLayer(std::string_view prefix, std::string_view ending) {
    Owned<Node> layer = make<Node>();
    layer->size = mapSize;
    for (const int half : {1, 2}) {
        auto& picture = layer->add<Sprite>(pictures + std::string(prefix) + std::to_string(half) + std::string(ending));
        picture.anchor = {};
        picture.pos.x = mapSize.width / 2 * float(half - 1);
        picture.setScale(pictureScale);
    }
    return layer;
}

}  // namespace

void AUNMap::init() {
    far_ = &add(makeLayer("unAftBg", ".jpg"));
    scroll_ = &add<QVScrollView>(QVScrollView::Params{{{}, {designSize.width, 751}}, Direction::horizontal});
    near_ = &scroll_->addScrollNode(makeLayer("unProBg", ".png"));
    near_->clips = true;  // what overhangs would move the ends of the way
    scroll_->setBounceable(false);
    scroll_->setHWidth(mapSize.width);
    scroll_->setTouchSwallowEnabled(false);
    scroll_->scrollTo({startX, 0});
    setAnimating(true);
    // Sets the far ground before the first frame: with the near one at -333 it stands at -166.5.
    animate(0);
    addControls();
    addBuildings();

    // The figures start between x = 700 and 1500, and so within their limits of 200 and 1524.
    walkers_ =
        &near_->add<Walkers>(Walkers::Place{.start = {{700, 88}, {800, 160}}, .left = 200, .right = 1524}, "AUNMapU");
    walkers_->z = walkersZ;
    walkers_->addSwitch(Ui::load(*this, "CSB/MainCity/LaborUnion/AUNMap.csb"));
}

// Half as far as what is near.
void AUNMap::animate(double) {
    far_->pos.x = near_->pos.x / 2;
}

void AUNMap::addControls() {
    for (const Spot& one : controls) {
        // Building 7 has no picture of its own and borrows a common one; its touch area comes from
        // touchSize, not from that picture.
        const std::string picture =
            one.picture.empty() ? "IMGUI/Common/close.png" : pictures + std::string(one.picture);
        auto& button = (one.isNear ? near_ : far_)->add<QVButton>(picture, picture);
        button.pos = one.place;
        button.tag = one.building;
        button.setSelectSacle(0.99f);
        // Only building 8 keeps a touch to itself. The others pass it on, which is why choose()
        // has to deal with two calls.
        button.setTouchSwallowed(one.building == 8);
        if (one.picture.empty()) button.setOOP(0);  // it is painted into the ground
        button.onClick = [this, building = one.building] { choose(building); };
        auto& nameImage = button.add<Sprite>(pictures + "buildname/" + std::string(one.nameImage));
        nameImage.pos = one.namePlace;
        names_[one.building] = &nameImage;
        // For building 5, 200 by 240 around (0, -10) gives a rectangle from (-100, -130) to (100,
        // 110). The name's box is then joined to it, so a tap on the name counts too.
        const Rect house = one.touchSize.width > 0 ? Rect{one.touchMiddle - one.touchSize.center(), one.touchSize}
                                                   : button.btnSp().box();
        const Rect area = house.united(nameImage.box());
        button.zoomRectEx(area.size, area.center());
    }
}

void AUNMap::addBuildings() {
    for (const AUNMapBtn::Look& look : buildings) {
        auto& building = near_->add<AUNMapBtn>(look);
        // The money tree is hidden but still built, and its name still entered, because
        // AUNLayer::showTips() asks for the names of all buildings with a level.
        building.visible = look.id != moneyTree;
        building.onClick = [this, id = look.id] { choose(id); };
        names_[look.id] = &building.nameSp();
        buildBtnArr.push_back(&building);
    }
    // Two timers of unequal length pick a building at random, so the calls follow no even beat.
    for (const double pause : {3.33, 4.33}) every(pause, [this] { the<Random>().pick(buildBtnArr)->setClick(); });
}

// Where two of them meet, both take the touch, and the one in front hears of its end first.
void AUNMap::choose(int building) {
    // The first call wins and a second one in the same frame is dropped; after(0) then opens the
    // way again. The callback comes last, since it may lead out of the hall.
    if (std::exchange(isChosen_, true)) return;
    after(0, [this] { isChosen_ = false; });
    callback_(building);
}

// Needs the members in LaborUnionData, so AUNLayer calls it from updateUI() and not while the map
// is being built.
void AUNMap::updateCreatPlayer() {
    walkers_->show(the<LaborUnionData>().getMyUnMberAnmate());
}

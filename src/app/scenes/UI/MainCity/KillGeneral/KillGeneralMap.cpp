/*
 * Lays out the scrolling map and keeps it in step with KillGeneralData. There are two ways to do
 * so: bringUpToDate() plays the step from one barrier to the next with a flag and a moving arrow,
 * while updateBuilds() throws the buttons away and makes new ones. oldBarrierId_ and takenBoxes_
 * hold what the map shows at the moment, and showAnew() compares them with the store to choose
 * between the two. Taps go out through callback_ as tags.
 */
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralMap.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Lists/QVScrollView.h"
#include "app/Common/Screens/ResDirector.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/scenes/Fight/Result/Fireworks.h"
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralMapBtns.h"
#include "engine/figure/Figure.h"

namespace {

constexpr Size mapSize{2000, 750};
constexpr float pictureScale = 1.469f;
// The offset for the last five sites, and for a map with nothing left to point at.
constexpr float rightEnd = -666;
// The arrow lies above a button that is acting, which rises to 250 on the same land.
constexpr int arrowZ = 300, partyZ = 20;

// Building and box are placed on the land, the flag relative to its building. The two offsets are
// where the land is moved to when the arrow points at the building or at the box.
struct Site {
    Point building;
    int kind;
    Point flag;
    Point box;
    int boxKind;
    float scroll, scrollToBox;
};
// Barrier n is entry n - 1. Barrier 8 stands at 1050 and scrolls by -400, so it appears at 650;
// its box at 1215 scrolls by -530 and appears at 685. Every third box is of kind 2, but the last
// is of kind 1.
constexpr Site sites[GeneralsPass::barriers] = {
    {{230, 480}, 1, {-70, 0}, {270, 370}, 3, 0, 0},
    {{130, 270}, 2, {-70, 0}, {115, 165}, 3, 0, 0},
    {{265, 100}, 3, {-80, 0}, {435, 90}, 2, 0, 0},
    {{600, 130}, 4, {-60, 0}, {705, 250}, 3, 0, 0},
    {{530, 340}, 5, {-60, 0}, {560, 460}, 3, 0, 0},
    {{720, 465}, 3, {-80, 0}, {850, 380}, 2, 0, -175},
    {{890, 260}, 4, {-60, -10}, {900, 140}, 3, -245, -245},
    {{1050, 70}, 1, {-70, 0}, {1215, 140}, 3, -400, -530},
    {{1195, 250}, 3, {-80, 0}, {1060, 330}, 2, -530, -400},
    {{1110, 440}, 2, {-70, 0}, {1330, 420}, 3, -475, -650},
    {{1450, 320}, 5, {-60, 0}, {1455, 200}, 3, rightEnd, rightEnd},
    {{1560, 100}, 3, {-80, -10}, {1735, 75}, 2, rightEnd, rightEnd},
    {{1855, 150}, 4, {-60, 0}, {1870, 270}, 3, rightEnd, rightEnd},
    {{1730, 320}, 2, {-70, -10}, {1700, 425}, 3, rightEnd, rightEnd},
    {{1780, 520}, 6, {-85, 0}, {1900, 435}, 1, rightEnd, rightEnd},
};

const KillGeneralData& store() {
    return the<KillGeneralData>();
}

}  // namespace

void KillGeneralMap::init() {
    scroll_ = &add<QVScrollView>(QVScrollView::Params{{{}, {designSize.width, 751}}, Direction::horizontal});
    land_ = &scroll_->addScrollNode(make<Node>());
    land_->size = mapSize;
    land_->clips = true;  // what overhangs would move the ends of the way
    for (const int half : {1, 2}) {
        auto& picture = land_->add<Sprite>(formatText("IMGUI/MainCityRes/KillGeneralRes/killGeneralBG%d.jpg", half));
        picture.anchor = {};
        // The halves start at 0 and 1000.
        picture.pos.x = mapSize.width / 2 * float(half - 1);
        picture.setScale(pictureScale);
    }
    scroll_->setBounceable(false);
    scroll_->setHWidth(mapSize.width);
    scroll_->setTouchSwallowEnabled(false);

    arrow_ = &land_->add<Sprite>("IMGUI/MainCityRes/KillGeneralRes/KGArrow.png");
    arrow_->z = arrowZ;
    // The arrow has no place yet; onEnter() gives it one through bringUpToDate().
    initBuilds();
}

// From what the store holds by now, so nothing of an older course is left to be told.
void KillGeneralMap::initBuilds() {
    the<KillGeneralData>().setRefreshFiveAm();
    // What is built now counts as shown, so bringUpToDate() plants no flag for barriers beaten
    // earlier.
    oldBarrierId_ = store().getBarrierId();
    takenBoxes_ = store().takenBoxes();
    // The buttons are appended in the order of their numbers, because building(), openBox() and
    // the drops find number n at n - 1.
    for (int barrier = 1; barrier <= GeneralsPass::barriers; ++barrier) {
        const Site& site = sites[barrier - 1];
        auto& building = land_->add<KillGeneralBuildBtn>(barrier, site.kind, site.flag);
        building.name = formatText("barrier%d", barrier);
        building.pos = site.building;
        building.onClick = [this, barrier] { callback_(barrier); };
        buildBtnArr_.push_back(&building);
    }
    for (int id = 1; id <= GeneralsPass::barriers; ++id) {
        auto& box = land_->add<KillGeneralBoxBtn>(id, sites[id - 1].boxKind);
        box.name = formatText("box%d", id);
        box.tag = boxTags + id;
        box.pos = sites[id - 1].box;
        box.onClick = [this, id] { callback_(boxTags + id); };
        boxBtnArr_.push_back(&box);
    }
}

// The arrays hold plain pointers to nodes of the land, so they have to be emptied together with
// the removal.
void KillGeneralMap::clearBuilds() {
    for (KillGeneralBuildBtn* building : buildBtnArr_) building->remove();
    for (KillGeneralBoxBtn* box : boxBtnArr_) box->remove();
    buildBtnArr_.clear();
    boxBtnArr_.clear();
}

void KillGeneralMap::updateBuilds() {
    ResDirector::loadKillGeneralRes(*this, [this] {
        // initBuilds() only appends. Without clearing first, the old buttons would keep their
        // places at the front of the arrays.
        clearBuilds();
        initBuilds();
        updateArrowAndScroll();
    });
}

Node& KillGeneralMap::building(int barrier) const {
    return *buildBtnArr_.at(size_t(barrier - 1));
}

void KillGeneralMap::openBox(int id, Callback<> done) {
    // Noted before the animation starts; otherwise showAnew() would see a difference in the boxes
    // and rebuild the map under the one that is opening.
    takenBoxes_ = store().takenBoxes();
    boxBtnArr_.at(size_t(id - 1))->setBoxOpen(std::move(done));
}

void KillGeneralMap::updateArrowAndScroll() {
    // An openable box goes before the barrier, just as tapBarrier() refuses a fight until it is
    // opened.
    const int box = store().openableBox(), barrier = store().getBarrierId();
    arrow_->visible = box > 0 || barrier > 0;
    float offset = rightEnd;
    if (box > 0) {
        arrow_->pos = sites[box - 1].box + Point{0, 110};
        offset = sites[box - 1].scrollToBox;
    } else if (barrier > 0) {
        arrow_->pos = sites[barrier - 1].building + Point{0, 130};
        offset = sites[barrier - 1].scroll;
    }
    // The place was set afresh above, so stopping in mid-swing leaves no drift, and the swings of
    // several calls don't add up.
    arrow_->stopAllActions();
    arrow_->run(forever(seq(moveBy(0.2, {0, 10}), moveBy(0.2, {0, -10}))));
    // The first call jumps to the offset; later ones let the land glide there.
    if (std::exchange(enterAgain_, true))
        land_->run(moveTo(0.3, {offset, land_->pos.y}));
    else
        scroll_->scrollTo({offset, 0});
}

void KillGeneralMap::bringUpToDate() {
    if (store().getRefreshFiveAm()) return;  // it will be built anew
    if (const int barrier = store().getBarrierId(); barrier != oldBarrierId_) {
        // The barrier that was next until now is the beaten one. With 4 shown and 5 in the store,
        // the flag falls on barrier 4 and 5 is remembered, so a second call plants nothing. The
        // test for a positive number keeps the index valid.
        if (const int beaten = std::exchange(oldBarrierId_, barrier); beaten > 0)
            buildBtnArr_.at(size_t(beaten - 1))->flagSetDrop();
        if (barrier == GeneralsPass::allBeaten) celebrate();
    }
    updateArrowAndScroll();
}

// A box that is just opening stays, and so does all else unless a sweep, a reset or an opened box has gone unseen.
void KillGeneralMap::showAnew() {
    const int barrier = store().getBarrierId();
    // With 4 shown, a store at 4 or 5 can be played as a step, but 7 means a rebuild. After the
    // last barrier the next value is allBeaten, not 16.
    const int next = oldBarrierId_ == GeneralsPass::barriers ? GeneralsPass::allBeaten : oldBarrierId_ + 1;
    const bool atMostOneIsBeaten = barrier == oldBarrierId_ || barrier == next;
    if (atMostOneIsBeaten && store().takenBoxes() == takenBoxes_) return bringUpToDate();
    updateBuilds();
}

void KillGeneralMap::celebrate() {
    // A party still running is replaced. party_ is weak because the party also removes itself when
    // the figure has finished.
    if (party_) party_->remove();
    Node& party = add<Node>();
    party_ = party;
    party.z = partyZ;
    auto& cheer = party.add<Figure>(ArmatureFile::ui("1idle"));
    cheer.pos = GS_SCREEN_CENTER;
    cheer.onComplete = [&party](const std::string&) { party.remove(); };
    cheer.play("allkill");
    showYanhua(party);
    party.every(1, [&party] { showYanhua(party); });
}

void KillGeneralMap::dropBuildBox() {
    using GeneralsPass::group;
    const int first = store().getBarrierId();
    // Only the first barrier of a later group brings new ones: 4, 7, 10 or 13. At 5 the group is
    // already there.
    if (first <= 1 || first % group != 1) return;
    double moment = 0;
    const auto dropIn = [&](KillGeneralMapBtn* one) {
        // The delays add up: buildings at 0.3, 0.6 and 0.9 seconds, their boxes at 1.2, 1.5 and
        // 1.8. Buttons built while their group was closed stay hidden until their turn.
        one->after(moment += 0.3, [one] {
            one->visible = true;
            one->setDrop();
        });
    };
    for (int barrier = first; barrier < first + group; ++barrier) dropIn(buildBtnArr_.at(size_t(barrier - 1)));
    for (int box = first; box < first + group; ++box) dropIn(boxBtnArr_.at(size_t(box - 1)));
}

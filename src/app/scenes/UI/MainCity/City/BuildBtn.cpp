/*
 * Gives a painted building its touch areas, its name plate and a highlight that shows while it is
 * pressed. The areas are computed once, from the size of the building's picture and a table row
 * chosen by id. A touch is then judged in two steps: whether it lies in the building's own shapes,
 * and whether another building's sign has a better claim to it.
 */
#include "app/scenes/UI/MainCity/City/BuildBtn.h"

#include "app/Common/Toolkit.h"
#include "engine/figure/Figure.h"

namespace {

// These three ids get special treatment below, on top of their table row.
constexpr int guildHall = 9, generalsPass = 11, altar = 12;

struct Look {
    Point plate;
    float plateScale, highlightScale;
    Point areaMoves;
    Size areaGrows;
};

// By id, from 1.
constexpr Look looks[] = {
    {{-15, 90}, 1, 0.75f, {}, {}},
    {{10, 80}, 1, 0.5f, {}, {}},
    {{30, 90}, 1, 0.6f, {-10, 0}, {}},
    {{105, 110}, 1, 0.8f, {}, {}},
    {{120, 0}, 0.9f, 0.5f, {20, 0}, {}},
    {{180, -15}, 0.9f, 0.7f, {10, 0}, {}},
    {{-125, 10}, 1, 0.5f, {10, 0}, {0, -10}},
    {{120, 12}, 0.9f, 0.5f, {30, 0}, {0, -10}},
    {{-35, 140}, 1, 1, {}, {0, -100}},
    {{-10, 125}, 1, 0.8f, {-20, 40}, {}},
    {{-27, -41}, 0.9f, 0.6f, {}, {}},
    {{40, -100}, 1, 0.5f, {}, {0, -20}},
    {{115, 100}, 1, 0.5f, {-10, 0}, {0, 10}},
    {{20, 80}, 1, 0.5f, {-10, 0}, {-50, 0}},
};

}  // namespace

BuildBtn::BuildBtn(int id, Variant variant)
    : TapControl({.wakeSeconds = 0.1, .travel = 40, .touch = TouchMode::shares}), id_(id), variant_(variant) {}

// The id must have a row in the table, so 1 to 14; id 1 reads row 0.
void BuildBtn::init() {
    const Look& look = looks[id_ - 1];
    tag = id_;
    const Size whole = make<Sprite>(formatText("IMGUI/MainCityRes/City/btn/%d.png", id_))->size;
    // The area starts out centred on the node, but growth is added to the size alone and so moves
    // only the far edges. A 200 by 100 picture with id 3 gives the origin (-110, -50) and keeps
    // its size.
    touchRect = {look.areaMoves - whole.center(),
                 {whole.width + look.areaGrows.width, whole.height + look.areaGrows.height}};
    if (id_ == guildHall) touchRect1 = {{touchRect.left(), touchRect.top()}, {whole.width - 140, 100}};
    // The size must be set before the origin moves, since the shift uses half of the new size. A
    // 300 by 200 picture gives a size of 200 by 100 and moves the origin by (80, 100).
    if (id_ == generalsPass) {
        touchRect.size = {whole.width / 2 + 50, whole.height / 2};
        touchRect.origin += touchRect.size.center() + Point{-20, 50};
    }
    // This box encloses both areas and may cover ground that belongs to neither; `getIsTouch`
    // decides exactly.
    setTouchBox(touchRect.united(touchRect1));

    auto& highlight = add<Figure>("Img/UiSpine/ddd/ddd.ExportJson");
    highlight.play("ddd");
    highlight.pos = touchRect.center();
    highlight.setScale(look.highlightScale);
    highlight.visible = false;
    armShow = &highlight;

    nameSp_ = &add<Sprite>(formatText("IMGUI/MainCityRes/City/buildname/%d.png", id_));
    nameSp_->pos = id_ == guildHall && variant_ == Variant::plateAside ? Point{30, 140} : look.plate;
    nameSp_->z = 1;
    nameSp_->setScale(look.plateScale);
    if (id_ == altar) nameSp_->opacity = 0;  // the statue speaks for it
    if (GOVERMENT && (id_ == 2 || id_ == 5 || id_ == generalsPass)) {
        nameSp_->visible = false;
        touch = TouchMode::off;
    }
}

bool BuildBtn::getIsTouch(Point point) const {
    return touchRect.contains(point) || touchRect1.contains(point) || (id_ != altar && nameSp_->box().contains(point));
}

bool BuildBtn::hasSignAt(Point world) const {
    return id_ != altar && nameSp_->shown() && nameSp_->box().contains(fromWorld(world));
}

// A point on its own visible sign always counts. Elsewhere in its area it gives way to a foreign
// sign, and with no callback set there is nothing to give way to.
bool BuildBtn::hits(Point world) const {
    return getIsTouch(fromWorld(world)) && (hasSignAt(world) || !isForeignSign || !isForeignSign(world));
}

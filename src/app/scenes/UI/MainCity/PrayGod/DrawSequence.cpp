/*
 * Plays the results of a draw one after another: a bullet flies to a place, the icon bursts out
 * there, and a whole hero gets a screen of its own before the next result starts. doFlash resets
 * the stage and starts at index 0; flashAction, IconAcion and reveal then hand the index along
 * until the results run out and onEnd is called. A touch turns normal mode to fast, which shortens
 * the flights still to come.
 */
#include "app/scenes/UI/MainCity/PrayGod/DrawSequence.h"

#include "app/Common/Awards/PrayGodShowLayer.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "engine/base/Random.h"
#include "engine/draw/NinePatch.h"
#include "engine/figure/Particles.h"

namespace {

float between(int a, int b) {
    return float(the<Random>().between(a, b));
}

}  // namespace

ComStuffHead& showNameOnInk(ComStuffHead& icon) {
    Label& name = icon.showName().getNameLabel();
    name.setColor(Color::mix(name.style().color, Color::white, 0.5));
    const Rect words = name.textBox();
    // The plate is 16 wider and 2 higher than the drawn words, not the label's box, and is centred
    // on them.
    auto& ink = icon.add<NinePatch>("IMGUI/Common/namePlate.png", Size{words.size.width + 16, words.size.height + 2});
    ink.pos = name.box().origin + words.center();
    return icon;
}

// Rows hold up to five and are centred on x 667. Of 10, index 7 is row 1, column 2, at (667, 451).
// Of 7, index 4 is row 1, column 1 of four, at (592, 451). A last row that is not full starts at
// the left column of the row above: of 6, index 5 stands at x 367.
Point DrawSequence::placeOf(int index, int count) {
    constexpr float middle = 667, top = 615, betweenColumns = 150, betweenRows = 164;
    if (count == 1) return {middle, 603};
    int perRow = std::min(count, 5), row = index / perRow, column = index % perRow;
    if (count == 7) {  // three over four
        row = index >= 3;
        perRow = 3 + row;
        column = index - 3 * row;
    }
    return {middle + betweenColumns * (float(column) - float(perRow - 1) / 2), top - betweenRows * float(row)};
}

void DrawSequence::init() {
    touch = TouchMode::shares;
    ui_ = Ui::load(*this, "CSB/MainCity/PrayGod/DrawSequence.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));
}

// The touch is just watched; returning false leaves it unclaimed.
bool DrawSequence::touchBegan(const Touch&) {
    killFlash();
    return false;
}

void DrawSequence::killFlash() {
    // Outside a running show the mode stays as it is, so an idle touch cannot speed up the next
    // one.
    if (mode_ == Mode::normal) mode_ = Mode::fast;
}

void DrawSequence::doFlash(Show show) {
    show_ = std::move(show);
    // Steps left from an earlier show would go on with their old index in the new results, so they
    // are stopped before the stage is cleared.
    stopAllActions();
    ui_.get("results").removeChildren();
    ui_.get("figures").removeChildren();
    ui_.show("singlePanel", false);
    ui_.text("tip", "");

    Node& cover = ui_.get("pgBgOpp");
    cover.opacity = 255;
    cover.run(fadeOut(0.5));
    // The wait outlasts the 0.5 second fade, so the first bullet starts on an uncovered stage. The
    // mode is set back to normal here, as a show may have ended fast.
    after(0.7, [this] {
        mode_ = Mode::normal;
        ui_.text("tip", show_.extraGift);
        ui_.show("singlePanel", show_.onPanel);
        flashAction(0);
    });
}

bool DrawSequence::isHighlighted(const StuffInfo& result) const {
    if (!result.isCard() && result.kind_ != StuffKind::weapon) return false;
    // Tokens count as whole ones here, since just exPatch_ is tested.
    return show_.highlight == (result.exPatch_ ? Highlight::shards : Highlight::wholeOnes);
}

void DrawSequence::flashAction(int index) {
    const int count = int(show_.results.size());
    // An empty show ends here at once. The mode is reset before onEnd, so a new show may be
    // started from it.
    if (index >= count) {
        mode_ = Mode::notRunning;
        return show_.onEnd();
    }
    // Read once per result, so a touch in mid-flight takes effect from the next one.
    const bool fast = mode_ == Mode::fast;
    const double flight = fast ? 0.01 : 0.6;
    if (!fast) {
        auto& bullet = ui_.get("results").add<Particles>("Particle/gachaBullet.plist");
        const Point start{the<Random>().chance(0.5) ? 0 : GS_SCREEN_WIDTH, between(0, 750)};
        bullet.pos = start;
        bullet.z = 1;
        bullet.removesWhenFinished = true;
        bullet.run(seq(bezierTo(flight, start, {between(666, 1000), 258 + between(-100, 100)}, placeOf(index, count),
                                ease::in(0.8)),
                       call([&bullet] { bullet.stop(); })));
        MusicDirector::playUIEffect("choujiangEffect");
    }
    // A normal result takes 0.7 seconds up to its reveal, a fast one 0.11. The delay matches the
    // flight, so the icon appears as the bullet lands.
    run(seq(delay(flight), call([this, index] { IconAcion(index); }), delay(0.1),
            call([this, index] { reveal(index); })));
}

void DrawSequence::IconAcion(int index) {
    const StuffInfo& result = show_.results[size_t(index)];
    Node& place = ui_.get("results").add<Node>();
    place.pos = placeOf(index, int(show_.results.size()));
    auto& burst = place.add<Particles>("Particle/gachaBulletBomb.plist");
    burst.setScale(2);
    burst.z = 1;
    burst.removesWhenFinished = true;

    // The bounce scales this inner node, so the burst and the halo beside it keep their own size
    // and the icon its 0.92.
    Node& holder = place.add<Node>();
    auto& icon = holder.add<ComStuffHead>(result).showNum();
    showNameOnInk(icon);
    icon.setScale(0.92f);
    icon.addLongCall();
    std::vector<Action> bounce;
    // Six steps of a thirtieth make 0.2 seconds, so the reveal, 0.1 seconds after the icon, starts
    // while it still bounces.
    for (const float scale : {1.5f, 1.3f, 1.1f, 1.f, 1.05f, 1.f}) bounce.push_back(scaleTo(1.0 / 30, scale));
    if (isHighlighted(result))
        bounce.push_back(call([&place] {
            auto& halo = place.add<Particles>("Particle/stage5BgShow.plist");
            halo.name = "highlight";
            halo.setScale(1.3f);
            halo.z = -1;
        }));
    holder.run(seq(std::move(bounce)));
}

void DrawSequence::reveal(int index) {
    const StuffInfo result = show_.results[size_t(index)];
    // Shards and things other than heroes go straight on; a hero holds the sequence until its
    // screen is closed.
    if (!result.isCard() || result.exPatch_) return flashAction(index + 1);
    open<PrayGodShowLayer>(*this, result.id_).onClose = [this, result, index](Changed) {
        createHero(result, placeOf(index, int(show_.results.size())).x);
        if (result.exMessage_) showToast(getLanText("YHAwardShow1", result.name_, result.name_));
        flashAction(index + 1);
    };
}

void DrawSequence::createHero(const StuffInfo& hero, float x) {
    auto& figure = ui_.get("figures").add<ComHeroArmature>(hero.id_);
    figure.pos = {x, 100 + between(-40, 80)};
    // Lower figures stand in front: y ranges from 60 to 180, which gives z from 940 down to 820.
    figure.z = 1000 - int(figure.pos.y);
    figure.changeWeapon(the<DICT>().getBaseCardByCid(hero.id_)["default_weapon"].toText());
    figure.setPatrol(400, 1034);
}

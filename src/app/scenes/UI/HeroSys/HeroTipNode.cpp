/*
 * Fills a panel with a hero's four stats, draws them as a four-cornered chart and stretches the
 * background to fit the story.
 */
#include "app/scenes/UI/HeroSys/HeroTipNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Heroes/CardData.h"
#include "engine/draw/Polygon.h"

namespace {

// The rate is a percentage clamped to 0..100 and sets the distance along both axes: 40 towards {1,
// -1} gives (20, -20), and 250 stops at 50.
Point corner(double rate, Point way) {
    constexpr float reach = 50;
    const float length = reach * float(std::clamp(rate / 100, 0.0, 1.0));
    return {way.x * length, way.y * length};
}

}  // namespace

void HeroTipNode::initUI() {
    loadCsbFile("CSB/HeroSysNew/HeroTipNode.csb");
    const CardModule& hero = the<CardData>().getAllUserCards().at(ucid_);
    const HeroAttributes& stats = hero.attributes_;
    ui_.text("critical", stats.critical_hit);
    ui_.text("luck", stats.luck);
    ui_.text("hit", stats.hit_right);
    ui_.text("dodge", stats.hit_void);
    // The corners run round the centre in order; swapping two neighbours would make the outline
    // cross itself.
    ui_.get("radar").add<Polygon>(std::vector{corner(stats.luck, {1, 1}), corner(stats.hit_void, {1, -1}),
                                              corner(stats.hit_right, {-1, -1}), corner(stats.critical_hit, {-1, 1})},
                                  Color{255, 51, 51}.withAlpha(128));

    ui_.text("story", hero.card_desc_);
    // Read after the story is set, since the height depends on the text.
    const float growth = ui_.get("story").size.height + 50;
    ui_.get("bg").size.height += growth;
    ui_.get("storyCaption").pos.y += growth;
}

/*
 * Draws one cell of the map as a possible site, a city, a monster or an ore, and hides itself for
 * anything else. The map's layer hands the same node one cell after another, so `updateUI` first
 * hides all parts and then shows those the new cell needs. Whatever a branch changes beyond that,
 * such as the opacity, the others have to set back.
 */
#include "app/scenes/UI/SLG/SLGMapCityNode.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Format.h"
#include "engine/figure/Particles.h"

namespace {

constexpr Color ownName{0, 255, 0}, kingdomsName{255, 255, 255}, othersName{255, 200, 0};

const SLGData& map() {
    return the<SLGData>();
}

// "50", "99.5"
std::string percent(int64_t hundredths) {
    std::string text = formatText("%.2f", double(hundredths) / 100);
    while (text.back() == '0') text.pop_back();
    if (text.back() == '.') text.pop_back();
    return text;
}

// The number picks the badge's picture. The first match counts: an ore where the player's own
// march stays gets 1, even though his guild would give 3.
int badgeOf(const MapPlace& place) {
    if (place.isMonster()) return int(map().getIsShowMarshalFlag(place));
    if (!place.occupied_by.empty() && !map().getLiveInEventIdx(place.cell).empty()) return 1;
    if (map().isSameGuilOrSameCate(place)) return 3;
    return place.occupied_by.empty() ? 0 : 2;
}

}  // namespace

void SLGMapCityNode::initUI() {
    passesOpacity = true;
    ui_.get("flag").run(forever(seq(scaleTo(0.4, 0.7f), scaleTo(0.2, 0.9f))));
    // Reads `cell_` at the moment of the tap, so it tells the cell shown now.
    ui_.onTap("touch", [this] { onTap_(cell_); });
}

void SLGMapCityNode::updateUI(const MapPlace& place) {
    cell_ = place.cell;
    name = cell_.key();
    visible = true;
    for (const char* part : {"picture", "shield", "badge", "plate", "flag", "fire"}) ui_.show(part, false);
    // The figure is only hidden, so that the same monster can come back without being loaded
    // again.
    if (heroNode_) heroNode_->visible = false;
    if (map().canMoveCategory(place)) return showSite();

    ui_.show("flag", map().getIsShowMarshalFlag(place) != SLGData::Flag::none);
    if (place.isCity()) return showCity(place);
    visible = place.isMonster() || MapRules::isOre(place.building_type);
    if (!visible) return;
    if (place.isMonster())
        creatHero(place.lv);
    else {
        ui_.picture("picture", MapPictures::getOrePic(place.building_type));
        // The node may have shown a site before, which leaves the picture at 100.
        ui_.get("picture").opacity = 255;
        ui_.show("picture");
    }
    ui_.picture("badge", formatText("IMGUI/SLGRes/cityState%d.png", badgeOf(place)));
    ui_.show("badge");
    ui_.text("lv", place.lv);
}

// Where the player's city may go, whatever lies there now.
void SLGMapCityNode::showSite() {
    ui_.picture("picture", MapPictures::getOrePic("city"));
    ui_.get("picture").opacity = 100;
    ui_.show("picture");
}

void SLGMapCityNode::showCity(const MapPlace& city) {
    ui_.picture("picture", MapPictures::getOrePic("city", city.city_fashion));
    ui_.get("picture").opacity = 255;
    ui_.show("picture");
    ui_.show("shield", city.war_avoid_end > the<ServerClock>().getTimeStamp());
    ui_.show("plate");

    const bool isMine = city.cell == map().getMySPos();
    const MapPlace* own = map().getMyCityData();
    // A category of 0 doesn't count, or players without a kingdom would all look like each other's
    // allies.
    const bool isOfKingdom = own && own->category > 0 && own->category == city.category;
    std::string text = city.lord_name + " Lv." + std::to_string(city.lord_lv);
    // `wall_hp` counts hundredths of a percent: 9950 reads "99.5%". A whole wall isn't mentioned.
    if (city.wall_hp < MapRules::wholeWall) text += ' ' + getLanText("SLGThrTop6") + percent(city.wall_hp) + '%';
    ui_.text("name", text, isMine ? ownName : isOfKingdom ? kingdomsName : othersName);
    if (isMine && map().isWallDamaged()) {
        ui_.keep<Particles>("fire", "Particle/crowyw.plist");
        ui_.show("fire");
    }
}

void SLGMapCityNode::creatHero(int level) {
    const std::string id = the<DICT>().slgmonCfg[std::to_string(level)]["mon_id"].toText();
    if (id.empty()) return;
    // Builds a new figure only for another id. `monidd_` changes together with `heroNode_`, so an
    // equal id means that the figure is there to be shown.
    if (std::exchange(monidd_, id) != id) {
        if (heroNode_) heroNode_->remove();
        heroNode_ = &ui_.get("figure").add<ComHeroArmature>(id, ComHeroArmature::Options{.isload = false});
        heroNode_->scaleX = -1;
    }
    heroNode_->visible = true;
}

/*
 * Shows one ore and offers what its holder allows. Opening it reads the config row of the ore's
 * level and settles one case from the occupier; yield, holder details and buttons all branch on
 * that case afterwards. An attack ends in the scene's march, while a withdrawal goes out as a
 * request whose reply refreshes the map and closes the dialog.
 */
#include "app/scenes/UI/SLG/SLGUI/SLGOreMessageNode.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/ResIcons.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/MapFeatures.h"
#include "app/scenes/UI/SLG/SLGScene.h"

namespace {

SLGData& map() {
    return the<SLGData>();
}

}  // namespace

CLayerBase* FromMap::ore(Node& screen, const MapPlace& place, const Json& holder) {
    return &open<SLGOreMessageNode>(screen, place, holder);
}

// The order of the tests matters: the player's own ore is settled before `canAttackCategory` is
// asked, so that call only separates enemy from friendly holders.
SLGOreMessageNode::Case SLGOreMessageNode::caseOf() const {
    if (ore_.occupied_by.empty()) return Case::empty;
    if (ore_.occupied_by == user().uid_) return Case::own;
    return map().canAttackCategory(ore_) ? Case::enemy : Case::friendly;
}

void SLGOreMessageNode::initUI() {
    // The row and the case must be set before `showYield`, `showHolder` and `addButtons`, which
    // read them.
    row_ = the<DICT>().mineConfig[std::to_string(ore_.lv)];
    case_ = caseOf();
    loadDialog("CSB/SLG/SLGOreMessageNode.csb");
    ui_.text("title", MapActions::nameOf(ore_));
    ui_.picture("oreIcon", MapPictures::getOrePic(ore_.building_type));
    ui_.text("pos", formatText("x = %d   y = %d", ore_.cell.x, ore_.cell.y));
    showYield();
    showHolder();

    const SLGData::DayCount attacks = map().getAttackTimeTip(), scouts = map().getScoutTimeTip();
    // The day's attack and scout counts appear only when somebody else holds the ore, friend or
    // enemy; otherwise both labels are blanked.
    const bool isHeld = case_ == Case::enemy || case_ == Case::friendly;
    ui_.text("attackTimesTip", isHeld ? getLanText("SLGSecTop1", attacks.left, attacks.most) : "");
    ui_.text("zhenCha", isHeld ? getLanText("SLGSecTop2", scouts.left, scouts.most) : "");
    addButtons();
}

void SLGOreMessageNode::showYield() {
    const int64_t speed = row_["gather_speed"].toInt();
    ColorLabel& rest = ui_.put<ColorLabel>("restRes");
    rest.addSprite(ComFunc::getResSmallIcon(ore_.building_type));
    rest.addString(getLanText("SLGOneTop8") + ore_.record["resources"][ore_.building_type].toText());
    ColorLabel& yield = ui_.put<ColorLabel>("add");
    yield.addString('+' + std::to_string(speed), QualityColor::green);
    // The guild's bonus is worked out from the base speed and added only for an ore the player
    // holds himself.
    if (case_ == Case::own) yield.addString(map().getMyGuilAdd(speed), QualityColor::gold);
    yield.addString(getLanText("SLGOneTop5"));
}

void SLGOreMessageNode::showHolder() {
    ui_.show("holder", case_ != Case::empty);
    ui_.text("noPersionTip", case_ == Case::empty ? getLanText("SLGOneTop3") : "");
    const int64_t power = row_["fight_power"].toInt();
    // Equal strength is not enough, which matches the refusal in `attack()`: with a `fight_power`
    // of 5000, a best team of 5000 sees the warning colour and 5001 does not.
    const bool isBeatable = power < LeaderData::getBestTeamCardPower(MapRules::deckSize);
    ui_.text("suggestPower", case_ == Case::empty ? getLanText("SLGOneTop9") + std::to_string(power) : "",
             isBeatable ? Color() : Color::hex(0xff6a55));
    if (case_ == Case::empty) return;
    ui_.keep<ComLeaderHead>("headNode").updateUI(PlayerHead{PlayerHead::of(holder_).avatar_info});
    ui_.text("playlv", "Lv." + holder_["lv"].toText());
    ui_.text("playName", holder_["name"]);
    ui_.text("fightPowerFlag", holder_["total_strength"].toInt());
}

void SLGOreMessageNode::addButtons() {
    const auto button = [this](const char* node, const char* text, Callback<> onClick) {
        ui_.button(node, {anniu(2), getLanText(text)}, std::move(onClick));
    };
    switch (case_) {
    case Case::empty: return button("attackBtn", "SLGAttack", [this] { attack(); });
    case Case::own: return button("attackBtn", "SLGJQTip3", [this] { withdraw(); });
    case Case::friendly: return button("attackBtn", "T_sure", [this] { dismiss(); });
    case Case::enemy:
        button("findBtn", "SLGJQTip4", [this] { MapActions::scout(*this, ore_, holder_["name"].toText()); });
        button("attackBtn", "SLGAttack", [this] { MapActions::setOut(*this, ore_, [this] { attack(); }); });
        // The shift makes room for the scout button. It is relative, so running this twice on one
        // loaded dialog would move the button 280.
        ui_.get("attackBtn").pos.x += 140;
    }
}

// The march takes this screen's place.
void SLGOreMessageNode::attack() {
    const bool isFree = case_ == Case::empty;
    // Only a free ore has a strength to beat. A held one gets 0, which skips the check below and
    // is passed on to the march.
    const int64_t power = isFree ? row_["fight_power"].toInt() : 0;
    if (power > 0 && power >= LeaderData::getBestTeamCardPower(MapRules::deckSize))
        return showToast(getLanText("SLGSOneTip2"));
    SLGScene* scene = SLGScene::current();
    deleteMe();
    if (scene) scene->doSLGAttack(ore_.cell, isFree, power);
}

void SLGOreMessageNode::withdraw() {
    // The request names a troop, not a cell, so the troop standing here is looked up first;
    // without one nothing is sent.
    const std::string troop = map().getLiveInEventIdx(ore_.cell);
    if (troop.empty()) return showToast(getLanText("SLGNoTroop"));
    map().sendRequest(*this, Req::SlgWithdraw, {{"troop_id", troop}});
}

void SLGOreMessageNode::cbRequest(Request, const Json&) {
    if (SLGScene* scene = SLGScene::current()) scene->doRefresh();
    deleteMe();
}

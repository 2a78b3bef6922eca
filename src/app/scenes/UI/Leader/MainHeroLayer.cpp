/*
 * Shows the leader's screen with four tabs, whose pages are built when first chosen and then kept
 * and merely shown or hidden. A tap goes to menuCallback, which turns away a locked tab, and then
 * to switchTo, which brings up the page. The fashions take a detour: their goods are asked for
 * first, and cbRequest does the switching once the reply is in. tabRows ties a tag to its button,
 * pictures and page maker, and the methods that build or repaint the tabs walk it. The tabs must
 * exist before switchTo or updateUI runs, since both reach into tabs_.
 */
#include "app/scenes/UI/Leader/MainHeroLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "rules/leader/LeaderLooks.h"

namespace {

struct LeaderTabRow {
    MainHeroLayer::Tag tag;
    std::string_view holder, word;
    Owned<LeaderPage> (*makePage)(MainHeroLayer&);

    // The word and the state make up the file name: "equip" and "on" give equip_on.png.
    std::string picture(std::string_view state) const {
        return formatText("IMGUI/MainCityRes/MainHeroRes/%s_%s.png", word, state);
    }
};

// switchTo looks a tag up here and uses the row without testing that one was found, so a new tag
// needs its row before a button or a caller may choose it.
constexpr LeaderTabRow tabRows[] = {
    {MainHeroLayer::TagBtnDecoration, "btnDecoration", "decoration", makeDecorationPage},
    {MainHeroLayer::TagBtnEquip, "btnEquip", "equip", makeEquipPage},
    {MainHeroLayer::TagBtnFashion, "btnFashion", "fashion", makeFashionPage},
    {MainHeroLayer::TagBtnShaper, "btnSky", "shaper", makeShaperPage},
};

}  // namespace

CLayerBase* FromCity::leader(Node& city, LeaderTab tab) {
    return &open<MainHeroLayer>(
        city, tab == LeaderTab::decorations ? MainHeroLayer::TagBtnDecoration : MainHeroLayer::TagBtnEquip);
}

void MainHeroLayer::initUI() {
    loadCsbFile("CSB/MainCity/MainHero/MainHeroLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));

    NewbieDialog::newBieBtn(NewbieDialog::Parked::MainHeroLayerBackBtn) = ui_.button(
        "backBtnNode", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close}, [this] { dismiss(); });
    leavesBy(ui_.get("backBtnNode"));
    for (const LeaderTabRow& row : tabRows) {
        tabs_[row.tag] = &ui_.keep<QVButton>(row.holder, row.picture("off"), row.picture("on"));
        tabs_[row.tag]->onClick = [this, tag = row.tag] { menuCallback(tag); };
    }
    NewbieDialog::showOpenNewbieDelay(*this, 0.2, [this] {
        NewbieDialog::showOpenNewbie(*this, {.serverStep = "2_9",
                                             .myStep = 3,
                                             .touchNode = *tabs_[TagBtnDecoration],
                                             .text = getLanText("MHDNodeTip6"),
                                             .deltaPt = {50, 0}});
    });
    // The picture and the first page come after the tab loop, because switchTo repaints the
    // buttons held in tabs_.
    shaperUp(Fade::no);
    menuCallback(first_);
    // No page exists yet if menuCallback turned the first tab away, as it does with decorations
    // that are not open. The equipment, which has no lock in menuCallback, then fills the screen.
    if (pages_.empty()) switchTo(TagBtnEquip);
}

void MainHeroLayer::menuCallback(Tag tag) {
    MusicDirector::playUISure();
    if (tag == TagBtnDecoration && !ComFunc::checkOpen(Feature::leaderDec)) return;
    if (tag == TagBtnShaper && user().lv_ < LeaderLooks::formsFromLevel)
        return showToast(getLanText("ComFuncHeroLvOpen", LeaderLooks::formsFromLevel));
    // Set after the lock checks, so a refused tap leaves the earlier wish standing.
    wanted_ = tag;
    if (tag == TagBtnFashion)
        send(Req::MainRefreshGoods, {{"refresh_good", Json::array({"item"})}});
    else
        switchTo(tag);
}

void MainHeroLayer::cbRequest(Request, const Json&) {
    // The player may have moved on while the goods were under way. Fashion and then equipment
    // tapped before the reply leaves wanted_ at TagBtnEquip, and the late reply changes nothing.
    if (wanted_ == TagBtnFashion) switchTo(TagBtnFashion);
}

void MainHeroLayer::switchTo(Tag chosen) {
    // A page built earlier keeps its state and is told that it is back, instead of being made
    // anew.
    if (pages_.contains(chosen)) {
        pages_[chosen]->chosenAgain();
    } else {
        Owned<LeaderPage> page = std::ranges::find(tabRows, chosen, &LeaderTabRow::tag)->makePage(*this);
        // A maker may answer with no page. Leaving here, before anything is hidden or repainted,
        // keeps the former tab in place.
        if (!page) return;
        pages_[chosen] = &ui_.get("pages").add(std::move(page));
    }
    for (const auto& [tag, page] : pages_) page->visible = tag == chosen;
    ui_.show("cPlayer", pages_[chosen]->showsPicture());
    for (const LeaderTabRow& row : tabRows) {
        tabs_[row.tag]->setNormalImage(row.picture(row.tag == chosen ? "on" : "off"));
        // The chosen tab's button is disabled and the other three are enabled again, in step with
        // their pictures.
        tabs_[row.tag]->setBtnDisable(row.tag == chosen);
    }
}

void MainHeroLayer::updateUI() {
    LeaderData& store = the<LeaderData>();
    const LeaderInfo totals = store.getLeaderInfo().getHeroAddInfo();
    ui_.text("hpText", totals.stats.hp);
    ui_.text("attackText", totals.stats.attack);
    ui_.text("defendText", totals.stats.defence);
    ui_.text("mdefendText", totals.stats.mdefence);
    showNameLine(totals.fightPower);

    constexpr Point dot{32, 40};
    UIRedTipEx::extend(*tabs_[TagBtnDecoration], dot, store.checkRedTipDec());
    UIRedTipEx::extendGreen(*tabs_[TagBtnDecoration], dot, store.checkGreenTipDec());
}

void MainHeroLayer::showNameLine(int64_t fightPower) {
    auto& line = ui_.put<ColorLabel>("infoNode");
    line.addString("Lv." + std::to_string(user().lv_) + " ", {255, 255, 0}, 28);
    line.addString(user().name_ + "       ", Color::white, 28);
    const auto addSmall = [&line](Owned<Node> piece) -> Node& {
        constexpr float scale = 0.8f;
        piece->setScale(scale);
        // The part of the piece's width that scaling leaves unused: a piece 100 wide is drawn 80
        // wide, so 20 are spare.
        const float spare = piece->size.width * (1 - scale);
        return line.addSpriteEx(std::move(piece), spare);
    };
    addSmall(make<Sprite>("IMGUI/MainCityRes/FriendRes/fightPowerFlag.png"));
    addSmall(
        make<DigitLabel>("IMGUI/HeroSys/HeroInfo/fightPowerNumImg.png", Size{28, 32}, '0', std::to_string(fightPower)))
        .name = "fightPower";
    line.setCenter();
    line.fitInto(ui_.get("infoNode").size.width);
}

void MainHeroLayer::shaperUp(Fade fade) {
    MusicDirector::playEffectCV(formatText(
        "sound/hero/%s0%d.mp3", ComFunc::getLeaderArmId(user().leader_id_, "", user().shaper_), HFunc::random(1, 2)));
    const auto takePicture = [this] {
        ui_.picture("cPlayer", ComFunc::getLeaderBodyShowPic(user().leader_id_, user().shaper_));
    };
    Node& picture = ui_.get("cPlayer");
    // A fade may still be running from the last change of form. Without the stop it could go on
    // over the new one, and without the full opacity the picture could stay half faded.
    picture.stopAllActions();
    picture.opacity = 255;
    // The new picture is taken between the two fades, while the old one is invisible, so the swap
    // itself is not seen.
    if (fade == Fade::yes)
        picture.run(seq(fadeOut(0.1), call(takePicture), fadeIn(0.5)));
    else
        takePicture();
}

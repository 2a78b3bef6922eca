/*
 * Runs the gem mine screen: figures around a vein, the purse, the free digs and the dig itself. A
 * dig goes from dig() through payment to cbRequest, which locks the controls, swings the leader
 * and drops an icon for each piece found; when the last lies still, showFind unlocks the controls
 * and lists the find. digging_ spans that whole time, and whichever of the last gem and the back
 * button comes first ends it. Figures load in the background, so vein_ and me_ may still be null
 * when a reply arrives.
 */
#include "app/scenes/UI/Leader/Gems/GemDigLayer.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Effects/NodeFreeFall.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Figures/TitleNode.h"
#include "app/Common/Figures/Walkers.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/GemDigData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/Gems.h"
#include "app/scenes/UI/Leader/Gems/GemDigSomeLayer.h"
#include "app/scenes/UI/Leader/Gems/MinerLevelBar.h"
#include "engine/base/Settings.h"
#include "engine/figure/Figures.h"

namespace {

constexpr char visitorsKey[] = "GemDigLayer";
constexpr char veinIdle[] = "digGem01", veinStruck[] = "digGem02", veinStruckHard[] = "digGem03";

std::string veinFile() {
    return ArmatureFile::ui("digGem");
}

}  // namespace

void GemDigLayer::initUI() {
    loadCsbFile("CSB/MainCity/GemDig/GemDigLayer.csb");
    addButtons();
    the<Figures>().load({veinFile()}, *this, [this] { vein(); });
    addFigures();
    showVisitors(the<Settings>().getInt(visitorsKey) == int(Visitors::hidden) ? Visitors::hidden : Visitors::shown);
    // Digs regrow with time, so the count and the countdown are refreshed each second, without a
    // request.
    every(1, [this] { showFreeDigs(); });
    whenOutdated(*this, [this] { send(Req::GemMineInfo); });
}

void GemDigLayer::addButtons() {
    // During a dig the way out goes through showFind, so the awards are listed first and the scene
    // is left when that list closes.
    ui_.button("btnBack", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [this] { digging_ ? showFind([] { leaveScene(); }) : void(leaveScene()); });
    leavesBy(ui_.get("btnBack"));
    const auto small = [](const std::string& name) {
        return ButtonLook{.picture = "IMGUI/MainCityRes/GemRes/" + name + ".png", .scale = 0.7f};
    };
    controls_ = {
        &ui_.button("btnRules", small("rules"), [] { CommonRules::showDlg("gemDig"); }),
        &ui_.button("btnShow", small("showVisitors"), [this] { showVisitors(Visitors::shown); }),
        &ui_.button("btnHide", small("hideVisitors"), [this] { showVisitors(Visitors::hidden); }),
        &ui_.button("btnGems", {"IMGUI/MainCityRes/City/lBtn8.png"}, [this] { openGems(); }),
        &ui_.button("btnDig", {anniu(1), getLanText("GemDigTips1")}, [this] { dig(1, price_); }),
        &ui_.button("btnDigSome", {anniu(5), getLanText("GemDigTips2")}, [this] { pickDigs(); }),
    };
}

void GemDigLayer::updateUI() {
    showPurse();
    showFreeDigs();
    ui_.keep<MinerLevelBar>("level").runToRecord();
}

void GemDigLayer::showPurse() {
    ui_.show("btnGems", ComFunc::checkOpen(Feature::gemDig, Quiet::yes));
    UIRedTipEx::extend(ui_.get("btnGems"), {36, 40}, the<ItemData>().checkGemRedTip());
    ui_.text("coinText", ComFunc::setWan(the<UserData>().getUserInfo().coin_));
}

void GemDigLayer::showFreeDigs() {
    const Gems::Digs terms = GemDigData::terms();
    const int64_t free = the<GemDigData>().getCurFreeCount();
    // btnDig passes price_ on to pay, so it must follow the free count: 0 while a free dig is
    // left, else the cost of one.
    price_ = {free > 0 ? 0 : terms.cost};
    ui_.show("price", free == 0);
    ui_.text("priceText", terms.cost);
    if (free > 0) return ui_.text("timeText", getLanText("GemDigTips3", free, terms.regrowth.cap));

    // The next dig is due one period after the last recovery. The clamp holds the countdown at 0
    // if that moment has passed. With 3725 seconds left the text gets 1, 2 and 5 for hours,
    // minutes and seconds.
    const int64_t next = the<GemDigData>().getMineInfo().last_recover_time + terms.regrowth.period;
    const int64_t left = std::max<int64_t>(next - the<ServerClock>().getTimeStamp(), 0);
    ui_.text("timeText", getLanText("GemDigTips5", left / 3600, left / 60 % 60, left % 60));
}

void GemDigLayer::showVisitors(Visitors setting) {
    the<Settings>().set(visitorsKey, int(setting));
    ui_.show("visitors", setting == Visitors::shown);
    ui_.show("btnHide", setting == Visitors::shown);
    ui_.show("btnShow", setting == Visitors::hidden);
}

void GemDigLayer::addFigures() {
    const std::vector<MineVisitor> players = the<GemDigData>().getPlayerInfo();
    if (players.empty()) return;
    std::vector<std::string> ids;
    for (const MineVisitor& player : players) ids.push_back(player.armatureId);
    HFunc::removeTableOverlay(ids);

    // Runs once the figures are loaded, perhaps after this method has returned, hence its own copy
    // of players. The first of them goes into "me", the others among the visitors.
    const auto addAll = [this, players] {
        me_ = &addFigure(ui_.get("me"), players.front(), QualityColor::yellow);
        me_->addSetMovementEventCallFunc();
        for (const MineVisitor& player : players | std::views::drop(1)) {
            ComHeroArmature& visitor = addFigure(ui_.get("visitors"), player, QualityColor::gold);
            visitor.pos = {HFunc::random(200, 1134), 260 + HFunc::random(0, 160)};
            // A lower place is nearer to the viewer: y 300 gives z -300, in front of -400 for y
            // 400.
            visitor.z = -int(visitor.pos.y);
            visitor.setPatrol(100, 1124);
        }
        // The player's own figure stays first, so the sort starts behind it. The rest go by rising
        // y, the order in which fadeNames hands them on.
        std::ranges::sort(diggers_.begin() + 1, diggers_.end(), {}, [](const Digger& one) { return one.body->pos.y; });
        everyFrame([this](double seconds) { fadeNames(seconds); });
    };
    ComHeroArmature::proLoad(ids, *this, addAll, ComHeroArmature::WithTitle::yes);
}

ComHeroArmature& GemDigLayer::addFigure(Node& holder, const MineVisitor& player, Color nameColor) {
    auto& figure = holder.add<ComHeroArmature>(player.armatureId, ComHeroArmature::Options{.isload = false});
    figure.changeWeapon(player.lgwid);
    auto& plates = figure.add<Node>();
    plates.z = 1;
    plates.passesOpacity = true;
    auto& title = plates.add<TitleNode>();
    title.pos = {0, 244};
    title.show(player.use_title, player.guild_name);
    Ui::load(plates, "CSB/MainCity/GemDig/MinerName.csb")
        .text("minerName", getLanText("GemDigTips7", player.miner_lv) + " " + player.name, nameColor);
    diggers_.push_back({&figure, &plates});
    return figure;
}

void GemDigLayer::fadeNames(double seconds) const {
    std::vector<NamePlates> plates;
    // The figures stand in two different holders, so the holder's position is added to make their
    // places comparable.
    for (const Digger& one : diggers_) plates.push_back({one.plates, one.body->parent()->pos + one.body->pos});
    fadeCovered(plates, seconds);
}

Figure& GemDigLayer::vein() {
    // Called by the loader and by a dig's reply; whichever comes first makes the figure, and later
    // calls return the same one.
    if (vein_) return *vein_;
    vein_ = &ui_.put<Figure>("vein", veinFile());
    vein_->play(veinIdle);
    vein_->onComplete = [this](const std::string& animation) {
        // The end of idling needs nothing. After a strike the vein idles again, and the purse and
        // miner level are brought up to date.
        if (animation == veinIdle) return;
        vein_->play(veinIdle);
        updateUI();
    };
    return *vein_;
}

void GemDigLayer::openGems() {
    if (ComFunc::checkOpen(Feature::gemDig)) openGemLayer(*this).onClose = [this](Changed) { showPurse(); };
}

void GemDigLayer::pickDigs() {
    if (isSending(Req::DigGem)) return;
    open<GemDigSomeLayer>(*this, [this](int64_t times, Shown price) { dig(times, price); }).onClose = [this](Changed) {
        showPurse();
    };
}

void GemDigLayer::dig(int64_t times, Shown price) {
    if (digging_) return;
    pay(*this, {.price = price.coins, .request = Req::DigGem, .data = {{"num", times}}, .afterTopUp = [this] {
                    showPurse();
                }});
}

void GemDigLayer::cbRequest(Request request, const Json&) {
    if (request == Req::GemMineInfo) return updateUI();
    setDigging(true);
    if (me_) me_->attack();
    // The number of digs is read now, at the reply, and not after the delay, by when another
    // request such as GemMineInfo may have been sent.
    after(1.2, [this, several = sent()["num"].toInt() > 1] {
        vein().play(several ? veinStruckHard : veinStruck);
        MusicDirector::playUIEffect("digGem");
        dropAwards();
    });
}

void GemDigLayer::setDigging(bool digging) {
    digging_ = digging;
    for (StandardButton* control : controls_) control->setBtnEnabled(!digging);
}

void GemDigLayer::dropAwards() {
    // One entry for each piece: 2 of a and 1 of b become a, a, b. A negative count adds nothing.
    std::vector<std::string> units;
    for (const auto& [id, count] : the<GemDigData>().getAwardInfo())
        units.insert(units.end(), size_t(std::max<int64_t>(count, 0)), id);
    if (units.empty()) return showFind();

    const Callback<> showList = [this] { showFind(); };
    if (units.size() == 1) return drop(units.front(), showList);
    HFunc::randomArr(units);
    // The pieces fall 0.1 seconds apart, three of them at 0.1, 0.2 and 0.3. Only the last carries
    // showList, so the list opens once.
    for (size_t i = 1; i <= units.size(); ++i)
        after(0.1 * double(i),
              [this, id = units[i - 1], then = i == units.size() ? showList : Callback<>()] { drop(id, then); });
}

// Once for each dig: when the last gem lies still, or before, when he is on his way out.
void GemDigLayer::showFind(Callback<> onClose) {
    // After an early exit the flag is already cleared, so the last gem's call ends here and opens
    // no second list.
    if (!digging_) return;
    setDigging(false);
    const std::vector<StuffInfo>& found = the<GemDigData>().getShowAwardInfo();
    found.empty() ? onClose() : AwardShowInstance::packShowWard(found, AwardShowInstance::Force::list, onClose);
}

void GemDigLayer::drop(const std::string& stuffId, Callback<> afterwards) {
    const bool isShard = stuffId.find("patch") != stuffId.npos;
    Node& drops = ui_.get("drops");
    auto& icon =
        drops.add<Sprite>(isShard ? "IMGUI/Stuff/Item/patch.png" : ComFunc::getStuffInfoById(stuffId).picture_);
    icon.pos = {designSize.width / 2, 450};
    icon.setScale(0.7f);
    const auto cameToRest = [this, &icon, afterwards] {
        icon.run(seq(fadeOut(0.5), removeSelf()));
        // The timer belongs to the layer, as the icon removes itself after fading. One second
        // leaves the fade of 0.5 seconds time to end.
        after(1, [afterwards] { afterwards(); });
    };
    drops.add<NodeFreeFall>(
        NodeFreeFall::Params{.vx = double(std::exchange(nextSide_, -nextSide_) * HFunc::random(150, 600)),
                             .vy = double(450 + HFunc::random(-100, 100)),
                             .ground_y = float(180 + HFunc::random(-20, 45)),
                             .duration = 1.5,
                             .target = icon,
                             .func = cameToRest});
}

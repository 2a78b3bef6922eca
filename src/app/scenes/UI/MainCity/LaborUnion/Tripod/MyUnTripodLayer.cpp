/*
 * Lets a member pray at the guild's tripod, by button or by a stroke across it, and shows the
 * outcome. doTripod() plays the throw and sends the request when the movement ends, or sends it
 * right away if the player skips. After a reply the numbers, the result window's faces and its
 * award are read from TripodData. throwing_ covers the time of the animation and isSending the
 * time after it, so that a second stroke in between starts nothing.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Tripod/MyUnTripodLayer.h"

#include "app/Common/Awards/AwardLine.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Icons/TripodDice.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/TripodData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tripod/MyUnTripodOrderLayer.h"
#include "engine/base/Settings.h"
#include "engine/figure/Figure.h"

namespace {

constexpr int vipToBuy = 4, vipToSkip = 3, levelToSkip = 35;
constexpr float shortestStroke = 20;
constexpr char prayers[] = "TripodBuy";  // that are bought

// A stroke over it counts, a tap doesn't.
struct StrokeArea : Node {
    Callback<> onStroke;

    StrokeArea() { touch = TouchMode::swallows; }
    void touchEnded(const Touch& finger) override {
        // A travel of exactly 20 is still a tap.
        if (finger.travel().length() > shortestStroke) onStroke();
    }
};

std::vector<int> facesOf(const Json& prayer) {
    return taken<std::vector<int>>(prayer["pray_list"]);
}

}  // namespace

CLayerBase* FromHall::tripod(Node& hall) {
    return &open<MyUnTripodLayer>(hall);
}

void MyUnTripodLayer::initUI() {
    loadCsbFile("CSB/MainCity/LaborUnion/Tripod/MyUnTripodLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));
    addCloseButton(ui_.get("closeNode"));
    tripod_ = &ui_.get("tirpodNode").add<Figure>(ArmatureFile::ui("GuildTripod"));
    tripod_->setScale(1.4f);
    // A finished movement starts the idle one again, so the figure doesn't come to rest.
    tripod_->onComplete = [this](const std::string&) { tripod_->play("ding-idle"); };
    tripod_->play("ding-idle");
    auto& stroke = ui_.keep<StrokeArea>("swipe");
    stroke.size = ui_.get("swipe").size;
    stroke.pos = {};
    stroke.onStroke = [this] { doTripod(); };

    ui_.button("prayNode", {anniu(5), getLanText("UnTriTip5"), 35}, [this] { doTripod(); });
    ui_.button("addBtnNode", {"IMGUI/MainCityRes/LaborUnionRes/TripodRes/addBtn.png"}, [this] { buyTimes(); });
    ui_.button("ruleNode", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("tripod"); });
    ui_.button("orderNode", {"IMGUI/MainCityRes/LaborUnionRes/TripodRes/orderBtn2.png"},
               [this] { send(Req::GuildAllPrayTop); });
    ui_.onTap("killFlash", [this] { toggleSkip(); }).isSwitch = true;
    // The box is read at the tap and not when the window is built, so it comes from the latest
    // data.
    ui_.onTap("TBestWeek",
              [this] { open<MyUnTripodBoxNode>(*this, the<TripodData>().getMyDingInfo().week_best_pray["box"]); });
    // Else it would refuse the new day's prayers.
    whenOutdated(*this, [this] { send(Req::GuildMyGuildTripod); });
    isSkip_ = Json::parse(the<Settings>().getText(skipKey()))["isSkip"].toBool();
}

void MyUnTripodLayer::updateUI() {
    showNumbers();
    ui_.show("rightRight", isSkip_);
    const Json best = the<TripodData>().getMyDingInfo().week_best_pray;
    ui_.show("TBestWeek", best["box"].exists());
    // Without a box there is no best prayer to show, and the line and faces below are left alone.
    if (!best["box"].exists()) return;
    auto& line = ui_.put<ColorLabel>("textip");
    line.addString(best["name"].toText() + "  ", StageColor[5], 22);
    line.addString(best["pray_name"].toText(), StageColor[2], 22);
    line.setCenter();
    line.fitInto(320);
    ComFunc::createTEx(ui_.get("faces"), facesOf(best));
}

void MyUnTripodLayer::showNumbers() {
    const TripodData::Tripod& tripod = the<TripodData>().getMyDingInfo();
    ui_.text("unNum", user().guildToken_);
    ui_.text("textNum1", tripod.lv);
    ui_.text("textNum2", formatText("%d/%d", tripod.current_exp, tripod.next_exp));
    // The rate is a fraction: 0.5 stands for 50 percent.
    ui_.text("textNum3", "+" + Json(tripod.extra_food_rate * 100).toText() + "%");
    ui_.text("textNum4", tripod.pray_times);
}

void MyUnTripodLayer::doTripod() {
    if (throwing_ || isSending(Req::GuildPray)) return;
    // Refused before anything moves, so no throw is played without a prayer left.
    if (the<TripodData>().getMyDingInfo().pray_times <= 0) return showToast(getLanText("UnTriTip7"));
    if (isSkip_) return void(send(Req::GuildPray));
    throwing_ = true;
    MusicDirector::playUIEffect("doTrpore");
    tripod_->play("ding-move");
    // Takes the place of the handler from initUI and so has to restart the idle movement as well.
    // The end of an idle movement sends nothing, and exchange clears throwing_, so one throw can't
    // send twice.
    tripod_->onComplete = [this](const std::string& movement) {
        tripod_->play("ding-idle");
        if (movement == "ding-move" && std::exchange(throwing_, false)) send(Req::GuildPray);
    };
}

void MyUnTripodLayer::cbRequest(Request request, const Json&) {
    if (request == Req::GuildMyGuildTripod) return updateUI();
    // The numbers are renewed right away below, but the week's best only when the result window
    // closes, so it doesn't change ahead of the result.
    if (request == Req::GuildPray) open<MyUnTripodResultLayer>(*this).onClose = [this](Changed) { updateUI(); };
    if (request == Req::GuildAllPrayTop) {
        // The button is gone while the order window is open and comes back when that closes.
        ui_.show("orderNode", false);
        open<MyUnTripodOrderLayer>(*this).onClose = [this](Changed) { ui_.show("orderNode"); };
    }
    showNumbers();
}

void MyUnTripodLayer::buyTimes() {
    // Two refusals come before the price: a VIP level below 4, then no purchases left.
    if (user().viplv_ < vipToBuy) return showToast(getLanText("UnTriTip4"));
    if (ComFunc::getNeedCoinByVip(prayers).left() <= 0) return showToast(getLanText("UnTriTip2"));
    pay(*this,
        {.kind = prayers, .question = getLanText("UnTriTip3"), .plainPrompt = true, .request = Req::GuildBuyPrayTimes});
}

std::string MyUnTripodLayer::skipKey() const {
    // The uid keeps the settings of several players on one device apart.
    return "MyUnTripod" + user().uid_;
}

void MyUnTripodLayer::toggleSkip() {
    // Either level 35 or VIP 3 is enough: level 20 with VIP 3 passes, level 34 with VIP 2 doesn't.
    if (user().lv_ < levelToSkip && user().viplv_ < vipToSkip) return showToast(getLanText("UnTriTip6"));
    isSkip_ = !isSkip_;
    // Stored at once, in the form that initUI parses when the window is next opened.
    the<Settings>().set(skipKey(), Json{{"isSkip", isSkip_}}.dump());
    ui_.show("rightRight", isSkip_);
}

void MyUnTripodResultLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/Tripod/MyUnTripodResultLayer.csb");
    const Json prayer = the<TripodData>().getMyPrayInfo();
    ComFunc::createTHead(ui_.get("faces"), facesOf(prayer));
    // A prayer without a name is shown as three question marks.
    ui_.text("tip1", prayer["pray_name"].toText("???"));
    const std::string& award = the<TripodData>().lastAward();
    // Without an award the whole line stays blank, its leading text included.
    ui_.text("tip2", award.empty() ? "" : getLanText("gxhd") + award);
    ui_.button("btnNode2", {anniu(2), getLanText("T_sureEX")}, [this] { dismiss(); });
}

void MyUnTripodBoxNode::initUI() {
    constexpr float rowHeight = 62;
    loadCsbFile("CSB/MainCity/LaborUnion/Tripod/TripodWeekBox.csb");
    Node& frame = ui_.get("eqCaseBg");
    const std::vector<StuffInfo> awards = ComFunc::TidyAwardData(award_);
    // The frame must grow before anything is placed, as positions are measured from its top. From
    // a height of 100, three awards make 286: the name lies at 252 and the awards at 190, 128 and
    // 66, so the lowest keeps 66, where the name would be with no awards.
    frame.size.height += rowHeight * float(awards.size());
    ui_.get("name").pos.y = frame.size.height - 34;
    ui_.text("name", getLanText("UnTriTip1"));
    float y = frame.size.height - 34;
    for (const StuffInfo& award : awards) {
        auto& line = frame.add<ColorLabel>();
        addAwards(line, {award});
        line.setCenter();
        // y drops before it is used, so the first award lies one row below the name and not on it.
        line.pos = {frame.size.width / 2, y -= rowHeight};
    }
    closeOnTouchOutside(frame);
}

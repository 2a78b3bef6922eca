#include "app/scenes/UI/MainCity/PrayGod/PrayGodOrderLayer.h"

#include "app/Common/Awards/GodBoxBtn.h"
#include "app/Common/Awards/KillGeneralBoxInfo.h"
#include "app/Common/Awards/RankAwardsLayer.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Labels/DaysLeft.h"
#include "app/Common/Lists/RankRow.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Openers/Heroes.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/PrayGod/PrayOrderShow.h"

namespace {

constexpr size_t boxCount = 7;

const FeaturedDraw& featured() {
    static const FeaturedDraw none;
    const auto& info = the<PrayGodOrderData>().getInfo();
    return info ? *info : none;
}

int64_t tokens() {
    return the<UserData>().getUserInfo().gachaToken_;
}

}  // namespace

CLayerBase* FromCity::featuredDraw(Node& city) {
    return &open<PrayGodOrderLayer>(city);
}

void PrayGodOrderLayer::initUI() {
    loadDialog("CSB/MainCity/PrayGodOrder/PrayGodOrderLayer.csb", Outside::never);
    ui_.button("helpNode", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.8f},
               [] { CommonRules::showDlg("timePray"); });
    ui_.onTap("Image_3", [this] {
        const auto& ranks = featured().awardTop30Data;
        open<RankAwardsLayer>(*this, RankAwardsLayer::Awards(ranks.begin(), ranks.end()));
    });
    ui_.onTap("Image_4", [this] { open<PrayOrderJiFenNode>(*this); });
    ui_.onTap("heroPanel", [this] { openHeroBook(*this, featured().current_card); });
    ui_.button("oneNode", {anniu(5), getLanText("PrayOrderTip1"), 35}, [this] { drawHeroes(false); });
    ui_.button("tenNode", {anniu(5), getLanText("PrayOrderTip2"), 35}, [this] { drawHeroes(true); });
    for (size_t i = 0; i < boxCount; ++i) {
        const Ui box = ui_.part("box" + std::to_string(i + 1));
        box.get("light").run(forever(rotateBy(0.2, 20)));
        box.keep<GodBoxBtn>("chest").onClick = [this, i] { tapBox(i); };
    }
    whenOutdated(*this, [this] { send(Req::gachaLimitGachaInfo); });
    showDownTime();
    every(1, [this] { showDownTime(); });
}

void PrayGodOrderLayer::showDownTime() {
    showDaysLeft(ui_, the<UserData>().checkShowTimePray().value_or(0));
}

void PrayGodOrderLayer::updateUI() {
    const FeaturedDraw& info = featured();
    ui_.text("myCoinNum", the<UserData>().getUserInfo().coin_);
    ui_.text("myOrder", info.rank < 0 ? getLanText("PrayOrderTip3") : std::to_string(info.rank));
    ui_.text("myNum", info.jifen);

    ui_.show("needNoTip", tokens() > 0);
    ui_.text("needNoTip", getLanText("PrayOrderTip4", tokens()));
    for (const auto name : {"diamond1", "needOne", "cjTip1"}) ui_.show(name, tokens() <= 0);
    ui_.text("needOne", info.single_cost);
    ui_.text("needTen", info.ten_cost);
    priceOfOne_ = tokens() > 0 ? 0 : info.single_cost;
    priceOfTen_ = info.ten_cost;

    for (size_t i = 0; i < 3; ++i) {
        const bool taken = i < info.limit_gacha_top.size();
        const std::string place = std::to_string(i + 1);
        ui_.text("nameText" + place, taken ? info.limit_gacha_top[i].username : getLanText("Nothing"));
        ui_.text("jiefenText" + place, taken ? info.limit_gacha_top[i].score : 0);
    }
    if (!info.current_card.empty()) {
        ui_.picture("body", "IMGUI/Card/Body/" + info.current_card + ".png");
        ui_.picture("heroTitle", "IMGUI/Card/NameEx/" + info.current_card + "_title.png");
        ui_.picture("heroName", "IMGUI/Card/Name/" + info.current_card + ".png");
    }
    showBands(info);
    showBoxes(info);
}

void PrayGodOrderLayer::showBands(const FeaturedDraw& info) {
    const char* const bands[] = {"1", "2-3", "4-6", "7-10"};
    for (size_t i = 0; i < std::size(bands); ++i) {
        const Color color = QualityColor::StageColor[5 - int(i)];
        auto& line = ui_.put<ColorLabel>("band" + std::to_string(i + 1));
        line.addString(getLanText("Text_GodWeaponRAttribute11"), Palette::aside, 22);
        line.addString(bands[i], color, 22);
        line.addString(getLanText("OrderText"), Palette::aside, 22);
        line.addString(info.award_top_6[i].toText(), color, 22);
    }
}

void PrayGodOrderLayer::showBoxes(const FeaturedDraw& info) {
    size_t lastReached = 0;
    for (size_t i = 0; i < boxCount; ++i) {
        const std::string name = "box" + std::to_string(i + 1);
        ui_.show(name, i < info.awardBox7Data.size());
        if (i >= info.awardBox7Data.size()) continue;
        const FeaturedDraw::Box& box = info.awardBox7Data[i];
        const Ui place = ui_.part(name);
        place.keep<GodBoxBtn>("chest").showOpen(box.has_got);
        place.text("points", box.jifen_id);
        place.show("light", box.can_get && !box.has_got);
        if (info.jifen >= box.jifen_id) lastReached = i;
    }
    ui_.bar("expTiao", int64_t(lastReached), boxCount - 1);
}

void PrayGodOrderLayer::tapBox(size_t index) {
    MusicDirector::playUISure();
    if (index >= featured().awardBox7Data.size()) return;
    const FeaturedDraw::Box& box = featured().awardBox7Data[index];
    if (box.has_got) return;
    if (box.can_get)
        send(Req::gachaGetjifenAward, {{"jifen_id", box.jifen_id}});
    else
        open<KillGeneralBoxInfo>(*this, box.award, KillGeneralBoxInfo::Form::plain);
}

void PrayGodOrderLayer::drawHeroes(bool ten) {
    pay(*this, {.price = ten ? priceOfTen_ : priceOfOne_,
                .request = Req::gachaLimitGacha,
                .data = {{"is_ten", ten}, {"current_card", featured().current_card}},
                .afterTopUp = [this] { updateUI(); }});
}

void PrayGodOrderLayer::cbRequest(Request request, const Json&) {
    if (request == Req::gachaLimitGacha) open<PrayOrderShow>(*this);
    updateUI();
}

void PrayOrderJiFenNode::initUI() {
    loadDialog("CSB/MainCity/PrayGodOrder/PrayOrderJiFenNode.csb", Outside::never);
    rows_ = featured().limit_gacha_top;
    ComFunc::shwNoTip(ui_.get("empty"), {}, rows_.size());
    ui_.grid("list", {776, 100}, "CSB/MainCity/PrayGodOrder/PointsRow.csb", rows_,
             [](const Ui& row, const FeaturedDraw::Ranked& player, int index) {
                 showRank(row, index + 1);
                 row.keep<ComLeaderHead>("head").updateUI(PlayerHead::of(player.record));
                 row.text("name", player.username);
                 row.text("score", getLanText("JieFen") + std::to_string(player.score));
             });
}

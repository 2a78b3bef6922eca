#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongPopups.h"

#include "app/Common/Awards/AwardLine.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Purchases.h"
#include "engine/figure/Figure.h"

void LoongBoxLayer::initUI() {
    loadCsbFile("CSB/MainCity/LaborUnion/Loong/LoongBoxLayer.csb");
    chest_ = &ui_.get("chest").add<Figure>(ArmatureFile::ui("longmaibaoxiang"));
    chest_->onComplete = [this](const std::string& movement) {
        if (movement == "box2") chest_->play("box3");
    };
    waits();
    showPrice();
    ui_.button("btnOpen", {anniu(5), getLanText("UnLoongTip2")}, [this] { openBox(); });
    ui_.button("btnLeave", {anniu(2), getLanText("UnLoongTip3")}, [this] { deleteMe(); });
}

void LoongBoxLayer::waits() {
    chest_->play("box1");
}

void LoongBoxLayer::showPrice() {
    ui_.amount("price", "coin", the<LoongData>().getLoongInfo().box_coin, {}, 28);
}

void LoongBoxLayer::openBox() {
    pay(*this, {.price = the<LoongData>().getLoongInfo().box_coin,
                .plainPrompt = true,
                .request = Req::GuildGetLoongBox,
                .then = [this] {
                    waits();
                    ui_.get("award").removeChildren();
                    MusicDirector::playEffect("sound/ui/arGold.mp3");
                }});
}

void LoongBoxLayer::cbRequest(Request, const Json&) {
    chest_->play("box2");
    after(0.8, [this] { showAward(); });
}

void LoongBoxLayer::showAward() {
    Node& holder = ui_.get("award");
    holder.removeChildren();
    for (ComStuffHead* icon :
         ComFunc::showItem(holder, ComFunc::getAwardData(the<LoongData>().getLoongBoxAwardData()), 30))
        icon->showNum().showName().addLongCall();
    holder.setScale(0.2f);
    holder.run(scaleTo(0.2, 1));
    showPrice();
    onOpened();
}

void SeeThroughLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/Loong/SeeThroughLayer.csb");
    const LoongData::Pulse& pulse = the<LoongData>().getLoongInfo();
    auto& award = ui_.put<ColorLabel>("award");
    award.addString(getLanText("UnLoongSeeTip4"), Palette::aside, 24);
    addAwards(award, ComFunc::TidyAwardData(pulse.break_award));
    auto& cost = ui_.put<ColorLabel>("cost");
    cost.addString(getLanText("UnLoongSeeTip5"), Palette::aside, 24);
    cost.addSprite("IMGUI/Common/diamond.png");
    cost.addString(std::to_string(pulse.break_coin), {}, 24);
    ui_.text("left",
             getLanText("UnLoongSeeTip2", ComFunc::getNeedCoinByVip("loongBreak", pulse.today_break_times).left()));
    ui_.button("btnSee", {anniu(5), getLanText("UnLoongSeeTip1")}, [this, price = pulse.break_coin] {
        pay(*this, {.price = price, .plainPrompt = true, .request = Req::GuildLoongBreak});
    });
}

/*
 * Asks the player something and reports the one answer that ended it. The constructor keeps the
 * parameters, and initUI() fills the loaded layout from them. The buttons and a touch outside go
 * through deleteMe(Answer), which records the answer and plays its sound before the base class
 * closes the dialog; tellOpener() then hands the answer to `fncb`. The methods for shops and
 * prices rewrite the loaded layout, so they must come after initUI().
 */
#include "app/Common/Dialogs/TipNode.h"

#include "CommDef.h"
#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Rules/Colors.h"
#include "app/Data/Rules/ResIcons.h"
#include "app/Data/Shops/ShopModule.h"
#include "app/Language/Language.h"

using Language::getLanText;

namespace {

constexpr float lineSize = 26;

ColorLabel::Text stressed(std::string text) {
    return {.text = std::move(text), .color = QualityColor::gold, .size = lineSize, .font = ""};
}

// An unknown amount leaves its place blank instead of showing 0.
std::string numberText(std::optional<int64_t> number) {
    return number ? std::to_string(*number) : "";
}

void fillPriceLine(ColorLabel& line, std::string_view key, std::optional<int64_t> stamina,
                   std::optional<int64_t> coin) {
    line.addString(getLanText(key), QualityColor::white, lineSize);
    line.addSprite(ComFunc::getResSmallIcon("StarStamina"));
    line.addString(stressed(numberText(stamina) + "  "));
    line.addSprite(ComFunc::getResSmallIcon("coin"));
    line.addString(numberText(coin), QualityColor::white, lineSize);
    line.setCenter();
}

void addGoods(Node& area, const ShopModule& goods) {
    const StuffInfo& stuff = goods.stuffInfo_;
    auto& icon = area.add<ComStuffHead>(stuff);
    icon.pos.x = -80;
    icon.z = 123;

    auto& name = icon.add<Label>(stuff.name_, 30, StageColor[stuff.quality_]);
    name.anchor = {0, 0.5};
    // Counted from the icon, on which name and price hang: as that stands at -80, 90 here is 10 in
    // the area.
    name.pos = {90, 30};
    name.setBox({280, 0});
    name.setShrinksToFit(true);

    auto& price = icon.add<ColorLabel>();
    price.pos = {90, -30};
    price.setScale(1.35f);
    price.addSprite(ComFunc::getResSmallIcon("coin"));
    price.addString(std::to_string(goods.priceNum_), QualityColor::white, 24);
}

}  // namespace

TipNode::Params TipNode::okCancel(std::string question, Callback<> onOk) {
    // "OK" is the second button, which `isRevert` puts on the left. Cancelling or closing doesn't
    // reach `onOk`.
    return {.mytype = typeTwo,
            .myContent = std::move(question),
            .btnTextOne = getLanText("T_cancel"),
            .btnTextTwo = getLanText("T_sure"),
            .isRevert = true,
            .fncb = [onOk](Answer answer) {
                if (answer == Answer::two) onOk();
            }};
}

// `animType` is still there to be read, because the base class is set up before `params` is moved
// into its member.
TipNode::TipNode(Params params)
    : CLayerBase{{.bDark = true, .animType = params.animType}}, params_(std::move(params)) {}

void TipNode::initUI() {
    loadCsbFile("CSB/Common/TipNode.csb");
    ui_.root().pos = GS_SCREEN_CENTER;
    setMyContent();
    setMyBtn();
}

void TipNode::setMyContent() {
    updateUI(params_.myContent);
    ui_.text("tipName", params_.tipName);
    // The label moves out of `params_` into the layout, so this works once.
    if (params_.colorLabel) ui_.get("myContentNode").add(std::move(params_.colorLabel)).setCenter();
}

void TipNode::setMyBtn() {
    // The holders' names fit their sides only without `isRevert`; with it, "leftBtnNode" stands at
    // 170 and "rightBtnNode" at -170.
    const float firstX = params_.isRevert ? 170 : -170;
    ui_.get("leftBtnNode").pos.x = firstX;
    ui_.get("rightBtnNode").pos.x = -firstX;
    if (params_.mytype == typeOne) {
        // A single button gets this picture and size whatever the caller asked for.
        params_.btnTypeOne = 2;
        params_.btnSizeOne = 35;
        addButton("midBtnNode", Answer::one);
    } else if (params_.mytype == typeTwo) {
        addButton("leftBtnNode", Answer::one);
        addButton("rightBtnNode", Answer::two);
    }
    // Without `bSideClose`, neither the close button nor closing by a touch outside is set up.
    if (!params_.bSideClose) return leavesBy(ui_.get("midBtnNode"));
    ui_.button("closeBtnNode", {.picture = "IMGUI/Common/close.png", .sound = Click::silent},
               [this] { deleteMe(Answer::closed); });
    closeOnTouchOutside(ui_.get("bg_04"));
}

void TipNode::addButton(std::string_view holder, Answer answer) {
    const bool first = answer == Answer::one;
    // Silent, because deleteMe() plays the sound that fits the answer.
    const ButtonLook look{.picture = anniu(first ? params_.btnTypeOne : params_.btnTypeTwo),
                          .text = first ? params_.btnTextOne : params_.btnTextTwo,
                          .size = first ? params_.btnSizeOne : params_.btnSizeTwo,
                          .sound = Click::silent};
    ui_.show(holder);
    ui_.button(holder, look, [this, answer] {
        // The dialog stays open after this toast, and `fncb` hears nothing yet.
        if (answer == Answer::two && params_.btnTextTwoTipText) return QuickAlert::showDlg(*params_.btnTextTwoTipText);
        deleteMe(answer);
    });
}

void TipNode::deleteMe(Answer answer) {
    // A second tap while it closes must not change the answer or play another sound.
    if (closing()) return;
    // Set before the base class closes the dialog, since tellOpener() reads it.
    answer_ = answer;
    switch (answer) {
    case Answer::one: MusicDirector::playUIRecall(); break;
    case Answer::two: MusicDirector::playUISure(); break;
    case Answer::closed: MusicDirector::playUIClose(); break;
    }
    CLayerBase::deleteMe();
}

void TipNode::tellOpener() {
    params_.fncb(answer_);
    CLayerBase::tellOpener();
}

void TipNode::updateUI(std::string_view message) {
    ui_.text("myContent", message);
}

// Takes the place of the title.
ColorLabel& TipNode::addHeadLine(float belowTitle) {
    auto& title = ui_.get<Label>("tipName");
    // Only emptied, not removed: its parent and position serve the new line, and a second call can
    // still find it.
    title.setText("");
    auto& line = title.parent()->add<ColorLabel>();
    line.pos = title.pos - Point{0, belowTitle};
    return line;
}

void TipNode::setShopSendTextTip(const ShopModule& goods, std::string_view receiver) {
    updateUI("");
    ColorLabel& line = addHeadLine(0);
    line.addString(getLanText("TipNodeTip3"), QualityColor::white, lineSize);
    line.addString(stressed(std::string(receiver)));
    line.addString("”?", QualityColor::white, lineSize);
    line.setCenter();
    addGoods(ui_.get("myContentNode"), goods);
}

void TipNode::setGodPlaleTextTip(Price starStamina, Price coin) {
    // The two lines stand 15 and 50 below the title's place, so 35 apart.
    fillPriceLine(addHeadLine(15), "TGodPlacTip1", starStamina.needed, coin.needed);
    fillPriceLine(addHeadLine(50), "TGodPlacTip2", starStamina.owned, coin.owned);
    updateUI(getLanText("TGodPlacTip3"));
    ui_.get("myContent").pos.y = -20;
}

void TipNode::upDateNeedCoin(int64_t cost) {
    // Set with each new cost; this class doesn't clear it again.
    crowIs = true;
    updateUI(getLanText("CorwTip1", cost));
}

// The rows of the shared dialogs, toasts, banners, the marquee and the loading screens.

#include "app/Common/Dialogs/CommonRules.h"
#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Dialogs/TipNode.h"
#include "app/Common/Labels/RollingNode.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Screens/ResDirector.h"
#include "app/Data/Shops/ShopModule.h"
#include "app/Screens/ScreenTable.h"

namespace {

// Shared by the TipNode and Toast-long rows, to show how each of them copes with a lot of text.
constexpr char longMessage[] =
    "Leave the guild? Your contribution stays with you, but you can't join another guild for a day, and the boxes "
    "that you have not opened are lost.";

// The OK callback is empty, as a row is there to show the dialog and not to act on it. Callers
// that set the text afterwards leave out the question and work on the returned dialog.
TipNode& ask(TestStage& stage, std::string question = "") {
    return open<TipNode>(stage.scene(), TipNode::okCancel(std::move(question), {}));
}

// With bSideClose false a tap outside does not close this dialog, so its row names midBtnNode as
// the way out.
void tellWithOneButton(TestStage& stage) {
    open<TipNode>(stage.scene(), TipNode::Params{.mytype = TipNode::typeOne,
                                                 .myContent = "Make room in your bag first.",
                                                 .tipName = "Your bag is full",
                                                 .btnTextOne = "Go to the smithy",
                                                 .bSideClose = false,
                                                 .animType = LBAnimType::SCALEOUT});
}

void tellInColours(TestStage& stage) {
    // The parts stand in the order in which they are added: text, picture, then the amount in a
    // colour of its own. The finished label is moved, because Params takes over its ownership.
    Owned<ColorLabel> line = make<ColorLabel>();
    line->addString("A reset costs ");
    line->addSprite("IMGUI/Common/diamond.png");
    line->addString("50", Color::hex(0xffc800));
    open<TipNode>(stage.scene(), TipNode::Params{.colorLabel = std::move(line)});
}

void askToSendGift(TestStage& stage) {
    // Filled by hand with the thing and its price, so the row needs no shop data.
    ShopModule goods;
    goods.stuffInfo_ = ComFunc::getStuffInfoById("1_card");
    goods.priceNum_ = 1280;
    ask(stage).setShopSendTextTip(goods, "Lord of Xinye");
}

void broadcast(TestStage&) {
    // Each list is one notice, its parts in reading order. A part can carry a colour after a bar,
    // as in "5|red"; one without a bar names none.
    QuickAlert::doBroadcast(Json::parse(R"({"notice": {
        "1": ["Lord of Xinye|green", " has recruited ", "Zhao Yun|orange", "!"],
        "2": ["The dragon pulse opens in ", "5|red", " minutes."]}})"));
}

void showLoadLayer(TestStage& stage) {
    BaseScene& scene = *BaseScene::current();
    scene.loadProgress(62, BaseScene::Motion::animated);
    // Nothing else ends this loading: the progress stops at 62, and the row expects the screen to
    // leave by itself.
    stage.scene().after(2, [&scene] { scene.loadEnd(); });
}

void loadGuildHall(TestStage& stage) {
    // Gives the set a file that is sure to exist, under the set's name but with the bytes of the
    // gold icon. A set without any file is done at once and would show no dialog.
    stage.addFile("IMGUI/MainCityRes/LaborUnionRes/perHeadBg.png", *the<Files>().read("IMGUI/Common/gold.png"));
    ResDirector::loadUnRes(stage.scene(), {});
}

}  // namespace

// A row has a name, a function that brings the thing up and, for most, the way it goes: the button
// to tap, outside for a tap beside it, or byItself when no tap is needed. Where that is left out,
// the default of ScreenRow holds. Helpers that take more than the stage or return a dialog are
// wrapped in a lambda; the others are passed as they are.
SCREENS(Toolkit) {
    using Row = ScreenRow;
    return {
        {"TipNode", [](TestStage& stage) { ask(stage, longMessage); }},
        {"TipNode-one", tellWithOneButton, "midBtnNode"},
        {"TipNode-colours", tellInColours, Row::outside},
        {"TipNode-gift", askToSendGift, "rightBtnNode"},
        {"TipNode-palace",
         [](TestStage& stage) {
             ask(stage).setGodPlaleTextTip({10, 85}, {50, 12000});
         }},
        {"TipNode-nightStrike", [](TestStage& stage) { ask(stage).upDateNeedCoin(35); }, "leftBtnNode"},
        {"CommonRules", [](TestStage&) { CommonRules::showDlg("killGeneral"); }, Row::outside},
        {"CommonRules-scroll", [](TestStage&) { CommonRules::showDlgScroll("pvp"); }, Row::outside},
        {"Toast", [](TestStage&) { QuickAlert::showDlgGold(1'000'000'000); }, Row::byItself},
        {"Toast-long", [](TestStage&) { QuickAlert::showDlg(longMessage); }, Row::byItself},
        {"Toast-burst", [](TestStage&) { QuickAlert::showDlgBombEx("Critical! 8000 gold"); }, Row::byItself, 0.5},
        {"Toast-threeParts", [](TestStage&) { QuickAlert::showDlgDefault("You are ", "Xuande", " now."); },
         Row::byItself},
        {"Banners", broadcast, Row::byItself},
        {"Marquee", [](TestStage&) { RollingNode::getInstance()->setContent({"Long live the Han!"}); }, Row::byItself,
         2},
        {"LoadLayer", showLoadLayer, Row::byItself},
        {"LoadingDialog", loadGuildHall, Row::byItself, 0},
    };
}

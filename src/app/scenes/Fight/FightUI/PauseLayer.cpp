/*
 * Holds the battle still under a dialog and lets it end in one of two ways. initUI() freezes the
 * scene first and then builds the buttons and the help pages. Going on wakes the nodes noted in
 * frozen_ and removes the dialog; leaving may ask first, and then either settles the battle or
 * pops its scene. bExit is set once leaving has begun and shuts off both ways from then on.
 */
#include "app/scenes/Fight/FightUI/PauseLayer.h"

#include "app/Common/Lists/ComPageView.h"
#include "app/Common/Screens/ResDirector.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "engine/device/HostBridge.h"

namespace {

constexpr int pageCount = 3;

// Page 0 is a layout with a text; the others are pictures numbered from 1, so index 1 shows 2.png.
// Old children go first, so that a page filled again doesn't pile up.
void fillPage(Node& page, int index) {
    page.removeChildren();
    if (index > 0) {
        page.add<Sprite>(formatText("Img/Fight/pause/%d.png", index + 1)).pos = page.size.center();
        return;
    }
    Ui::load(page, "CSB/Fight/PauseTip.csb").text("tip", Language::getLanTable("TextPauseTip")[0]);
}

}  // namespace

void PauseLayer::initUI() {
    freeze();
    loadCsbFile("CSB/Fight/PauseLayer.csb");
    closeOnTouchOutside(ui_.get("panel"));
    ui_.button("btnContinue", {.picture = anniu(2), .text = getLanText("fightGoOn"), .size = 32, .scale = 0.85f},
               [this] { goOnFighting(); });
    ui_.button(
        "btnLeave",
        {.picture = anniu(3), .text = getLanText("fightGoBack"), .size = 32, .sound = Click::recall, .scale = 0.85f},
        [this] { cbExit(); });
    initPages();
}

void PauseLayer::initPages() {
    Node& frame = ui_.get("pages");
    const auto fill = [this](const ComPageView::Page& page) {
        fillPage(page.node, page.index);
        ui_.text("pageTitle", Language::getLanTable("selfTextArr")[page.curIndex]);
    };
    auto& pages = frame.add<ComPageView>(
        ComPageView::Params{.rect = {{}, frame.size}, .maxCnt = pageCount, .bLoop = true, .fncb = fill});
    const ButtonLook arrow{.picture = "IMGUI/Common/arrow1.png", .scale = 0.7f};
    ui_.button("btnLeft", arrow, [&pages] { pages.setPosRightOrLeft(true); });
    ui_.button("btnRight", arrow, [&pages] { pages.setPosRightOrLeft(false); });
}

// This dialog isn't in the scene yet. Toasts and the finger's sparks go on.
void PauseLayer::freeze() {
    pauseTree(*the<FightDirector>().getFightScene(), [this](const Node& node) {
        if (node.z >= Over::banner) return true;
        // Only nodes that ran until now are noted. The others were paused by someone else, and
        // goOnFighting() mustn't wake them.
        if (!node.paused()) frozen_.emplace_back(const_cast<Node&>(node));
        return false;
    });
}

void PauseLayer::goOnFighting() {
    if (bExit) return;
    // The list is emptied before the loop, so nothing can be resumed twice. Nodes that died in the
    // meantime are skipped through their weak pointers.
    for (const Weak<Node>& node : std::exchange(frozen_, {}))
        if (node) node->resume();
    deleteMe();
}

// The scene, which answers it elsewhere, is frozen. A question that lies over this dialog goes alone.
bool PauseLayer::backKeyPressed() {
    if (the<HostBridge>().isAndroid()) return false;
    // With the question open, the first press closes it and the next one goes on with the fight.
    question_ ? question_->deleteMe(TipNode::Answer::closed) : goOnFighting();
    return true;
}

void PauseLayer::cbExit() {
    if (bExit) return;
    const BattleMode& mode = BattleMode::current();
    // A mode without a warning text is left at once, without a question.
    if (!mode.leaveWarning) return leave();
    question_ = open<TipNode>(*this, TipNode::okCancel(getLanText(mode.leaveWarning), [this, &mode] {
        // The mode's own hook runs before leave(), which may take the scene away.
        if (mode.left) mode.left();
        leave();
    }));
}

void PauseLayer::leave() {
    // The flag is set and tested in one step, so a second call can't settle or pop again.
    if (std::exchange(bExit, true)) return;
    FightDirector& director = the<FightDirector>();
    if (BattleMode::current().alwaysReports) return director.getFightLayer()->settleRequest();
    ResDirector::unLoadFightRes(the<DungeonData>().getAllCidArr());
    the<Director>().pop(*director.getFightScene());
}

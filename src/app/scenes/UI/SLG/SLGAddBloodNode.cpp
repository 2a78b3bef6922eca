/*
 * Asks whether a deck is to be healed with herbs and shows how many that takes. It sends nothing
 * itself: either button stores its choice in `answer_` and closes the dialog.
 */
#include "app/scenes/UI/SLG/SLGAddBloodNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Rules/ResIcons.h"
#include "app/Data/WorldMap/SLGData.h"

namespace {

constexpr Color amount{255, 200, 0};
constexpr float textSize = 26;

}  // namespace

void SLGAddBloodNode::initUI() {
    loadDialog("CSB/SLG/SLGAddBloodNode.csb", Outside::never);
    const int64_t need = the<SLGData>().getHarbTip(deck_), owned = the<SLGData>().getMySGRes("herb");
    // No more than the player owns. A need of 500 with 300 owned shows 300 in the first line and
    // adds the second with 500; with 800 owned, the first line alone shows 500.
    const int64_t spent = std::min(need, owned);
    const auto line = [&](std::string_view node, std::string_view before, int64_t herbs, std::string_view after) {
        ColorLabel& text = ui_.put<ColorLabel>(node);
        text.addString(before, {}, textSize);
        text.addSprite(ComFunc::getResSmallIcon("herb"));
        text.addString(std::to_string(herbs), amount, textSize);
        if (!after.empty()) text.addString(after, {}, textSize);
        text.setCenter();
    };
    line("first", getLanText("SLGAddBloodTip1"), spent, getLanText("SLGAddBloodTip2", spent));
    if (spent < need) line("second", getLanText("SLGAddBloodTip3"), need, {});
    ui_.button("leftBtnNode", {anniu(3), getLanText("T_cancel"), 35, Click::close},
               [this] { answer(Answer::refused); });
    ui_.button("rightBtnNode", {anniu(2), getLanText("T_sure"), 35}, [this] { answer(Answer::heals); });
}

void SLGAddBloodNode::answer(Answer given) {
    // Stored before `deleteMe`, so that the choice is in place when the dialog closes.
    answer_ = given;
    deleteMe();
}

/*
 * Fills a hero box with tabs and, on request, a close button, picking the pictures from box type,
 * tab number and whether the tab is chosen. The tabs go back to the caller, as nothing here
 * redraws them when the page changes.
 */
#include "app/Common/Buttons/TabBox.h"

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Buttons/QVButtonEx.h"
#include "engine/base/Format.h"
#include "engine/widgets/Layout.h"

namespace {

QVButtonEx::Faces facesOf(enHeroBackgroundType type, int tab, bool chosen) {
    // Rows follow the enum's order, columns the tabs: `StarUp`, tab 2, chosen gives
    // "label_qn_01.png". `TeamConfirm` has no row and never reads the table.
    constexpr const char* words[2][3]{{"wjsj", "xx", "kx"}, {"wjsx", "qn", "jh"}};
    const int state = chosen ? 1 : 2;
    return {.plate = chosen ? "IMGUI/Common/label_on.png" : "IMGUI/Common/label_off.png",
            .label = type == enHeroBackgroundType::TeamConfirm
                         ? formatText("IMGUI/BattleField/TeamConfirm/team_wj_0%d.png", state)
                         : formatText("IMGUI/HeroSys/CommonBox/label_%s_0%d.png", words[int(type)][tab - 1], state)};
}

}  // namespace

std::array<QVButtonEx*, 3> ComFunc::initCommonBox1(const Layout& box, enHeroBackgroundType type, int page,
                                                   Callback<int> onTab, Callback<> onClose) {
    if (Node* holder = box.find("btnClose"); holder && onClose)
        holder->add<QVButton>("IMGUI/Common/close.png").onClick = onClose;

    std::array<QVButtonEx*, 3> tabs{};
    for (int tab = 1; tab <= 3; ++tab) {
        Node& holder = box.get(formatText("btn%d", tab));
        auto& button = holder.add<QVButtonEx>(QVButtonEx::Params{
            .normal = facesOf(type, tab, tab == page), .selected = facesOf(type, tab, true), .isDisable = tab == page});
        button.tag = tab;
        button.onClick = [onTab, tab] { onTab(tab); };
        // Hides the third button for every type. With the next line, `StageUp` shows two tabs and
        // the others one.
        button.visible = tab < 3;
        holder.visible = tab == 1 || type == enHeroBackgroundType::StageUp;
        tabs[tab - 1] = &button;
    }
    return tabs;
}

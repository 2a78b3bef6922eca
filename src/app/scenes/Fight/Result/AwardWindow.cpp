/*
 * Fills and closes a window of awards. A subclass calls loadWindow first, since showAwards and
 * showBonus write into the nodes that the layout brings. Whether a fight or a sweep opened the
 * window decides both the statistics button and the way it leaves.
 */
#include "app/scenes/Fight/Result/AwardWindow.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/scenes/Fight/Result/BattleExits.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"

void AwardWindow::loadWindow(std::string_view layout) {
    loadWhole(layout);
    // The first tap that passes sets left_, so a second one cannot pop another screen. A tap held
    // back by awaitsAnswer does not set it, and a later one still works.
    leavesBy(ui_.button("btnSure", {anniu(2), getLanText("T_sure"), 35}, [this] {
        if (!awaitsAnswer(*this) && !std::exchange(left_, true)) leave();
    }));
    if (!afterFight()) return;
    addStatisticsButton(ui_, *this);
    ignoreLateTaps(ui_, {"btnSure"});
}

void AwardWindow::showAwards(std::vector<StuffInfo> awards) {
    ui_.show("noItem", awards.empty());
    Node& list = ui_.get("list");
    list.removeChildren();
    const AwardListNode::Params params{.width = list.size.width, .centred = true};
    list.add<AwardListNode>(std::move(awards), params).pos = {0, 20};
}

void AwardWindow::showBonus(const StaminaBonus& bonus) {
    ui_.show("gains");
    const std::pair<std::string, std::optional<int64_t>> gains[] = {
        {"playExp", bonus.leader_exp}, {"cardExp", bonus.card_exp}, {"goldSD", bonus.gold}};
    // A missing amount hides its part, while an amount of 0 stays visible as "+0".
    for (const auto& [name, amount] : gains) {
        ui_.show(name, amount.has_value());
        ui_.part(name).text("amount", formatText("+%d", amount.value_or(0)));
    }
}

void AwardWindow::leave() {
    afterFight() ? exitFight() : deleteMe();
}

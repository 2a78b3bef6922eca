/*
 * Edits the guild's condition for applicants: a switch to admit whoever applies, or a least
 * strength typed by the player. The visibility of "rightRight" is the switch's only state; save
 * reads it back, checks the number and sends both values.
 */
#include "app/scenes/UI/MainCity/LaborUnion/MyUnSetRecruitLayer.h"

#include <algorithm>

#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "engine/widgets/TextField.h"
#include "rules/guild/GuildPosts.h"

void MyUnSetRecruitLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MyUnSetRecruitLayer.csb", Outside::never);
    ui_.show("rightRight", the<LaborUnionData>().getMyUnInfo().apply_condition.on);
    ui_.onTap("switch", [this] { ui_.show("rightRight", !ui_.get("rightRight").visible); }).isSwitch = true;
    ui_.button("btnNode1", {anniu(2), getLanText("LabUnTipC6"), 35}, [this] { save(); });
}

void MyUnSetRecruitLayer::save() {
    auto& field = ui_.get<TextField>("TextField");
    field.endEditing();
    const bool on = ui_.get("rightRight").visible;
    int64_t strength = 0;
    // With the switch on the field isn't looked at, and the strength goes out as 0.
    if (!on) {
        if (field.text().empty()) return showToast(getLanText("GWPTip6"));
        for (const char digit : field.text()) {
            if (digit < '0' || digit > '9') return showToast(getLanText("GWPTip4"));
            // The cap is applied after each digit, so even a very long number can't overflow.
            strength = std::min<int64_t>(strength * 10 + (digit - '0'), GuildPosts::highestCondition);
        }
    }
    if (!isSending(Req::GuildEditApplyCondition))
        send(Req::GuildEditApplyCondition, {{"apply_condition", {{"on", on}, {"total_strength", strength}}}});
}

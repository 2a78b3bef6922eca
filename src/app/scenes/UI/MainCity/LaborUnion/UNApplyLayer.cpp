/*
 * Shows a guild's name, introduction and required strength, and sends the player's application to
 * it. The reply closes the dialog as changed. A caller who holds the guild as Json comes in
 * through openGuildApplication, with page and search left at their defaults.
 */
#include "app/scenes/UI/MainCity/LaborUnion/UNApplyLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Module/Fields.h"
#include "app/Openers/Guilds.h"
#include "rules/protocol/InputChecks.h"

void UNApplyLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/UNApplyLayer.csb");
    auto& line = ui_.get("unNameText").add<ColorLabel>();
    line.addString(guild_.name, QualityColor::gold, 28);
    line.addString(getLanText("LabUnTipC8"), Color::white, 28);
    line.setCenter();
    line.fitInto(680);
    ui_.text("unText", guild_.introduce);
    ui_.text("powerNum", guild_.apply_condition.total_strength);
    ui_.button("createBtnNode", {anniu(2), getLanText("LabUnTipC7"), 35}, [this] {
        send(Req::GuildApplyGuild,
             {{"guid", guild_.guid}, {"page", page_}, {"search_name", ComFunc::encodeURI(search_)}});
    });
}

void openGuildApplication(Mortal& opener, const Json& guild, Callback<> onClose) {
    // The Changed value is dropped, so the callback isn't told whether he has applied.
    open<UNApplyLayer>(opener, taken<GuildInfo>(guild)).onClose = [onClose](Changed) { onClose(); };
}

/*
 * Builds one row of icon and text for each award, keeping the widest row and the total height as
 * it goes. The bubble's background is sized from these only after the last row is in.
 */
#include "app/Common/Awards/KillGeneralBoxInfo.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "rules/battles/GeneralsPass.h"

namespace {

std::string goldBonus() {
    const int64_t bonus = GeneralsPass::goldBonus(user().viplv_);
    return bonus > 0 ? " +" + std::to_string(bonus) + "%" : "";
}

}  // namespace

void KillGeneralBoxInfo::initUI() {
    constexpr float rowHeight = 65, iconRoom = 42, margin = 30;
    loadCsbFile("CSB/MainCity/KillGeneral/KillGeneralBoxInfo.csb");
    Node& rows = ui_.get("dropNode");
    float width = 0, height = 0;
    const auto addRow = [&](Node& icon, float scale, const std::string& text, const std::string& bonus = "") {
        icon.setScale(scale);
        // `height` still holds the rows above, so the first icon is centred at -32.5 and the
        // second at -97.5.
        icon.pos = {iconRoom / 2, -height - rowHeight / 2};
        auto& line = rows.add<ColorLabel>();
        line.pos = icon.pos + Point{iconRoom, 0};
        line.addString(text, Color::white, 30);
        line.addString(bonus, Palette::good, 30);
        width = std::max(width, line.pos.x + line.getContentWidth());
        height += rowHeight;
    };
    for (const StuffInfo& award : ComFunc::TidyAwardData(awards_, AwardOrder::bestFirst)) {
        // Resources appear without a background and a little larger than other awards.
        const bool isResource = award.kind_ == StuffKind::resource;
        auto& icon = rows.add<ComStuffHead>(award).setBgVisible(!isResource);
        addRow(icon, isResource ? 0.55f : 0.45f, std::to_string(award.num_),
               form_ == Form::generalsBox && award.myId_ == "gold" ? goldBonus() : "");
    }
    // The secret prize is added before the measuring ends, so the background covers it too.
    if (form_ == Form::generalsBox)
        addRow(rows.add<Sprite>("IMGUI/Common/unknow.png"), 0.4f, getLanText("KillGeneralBoxInfoTip1"));
    // The rows run down from 0, so half the height lifts them to the middle. Three rows are 195
    // high: they move up by 97.5, on a background of 225.
    rows.pos = {-width / 2, height / 2};
    ui_.get("boxBg").size = {width + 2 * margin, height + margin};
}

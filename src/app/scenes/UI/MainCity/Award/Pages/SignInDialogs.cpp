/*
 * Builds two small dialogs for the daily sign-in from what their constructors were given. The
 * first sends no request: it closes as changed, and its opener acts on that. The second stretches
 * its box to the number of awards.
 */
#include "app/scenes/UI/MainCity/Award/Pages/SignInDialogs.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"

void DailySureEnterlLayer::initUI() {
    loadCsbFile("CSB/MainCity/Award/DailySureEnter.csb");
    closeOnTouchOutside(ui_.root());
    ui_.text("price", getLanText("AwardTip2", price_));
    auto& left = ui_.keep<ColorLabel>("left");
    left.addString(getLanText("AwardTip9"), Palette::aside);
    left.addString(std::to_string(left_), Palette::good);
    left.setCenter();
    ui_.button("btnSure", {anniu(2), getLanText("T_sure"), 30, Click::award}, [this] { confirm(); });
    ui_.button("btnCancel", {anniu(3), getLanText("T_cancel"), 30, Click::close}, [this] { dismiss(); });
}

void DailySureEnterlLayer::confirm() {
    // Coins equal to the price are enough. With fewer the player is offered a top-up, and the
    // dialog doesn't close as changed.
    if (the<UserData>().getUserInfo().coin_ < price_)
        ComFunc::jumpToChargeLoong(*this, Lack::diamonds, [this] { hub_.leave(); });
    else
        deleteMe(Changed::yes);
}

void DailyAwardBoxInfo::initUI() {
    constexpr float pitch = 65;
    loadCsbFile("CSB/MainCity/Award/DailyAwardBoxInfo.csb");
    Node& drops = ui_.get("dropNode");
    // The awards stand 65 apart downwards, at -20, -85, -150 and so on.
    float y = -20;
    for (const StuffInfo& award : awards_) {
        const bool resource = award.kind_ == StuffKind::resource;
        auto& icon = drops.add<ComStuffHead>(award);
        icon.setBgVisible(!resource).setScale(resource ? 0.5f : 0.4f);
        icon.pos = {-80, y};
        auto& count = drops.add<Label>(std::to_string(award.num_), 30);
        count.anchor = {0, 0.5};
        // The exchange gives this line's height to the count and moves on to the next, so it must
        // follow the icon's placing.
        count.pos = {-10, std::exchange(y, y - pitch)};
    }
    Node& box = ui_.get("boxBg");
    box.size.height += pitch * float(awards_.size());
    // Needs the new height: three awards make the box 195 taller, and the list moves up with its
    // top edge.
    drops.pos.y = box.size.height - 32;
}

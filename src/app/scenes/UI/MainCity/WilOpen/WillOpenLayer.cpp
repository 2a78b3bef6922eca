/*
 * Looks up the config row of the player's next guide step and fills a dialog with its picture and
 * texts, which the button dismisses.
 */
#include "app/scenes/UI/MainCity/WilOpen/WillOpenLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"

void WillOpenLayer::initUI() {
    const Json next = the<DICT>().serverguidHelpConfig[std::to_string(the<UserData>().getUserInfo().next_guide_step_)];
    // Leaves before the dialog is loaded, so a player without a next step sees no empty frame.
    if (!next.exists()) return deleteMe();
    loadDialog("CSB/MainCity/WillOpenLayer.csb", Outside::never);
    ui_.picture("feature", "IMGUI/Newbie/" + next["show_pic"].toText() + ".png");
    for (const char* field : {"name", "desc", "desc2"}) ui_.text(field, next[field]);
    ui_.button("btnSure", {anniu(2), getLanText("T_sure"), 35, Click::close}, [this] { dismiss(); });
}

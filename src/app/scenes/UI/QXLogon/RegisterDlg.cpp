/*
 * Fills one panel for both choices from a text key: "RegisterDlgTip" gives the title
 * "RegisterDlgTip1" and the button texts 2 and 3.
 */
#include "app/scenes/UI/QXLogon/RegisterDlg.h"

#include "app/Common/Toolkit.h"

void RegisterDlg::offer(const std::string& textKey, QXEvent byMail, QXEvent byMobile) {
    loadPanel("RegisterDlg");
    ui_.text("title", getLanText(textKey + "1"));
    ui_.button("mailBtn", {anniu(2), getLanText(textKey + "2")}, reporting(byMail));
    ui_.button("mobileBtn", {anniu(1), getLanText(textKey + "3")}, reporting(byMobile));
}

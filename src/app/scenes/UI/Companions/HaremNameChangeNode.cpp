/*
 * Takes a companion's new name from a field with a limited length and sends it URI-encoded; the
 * reply closes the dialog and reports a change.
 */
#include "app/scenes/UI/Companions/HaremNameChangeNode.h"

#include "app/Data/Rules/PlayerName.h"
#include "engine/widgets/TextField.h"
#include "rules/leader/Companions.h"
#include "rules/protocol/InputChecks.h"

void HaremNameChangeNode::initUI() {
    loadDialog("CSB/MainCity/Harem/HaremNameChangeNode.csb", Outside::never);
    auto& field = ui_.get<TextField>("newName");
    field.setRule(nameRule(longestCompanionName));
    ui_.button("btnSure", {anniu(2), getLanText("T_sureEX")}, [this, &field] {
        // Editing ends before the text is read; an empty name leaves the dialog open.
        field.endEditing();
        if (field.text().empty()) return showToast(getLanText("nameWrong"));
        if (!isSending(Req::ChangeName))
            send(Req::ChangeName, {{"beauty_id", companionId_}, {"name", ComFunc::encodeURI(field.text())}});
    });
}

/*
 * Takes a text from a hidden field, mirrors it in a label while it is typed and sends it encoded,
 * under the data field that the subclass names. The subclasses supply captions, length and request
 * through Params. A reply closes the layer; for a recruitment text, cbRequest() first announces
 * the guild in the chat and notes the time from which restLeft() counts.
 */
#include "app/scenes/UI/MainCity/LaborUnion/GuildTextLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Social/WebSocketProxy.h"
#include "app/Network/ServerClock.h"
#include "engine/widgets/TextField.h"
#include "rules/protocol/InputChecks.h"
#include "rules/protocol/TypedText.h"

namespace {

constexpr size_t longestNotice = 60, longestIntroduction = 30;
constexpr int64_t restAfterPosting = 30;

}  // namespace

// The field itself is unseen: it has one line, and the text several.
void GuildTextLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/GuildText.csb", Outside::never);
    ui_.text("title", params_.title);
    ui_.text("happyText", params_.hint);
    auto& field = ui_.get<TextField>("TextField");
    field.setRule([longest = params_.longest](std::string_view typed) { return TypedText::text(typed, longest); });
    // Copies the field into the label with a caret behind it: "abc" reads "abc|" while typing and
    // "abc" afterwards.
    const auto show = [this, &field](std::string_view caret) {
        ui_.text("happyText", field.text() + std::string(caret));
    };
    field.onBegan = [show] { show("|"); };
    field.onChanged = [show] { show("|"); };
    // The caret goes first; if nothing was typed, the hint then takes the place of the empty text.
    field.onEnded = [this, &field, show] {
        show("");
        if (field.text().empty()) ui_.text("happyText", params_.hint);
    };
    ui_.button("btnNode1", {anniu(3), getLanText("T_cancel"), 35, Click::close}, [this] { dismiss(); });
    ui_.button("btnNode2", {anniu(2), params_.button, 35}, [this, &field] {
        field.endEditing();
        // A second tap while the request is under way sends nothing.
        if (!isSending(params_.request))
            send(params_.request, {{std::string(params_.field), ComFunc::encodeURI(field.text())}});
    });
}

MyUnEditLayer::MyUnEditLayer()
    : GuildTextLayer({.title = getLanText("GuildNoticeTitle"),
                      .hint = getLanText("WLabor10"),
                      .button = getLanText("T_sureEX"),
                      .longest = longestNotice,
                      .request = Req::EditGuildNotice,
                      .field = "notice"}) {}

MyUnPostRecruitLayer::MyUnPostRecruitLayer()
    : GuildTextLayer({.title = getLanText("GuildAdTitle"),
                      .hint = getLanText("WLabor25"),
                      .button = getLanText("LabUnTipC3"),
                      .longest = longestIntroduction,
                      .request = Req::GuildDditIntroduce,
                      .field = "introduce"}) {}

// Twelve seconds after a post 18 are left, after thirty 0, after thirty-one -1. The time lies in
// LaborUnionData and not in the layer, so the rest outlasts the dialog.
int64_t MyUnPostRecruitLayer::restLeft() {
    return restAfterPosting - (the<ServerClock>().getTimeStamp() - the<LaborUnionData>().PostTime);
}

// Runs when the introduction has been accepted, so a refused text is not announced. The chat
// message takes the guild's name, guid and conditions for applying from the store.
void MyUnPostRecruitLayer::cbRequest(Request, const Json&) {
    const GuildInfo& guild = the<LaborUnionData>().getMyUnInfo();
    const Json condition{{"on", guild.apply_condition.on}, {"total_strength", guild.apply_condition.total_strength}};
    WebSocketProxy::getInstance().sendRequest(
        {.reqType = WebSocketProxy::wbChatPort},
        {{"listener", "world"},
         {"say", "【" + guild.name + getLanText("LabUnTipC4")},
         {"gContent", {{"apply_condition", condition}, {"guid", guild.guid}, {"name", guild.name}}}});
    // The rest begins with the reply and not with the opening of the dialog.
    the<LaborUnionData>().PostTime = the<ServerClock>().getTimeStamp();
    deleteMe(Changed::yes);
}

/*
 * Puts a question with two buttons and sends the request that belongs to the answer. The
 * subclasses describe their question in a Params when they are constructed; the base class draws
 * it in initUI() and sends through answer(). A subclass can still hold back a "yes" by overriding
 * mayGoOn().
 */
#include "app/scenes/UI/MainCity/LaborUnion/GuildQuestion.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Player/User.h"
#include "rules/guild/GuildPosts.h"

void GuildQuestion::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/GuildQuestion.csb");
    // Three strings in one label let the name have its own colour. The label is fitted after the
    // last of them, since its width depends on the name.
    auto& line = ui_.get("tip1").add<ColorLabel>();
    line.addString(params_.before, Color::white, 28);
    line.addString(params_.name, QualityColor::gold, 28);
    line.addString(params_.after, Color::white, 28);
    line.setCenter();
    line.fitInto(ui_.get("tip1").size.width);
    ui_.text("tip2", params_.aside);

    const std::string no = params_.no.empty() ? getLanText("T_cancel") : params_.no;
    const std::string yes = params_.yes.empty() ? getLanText("T_sureEX") : params_.yes;
    // Without noData this button merely closes. With it, the same request goes out with other
    // data, as when an applicant is refused, and mayGoOn() is not asked.
    ui_.button("btnNode1", {anniu(3), no, 35, Click::close},
               [this] { params_.noData.exists() ? answer(params_.noData) : void(dismiss()); });
    ui_.button("btnNode2", {anniu(2), yes, 35}, [this] {
        if (mayGoOn()) answer(params_.data);
    });
}

// Both answers share one request, so while "pass" is under way neither a second tap nor "refuse"
// sends anything.
void GuildQuestion::answer(const Json& data) {
    if (!isSending(params_.request)) send(params_.request, data);
}

MyUnExitLayer::MyUnExitLayer()
    : GuildQuestion({.before = getLanText("WLabor15"), .aside = getLanText("WLabor16"), .request = Req::GuildQuit}) {}

MyUnDissolveLayer::MyUnDissolveLayer()
    : GuildQuestion(
          {.before = getLanText("WLabor9"), .aside = getLanText("LabUnTipA7"), .request = Req::GuildDelGuild}) {}

MyUnCheckLayer::MyUnCheckLayer(const Json& applicant)
    : GuildQuestion({.before = getLanText("LabUnTipA5"),
                     .name = applicant["name"].toText("name"),
                     .after = getLanText("LabUnTipA6"),
                     .request = Req::GuildDealApply,
                     .data = {{"apply_uid", applicant["uid"]}, {"deal_type", "pass"}},
                     .yes = getLanText("LabUnTipA4"),
                     .no = getLanText("LabUnTipA3"),
                     .noData = {{"apply_uid", applicant["uid"]}, {"deal_type", "refuse"}}}) {}

MyUnFireLayer::MyUnFireLayer(const GuildMember& member)
    : GuildQuestion({.before = getLanText("LabUnTipA8"),
                     .name = member.name,
                     .after = "?",
                     .aside = getLanText("LabUnTipB1", left()),
                     .request = Req::GuildDelMember,
                     .data = {{"del_uid", member.uid}}}) {}

// The count is kept by the uid of the member who expels, here the player. No entry means none
// used; an entry of 2 leaves expulsionsADay - 2.
int64_t MyUnFireLayer::left() {
    const auto& expelled = the<LaborUnionData>().getMyUnInfo().del_member_times;
    const auto mine = expelled.find(user().uid_);
    return GuildPosts::expulsionsADay - (mine == expelled.end() ? 0 : mine->second);
}

// Counts anew at the press, as the number in the aside dates from the opening of the dialog.
bool MyUnFireLayer::mayGoOn() {
    if (left() <= 0) showToast(getLanText("LabUnTipA9"));
    return left() > 0;
}

UnTipFriendLayer::UnTipFriendLayer(const GuildMember& member, Kind kind) : GuildQuestion(paramsOf(member, kind)) {}

// Static, because it runs before the base class is constructed, to make its argument.
GuildQuestion::Params UnTipFriendLayer::paramsOf(const GuildMember& member, Kind kind) {
    const auto question = [&](const char* before, const char* after, Request request, const Json& data) {
        return Params{.before = getLanText(before),
                      .name = member.name,
                      .after = getLanText(after),
                      .request = request,
                      .data = data};
    };
    if (kind == Kind::removePost)
        return question("LabUnTipD5", "LabUnTipD6", Req::GuildRemovePosition, {{"remove_uid", member.uid}});
    if (kind == Kind::handOver)
        return question("LabUnTipD7", "LabUnTipD8", Req::GuildAbdication, {{"accpet_uid", member.uid}});
    // The request carries no uid; the member only lends his name to the sentence.
    return question("LabUnTipD9", "LabUnTipE1", Req::GuildDelLasyLeader, {});
}

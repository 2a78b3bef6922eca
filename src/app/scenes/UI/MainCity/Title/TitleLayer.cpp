/*
 * Lists the player's titles by group and lets him wear one that he owns, or leads him to where he
 * can earn it. The layer stays hidden until the server answers. Each answer, to the first request
 * or to a change of title, redraws both the leader and the whole list. The list asks back for its
 * rows through two handlers that index groups_, so groups_ and the sizes given to the list must
 * always match.
 */
#include "app/scenes/UI/MainCity/Title/TitleLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Lists/GroupList.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/TitleData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Openers/City.h"

namespace {

const std::string& wornTitle() {
    return the<UserData>().getUserInfo().use_title_;
}

}  // namespace

void TitleLayer::initUI() {
    loadCsbFile("CSB/MainCity/Title/TitleLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.root());
    addCloseButton(ui_.get("btnClose"));
    ui_.text("nameText", the<UserData>().getUserInfo().name_);

    list_ = &ui_.get("rightBg").add<GroupList>(Size{630, 525}, "CSB/MainCity/Title/TitleHeader.csb",
                                               "CSB/MainCity/Title/TitleRow.csb");
    list_->clicks = true;
    // The handlers look into groups_ at the time of the call, so they also serve the list after it
    // is rebuilt.
    list_->onFillHeader = [this](const Ui& row, int group) { showHeader(row, groups_[group]); };
    list_->onFillEntry = [this](const Ui& row, int group, int entry) { showTitle(row, groups_[group].tList[entry]); };
    visible = false;
    send(Req::MainEnterTitle);
}

void TitleLayer::cbRequest(Request request, const Json&) {
    // Only a change of title marks the layer as changed; the first listing doesn't.
    if (request == Req::MainUseTitle) markChanged();
    visible = true;
    showLeader();
    showGroups();
}

void TitleLayer::cbRefused(Request request) {
    // A refused change of title leaves the layer open with what it showed before.
    if (request == Req::MainEnterTitle) deleteMe();
}

void TitleLayer::showLeader() {
    auto& figure = ui_.keep<ComHeroArmature>("figure", HFunc::getMyLeaderAnimIdByFashion());
    figure.changeWeapon(HFunc::getMyLeaderWeaponId());
    figure.showTitleGuild({0, 270});
    const Stats totals = the<LeaderData>().getLeaderInfo().getHeroAddInfo().stats;
    ui_.text("hpText", totals.hp);
    ui_.text("attackText", totals.attack);
    ui_.text("defendText", totals.defence);
    ui_.text("mdefendText", totals.mdefence);
}

void TitleLayer::showGroups() {
    groups_.clear();
    std::vector<int> sizes;
    // This is the order of the groups on screen. A type that the server didn't send is left out,
    // so a group's index isn't tied to its type.
    for (const char* type : {"gift", "guild", "pvp", "vip"}) {
        const Json titles = the<TitleData>().getAllInfo()[type];
        if (!titles.exists()) continue;
        groups_.push_back({type, titles.items()});
        sizes.push_back(int(titles.size()));
    }
    // Comes last, since the list fills its rows from groups_. For example, 3 gift and 2 pvp titles
    // without the others give the sizes {3, 2}.
    list_->setGroups(sizes);
}

void TitleLayer::showHeader(const Ui& row, const Group& group) {
    row.picture("caption", "IMGUI/MainCityRes/TitleRes/title" + group.tType + ".png");
    // The config row of the worn title tells its group, so the mark stands on one header at most.
    row.show("worn", the<DICT>().serverTitleCfg[wornTitle()]["title_type"].toText() == group.tType);
    row.show("heroismBox", group.tType == "gift");
    row.text("heroism", getLanText("TitleTip2", the<TitleData>().getAllInfo()["heroism"].toInt()));
}

void TitleLayer::showTitle(const Ui& row, const Json& title) {
    const std::string type = title["title_type"].toText(), desc = title["desc"].toText();
    row.text("caption", title["name"]);
    // A gift title's description is a format that takes the heroism it needs. Other descriptions
    // are shown as they are and never pass through formatText.
    row.text("desc", type == "gift" ? formatText(desc, title["need"]["heroism"].toInt()) : desc);
    row.text("vipLine", type == "vip" ? Language::getLanTable("TitleTip3")[title["title_id"].toText()] : Json());

    // A VIP title has a line of text instead of bonuses, so its list is empty and all four places
    // are hidden.
    const std::vector<Json::Member> bonuses = (type == "vip" ? Json() : title["offer"]).members();
    for (size_t place = 0; place < 4; ++place) {
        const std::string name = formatText("bonus%d", place + 1);
        // Places without a bonus are hidden explicitly, and bonuses beyond the fourth aren't
        // shown. With two bonuses, places 3 and 4 vanish.
        row.show(name, place < bonuses.size());
        if (place >= bonuses.size()) continue;
        row.picture(name + "/icon", "IMGUI/Common/c_" + bonuses[place].key + "Icon.png");
        row.text(name + "/value", "+" + bonuses[place].value.toText());
    }
    showState(row, title);
}

void TitleLayer::showState(const Ui& row, const Json& title) {
    const Json id = title["title_id"];
    const std::string type = title["title_type"].toText();
    const bool worn = id.toText() == wornTitle(), owned = title["got"].toBool();
    // "got" has three cases: true is owned, false is missing, and an absent field is neither. In
    // the last case the row has no button, unless the title is worn, when it has the mark.
    const bool missing = title["got"].exists() && !owned;
    row.picture("mark", worn                       ? "IMGUI/MainCityRes/TitleRes/titleUsed.png"
                        : missing && type == "vip" ? "IMGUI/MainCityRes/Award/NoAchievement.png"
                                                   : "");
    // The worn title needs no button, and a missing VIP title gets a mark in its place. What is
    // left is either owned and can be put on, or missing and can be sought.
    row.show("btnTitle", !worn && (owned || (missing && type != "vip")));
    const ButtonLook look{anniu(owned ? 1 : 2), getLanText(owned ? "use" : "TitleTip4"), 36, Click::sure, 0.68f};
    // The handler copies its values, as the row and the title are only lent for this call.
    row.button("btnTitle", look, [this, id, type, owned] {
        if (!owned) return jumpFor(type);
        send(Req::MainUseTitle, {{"title_id", id}});
    });
}

void TitleLayer::jumpFor(const std::string& type) {
    onJump();
    // Whatever is neither gift nor guild goes to pvp. A missing VIP title never gets here, because
    // showState() hides its button.
    checkJumpWithType(type == "gift" ? "goToGift" : type == "guild" ? "goToGuild" : "goToPvp");
}

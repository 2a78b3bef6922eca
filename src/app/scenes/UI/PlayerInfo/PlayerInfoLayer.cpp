/*
 * Shows the player's figures, his dressed hero and a row of buttons that lead to other dialogs.
 * initUI() builds what stays the same, while updateUI() fills in what can change and runs again
 * after the replies that may alter it. The button row is built from a table of tags: offers()
 * decides which are shown, and menuCallback() carries out the one pressed. The notices take a
 * detour through the server, and open whether it answers or refuses.
 */
#include "app/scenes/UI/PlayerInfo/PlayerInfoLayer.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Host/Channels.h"
#include "app/MyApp.h"
#include "app/Session.h"
#include "app/scenes/UI/MainCity/Title/TitleLayer.h"
#include "app/scenes/UI/Notice/NoticeLayer.h"
#include "app/scenes/UI/PlayerInfo/ChangeHeadBoxLayer.h"
#include "app/scenes/UI/PlayerInfo/ChangeHeadLayer.h"
#include "app/scenes/UI/PlayerInfo/ChangeNameLayer.h"
#include "app/scenes/UI/PlayerInfo/GiftCodeLayer.h"
#include "app/scenes/UI/PlayerInfo/GuideLayer.h"
#include "app/scenes/UI/PlayerInfo/SettingLayer.h"

namespace {

// Spreads the digits of the version over a pattern. 1.2345 gives 1, 2, 3, 4 and 5, which the
// development pattern turns into "1.23.45". Position 1 is the decimal point and is skipped, so the
// whole part must have one digit. The four fixed decimals make sure that positions 0 to 5 exist:
// 1.2 becomes "1.2000".
std::string versionText() {
    const MyApp& app = the<MyApp>();
    const std::string version = formatText("%.4f", Json(app.GAME_VERSION).toReal());
    // An empty address is ruled out first, or it would match a test address that is empty as well.
    const bool development =
        app.ClientType == "test" || (!app.INFOURL.empty() && app.INFOURL == app.settings.testInfoUrl);
    const auto at = [&](size_t place) { return version.substr(place, 1); };
    const std::string text = formatText(development ? "---verson:%s.%s%s.%s%s" : getLanText("PlayerInfoLayerTip1"),
                                        at(0), at(2), at(3), at(4), at(5));
    return development ? app.ClientType + "---" + app.INFOURL + text : text;
}

int64_t powerOfAllHeroes() {
    int64_t power = 0;
    for (const auto& [ucid, hero] : the<CardData>().getAllUserCards()) power += hero.attributes_.fightPower;
    return power;
}

}  // namespace

void PlayerInfoLayer::initUI() {
    loadDialog("CSB/PlayerInfo/PlayerInfoLayer.csb", Outside::never);
    ui_.text("version", versionText());
    // Half of the height that the window has beyond the design is added to the design's top. With
    // 1000 designed and 1100 visible, y is 1050 - 4 = 1046.
    ui_.get("version").pos = {designSize.width - 12,
                              (designSize.height + the<Director>().visibleSize().height) / 2 - 4};
    const Json captions = Language::getLanTable("contextArray");
    // The captions count from 0 and the rows from 1, so the first caption goes to "row1/caption".
    for (size_t row = 0; row < captions.size(); ++row) ui_.text(formatText("row%d/caption", row + 1), captions[row]);

    const auto look = [](std::string_view key) {
        return ButtonLook{anniu(2), getLanText(key), 34, Click::sure, 0.74f};
    };
    ui_.button("btnName", look("PlayerInfoLayerTip2"), [this] { open<ChangeNameLayer>(*this); });
    ui_.button("btnHead", look("PlayerInfoLayerTip3"), [this] { open<ChangeHeadLayer>(*this); });
    ui_.button("btnFrame", look("PlayerInfoLayerTip4"), [this] { open<ChangeHeadBoxLayer>(*this); });
    addButtonRow();
    // updateUI() uses hero_ without a check, so the figure must exist before the first refresh.
    createHero();
    // The dialogs opened from here send requests of their own, whose replies don't come to this
    // layer's cbRequest(). This is how the profile follows a new name or a redeemed gift.
    afterMerge(*this, {Req::MainGetName, Req::LeaderSetAvatar, Req::MainUseTitle, Req::FriendInputGiftCode},
               [this] { updateUI(); });
}

void PlayerInfoLayer::updateUI() {
    const UserModule& user = the<UserData>().getUserInfo();
    ui_.keep<ComLeaderHead>("head").updateUI(PlayerHead::of(user));
    ui_.keep<ComVipNode>("vip").setString(user.viplv_);
    ui_.text("name", user.name_);
    ui_.text("level", formatText("Lv.%d", user.lv_));

    // An experience of -1 marks the highest level, where a sum with the gap would mean nothing;
    // the bar is then shown full as 1 of 1. Otherwise 30 gained with a gap of 70 reads "30/100".
    const bool atTop = user.now_lv_exp_ == -1;
    const int64_t total = user.now_lv_exp_ + user.next_lv_gap_;
    ui_.text("exp", atTop ? "max" : formatText("%d/%d", user.now_lv_exp_, total));
    ui_.bar("expBar", atTop ? 1 : user.now_lv_exp_, atTop ? 1 : total);

    ui_.text("row1/value", the<LeaderData>().getBestTeamPower());
    ui_.text("row2/value", powerOfAllHeroes());
    ui_.text("row3/value", user.guild_name_.empty() ? "--" : user.guild_name_);
    // A title without a name in the table shows as "--", like a missing guild.
    ui_.text("row4/value", the<DICT>().serverTitleCfg[user.use_title_]["name"].toText("--"));
    ui_.text("row5/value", user.uid_);
    hero_->showTitleGuild({-5, 200});
}

// Tags not named here are offered everywhere, so a new button needs a case only if it has a
// condition.
bool PlayerInfoLayer::offers(Tag tag) const {
    switch (tag) {
    case TAGTITLE: return context_ != Context::SLG;
    case TAGLOGOUT: return Channel::current().offersLogout;
    case TAGGIFT: return !the<Session>().GoToApple;
    default: return true;
    }
}

void PlayerInfoLayer::addButtonRow() {
    constexpr std::pair<Tag, std::string_view> icons[]{
        {TAGTITLE, "exname"},     {TAGNOTICE, "noticeIcon"}, {TAGFEEDBACK, "feedback"}, {TAGGUIDES, "guides"},
        {TAGSETTINGS, "setting"}, {TAGLOGOUT, "logout"},     {TAGGIFT, "giftExchange"}};
    Node& row = ui_.get("buttonRow");
    float x = 70;
    for (const auto& [tag, icon] : icons) {
        if (!offers(tag)) continue;
        auto& button = row.add<StandardButton>(ButtonLook{formatText("IMGUI/UserInfo/%s.png", icon)});
        button.name = icon;
        // x moves on only for a button that is really added, giving 70, 194, 318 and so on. One
        // that isn't offered leaves no gap.
        button.pos = {std::exchange(x, x + 124), 0};
        // The tag is copied into the callback, which outlives the loop.
        button.onClick = [this, id = tag] { menuCallback(id); };
    }
}

void PlayerInfoLayer::menuCallback(Tag tag) {
    switch (tag) {
    case TAGTITLE: openTitles(); return;
    // Nothing opens yet: cbRequest() or cbRefused() opens the notices once the server has replied.
    case TAGNOTICE: send(Req::KREQNotice); return;
    case TAGFEEDBACK: CommonRules::showDlg("feedback"); return;
    case TAGGUIDES: open<GuideLayer>(*this); return;
    case TAGSETTINGS: open<SettingLayer>(*this); return;
    case TAGLOGOUT: the<MyApp>().reLogon(); return;
    case TAGGIFT: open<GiftCodeLayer>(*this); return;
    }
}

void PlayerInfoLayer::openTitles() {
    // The title layer stays unseen while it waits for its list, so without this check an impatient
    // second press would open another. Once the layer is gone, titles_ is empty and it can be
    // opened again.
    if (titles_ || !ComFunc::checkOpen(Feature::union_)) return;
    titles_ = open<TitleLayer>(*this);
    titles_->onJump = [this] { deleteMe(); };
}

// The request needs no check, as the notices are the only thing this layer itself asks for.
void PlayerInfoLayer::cbRequest(Request, const Json&) {
    open<NoticeLayer>(*this);
}

// The notices of the login are still there.
void PlayerInfoLayer::cbRefused(Request) {
    open<NoticeLayer>(*this);
}

void PlayerInfoLayer::createHero() {
    hero_ = &ui_.put<ComHeroArmature>("figure", HFunc::getMyLeaderAnimIdByFashion());
    hero_->changeWeapon(HFunc::getMyLeaderWeaponId());
    // Without a pet, an empty id is passed on.
    hero_->setPet(the<HaremData>().getMyPetId().value_or(""));
}

/*
 * Runs three pages built around pictures. The ticket page reads its count afresh five times a
 * second. The rating page leaves a mark and a callback with the app when the player goes to rate,
 * and through that callback asks the host to report it; leaving the page takes the mark back. The
 * last page only picks its picture by the entry's id.
 */
#include "app/scenes/UI/MainCity/Award/Pages/PicturePages.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Timers.h"
#include "app/Host/Host.h"
#include "app/MyApp.h"
#include "app/Openers/City.h"
#include "app/Openers/Shops.h"

void DuduTicketLayer::initUI() {
    // The two moves cancel out, 30 up and 30 down, so the ticket doesn't drift however long it
    // runs.
    ui_.get("ticket").run(forever(seq(moveBy(1, {0, 30}), moveBy(0.5, {0, -30}))));
    ui_.button("btnGo", {"IMGUI/MainCityRes/Award/duduFight.png"}, [&hub = host_] {
        hub.leave();
        checkJumpWithType("goToDungeon");
    });
    ui_.button("btnAdd", {"IMGUI/HeroSys/newHeroRes/skillAddNew.png"}, [this] { openBuyTicket(*this); }).zoomRect(1.5f);
    ui_.button("btnHelp", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("dudu"); });
    tick();
    every(0.2, [this] { tick(); });
}

void DuduTicketLayer::tick() {
    // Comes before the count is read, so that the label shows the count after the update.
    ComFunc::updateTicketTime();
    const int64_t tickets = the<UserData>().getUserInfo().ticket_,
                  most = the<DICT>().serverMainCfg["max_ticket"].toInt();
    // The count may exceed the limit, as 12 of 10, and is then coloured like a full one.
    ui_.text("count", tickets, tickets >= most ? Palette::good : Color::white);
    ui_.text("most", formatText("/%d", most));
}

void FiveStarAssessLayer::initUI() {
    ui_.picture("store", the<MyApp>().MYPlatform == "ios_en" ? "IMGUI/MainCityRes/Award/praiseAppLb.png"
                                                             : "IMGUI/MainCityRes/Award/praiseGoogleLb.png");
}

void FiveStarAssessLayer::showEntry() {
    std::vector<StuffInfo> awards = ComFunc::NotCloneTidyAwardData(entry_.value["award"][0], AwardOrder::bestFirst);
    // Sorted best first, the list loses its least awards here. The minimum keeps a list of two at
    // two, where a plain resize would add an empty award.
    awards.resize(std::min<size_t>(awards.size(), 3));
    // The entry can be shown again, and its icons would otherwise pile up.
    ui_.get("awards").removeChildren();
    for (ComStuffHead* icon : ComFunc::showItem(ui_.get("awards"), awards, 50))
        icon->showName({}, ComStuffHead::Outlined::yes).setNameScale(1.25f).showNum().setNumScale(1.25f);

    const bool canGet = entry_.value["can_get"].toBool(), hasGot = entry_.value["has_got"].toBool();
    ui_.button("btnRate", {anniu(2), getLanText("FiveStarAssessTip1")}, [this] { rate(); });
    ui_.button("btnGet", {anniu(canGet ? 5 : 6), getLanText("FiveStarAssessTip2"), 30, Click::award}, [this, canGet] {
        // Until the award is ready a tap does nothing; the button only looks different.
        if (canGet) host_.requestToGetAward({entry_.myId, 1});
    });
    ui_.show("btnGet", !hasGot);
    ui_.show("isHave", hasGot);
}

void FiveStarAssessLayer::rate() {
    // Mark and callback are in place before the rating prompt opens, since the player may leave
    // the game from there.
    the<MyApp>().setFiveStarTime(true);
    the<MyApp>().setFiveStarCb({*this, [this] { host_.requestToSendFiveStarAssess(); }});
    const std::string& edition = the<MyApp>().MYPlatform;
    // Other editions set the mark and the callback but open no prompt.
    if (edition == "ios_en" || edition == "android_en" || edition == "android_weben") Host::showFiveStar();
}

void FiveStarAssessLayer::onExit() {
    the<MyApp>().setFiveStarTime(false);
}

void OnePictureLayer::showEntry() {
    ui_.picture("picture", formatText("IMGUI/MainCityRes/Award/%s_bg.jpg", entry_.myId));
}

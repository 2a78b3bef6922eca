/*
 * Opens the power ranking and asks the server for the order of strength; the tabs are built only
 * when the reply has come. Selecting one leads to `showTab`, which puts the matching page into
 * `body`. The time left runs on a timer of its own and doesn't wait for the reply.
 */
#include "app/scenes/UI/MainCity/WuShengCome/WuShengComeLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Labels/DaysLeft.h"
#include "app/Common/Lists/TabList.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/WuShengCome/WSComeAwardNode.h"

CLayerBase* FromCity::powerRanking(Node& city) {
    return &open<WuShengComeLayer>(city);
}

void WuShengComeLayer::initUI() {
    loadDialog("CSB/MainCity/WuShengCome/WuShengComeLayer.csb", Outside::never);
    ComFunc::runTimeTextAction(ui_.get("leftTime"));
    tabs_ = &ui_.get("tabs").add<TabList>(ui_.get("tabs").size);
    tabs_->onSelect = [this](int index) { showTab(index); };
    showDownTime();
    every(0.2, [this] { showDownTime(); });
    send(Req::MainSingleTop, {{"top_type", "total_strength"}});
}

void WuShengComeLayer::showDownTime() {
    // Without a `card_god` window the label is left as it is.
    const Json window = the<UserData>().getActiveTime()["card_god"];
    if (window.exists()) showDaysLeft(ui_, window["end_time"].toInt() - the<ServerClock>().getTimeStamp());
}

void WuShengComeLayer::cbRequest(Request, const Json&) {
    std::vector<TabList::Tab> tabs;
    for (const Json& name : Language::getLanTable("WuShengComeListTip1").items())
        tabs.push_back({.text = name.toText(), .name = "tab" + std::to_string(tabs.size() + 1)});
    tabs_->setTabs(std::move(tabs));
    // Before the first choice `selected` is below 0, which becomes the first tab; a later reply
    // keeps the tab that the player is on.
    tabs_->select(std::max(tabs_->selected(), 0));
}

void WuShengComeLayer::showTab(int index) {
    const char* const headers[] = {"hom_text", "hom_second_text", "hom_thrid_text"};
    // A negative index turns into a huge one as `size_t`, so this one test covers both ends.
    if (size_t(index) >= std::size(headers)) return;
    ui_.text("homText", the<DICT>().serverCardGodCfg[headers[index]]);
    // `exchange` notes the new tab and gives back the former one. The same list again is only
    // refreshed, not built anew. The picture at index 2 is kept out, because `body` then holds no
    // WSComeAwardNode.
    if (std::exchange(shown_, index) == index && index < 2) return ui_.made<WSComeAwardNode>("body").updateUI();
    if (index == 2)
        ui_.put<UiNode>("body", "CSB/MainCity/WuShengCome/WSComePicture.csb");
    else
        ui_.put<WSComeAwardNode>("body", index == 0 ? WSComeAwardNode::Tab::awards : WSComeAwardNode::Tab::ranking)
            .updateUI();
}

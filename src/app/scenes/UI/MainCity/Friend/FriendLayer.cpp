/*
 * Switches between the page of friends and the page of other players, and hands a chosen friend
 * over to the chat. A tab selection leads to `showPage`, which puts the new page into the `page`
 * slot. The list page gets a callback to `chat`, so that the whole screen, not just the page,
 * closes before the jump.
 */
#include "app/scenes/UI/MainCity/Friend/FriendLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Social/FriendData.h"
#include "app/Openers/City.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Friend/FriendPages.h"

CLayerBase* FromCity::friends(Node& city) {
    return &open<FriendLayer>(city);
}

bool CityTips::friends() {
    return the<FriendData>().getRedTip();
}

void FriendLayer::initUI() {
    loadCsbFile("CSB/MainCity/Friend/FriendLayer.csb");
    addCloseButton(ui_.get("closeBtnNode"));
    tabs_ = &ui_.get("tabs").add<TabList>();
    tabs_->onSelect = [this](int index) { showPage(index); };
    const std::vector<FriendData::Tab> heads = FriendData::getFriendHeadList();
    tabs_->setTabs({{.text = heads[0].myName, .icon = "IMGUI/MainCityRes/FriendRes/iconFriend.png", .name = "friends"},
                    {.text = heads[1].myName, .icon = "IMGUI/MainCityRes/FriendRes/iconAdd.png", .name = "others"}});
    // Comes last, once the handler and both tabs are in place. An empty friend list selects tab 1,
    // the other players.
    tabs_->select(the<FriendData>().getFriendList().empty() ? 1 : 0);
}

// The page that is shown already stays as it is.
void FriendLayer::showPage(int index) {
    // `exchange` stores the new index and yields the old one in a single step. As `shown_` starts
    // at -1, the first selection gets past this check whichever tab it is.
    if (std::exchange(shown_, index) == index) return;
    if (index == 0)
        ui_.put<FriendLayerList>("page", Callback<const std::string&>{[this](const std::string& uid) { chat(uid); }});
    else
        ui_.put<FriendLayerAdd>("page");
}

void FriendLayer::chat(const std::string& uid) {
    deleteMe();
    checkJumpWithType("goToChat", uid);
}

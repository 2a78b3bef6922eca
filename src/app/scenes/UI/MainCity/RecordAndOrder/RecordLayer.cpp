/*
 * Lists gifts and eggs that the player got or sent, one tab for each list of RecordGiftData, and
 * lets him answer those of others. The reply to GiftGiftInfo builds the tabs; selecting one copies
 * its list into records_, from which the grid fills its rows. The index of the tab picks both the
 * records and their wording in kinds. The rankings and the friends are reached by leaving through
 * onExit_.
 */
#include "app/scenes/UI/MainCity/RecordAndOrder/RecordLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Openers/Guilds.h"
#include "app/Openers/Players.h"
#include "app/scenes/UI/MainCity/RecordAndOrder/GiftSendLayer.h"

namespace {

// One of the four lists, in the order of `RecordGiftData`.
struct Kind {
    // The tab's picture, the text that joins player and gift, and the caption of the answer
    // button; a null answer hides that button.
    const char *icon, *joint, *answer;  // nobody answers what he has sent himself
    bool sentByMe = false;
};

// Has to match the lists of RecordGiftData in order and number, because it is read by their index
// without a check.
constexpr Kind kinds[] = {
    {"boxSp", "RGiftTip3", "ChatTip5"},
    {"iconFlower", "RGiftTip3", "ChatTip5"},
    {"eggone", "RGiftTip1", "RGiftTip2"},
    {"iconSend", "RGiftTip4", nullptr, true},
};

}  // namespace

CLayerBase* FromCity::giftRecords(Node& city, WeakCallback<GiftsExit> onExit) {
    return &open<RecordLayer>(city, std::move(onExit));
}

void RecordLayer::initUI() {
    loadCsbFile("CSB/MainCity/RecordAndOrder/RecordLayer.csb");
    addCloseButton(ui_.get("closeBtnNode"));
    ui_.button("ruleNode", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("sendGift"); });
    ui_.button("orderBtnNode", {"IMGUI/MainCityRes/RecordAndOrderRes/orderBtn.png"},
               [this] { leaveTo(FromCity::GiftsExit::rankings); });
    ui_.button("friendBtnNode", {"IMGUI/MainCityRes/RecordAndOrderRes/friendBtn.png"},
               [this] { leaveTo(FromCity::GiftsExit::friends); });
    ui_.button("gonghuiBtnNode", {"IMGUI/MainCityRes/RecordAndOrderRes/gonghuiBtn.png"}, [this] {
        // Without a guild there is no card to open, so a toast is shown.
        user().guild_id_.empty() ? showToast(getLanText("RGiftTipEx3")) : openGuildCard(*this, user().guild_id_);
    });
    tabs_ = &ui_.get("tabs").add<TabList>(Size{250, 485});
    tabs_->onSelect = [this](int index) { showList(index); };
    list_ = &ui_.grid("list", {860, 98}, "CSB/MainCity/RecordAndOrder/RecordRow.csb", records_,
                      [this](const Ui& row, const GiftRecord& record) { fill(row, record); });
    // A gift sent from the screen above, or a new day, changes the counts and maybe the lists.
    // Selecting the current tab again runs showList and so fetches its records anew.
    afterMerge(*this, {Req::GiftGiveGift, Req::NewDayInfo}, [this] {
        updateUI();
        tabs_->select(tabs_->selected());
    });
    updateUI();
    send(Req::GiftGiftInfo);
}

void RecordLayer::updateUI() {
    ui_.text("getGiftNum", user().popular_);
    ui_.text("sendGiftNum", user().left_gift_times_);
}

void RecordLayer::cbRequest(Request, const Json&) {
    std::vector<TabList::Tab> tabs;
    // The number of tabs made so far is the index of the list at hand: the third finds 2 there and
    // gets the icon "eggone".
    for (const GiftList& list : the<RecordGiftData>().getAllInfo())
        tabs.push_back({.text = list.myName,
                        .icon = formatText("IMGUI/MainCityRes/RecordAndOrderRes/%s.png", kinds[tabs.size()].icon),
                        .name = list.myId});
    tabs_->setTabs(std::move(tabs));
    // Keeps the selected tab when a later reply comes; with none selected yet, a negative index
    // becomes 0, the first tab.
    tabs_->select(std::max(tabs_->selected(), 0));
}

void RecordLayer::showList(int index) {
    updateUI();
    // The grid was set up on records_, so the new list has to be in it before the grid is told to
    // draw.
    records_ = the<RecordGiftData>().getAllInfo().at(size_t(index)).myData;
    // exchange stores the new index and returns the old one. Going from tab 0 to tab 2 compares 0
    // with 2 and reloads; the same tab again is only refreshed.
    std::exchange(listed_, index) == index ? list_->refresh() : list_->reload();
    ComFunc::shwNoTip(ui_.get("list"), ui_.get("list").size.center(), records_.size());
}

void RecordLayer::fill(const Ui& row, const GiftRecord& record) {
    const Kind& kind = kinds[tabs_->selected()];
    const SocialGift gift = GiftLook::of(int(Json(record.gift_id).toInt()));
    row.keep<ComLeaderHead>("head").updateUI(PlayerHead::of(record.player));

    auto& line = row.keep<ColorLabel>("line");
    line.cleanUp();
    // The order of words depends on the direction. A gift sent by the player reads joint, name,
    // colon, gift; one he received reads name, joint, gift.
    if (kind.sentByMe) line.addString(getLanText(kind.joint), {}, 24);
    line.addString(record.name, QualityColor::gold, 24);
    line.addString(kind.sentByMe ? ": " : getLanText(kind.joint), {}, 24);
    line.addString(gift.name(), GiftLook::colorOf(gift), 24);
    line.fitInto(526);
    row.text("when", ComFunc::getTimeAgo(record.time.toInt()));

    // A null answer counts as false here and hides the button, which also matters for a row that
    // had one before.
    row.show("btnNode", kind.answer);
    if (kind.answer)
        row.button("btnNode", {anniu(2), getLanText(kind.answer), 30, Click::sure, 0.85f},
                   [this, record] { answer(record); });
}

void RecordLayer::answer(const GiftRecord& record) {
    // An egg is answered with an egg and a gift with a gift; ids from firstEgg on are eggs.
    const bool isEgg = Json(record.gift_id).toInt() >= SocialGift::firstEgg;
    (isEgg ? openEggSender : openGiftSender)(*this, record.player, {});
}

// Takes this layer away first and then tells the opener which exit was chosen, so that whatever
// follows doesn't start on top of it.
void RecordLayer::leaveTo(FromCity::GiftsExit exit) {
    deleteMe();
    onExit_(exit);
}

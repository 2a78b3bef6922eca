/*
 * Builds the carnival's screen from HappySkyData and turns taps on its tasks into claim requests.
 * The choice runs one way: a day tab sets day_ and goes to the first category tab, a category tab
 * sets category_ and calls updateUI, and updateUI refills tasks_ and redraws the list and the
 * tabs. Replies to requests and the NewDayInfo merge lead to updateUI as well. Apart from that,
 * tick runs every half second and keeps the time left, over_ and the grand prize's red dot up to
 * date.
 */
#include "app/scenes/UI/MainCity/HappySky/HappySkyLayer.h"

#include "app/Common/Buttons/ArmatureBtn.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Hub/ClaimList.h"
#include "app/Common/Labels/DaysLeft.h"
#include "app/Common/Lists/TabList.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/HappySkyData.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/HappySky/HappyLastAwardNode.h"

namespace {

constexpr int mostCategories = 4;
constexpr float rowHeight = 185;
constexpr double tickSeconds = 0.5;

const HappySkyData& carnival() {
    return the<HappySkyData>();
}

}  // namespace

CLayerBase* FromCity::carnival(Node& city) {
    return &open<HappySkyLayer>(city);
}

void HappySkyLayer::initUI() {
    loadCsbFile("CSB/MainCity/HappySky/HappySkyLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.root());
    addCloseButton(ui_.get("closeNode"));
    ComFunc::runTimeTextAction(ui_.get("leftTime"));

    auto& prize = ui_.get("lastBtnNode")
                      .add<ArmatureBtn>("Img/UiSpine/Lefantian/Lefantian.ExportJson", "Lefantian",
                                        ArmatureBtn::TouchBox{{300, 50}});
    prize.setClickSc(0.99f);
    prize.onClick = [this] {
        MusicDirector::playUISure();
        // A prize already taken gets a toast here, so its dialog does not open a second time.
        if (carnival().getHappySkyLastInfo().fields["has_got"].toBool())
            return showToast(getLanText("AHappyAwardTip5"));
        open<HappyLastAwardNode>(*this).onClose = [this](Changed) { updateUI(); };
    };

    // The grid is built on tasks_ itself, so updateUI has to refill that same vector and then call
    // reload.
    list_ = &ui_.grid("list", {ui_.get("list").size.width, rowHeight}, "CSB/MainCity/Activity/dayByDayNode.csb", tasks_,
                      [this](const Ui& cell, const ClaimRow& task) { showTask(cell, task); });
    // The category tabs must exist before a day is selected, since selectDay uses categories_.
    addCategoryTabs();
    days_ = &ui_.get("days").add<TabList>();
    days_->onSelect = [this](int place) { selectDay(place + 1); };
    days_->onTap = [this](int place) {
        // Places count from 0 and days from 1: on day 3 places 0 to 2 can be selected, and a tap
        // on place 3 names day 4 in the toast.
        if (place < carnival().getAllHappySkyExInfo().day) return days_->select(place);
        showToast(getLanText("AHappyTip1") + std::to_string(place + 1) + getLanText("AHappyTip2"));
    };
    showDays();
    if (!carnival().getAllHappySkyInfo().empty()) days_->select(0);
    afterMerge(*this, {Req::NewDayInfo}, [this] { updateUI(); });
    // The first tick runs at once, so that over_ and the time left are right before the first half
    // second has passed.
    tick();
    ticks_ = every(tickSeconds, [this] { tick(); });
}

void HappySkyLayer::addCategoryTabs() {
    BtnListNode::Items tabs;
    for (int place = 1; place <= mostCategories; ++place)
        tabs.push_back({.spOn = "IMGUI/MainCityRes/HappySkyRes/Select.png",
                        .spOff = "IMGUI/MainCityRes/HappySkyRes/hNoSelect.png",
                        .itag = place,
                        .pt = {180 * float(place - 1), 0},
                        .fontsiz = 20,
                        .visible = false,
                        .fucb = [this](int chosen) {
                            category_ = chosen;
                            updateUI();
                        }});
    categories_ = &ui_.get("categories").add<BtnListNode>(tabs);
}

void HappySkyLayer::showDays() {
    std::vector<TabList::Tab> tabs;
    for (const HappySkyData::Day& day : carnival().getAllHappySkyInfo())
        tabs.push_back({.text = day.myName, .red = carnival().getRedTip(day.myId), .name = "day" + day.myId});
    days_->setTabs(std::move(tabs));
}

void HappySkyLayer::selectDay(int day) {
    day_ = day;
    // Neither category_ nor the list changes here; both are left to the category tab's own
    // callback.
    categories_->setState(1);
}

void HappySkyLayer::updateUI() {
    // days_ is set after list_ and categories_, so once it is there the other two can be used as
    // well. A redraw that comes sooner is dropped.
    if (!days_) return;
    showDays();
    const HappySkyData::Day* day = carnival().getAllHappySkyInfoByItag(day_);
    // category_ counts from 1, so it may equal the number of categories but not exceed it. On a
    // return here the old rows stay, together with the shown_ they belong to.
    if (!day || category_ > std::ssize(day->myData)) return;
    const ActivityEntry& category = day->myData[size_t(category_ - 1)];
    shown_ = category.myId;
    tasks_ = category.myData;
    list_->reload();
    // Brings the first claimable task into view, or failing that the first one still ahead. With
    // neither, the list stays where it is.
    auto next = std::ranges::find_if(tasks_, &ClaimRow::claimable);
    if (next == tasks_.end()) next = std::ranges::find_if(tasks_, &ClaimRow::ahead);
    if (next != tasks_.end()) list_->scrollToItem(int(next - tasks_.begin()));
    showCategories();
}

void HappySkyLayer::showCategories() {
    // The day is not checked again, as updateUI has just found it.
    const HappySkyData::Day& day = *carnival().getAllHappySkyInfoByItag(day_);
    for (size_t place = 0; place < mostCategories; ++place) {
        QVButton& tab = *categories_->myBtnList()[place];
        tab.visible = place < day.myData.size();
        if (!tab.visible) continue;
        const ActivityEntry& category = day.myData[place];
        tab.setTextEx(category.myName);
        UIRedTipEx::extend(tab, {74, 22}, carnival().getRedTip(day.myId, category.myId));
    }
}

void HappySkyLayer::showTask(const Ui& cell, const ClaimRow& task) {
    cell.text("cellTitle", HappySkyTexts::titleOf(shown_, task));
    cell.text("dayNumText", HappySkyTexts::progressOf(shown_, task));
    ClaimRows::showAwards(cell, task);
    // The button keeps its own copy of the task, because updateUI replaces the contents of tasks_.
    ClaimRows::showClaim(cell, task, [this, task] { claim(task); });
}

void HappySkyLayer::claim(const ClaimRow& task) {
    if (over_) return showToast(getLanText("AHappyAwardTip6"));
    send(Req::ActiveGetJoyAward, {{"day", day_}, {"joy_name", shown_}, {"award_id", task.award_id}});
}

void HappySkyLayer::tick() {
    const int64_t now = the<ServerClock>().getTimeStamp();
    const int64_t left = the<UserData>().getActiveTime()["open_server_happy"]["end_time"].toInt() - now;
    // claim reads this flag rather than the clock, so it is the tick that closes the claims.
    over_ = left <= 0;
    showDaysLeft(ui_, left);
    if (over_) ticks_.stop();
    const bool waits = carnival().getAllHappySkyExInfo().award_time < now &&
                       !carnival().getHappySkyLastInfo().fields["has_got"].toBool();
    UIRedTipEx::extend(ui_.get("lastBtnNode"), {140, 20}, waits);
}

/*
 * Draws the sign-in calendar with its chests and handles their taps. Each refresh clears the slots
 * and chest holders and builds them again from the entry, so no state is kept in the buttons. The
 * "state" number of a day or chest decides both its look and what a tap does. A due one is claimed
 * at once, while a missed day first goes through a dialog for a paid make-up.
 */
#include "app/scenes/UI/MainCity/Award/Pages/DailywardLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/scenes/UI/MainCity/Award/Pages/SignInDialogs.h"
#include "engine/figure/Particles.h"
#include "rules/SignIn.h"

namespace {

// These numbers are compared with "state" in the entry's data, so they must not be renumbered on
// their own.
enum State { claimed = -1, ahead = 0, due = 1, missed = 2 };
constexpr int slots = 32, chests = 3, daysForAChest = 10;

// Two sparkles start at opposite corners and circle the same way, so they stay opposite. Four
// sides of 0.5 seconds make a round of 2 seconds. The one from corner 2 visits 3, 0, 1 and 2, and
// so ends where it began.
void addSparkles(Node& slot) {
    constexpr Point corners[]{{-40, 40}, {40, 40}, {40, -40}, {-40, -40}};
    for (const int start : {0, 2}) {
        auto& sparkle = slot.add<Particles>("Particle/dian.plist");
        sparkle.pos = corners[start];
        std::vector<Action> round;
        for (int side = 1; side <= 4; ++side) round.push_back(moveTo(0.5, corners[(start + side) % 4]));
        sparkle.run(forever(seq(std::move(round))));
    }
}

}  // namespace

void DailywardLayer::showEntry() {
    ui_.show("calendar");
    showTitle();
    // All the slots are emptied, also those past the data, so a shorter month leaves no icons of a
    // longer one behind.
    for (int day = 0; day < slots; ++day) {
        Node& slot = ui_.get(formatText("Node_%d", day + 1));
        slot.removeChildren();
        if (day < std::ssize(entry_.myData)) showDay(slot, entry_.myData[day]);
    }
    // The chest button whose release would close the preview is about to be replaced, so the
    // preview goes first.
    if (preview_) preview_->remove();
    // The date is read once, so all the thresholds in this pass belong to the same day. The chests
    // start from 10, 20 and 30 days, which SignIn::daysFor fits to the date.
    const auto daysFor = [today = ComFunc::getDateWithZone()](int chest) {
        return SignIn::daysFor((chest + 1) * daysForAChest, today);
    };
    for (int chest = 0; chest < chests; ++chest) {
        ui_.text(formatText("days%d", chest + 1), daysFor(chest));
        Node& holder = ui_.get(formatText("fullNode%d", chest + 1));
        holder.removeChildren();
        if (chest < std::ssize(entry_.myFullData)) showChest(holder, entry_.myFullData[chest], daysFor(chest));
    }
    // The bar ends at the last chest.
    constexpr int full = chests * daysForAChest;
    // If the last chest asks for 28 days, 27 signed days fill 27 of 30, and the 28th fills the
    // bar.
    ui_.bar("signExp", signedCnt() < daysFor(chests - 1) ? signedCnt() : full, full);
}

void DailywardLayer::showTitle() {
    auto& title = ui_.put<ColorLabel>("TitleNode");
    title.addString(getLanText("DailyWardTip1", ComFunc::getDateWithZone().month), Color::white, 28);
    title.addString(std::to_string(signedCnt()), StageColor[2], 28);
    title.setCenter();
}

void DailywardLayer::showDay(Node& slot, const ClaimRow& day) {
    // A day without awards still gets an icon, made from an empty StuffInfo, so that it can be
    // tapped.
    auto& icon = slot.add<ComStuffHead>(day.awardList.empty() ? StuffInfo() : day.awardList.front());
    icon.setScale(0.7f);
    icon.showNum().setNumScale(1.5f).addLongCall();
    icon.onClick = [this, day] { dayTapped(day); };

    const int64_t state = day["state"].toInt();
    if (state == claimed) {
        slot.add<Sprite>("IMGUI/MainCityRes/Award/blcakback.png");
        slot.add<Sprite>("IMGUI/MainCityRes/Award/hasgot.png");
    }
    if (state == missed) slot.add<Sprite>("IMGUI/MainCityRes/Award/forgetsign.png").pos = {0, 6};
    if (state == due) addSparkles(slot);
    // The default of -1 means no badge; a value of 0 is a real one and shows v0.png.
    if (const int64_t vip = day["double_vip"].toInt(-1); vip >= 0)
        slot.add<Sprite>(formatText("IMGUI/MainCityRes/Award/v%d.png", vip)).pos = {-6, 34};
}

// A due day is claimed directly. Claimed days and days ahead only answer with a toast, and what
// follows is for missed days alone.
void DailywardLayer::dayTapped(const ClaimRow& day) {
    const int64_t state = day["state"].toInt();
    if (state == due) {
        MusicDirector::playUIAward();
        return claim(day);
    }
    MusicDirector::playUISure();
    if (state != missed) return showToast(getLanText(state == claimed ? "IsSign" : "TimeIsLate"));
    const int64_t left = entry_.value["left_replenish_cnt"].toInt();
    // With no make-ups left, the player is told of the daily limit and the dialog is not opened.
    if (left <= 0)
        return void(ComFunc::jumpToCharge(*this, Lack::dailyLimit("sign_make_ups"), [this] { host_.leave(); }));
    // The price is 10 where the entry names none. The dialog and the claim use this same value, so
    // the player confirms what is then passed on.
    const int64_t price = entry_.value["replenish_consume"]["coin"].toInt(10);
    // The id and the price are copied, since a refresh may replace the row while the dialog is
    // open.
    open<DailySureEnterlLayer>(*this, host_, left, price).onClose = [this, id = day.award_id,
                                                                     price](Changed confirmed) {
        if (confirmed == Changed::yes) host_.requestToGetAward({entry_.myId, id, true, {}, {price}});
    };
}

void DailywardLayer::showChest(Node& holder, const ClaimRow& chest, int64_t threshold) {
    const int64_t state = chest["state"].toInt();
    if (state == due) {
        auto& glow = holder.add<Sprite>("IMGUI/MainCityRes/Award/backlight.png");
        glow.setScale(0.36f);
        glow.run(forever(rotateBy(1, 15)));
    }
    auto& button = holder.add<QVButton>("IMGUI/MainCityRes/ActivityRes/birth_continuous_charge.png");
    // Only a chest still ahead is dark, but it can be tapped and held like the others.
    button.setDark(state == ahead);
    button.onClick = [this, chest, threshold] { chestTapped(chest, threshold); };
    button.onLongPress = [this, awards = chest.awardList] { preview_ = open<DailyAwardBoxInfo>(*this, awards); };
    button.onLongPressEnd = [this] {
        // The preview is held weakly, so it may have closed by itself before the finger lifts.
        if (preview_) preview_->remove();
    };
    if (state == claimed) holder.add<Sprite>("IMGUI/MainCityRes/Award/hasgot.png");
}

void DailywardLayer::chestTapped(const ClaimRow& chest, int64_t threshold) {
    const int64_t state = chest["state"].toInt();
    if (state == due) {
        MusicDirector::playUIAward();
        // Chests have an award type of their own; the entry's id stands for the days.
        return host_.requestToGetAward({"full_sign_award", chest.award_id});
    }
    MusicDirector::playUISure();
    // With a threshold of 10 and 7 days signed, the toast names the 3 days that are left.
    showToast(state == claimed ? getLanText("HaveGet") : getLanText("AwardTip1", threshold - signedCnt()));
}

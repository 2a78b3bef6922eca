/*
 * Leads out of a lost battle, with hints where the army could grow stronger. The buttons that
 * leave go through sendFailRequest, which remembers the chosen advice and reports the loss if that
 * is due. The answer, or the refusal, ends in proceed, which pops the battle or goes to the city
 * and sets a jump. report_ and leaving_ also decide whether touches get through.
 */
#include "app/scenes/Fight/Result/StrengthenWay.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Result/BattleExits.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/Newbie/NewbieDialog.h"

struct StrengthenWay::Advice {
    std::string_view holder, picture;
    Feature feature;
    enJumpType jump;
};

void StrengthenWay::initUI() {
    // Static, because the button handlers and advice_ keep pointers to the entries after initUI
    // has returned.
    static constexpr Advice advices[]{
        {"Btn1", "IMGUI/BattleField/Settle/s1.png", Feature::leaderEquip, enJumpType::LeaderStren},
        {"Btn2", "IMGUI/BattleField/Settle/s2.png", Feature::hero, enJumpType::HeroStren},
        {"Btn4", "IMGUI/BattleField/Settle/s4.png", Feature::prayGod, enJumpType::PrayGodStren}};
    loadWhole("CSB/BattleField/StrenthenWay.csb");
    for (const Advice& advice : advices)
        ui_.button(advice.holder, {std::string(advice.picture)}, [this, &advice] { sendFailRequest(&advice); });
    ui_.button("Btn3", {"IMGUI/BattleField/Settle/s5.png"}, [] { showToast(getLanText("StrengthenWayTip1")); });
    ui_.button("Btn5", {anniu(2), getLanText("T_sure")}, [this] { sendFailRequest(nullptr); });
    ignoreLateTaps(ui_, {"Btn5"});
    ui_.button("closeBtn", {"IMGUI/Common/close.png"}, [this] { sendFailRequest(nullptr); });
    leavesBy(ui_.get("closeBtn"));
    addStatisticsButton(ui_, *this);
    // If FightDirector names who felled the army, that line takes the place of the advice.
    if (const std::string& boss = the<FightDirector>().felledBy; !boss.empty()) {
        ui_.show("advice", false);
        ui_.show("felled");
        ui_.text("felled", getLanText("StrengthenWayFelled", boss));
    }

    // The tutorial's trial is meant to be lost, and its guide goes on in the city, without a report.
    if (NewbieDialog::getOpenStep() != "2_2_2") return;
    NewbieDialog::showOpenNewbieDelay(*this, 0.3, [this] {
        NewbieDialog::showOpenNewbie(
            *this, {.serverStep = "2_2_2", .myStep = 1, .touchNode = ui_.get("Btn5"), .openCallback = [] {
                        MusicDirector::playUISure();
                        exitGuidedTrial();
                    }});
    });
}

void StrengthenWay::sendFailRequest(const Advice* advice) {
    advice_ = advice;
    const auto lost = BattleMode::current().lost;
    // A mode without `lost` has nothing to report. A loss already reported is not sent again when
    // proceed has stopped at a closed feature and the player taps another button.
    if (!lost || report_ == Report::made) return proceed();
    const auto [request, fields] = lost();
    // A request that could not be sent leaves the report due, so the next tap tries again.
    if (send(request, fields)) report_ = Report::underWay;
}

void StrengthenWay::cbRequest(Request, const Json&) {
    report_ = Report::made;
    proceed();
}

void StrengthenWay::cbRefused(Request) {
    // After a refusal the advice is dropped, and proceed takes the plain way out.
    advice_ = nullptr;
    proceed();
}

void StrengthenWay::proceed() {
    // A closed feature keeps the window open. leaving_ is set only after this test, so the player
    // can still choose another button.
    if (advice_ && !ComFunc::checkOpen(advice_->feature)) return;
    leaving_ = true;
    if (!advice_) return exitFight();
    exitFightToCity();
    // Set after exitFightToCity, which first runs and drops the clearing function of an earlier
    // jump.
    the<JumpFunc>().setJumpType(advice_->jump);
}

/*
 * Draws a hero's present and next office, the three skills and the cost of rising, and sends the
 * promotion or the paid end of the rest after it. updateUI redraws the whole tab and sets
 * readyAt_; update runs twice a second and touches only what time and resources change. Another
 * hero, changed stores, a purchase and the replies all lead back to updateUI.
 */
#include "app/scenes/UI/SLG/SLGUI/SLGCardPostion.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/HeroFeatures.h"
#include "app/scenes/UI/SLG/SLGUI/CoolDownPrompt.h"
#include "app/scenes/UI/SLG/SLGUI/ResourceBar.h"

namespace {

constexpr Color lacking{255, 90, 70}, dimmed{100, 100, 100};

SLGData& map() {
    return the<SLGData>();
}

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

Json officeRow(int lv) {
    return the<DICT>().officeConfig[std::to_string(lv)];
}

Color colorOf(int lv) {
    // Five offices share a colour, except that the lowest ten do: 1 to 10 give index 1, 11 to 15
    // give 2, and from 26 on it stays at 5.
    return StageColor[std::clamp((lv - 1) / 5, 1, 5)];
}

std::string titleOf(const Json& office) {
    return "Lv." + office["lv"].toText() + ' ' + office["general_title"].toText();
}

// What a skill gives at an office, after `before`.
std::string valueOf(int skill, const Json& office, const std::string& before = {}) {
    // Above the highest office there is no row, and the text stays empty.
    if (!office.exists()) return {};
    // The table holds a fraction: 0.15 is shown as 15.
    const double share = office["office_add"].toReal() * 100;
    if (skill == 1) return getLanText("SLGSixTop8", before, share);
    if (skill == 2) return getLanText("SLGSixTop9", before, share, office["office_realhurt"].toInt());
    return getLanText("SLGSevenTop1", before, office["office_suppress"].toInt());
}

}  // namespace

Owned<Node> FromHero::positionTab(HeroLayerNew& screen) {
    return make<SLGCardPostion>(screen);
}

void SLGCardPostion::initUI() {
    ui_.keep<ResourceBar>("resources").onBought = [this] { updateUI(); };
    ui_.button("ruleNode", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.6f},
               [] { CommonRules::showDlg("cardPos"); });
    ui_.button("btnUp", {anniu(2), getLanText("SLGPromote")}, [this] { promote(); });
    ui_.button("btnHurry", {anniu(2), getLanText("CorwAddSpeed")}, [this] {
        // readyAt_ is read at the tap, so the offer runs to the end of the rest now shown.
        offerToEndWaiting(*this, readyAt_, map().settings().instant_end_office_up_cd_cost, [this](Shown shown) {
            map().sendRequest(*this, Req::CardsInstantOfficeCd, {{"ucid", hero().cid_}}, shown);
        });
    });
    updateUI();
    every(0.5, [this] { update(); });
    myNewBie();
}

void SLGCardPostion::updateUI() {
    const int lv = hero().office_system_.lv;
    const Json office = officeRow(lv), next = officeRow(lv + 1);
    ui_.picture("posPic", MapPictures::getPosPic(lv));
    ui_.text("posName", titleOf(office), colorOf(lv));
    for (const int skill : {1, 2, 3}) showSkill(skill);

    const bool isAtTop = !next.exists();
    // At the highest office there is no rest to wait for; with 0, update finds no time left and
    // hides the countdown.
    readyAt_ = isAtTop ? 0 : Offices::coolDownEnd(hero());
    ui_.show("stageMax", isAtTop);
    ui_.show("nextNode", !isAtTop);
    ui_.show("upNode", !isAtTop);
    // Comes before the early return, so the highest office gets its countdown hidden too.
    update();
    if (isAtTop) return;
    ui_.picture("nextPosPic", MapPictures::getPosPic(lv + 1));
    ui_.text("nextPos", titleOf(next), colorOf(lv + 1));
}

// A locked skill shows what it will give when it opens.
void SLGCardPostion::showSkill(int number) {
    const Ui row = ui_.part("skill" + std::to_string(number));
    const int lv = hero().office_system_.lv, opensAt = map().settings().office_skill_open_lv[size_t(number - 1)];
    const bool isOpen = opensAt <= lv;
    // If a skill opens at office 5, a hero at office 7 sees row 7 as Lv.3 and row 8 as the next. A
    // hero at office 3 sees row 5 as Lv.1, dimmed and locked.
    const int shown = isOpen ? lv : opensAt;
    const Json next = officeRow(shown + 1);
    row.text("name", Language::getLanTable("SLGNightTop7")[size_t(number - 1)]);
    row.text("lv", "Lv." + std::to_string(isOpen ? lv - opensAt + 1 : 1));
    row.text("now", valueOf(number, officeRow(shown)));
    row.text("next", valueOf(number, next, getLanText("SLGSixTop6")));
    row.text("tip", !isOpen         ? getLanText("SLGOfficeOpens", opensAt)
                    : next.exists() ? getLanText("SLGSixTop5")
                                    : getLanText("SLGSixTop7"));
    row.show("lock", !isOpen);
    row.root().passesTint = true;
    row.root().tint = isOpen ? Color::white : dimmed;
}

void SLGCardPostion::showCost() {
    // Stands in for a resource that the cost doesn't name, so a gap in the table looks dear and
    // not free.
    constexpr int64_t unknown = 99999;
    const Json cost = Offices::costOf(hero());
    for (const char* resource : {"wood", "stone", "iron"}) {
        const int64_t need = cost[resource].toInt(unknown);
        ui_.text(std::string(resource) + "Need", ComFunc::setWan(need),
                 map().getMySGRes(resource) < need ? lacking : Color::white);
    }
}

// What time and a march's return change.
void SLGCardPostion::update() {
    // Zero or less once the rest is over.
    const int64_t left = readyAt_ - now();
    // Only who can pay for the next office: else the rest's end would be sold, and then more is missing.
    const bool mayHurry = left > 0 && Offices::canPay(hero());
    ui_.show("donwNode", left > 0);
    ui_.text("needTime", ComFunc::getHourMinSec(left).text());
    // The two buttons take turns in one role. While the hero rests and the resources are short,
    // btnUp stays, and its tap says what is wrong.
    ui_.show("btnHurry", mayHurry);
    ui_.show("btnUp", !mayHurry);
    showCost();
    UIRedTipEx::extend(ui_.get("btnUp"), {80, 26}, Offices::getNewRed(hero()));
}

void SLGCardPostion::promote() {
    // Stops the tap that btnUp still takes during a rest. If the hero could pay, btnHurry would be
    // there in its stead.
    if (!Offices::canPay(hero())) return showToast(getLanText("notEnough"));
    map().sendRequest(*this, Req::CardsUpOfficelv, {{"ucid", hero().cid_}});
}

void SLGCardPostion::cbRequest(Request request, const Json&) {
    // Both the promotion and the ended rest change readyAt_ and the cost, so the tab is redrawn
    // whole before the hero screen round it.
    updateUI();
    screen_.updateHeroLayerNew();
    showToast(getLanText(request == Req::CardsUpOfficelv ? "SLGTenTop1" : "SLGNightTop8"));
}

void SLGCardPostion::myNewBie() {
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{.serverStep = "8_2_2",
                           .myStep = 3,
                           .touchNode = ui_.get("btnUp"),
                           .text = getLanText("SLGSevenTop4"),
                           .myEnd = true}};
    });
}

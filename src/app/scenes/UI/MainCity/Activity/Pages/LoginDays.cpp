/*
 * Fills the rows of the login awards, where "award_id" is itself the number of days needed. With
 * an id of 7 and a "now_process" of 3 a row shows "3/7". The buttons hand their row to claim() of
 * the base page.
 */
#include "app/scenes/UI/MainCity/Activity/Pages/LoginDays.h"

#include "app/Common/Hub/ActivityTitleBar.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"

void SevenLogonLayer::showRow(const Ui& cell, const ClaimRow& row) {
    const std::string days = row.award_id.toText();
    cell.text("cellTitle", getLanText(titleKey_) + days + getLanText("dayCanGet"));
    cell.text("dayNumText", row["now_process"].toText("0") + "/" + days);
    ClaimRows::showAwards(cell, row);
    ClaimRows::showClaim(cell, row, [this, row] { claim(row); });
}

void WeaponLayerInTime::showEntry() {
    WeaponLayer::showEntry();
    ui_.countdown("timeLeft", entry_.value["end_time"].toInt(), {.wording = ActivityTitleBar::timeLeft});
}

void SevenGachaLayer::showRow(const Ui& cell, const ClaimRow& row) {
    constexpr std::string_view heroes[]{"2_card", "11_card", "20_card", "12_card", "1_card", "7_card"};
    constexpr int pictureOfOthers = 3;
    std::string cid;
    // Coins beside the hero are passed over. Should several other things be in the award, the last
    // one counts.
    for (const auto& [stuffId, count] : row["award"].members())
        if (stuffId != "coin") cid = stuffId;
    const auto hero = std::ranges::find(heroes, cid);
    // Pictures count from 1 in the order of the list: "11_card" gets 2. A hero not listed, or an
    // award of coins alone, falls back to picture 3.
    const int picture = hero == std::end(heroes) ? pictureOfOthers : int(hero - heroes) + 1;
    cell.picture("myBg", formatText("IMGUI/MainCityRes/ActivityRes/sevenGacha/aSevenGacha%d.png", picture));

    const std::string days = row.award_id.toText();
    cell.text("tipText", getLanText("sGLogon") + days + getLanText("sGSend") +
                             the<DICT>().getBaseCardByCid(cid)["name"].toText() + " (" +
                             row["now_process"].toText("0") + "/" + days + ")");
    ClaimRows::showClaim(cell, row, [this, row] { claim(row); });
}

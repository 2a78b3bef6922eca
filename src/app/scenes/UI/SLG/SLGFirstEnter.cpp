/*
 * Shows what each kingdom offers, marks the largest offer, and sends the player's choice. A tap on
 * a card or on its button leads to the same question, and only a yes sends the request. The reply,
 * not the tap, brings the toast and closes the dialog.
 */
#include "app/scenes/UI/SLG/SLGFirstEnter.h"

#include "app/Common/Toolkit.h"
#include "app/Data/WorldMap/SLGData.h"

namespace {

constexpr int kingdoms = 4;

int64_t offerOf(int kingdom) {
    return the<SLGData>().getMyFristInfo()["init_res"][std::to_string(kingdom)].toInt();
}

std::string nameOf(int kingdom) {
    // Kingdoms count from 1, the table from 0.
    return Language::getLanTable("SLGFiveTop8")[size_t(kingdom - 1)].toText();
}

}  // namespace

void SLGFirstEnter::initUI() {
    the<SLGData>().refresh.setReqNum(MapRefresh::held);
    loadCsbFile("CSB/SLG/SLGFirstEnter.csb");
    for (int kingdom = 1; kingdom <= kingdoms; ++kingdom) {
        const std::string number = std::to_string(kingdom);
        ui_.text("name" + number, nameOf(kingdom));
        ui_.button("difficultyNode" + number, {.picture = "IMGUI/SLGRes/WallRes/first_" + number + ".png"},
                   [this, kingdom] { ask(kingdom); });
        ui_.onTap("card" + number, [this, kingdom] { ask(kingdom); });
    }
    // Whoever can't decide yet goes back to the city.
    ui_.button("closeBtnNode", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [] { leaveScene(); });
    leavesBy(ui_.get("closeBtnNode"));
}

void SLGFirstEnter::updateUI() {
    int best = 1;
    for (int kingdom = 1; kingdom <= kingdoms; ++kingdom) {
        ui_.text("openLb" + std::to_string(kingdom), offerOf(kingdom));
        // A tie keeps the lower number: offers of 100, 300, 300 and 200 mark kingdom 2.
        if (offerOf(kingdom) > offerOf(best)) best = kingdom;
    }
    ui_.get("firstShow").pos.x = ui_.get("difficultyNode" + std::to_string(best)).pos.x;
}

void SLGFirstEnter::ask(int kingdom) {
    open<TipNode>(*this, TipNode::okCancel(getLanText("SLGTenTop9", nameOf(kingdom)), [this, kingdom] {
        // A second yes while the first is still under way sends nothing.
        if (!isSending(Req::SlgChooseCategory))
            the<SLGData>().sendRequest(*this, Req::SlgChooseCategory, {{"category", kingdom}});
    }));
}

void SLGFirstEnter::cbRequest(Request, const Json&) {
    // The choice is read from the request that was sent, as the reply isn't looked at.
    const int kingdom = int(sent()["category"].toInt());
    showToast(getLanText("SLGFiveTop7", nameOf(kingdom), offerOf(kingdom)));
    deleteMe();
}

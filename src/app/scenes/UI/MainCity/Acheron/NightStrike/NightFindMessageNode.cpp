/*
 * Lists the records of robberies and arrivals, one row each. fill() puts a row together from
 * translated pieces, the other player's name and the award, each in its own colour. Which pieces
 * it takes depends on who attacked and who won.
 */
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightFindMessageNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Player/User.h"
#include "app/Openers/Players.h"

namespace {

const Color nameColor = StageColor[5];

}  // namespace

void NightFindMessageNode::initUI() {
    loadDialog("CSB/MainCity/Acheron/NightFindMessageNode.csb");
    // The popup keeps its own copy, so the rows don't depend on what the store does later.
    records_ = the<AcheronData>().getFindInfo();
    ui_.show("empty", records_.empty());
    ui_.grid("list", {780, 64}, "CSB/MainCity/Acheron/NightFindMessageRow.csb", records_,
             [this](const Ui& row, const GrabRecord& record) { fill(row, record); });
}

void NightFindMessageNode::fill(const Ui& row, const GrabRecord& entry) {
    const Json& record = entry.record;
    const std::string attacker = record["att_uid"].toText();
    const bool byMe = attacker == user().uid_, won = record["ret"].toInt() == 1;
    // The start of the keys for the other side: if the player attacked, "def" leads to "def_name"
    // and "def_uid", otherwise "att" to "att_name" and "att_uid".
    const std::string other = byMe ? "def" : "att", otherName = record[other + "_name"].toText();

    row.text("time", entry.timeText);
    auto& line = row.put<ColorLabel>("line");
    const auto say = [&line](std::string_view key) { line.addString(getLanText(key)); };
    const auto name = [&] { line.addString(otherName, nameColor); };
    const auto award = [&] { line.addString(entry.msgText, entry.msgColor); };
    // Without an attacker there is no other player to name, so the line has only a text and the
    // award.
    if (attacker.empty()) {
        say("CorwMessageTip1");
        award();
    } else if (byMe) {
        say(won ? "CorwMessageTip2" : "CorwMessageTip3");
        name();
        say(won ? "CorwMessageTip12" : "CorwMessageTip4");
        if (won) award();
    } else {
        name();
        say(won ? "CorwMessageTip5" : "CorwMessageTipEx6");
        if (won) award();
    }
    // Such a row has no button, and the line may use its width too.
    const float room = row.get("line").size.width + (attacker.empty() ? row.get("btnView").size.width : 0);
    line.fitInto(room);
    line.pos = {0, row.get("line").size.height / 2};

    row.show("btnView", !attacker.empty());
    row.button(
        "btnView", {anniu(2), getLanText("Text_PrayGodLayer3"), 30, Click::sure, 0.7f},
        [this, uid = record[other + "_uid"].toText(), otherName] { openPlayerCard(*this, uid, {.name = otherName}); });
}

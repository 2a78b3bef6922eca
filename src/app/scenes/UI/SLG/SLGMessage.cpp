/*
 * Fills the sliding panel of reports from the map's store, one grid row for each. When the app's
 * SLGMessage signal fires, updateListView copies the reports into rows_, redraws the grid bound to
 * that vector and scrolls to the last one. A tap on the tab goes through showUi, which does the
 * same before it moves the panel.
 */
#include "app/scenes/UI/SLG/SLGMessage.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"
#include "app/MyApp.h"
#include "engine/text/RichText.h"

namespace {

const TextStyle nameStyle{.size = 20, .color = QualityColor::green}, wordStyle{.size = 20};

// What stands between the two names, and after them.
std::pair<std::string, std::string> wordsOf(const std::string& type) {
    // Entry 0 stands between the names, entry 1 after the second. A type the table doesn't have
    // gives dashes, so the line still names both sides.
    const Json words = Language::getLanTable("SLGSevenTop5")[type];
    if (!words.exists()) return {"--", "---"};
    return {words[0].toText(), words[1].toText()};
}

}  // namespace

void SLGMessage::initUI() {
    list_ = &ui_.grid("list", {450, 60}, "CSB/SLG/SLGMessageCell.csb", rows_,
                      [](const Ui& cell, const SLGData::Message& message) {
                          const auto [between, after] = wordsOf(message.type);
                          cell.text("time", message.time);
                          RichText& line = cell.put<RichText>("text", 345.f);
                          line.addText(message.attacker_name, nameStyle);
                          line.addText(between, wordStyle);
                          line.addText(message.defender_name, nameStyle);
                          line.addText(after, wordStyle);
                          line.pos = {0, line.textSize().height / 2};
                      });
    ui_.button("tab", {.picture = "IMGUI/SLGRes/unBackBtn.png"}, [this] { showUi(!shown_); });
    the<MyApp>().SLGMessage.listen(*this, [this] { updateListView(); });
    // Comes last: showUi refreshes list_, which must be set by then.
    showUi(false);
}

void SLGMessage::updateListView() {
    rows_ = the<SLGData>().getSLGMessage();
    list_->refresh();
    ComFunc::shwNoTip(ui_.get("list"), ui_.get("list").size.center(), rows_.size(), 0.6f);
    // Without reports the index would be -1.
    if (!rows_.empty()) list_->scrollToItem(int(rows_.size()) - 1);
}

void SLGMessage::showUi(bool shown) {
    shown_ = shown;
    updateListView();
    ui_.get("panel").pos.y = shown ? 0 : -220;
    ui_.button("tab", {.picture = shown ? "IMGUI/SLGRes/backBtn.png" : "IMGUI/SLGRes/unBackBtn.png"},
               [this] { showUi(!shown_); });
}

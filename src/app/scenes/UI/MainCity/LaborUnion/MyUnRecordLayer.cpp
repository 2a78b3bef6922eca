/*
 * Turns the guild's log, handed over as Json, into one flat list of title rows and entry rows.
 * initUI builds all rows with their heights first and then gives them to the grid, which draws
 * both kinds with the same layout.
 */
#include "app/scenes/UI/MainCity/LaborUnion/MyUnRecordLayer.h"

#include "app/Common/Toolkit.h"

namespace {
constexpr char rowLayout[] = "CSB/MainCity/LaborUnion/LogRow.csb";
}

void MyUnRecordLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MyUnRecordLayer.csb", Outside::tap);
    // Texts wrap to different heights, so each is first set in this hidden row and measured there.
    const Ui unseen = loadCsbFile(rowLayout);  // tells how high each will be
    unseen.root().visible = false;
    const auto heightOf = [&](const std::string& content) {
        unseen.text("content", content);
        // The 16 is added to the text's own height: a text 40 high gets a row of 56.
        return unseen.get("content").size.height + 16;
    };
    for (const Json& group : log_.items())
        for (const auto& [title, entries] : group.members()) {
            // A title keeps the default height of 70.
            rows_.push_back({.title = title});
            for (const Json& entry : entries.items()) {
                const std::string content = entry["content"].toText();
                rows_.push_back({{}, entry["time"].toText(), content, heightOf(content)});
            }
        }
    ui_.show("eTip", rows_.empty());
    GridView& list = ui_.grid("tableNode", {ui_.get("tableNode").size.width, 70}, rowLayout, rows_,
                              [](const Ui& cell, const Row& row) {
                                  cell.show("header", !row.title.empty());
                                  cell.text("title", row.title);
                                  cell.text("time", row.time);
                                  cell.text("content", row.content);
                              });
    // Must be set before reload, which lays out the rows by these heights instead of the 70 given
    // above.
    list.lengthOfRow = [this](int row) { return rows_[size_t(row)].height; };
    list.reload();
}

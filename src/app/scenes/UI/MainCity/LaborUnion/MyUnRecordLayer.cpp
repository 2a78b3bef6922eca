#include "app/scenes/UI/MainCity/LaborUnion/MyUnRecordLayer.h"

#include "app/Common/Toolkit.h"

void MyUnRecordLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MyUnRecordLayer.csb", Outside::tap);
    for (const Json& group : log_.items())
        for (const auto& [title, entries] : group.members()) {
            rows_.push_back({.title = title});
            for (const Json& entry : entries.items()) {
                const std::string content = entry["content"].toText();
                rows_.push_back({{}, entry["time"].toText(), content, heightOf(content)});
            }
        }
    ui_.show("eTip", rows_.empty());
    GridView& list = ui_.grid("tableNode", {ui_.get("tableNode").size.width, 70}, "CSB/MainCity/LaborUnion/LogRow.csb",
                              rows_, [](const Ui& cell, const Row& row) {
                                  cell.show("header", !row.title.empty());
                                  cell.text("title", row.title);
                                  cell.text("time", row.time);
                                  cell.text("content", row.content);
                              });
    list.lengthOfRow = [this](int row) { return rows_[size_t(row)].height; };
    list.reload();
}

// Measured by a label that nobody sees.
float MyUnRecordLayer::heightOf(const std::string& content) {
    ui_.text("measure", content);
    return ui_.get("measure").size.height + 16;
}

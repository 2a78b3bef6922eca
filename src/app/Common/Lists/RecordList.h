#pragma once

#include "engine/text/Label.h"
#include "engine/widgets/TableView.h"

// What has lately happened, a paragraph for each: who of the area has won or bought what. The latest stand last, and it
// shows them first.
//     ui_.keep<RecordList>("record", Size{300, 465}).setLines(entry_.record);
class RecordList final : public TableView {
public:
    explicit RecordList(Size view, TextStyle = {.size = 20, .color = Color::hex(0xffc800)});

    void setLines(std::vector<std::string>);

private:
    Owned<Label> paragraph(std::string_view line) const;

    TextStyle style_;
    std::vector<std::string> lines_;
    std::vector<float> heights_;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"

// A ranking of the guild's members in lines of text: gold, purple and blue for the first three, white for the others.
// A touch beside its panel slides it away, and so does its cross. Its layout has the panel "Image_1", a sized node
// "tableNode" and "closeBtnNode"; the line's has the labels "place", and "text1" to "textN" for its columns.
class ColorRanking : public CLayerBase {
public:
    using Line = std::vector<std::string>;  // by column

    ColorRanking(std::string_view layout, std::string_view lineLayout, std::vector<Line> lines)
        : CLayerBase{{.bDark = true}}, layout_(layout), lineLayout_(lineLayout), lines_(std::move(lines)) {}

    static Color colorOf(int64_t place);  // from 1

protected:
    void initUI() override;
    void showLines(std::vector<Line>);
    virtual void fillMore(const Ui& /*cell*/, int /*index*/) {}  // what a line has besides its texts

private:
    void touchedOutside() override;
    void showIfEmpty();

    std::string layout_, lineLayout_;
    std::vector<Line> lines_;
    GridView* list_ = nullptr;
    bool leaves_ = false;
};

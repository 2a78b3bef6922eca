#pragma once

#include <vector>

#include "engine/text/LineBreaker.h"
#include "engine/text/TextStyle.h"

class Font;
class Renderer;
struct Paint;
struct Quad;

// Control characters other than '\n', and the marks that only steer a shaper. A text block leaves them out.
bool isUnseen(char32_t);

// Runs of styled text and gaps, set in lines and drawn: the inside of labels and rich texts. A line is as high as
// its tallest part, and all parts are centred on its middle. Glyphs are only made when it is drawn.
class TextBlock {
public:
    struct Frame {
        Size box;  // a side of 0 follows the text
        Align align = Align::left;
        VAlign vAlign = VAlign::top;
        Wrap wrap = Wrap::words;
        float lineSpacing = 0;
    };

    TextBlock();
    ~TextBlock();

    void clear();
    void add(std::string_view text, const TextStyle&);
    size_t addGap(Size);  // answers its index among the items

    // Sets what was added in lines and answers the block's size.
    Size arrange(const Frame&);
    Size extent() const { return extent_; }              // of the lines alone
    Rect lineBox() const { return {corner_, extent_}; }  // where they lie in the block
    size_t lineCount() const { return lineCount_; }
    // The left middle of a character or gap; past the last: where the next would go.
    Point placeOf(size_t index) const { return index < places_.size() ? places_[index] : end_; }

    void draw(Renderer&, const Paint&);

private:
    struct Run {
        size_t begin, end;
        float height;
        Font* font = nullptr;  // a gap has none
        TextStyle style;
    };
    struct Coat;

    float heightOf(const TextLine&) const;
    void place(const TextLine&, size_t until, Point pen);
    void makeQuads(float density);
    void addQuads(const Run&, const Coat&);

    std::vector<Run> runs_;
    std::vector<TextItem> items_;
    std::vector<Point> places_;
    Point end_, corner_;
    Size extent_;
    size_t lineCount_ = 0;
    std::vector<Quad> quads_;  // in pixels
    float density_ = 0;        // pixels to a point, as the quads were made; 0: they are out of date
};

/*
 * Shows an icon and a text by refilling an inner ColorLabel at each change. create first looks for
 * a child with its fixed name, and for a known one ignores everything in the params but the text.
 * init makes the line, so it must run before the setters.
 */
#include "app/Common/Labels/ComImgLabel.h"

ComImgLabel& ComImgLabel::create(Node& holder, const Params& params, Point pos) {
    constexpr std::string_view childName = "comImgLabel";
    if (auto* known = dynamic_cast<ComImgLabel*>(holder.childByName(childName))) {
        // An empty text brings back the one that the label was made with, whatever it shows now.
        known->setString(params.text.empty() ? known->params_.text : params.text);
        return *known;
    }
    auto& label = holder.add<ComImgLabel>(params);
    label.name = childName;
    label.pos = pos;
    return label;
}

void ComImgLabel::init() {
    passesOpacity = true;
    line_ = &add<ColorLabel>();
    setString();
}

void ComImgLabel::setStringAndColor(std::optional<std::string_view> text, Color color) {
    line_->cleanUp();
    line_->addSprite(params_.imgPath, params_.space);
    line_->addString(text.value_or(params_.text), color, params_.size);
    line_->align(params_.align);
}

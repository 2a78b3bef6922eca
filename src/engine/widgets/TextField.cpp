#include "engine/widgets/TextField.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Services.h"
#include "engine/base/Utf8.h"
#include "engine/device/Window.h"
#include "engine/draw/ColorLayer.h"
#include "engine/scene/Director.h"

namespace {

constexpr float margin = 4, caretWidth = 2;
constexpr double blinkPeriod = 1;
constexpr char32_t maskDot = U'•';

void endAllEditing(Node& node) {
    if (auto* field = dynamic_cast<TextField*>(&node)) field->endEditing();
    for (Node* child : node.children()) endAllEditing(*child);
}

}  // namespace

TextField::TextField(Size box, TextStyle style) : style_(std::move(style)) {
    size = box;
    anchor = {0.5, 0.5};
    touch = TouchMode::swallows;
    clips = passesOpacity = true;
}

void TextField::init() {
    line_ = &add<Label>("", style_);
    placeholder_ = &add<Label>("", style_);
    line_->anchor = placeholder_->anchor = {0, 0.5};
    caretBar_ = &add<ColorLayer>(style_.color, Size{caretWidth, style_.size});
    refresh();
}

void TextField::setText(std::string_view text) {
    std::u32string codes;
    join(codes, 0, text);
    // A handler that hands the text back as it is must not move the caret from under the player.
    if (Utf8::encode(codes) != text_) store(codes, codes.size());
}

void TextField::setPlaceholder(std::string_view text, std::optional<Color> color) {
    placeholder_->setText(text);
    placeholder_->setColor(color.value_or(style_.color.withAlpha(128)));
    refresh();
}

void TextField::setMasked(bool masked) {
    masked_ = masked;
    refresh();
}

void TextField::setMaxLength(size_t characters) {
    maxLength_ = characters;
    setText(text_);
}

void TextField::setRule(Rule rule) {
    rule_ = std::move(rule);
    setText(std::string(text_));
}

void TextField::setAlign(Align align) {
    align_ = align;
    refresh();
}

void TextField::beginEditing() {
    if (editing_ || !running()) return;
    endAllEditing(the<Director>().running());
    if (editing_ || !running()) return;  // by a handler of the other field
    editing_ = true;
    Input& input = the<Input>();
    input.typed.listen(*this, [this](std::string_view typed) { insert(typed); });
    input.keyPressed.listen(*this, [this](Key key) { keyPressed(key); });
    input.touchedDown.listen(*this, [this](const Touch& finger) {
        if (!hits(finger.point)) endEditing();
    });
    the<Window>().startTextInput(worldBox());
    setAnimating(true);
    refresh();
    onBegan();
}

void TextField::endEditing() {
    if (!std::exchange(editing_, false)) return;
    Input& input = the<Input>();
    input.typed.forget(*this);
    input.keyPressed.forget(*this);
    input.touchedDown.forget(*this);
    the<Window>().stopTextInput();
    setAnimating(false);
    refresh();
    onEnded();
}

void TextField::animate(double dt) {
    if (!shown()) return endEditing();
    blinkTime_ = std::fmod(blinkTime_ + dt, blinkPeriod);
    caretBar_->visible = blinkTime_ < blinkPeriod / 2;
}

void TextField::touchEnded(const Touch& finger) {
    if (!hits(finger.point)) return;
    moveCaret(indexAt(finger.point));
    beginEditing();
}

bool TextField::backKeyPressed() {
    const bool taken = editing_;
    endEditing();
    return taken;
}

void TextField::insert(std::string_view typed) {
    std::u32string codes = Utf8::decode(text_);
    const size_t joined = join(codes, caret_, typed);
    if (joined == 0) return;
    store(codes, caret_ + joined);
    onChanged();
}

void TextField::keyPressed(Key key) {
    switch (key) {
    case Key::backspace: return caret_ > 0 ? erase(caret_ - 1) : void();
    case Key::del: return erase(caret_);
    case Key::left: return moveCaret(caret_ > 0 ? caret_ - 1 : 0);
    case Key::right: return moveCaret(caret_ + 1);
    case Key::home: return moveCaret(0);
    case Key::end: return moveCaret(text_.size());
    case Key::enter:
        endEditing();
        if (alive()) onReturn();
    }
}

void TextField::erase(size_t index) {
    std::u32string codes = Utf8::decode(text_);
    if (index >= codes.size()) return;
    store(codes.erase(index, 1), index);
    onChanged();
}

void TextField::moveCaret(size_t index) {
    caret_ = std::min(index, Utf8::length(text_));
    refresh();
}

void TextField::store(const std::u32string& codes, size_t caret) {
    text_ = Utf8::encode(codes);
    moveCaret(caret);
}

// Puts in, letter by letter, what may stand there. Answers how many did.
size_t TextField::join(std::u32string& text, size_t at, std::string_view added) const {
    const size_t before = text.size();
    for (const char32_t letter : Utf8::decode(added)) {
        if (maxLength_ > 0 && text.size() >= maxLength_) break;
        if (letter < ' ' || isUnseen(letter)) continue;
        text.insert(text.begin() + ptrdiff_t(at), letter);
        if (!rule_ || Utf8::decode(rule_(Utf8::encode(text))) == text)
            ++at;
        else
            text.erase(at, 1);
    }
    return text.size() - before;
}

size_t TextField::indexAt(Point world) const {
    const float x = line_->fromWorld(world).x;
    const size_t length = Utf8::length(text_);
    size_t index = 0;
    while (index < length && x > (line_->placeOf(index).x + line_->placeOf(index + 1).x) / 2) ++index;
    return index;
}

void TextField::refresh() {
    line_->setText(masked_ ? Utf8::encode(std::u32string(Utf8::length(text_), maskDot)) : text_);
    const float room = std::max(0.f, size.width - 2 * margin), caretX = line_->placeOf(caret_).x;
    scroll_ = editing_ ? std::clamp(scroll_, caretX - room, caretX) : 0;
    scroll_ = std::clamp(scroll_, 0.f, std::max(0.f, line_->size.width - room));
    for (Label* label : {line_, placeholder_})
        label->pos = {margin + roomBefore(std::max(0.f, room - label->size.width), align_) - scroll_, size.height / 2};
    placeholder_->visible = text_.empty();
    caretBar_->pos = line_->pos + Point{caretX, 0} - caretBar_->size.center();
    caretBar_->visible = editing_;
    blinkTime_ = 0;
}

#pragma once

#include <functional>

#include "engine/scene/Input.h"
#include "engine/text/Label.h"

// One line that the player types into, anchored at its middle, without a picture of its own. A tap begins the editing
// and places the caret; the return key, the back key, a touch elsewhere or leaving the screen ends it. A text longer
// than the field scrolls with the caret.
class TextField : public Node {
public:
    explicit TextField(Size, TextStyle = {});

    Callback<> onBegan, onEnded;
    Callback<> onChanged;  // by the player only
    Callback<> onReturn;   // after `onEnded`

    // What the rule leaves of a text. The field takes a letter only if the text keeps it and all others then, so the
    // player sees as he types what will be sent.
    using Rule = std::function<std::string(std::string_view)>;

    const std::string& text() const { return text_; }
    void setText(std::string_view);  // leaves out what could not be typed; the caret goes to the end

    void setPlaceholder(std::string_view text, std::optional<Color> = {});  // by default in the text's colour, paler
    void setMasked(bool);
    void setMaxLength(size_t characters);  // 0: no limit
    void setRule(Rule);                    // also for the text that stands there
    void setAlign(Align);                  // while the text fits

    void beginEditing();  // only while it runs; any other field ends its editing
    void endEditing();
    bool editing() const { return editing_; }

protected:
    void init() override;
    void onEnter() override { refresh(); }
    void onExit() override { endEditing(); }
    void animate(double dt) override;
    void touchEnded(const Touch&) override;
    bool backKeyPressed() override;

private:
    void insert(std::string_view);
    void keyPressed(Key);
    void erase(size_t index);
    void moveCaret(size_t index);
    void store(const std::u32string&, size_t caret);
    size_t join(std::u32string& text, size_t at, std::string_view added) const;
    size_t indexAt(Point world) const;
    void refresh();

    TextStyle style_;
    std::string text_;
    Label* line_ = nullptr;
    Label* placeholder_ = nullptr;
    Node* caretBar_ = nullptr;
    size_t caret_ = 0;  // the characters before it
    size_t maxLength_ = 0;
    Rule rule_;
    Align align_ = Align::left;
    float scroll_ = 0;
    double blinkTime_ = 0;
    bool masked_ = false;
    bool editing_ = false;
};

#pragma once

#include "engine/draw/NinePatch.h"
#include "engine/text/Label.h"
#include "engine/widgets/Control.h"

// A push button of its normal picture's size, anchored at its middle. It is pressed while a finger that came down on
// it is over it, and clicked when that finger lifts there; a cancelled touch never clicks. It swallows its touches.
class Button : public Control {
public:
    // A state without a picture shows the normal one.
    struct Faces {
        std::string normal, pressed, disabled;
    };

    explicit Button(std::string_view picture = {}) : Button(Faces{std::string(picture)}) {}
    explicit Button(Faces);

    Callback<> onPress, onRelease;  // always in pairs; `onClick` comes after `onRelease`

    void setFaces(Faces);
    const Faces& faces() const { return faces_; }
    void stretchTo(Size, std::optional<Insets> = {});  // draws its pictures as nine-patches from now on

    Label& setLabel(std::string_view text);  // in its middle; one that is there keeps its style
    Label& setLabel(std::string_view text, const TextStyle&);
    Label* label() const { return label_.get(); }

    void setEnabled(bool);  // a disabled button lets touches pass
    bool enabled() const { return enabled_; }
    bool pressed() const { return pressed_; }

    void draw(Renderer&, const Paint&) override;

protected:
    // For a press effect; comes before `onPress` and `onRelease`.
    virtual void pressChanged() {}

    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override;

private:
    void setPressed(bool);
    void showFace();
    void resize(Size);

    Faces faces_;
    NinePatch face_;  // no child: owners may do with the children as they like
    Weak<Label> label_;
    Rect restingBox_;  // in world space, from before a press effect shrank it under the finger
    bool stretched_ = false;
    bool enabled_ = true;
    bool held_ = false;
    bool pressed_ = false;
};

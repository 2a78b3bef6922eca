#pragma once

#include <optional>

#include "app/Network/RequestTarget.h"
#include "engine/widgets/Control.h"
#include "engine/widgets/Layout.h"

enum class LBAnimType { DEFAULT = 100, SCALEOUT, MOVEDOWN };  // only SCALEOUT moves

// What a closing screen tells its opener: whether there is something to redraw.
enum class Changed { no, yes };

// The base of every screen, popup and dialog. It builds itself through `initUI`, `setCSBText` and `updateUI`, plays its
// entry, keeps all touches from what lies beneath, and leaves through `deleteMe`. Opened by `open`, below.
class CLayerBase : public Layer, public RequestTarget {
public:
    struct Params {
        bool bDark = false;
        LBAnimType animType = LBAnimType::DEFAULT;
    };
    static constexpr int popupZ = 100;

    // Once, just before the screen goes through `deleteMe`; never when its opener is gone.
    Callback<Changed> onClose;

    // Takes the popups on it along. Asked for during the entry, it waits for the entry's end; asked for while the
    // screen is built, the remaining steps are skipped and it never shows. Asking again is harmless.
    void deleteMe(Changed = Changed::no);
    bool closing() const { return closing_; }

    Node& contentNode() const { return *contentNode_; }  // holds the screen's own nodes, and is what scales in
    // Puts a popup on this screen, above its content.
    template <class T>
    T& addLBChild(Owned<T> popup, int zOrder = popupZ) {
        popup->z = zOrder;
        return add(std::move(popup));
    }

    // Darkening never adds up: of the screens that are shown, only the front-most dark one draws its cover.
    bool showsDarkCover() const;
    void setDarkCoverVisible(bool);

    bool hits(Point) const override { return true; }

protected:
    CLayerBase() : CLayerBase(Params{}) {}
    explicit CLayerBase(Params params) : params_(params) {}

    virtual void initFrame() {}  // for bases that bring a frame of their own
    virtual void initUI() {}
    virtual void setCSBText() {}
    virtual void updateUI() {}
    virtual void cbEnterAnim() {}  // the scale-in has ended; never comes without one

    Layout loadCsbFile(std::string_view name) { return Layout::load(*contentNode_, name); }
    bool canExit() const { return canExit_; }  // the entry is over
    // The opener will hear `Changed::yes`, however the screen is closed.
    void markChanged() { changed_ = Changed::yes; }

    // A finger that lifts outside `frame` calls `touchedOutside`, unless it came down during the entry.
    void closeOnTouchOutside(Node& frame) { frame_ = frame; }
    virtual void touchedOutside() { closeWithSound(); }
    void closeWithSound();
    Control& addCloseButton(Node& holder);  // the red cross, which closes with the sound

    virtual void tellOpener() { onClose(changed_); }

    void init() override;
    bool touchBegan(const Touch&) override;
    void touchEnded(const Touch&) override;
    bool letsTouchBelow(const Touch&) override { return !closing_; }

private:
    template <class T, class... A>
    friend T& open(Mortal& opener, A&&...);

    static CLayerBase& present(Mortal& opener, const std::function<Owned<CLayerBase>()>& build);
    static bool darkens(const Node&);
    void showEnterAnim();
    void entryEnded();
    void LBExit();

    Params params_;
    Node* darkCoverNode_ = nullptr;
    Node* contentNode_ = nullptr;
    Weak<Node> frame_;
    std::optional<Owner> opener_;
    Changed changed_ = Changed::no;
    bool canExit_ = false;
    bool closing_ = false;
    bool touchedDuringEntry_ = false;
};

// The one way to open a screen: `open<BagLayer>(*this, tab).onClose = [this](Changed) { updateUI(); };`. It goes on
// the opener when that is a scene or a screen that isn't closing, else on the running scene's content: in front of the
// screens there, but behind those that it opens itself while it is built.
template <class T, class... A>
T& open(Mortal& opener, A&&... args) {
    return static_cast<T&>(CLayerBase::present(opener, [&] { return make<T>(std::forward<A>(args)...); }));
}

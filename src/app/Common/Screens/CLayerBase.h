#pragma once

#include <optional>

#include "CommDef.h"
#include "app/Common/Screens/Ui.h"
#include "app/Network/RequestTarget.h"

enum class LBAnimType { DEFAULT = 100, SCALEOUT, MOVEDOWN };  // only SCALEOUT moves

// What a closing screen tells its opener: whether there is something to redraw.
enum class Changed { no, yes };

// Which touch beside its frame closes a popup: one that lifts there, comes down there, lifts there without having
// moved, or none.
enum class Outside { lift, press, tap, never };

// The base of every screen, popup and dialog. It builds itself through `initUI`, `setCSBText` and `updateUI`, plays its
// entry, keeps all touches from what lies beneath, and leaves through `deleteMe`. Opened by `open`, below.
class CLayerBase : public Layer, public RequestTarget {
public:
    struct Params {
        bool bDark = false;
        LBAnimType animType = LBAnimType::DEFAULT;
        int over = 0;  // one of `Over`: it lies there on the running scene, whoever opens it, and outlives its opener
    };
    static constexpr int popupZ = 100;

    // Once, just before the screen goes through `deleteMe`; never when its opener is gone.
    Callback<Changed> onClose;

    // Takes the popups on it along. Asked for during the entry, it waits for the entry's end; asked for while the
    // screen is built, the remaining steps are skipped and it never shows. Asking again is harmless.
    void deleteMe(Changed = Changed::no);
    bool closing() const { return closing_; }
    // What the player's own ways out do, the cross, a touch outside, "Cancel" and "OK": they rest while it
    // `awaitsAnswer`. Answers whether it closes.
    bool dismiss();

    Node* wayOut() const { return wayOut_.get(); }       // what the player taps to leave, if the screen has declared it
    Node& contentNode() const { return *contentNode_; }  // holds the screen's own nodes, and is what scales in
    // Puts what is no screen, such as an effect or a blocker, in front of all that is on this one by now.
    template <class T>
    T& addLBChild(Owned<T> node) {
        node->z = frontZ(*this);
        return add(std::move(node));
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

    Ui loadCsbFile(std::string_view name);  // the first becomes `ui_`
    Ui loadWhole(std::string_view name);    // the same, and a flat window shows all of it, a little smaller
    // That for a layout whose root is "CSB/Common/Dialog.csb": it closes by its cross and by a touch outside.
    void loadDialog(std::string_view name, Outside = Outside::lift);

    // Goes on to another screen in this one's place. This one is gone at once and unheard; its opener hears when that
    // one closes, and of the changes of both.
    template <class T, class... A>
    T& goOn(A&&... args) {
        return static_cast<T&>(giveWay([&] { return make<T>(std::forward<A>(args)...); }));
    }
    // Hides this screen's content for as long as that node lives: `hideWhile(open<ShopLayer>(*this))`.
    void hideWhile(Node&);

    bool canExit() const { return canExit_; }  // the entry is over
    // The opener will hear `Changed::yes`, however the screen is closed.
    void markChanged() { changed_ = Changed::yes; }

    // Such a touch outside `frame` calls `touchedOutside`, unless it came down during the entry.
    void closeOnTouchOutside(Node& frame, Outside = Outside::lift);
    virtual void touchedOutside() { closeWithSound(); }
    void closeWithSound();
    Control& addCloseButton(Node& holder);  // the red cross, which closes with the sound, and is the way out
    void leavesBy(Node& control) { wayOut_ = control; }

    virtual void tellOpener() { onClose(changed_); }

    void init() override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    bool letsTouchBelow(const Touch&) override { return !closing_; }

    Ui ui_;

private:
    template <class T, class... A>
    friend T& open(Mortal& opener, A&&...);

    using Build = std::function<Owned<CLayerBase>()>;
    struct Place;

    static Place placeFor(Mortal& opener);
    static int frontZ(const Node& holder);
    static CLayerBase& present(Mortal& opener, const Build&);
    CLayerBase& giveWay(const Build&);
    static bool darkens(const Node&);
    void showEnterAnim();
    void entryEnded();
    void judgeOutside(const Touch&);
    void LBExit();

    Params params_;
    Node* darkCoverNode_ = nullptr;
    Node* contentNode_ = nullptr;
    Weak<Node> frame_;
    Outside closesBy_ = Outside::never;
    std::optional<Owner> opener_;
    Weak<Node> host_;  // the screen or node that takes it along, if any
    Weak<Node> hiddenBy_;
    Weak<Node> wayOut_;
    Changed changed_ = Changed::no;
    bool canExit_ = false;
    bool closing_ = false;
    bool touchMayClose_ = false;
};

// The one way to open a screen: `open<BagLayer>(*this, tab).onClose = [this](Changed) { updateUI(); };`. The opener may
// be anything: a screen, a cell or page inside one, a scene, a store. The new screen belongs to the nearest screen at
// or above the opener that isn't closing, and goes with it; without one, to the scene. It lies in front of every screen
// that is open, but behind what `Over` names and behind those that it opens itself while it is built.
template <class T, class... A>
T& open(Mortal& opener, A&&... args) {
    return static_cast<T&>(CLayerBase::present(opener, [&] { return make<T>(std::forward<A>(args)...); }));
}

// Whether anything on that node has yet to hear what came of something that was done there, not just looked at. Who
// left now would never see it.
bool awaitsAnswer(const Node&);

// The player's way out of a whole scene. It rests like `CLayerBase::dismiss`, and answers whether he leaves.
bool leaveScene();

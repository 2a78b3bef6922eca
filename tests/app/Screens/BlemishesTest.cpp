/*
 * Builds small scenes, each with one thing wrong or one that only seems so, and compares the lines
 * that the stage reports with those expected. The helpers hang a label, a button or a clip on a
 * node and return it, so that a case can go on from there, often through `parent()`. An empty list
 * means that nothing may be reported.
 */
#include <gmock/gmock.h>

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Language/Language.h"
#include "app/TestStage.h"
#include "engine/draw/Sprite.h"

namespace {

// Has to be a file that exists, or the cases with a button would report a missing picture as well.
constexpr char buttonPicture[] = "IMGUI/Common/anniu2.png";
constexpr Point middle{600, 400};

Label& write(Node& holder, std::string_view text, Point at = middle) {
    Label& label = holder.add<Label>(text, 30);
    label.pos = at;
    return label;
}

template <class Kind = UIButtonEx>
Kind& addButton(Node& holder, const std::string& name, Point at = middle) {
    auto& button = holder.add<Kind>(buttonPicture);
    button.name = name;
    button.pos = at;
    // Does nothing, but must be there: a control without `onClick` is not checked.
    button.onClick = [] {};
    return button;
}

Node& addClip(Node& holder) {
    Node& clip = holder.add<Node>();
    clip.size = {200, 200};
    clip.clips = true;
    return clip;
}

// As a `CLayerBase` it begins a screen of its own, so its texts don't overlap those below, and it
// may cover their controls.
struct Cover final : CLayerBase {};

struct Case {
    void (*build)(Node&);
    std::vector<std::string> found;
};

const Case cases[]{
    {[](Node& on) { on.add<Sprite>("IMGUI/none.png"); }, {"no picture IMGUI/none.png"}},
    {[](Node& on) { on.add<Sprite>("IMGUI/none.png").visible = false; }, {}},
    {[](Node& on) { write(on, Language::getLanText("NoSuchTip") + ": 5"); }, {"a bare key in NoSuchTip: 5"}},
    {[](Node& on) { write(on, "T_sure"); }, {"a bare key in T_sure"}},

    {[](Node& on) {
         write(on, "Han and Wei").setBox({90, 40});
     },
     {"\"Han and Wei\" leaves its box"}},
    {[](Node& on) {
         write(on, "Han", {1330, 400});
     },
     {"\"Han\" leaves the window"}},
    {[](Node& on) {
         write(on, "Han", {1300, 400}).setBox({200, 0});
     },
     {}},
    {[](Node& on) {
         // Under a clip a text isn't held to the window.
         write(addClip(on), "Han", {100, -10});
     },
     {}},
    {[](Node& on) { write(*addButton(on, "a").parent(), "The Han will never fall"); },
     {"\"The Han will never fall\" leaves its panel"}},
    {[](Node& on) {
         write(*write(on, "Han").parent(), "Wei", {620, 405});
     },
     {"\"Han\" overlaps \"Wei\""}},
    {[](Node& on) {
         write(*write(on, "Han").parent(), "Wei", {600, 368});
     },
     {}},
    {[](Node& on) { write(write(on, "Han").parent()->add<Cover>(), "Wei"); }, {}},

    {[](Node& on) {
         addButton(on, "far", {1500, 400});
     },
     {"the control \"far\" can't be hit"}},
    {[](Node& on) {
         addButton(on, "half", {600, 0});
     },
     {"the control \"half\" leaves the window"}},
    {[](Node& on) {
         // The clip is smaller than the window, so only the part of the button within it is looked
         // at, and that part still passes the edge.
         Node& clip = addClip(on);
         clip.pos = {500, -100};
         addButton(clip, "halfInAClip", {100, 100});
     },
     {"the control \"halfInAClip\" leaves the window"}},
    {[](Node& on) { addButton(*addButton<QVButton>(on, "under").parent(), "over"); },
     {"the control \"under\" can't be hit"}},
    {[](Node& on) {
         // One free point of the nine is enough for a finger.
         addButton(*addButton(on, "under").parent(), "over", {680, 400});
     },
     {}},
    {[](Node& on) { addButton(on, "under").parent()->add<Cover>(); }, {}},
    {[](Node& on) {
         // Lies outside its clip, so it counts neither as out of reach nor as cut by the window.
         addButton(addClip(on), "scrolledAway", {100, -300});
     },
     {}},
};

}  // namespace

TEST(Blemishes, AreFoundWhereAnEyeWouldFindThem) {
    TestStage stage;
    for (const Case& one : cases) {
        Node& screen = stage.add<Node>();
        one.build(screen);
        // The whole vector is compared, so an extra line fails a case as a missing one does.
        EXPECT_EQ(stage.blemishes(), one.found) << "case " << &one - cases;
        screen.remove();
    }
}

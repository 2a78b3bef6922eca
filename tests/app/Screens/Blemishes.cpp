/*
 * Flattens a scene into a list of its visible nodes, back to front, and reads from that list what
 * looks wrong or can't be touched. `collect` walks the tree and notes for each node its screen,
 * its clip in world space and whether it is faint. Texts and controls are then compared by their
 * place in the list, where a higher place lies in front. Each check appends its lines to one
 * shared vector. The list holds bare pointers into the scene, so it is good only while the scene
 * stays as it is.
 */
#include "app/Screens/Blemishes.h"

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Lists/QVScrollView.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Language/Language.h"
#include "app/Language/LanguageTable.h"
#include "app/scenes/UI/MainCity/City/CityMap.h"
#include "engine/base/Files.h"
#include "engine/draw/Clips.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Sprite.h"
#include "engine/text/RichText.h"
#include "engine/widgets/Button.h"
#include "stage/Stage.h"

namespace {

constexpr float slack = 2;         // points
constexpr float leading = 0.15f;   // the share of a line, above and below, that holds next to no ink
constexpr float widePlate = 200;   // a picture as wide as this is no icon
constexpr uint8_t faintest = 128;  // what is fainter is coming or going

// A node that is shown.
struct Seen {
    const Node* node;
    const Node* screen;        // the popup, screen or other child of the scene that it belongs to
    std::optional<Rect> clip;  // in world space
    bool faint;
    bool onMap = false;  // which the player drags about

    Rect cut(Rect box) const { return clip ? clip->intersected(box) : box; }
};
using Drawn = std::vector<Seen>;  // back to front

struct Text {
    size_t place;  // among the drawn
    std::string words;
    Rect ink;  // in world space
};

// Takes `shown` by value, so what is set for a node reaches its children through `inner`, but not
// its siblings. A node that is hidden or scaled to nothing is left out with all that is in it.
void collect(Seen shown, const Scene& scene, Drawn& drawn) {
    const Node& node = *shown.node;
    if (!node.visible || node.scaleX == 0 || node.scaleY == 0) return;
    if (node.parent() == &scene || node.parent() == &scene.content() || dynamic_cast<const CLayerBase*>(&node))
        shown.screen = &node;
    Seen inner = shown;
    shown.faint = shown.faint || node.opacity < faintest;
    // A faint node makes its children faint only if it passes its opacity on; faintness from
    // further up goes on down in any case.
    inner.faint = inner.faint || (shown.faint && node.passesOpacity);
    inner.onMap = inner.onMap || dynamic_cast<const QVScrollView*>(&node) || dynamic_cast<const CityMap*>(&node);
    // A clip cuts the children, not the node itself, and only within the clip already in force. An
    // inverted shape leaves that clip as it was.
    if (const auto* shape = dynamic_cast<const ShapedClip*>(&node)) {
        if (!shape->inverted) inner.clip = shown.cut(node.toWorld()(shape->bounds()));
    } else if (node.clips) {
        inner.clip = shown.cut(node.worldBox());
    }
    const auto collectChildren = [&](bool under) {
        for (const auto& child : node.drawOrder())
            if (inner.node = child.get(); (child->z < 0) == under) collect(inner, scene, drawn);
    };
    // Children with a negative z are drawn before their parent and the others after it, so the
    // order of these three lines makes the list run from back to front.
    collectChildren(true);
    drawn.push_back(shown);
    collectChildren(false);
}

Drawn drawnOf(const Scene& scene) {
    Drawn drawn;
    collect({&scene, &scene, {}, false}, scene, drawn);
    return drawn;
}

// Gives way by 2 points on each side: a text from 9 to 101 still fits a box from 10 to 100, but
// one that ends at 103 doesn't.
bool holds(Rect outer, Rect inner) {
    return inner.left() >= outer.left() - slack && inner.right() <= outer.right() + slack &&
           inner.bottom() >= outer.bottom() - slack && inner.top() <= outer.top() + slack;
}

std::string quoted(const Text& text) {
    return '"' + text.words + '"';
}

// Pictures and keys.

std::string missingPictureOf(const Node& node) {
    if (auto* sprite = dynamic_cast<const Sprite*>(&node); sprite && !sprite->picture()) return sprite->file();
    if (auto* patch = dynamic_cast<const NinePatch*>(&node); patch && !patch->picture()) return patch->file();
    if (auto* button = dynamic_cast<const Button*>(&node); button && !the<Files>().exists(button->faces().normal))
        return button->faces().normal;
    return "";
}

// A key that has no text, or one that nobody looked up.
bool showsKey(const std::string& text) {
    const LanguageTable& language = the<LanguageTable>();
    const auto isInText = [&](const std::string& key) { return !key.empty() && text.find(key) != text.npos; };
    // `text` must not be empty, or `substr(1)` throws; `textIn` lets no blank text through. A word
    // like "Han", with only small letters after its first, passes without a lookup, while "T_sure"
    // is looked up because of its underscore.
    const bool plainWord = std::ranges::all_of(text.substr(1), [](char c) { return c >= 'a' && c <= 'z'; });
    return std::ranges::any_of(language.missedKeys(), isInText) || (!plainWord && language[text].toText(text) != text);
}

// Texts.

template <class Kind>
std::optional<Text> textIn(const Node& node, size_t place) {
    const auto* label = dynamic_cast<const Kind*>(&node);
    // A label without lines stops here too, which keeps the margin below from being divided by
    // zero.
    if (!label || label->text().find_first_not_of(" \n") == std::string::npos || label->lineCount() == 0) return {};
    Rect ink = label->textBox();
    // Two lines in a box 80 high give a margin of 0.15 * 80 / 2 = 6, so the ink is 68 high.
    const float margin = leading * ink.size.height / float(label->lineCount());
    ink.origin.y += margin;
    ink.size.height -= 2 * margin;
    return Text{place, label->text(), node.toWorld()(ink)};
}

std::vector<Text> textsOf(const Drawn& drawn) {
    std::vector<Text> texts;
    for (size_t place = 0; place < drawn.size(); ++place)
        for (const auto read : {textIn<Label>, textIn<RichText>})
            if (std::optional<Text> text = read(*drawn[place].node, place)) texts.push_back(*text);
    return texts;
}

bool paints(const Seen& shown, Point world) {
    const Node& node = *shown.node;
    if (shown.faint || !shown.cut(node.worldBox()).contains(world)) return false;
    const auto* sprite = dynamic_cast<const Sprite*>(&node);
    if (!sprite) return dynamic_cast<const NinePatch*>(&node) || dynamic_cast<const Button*>(&node);
    return bool(sprite->picture());
}

// What it is written on. A number may hang over an icon's edge, and a text may lie across a landscape's pieces.
const Node* panelOf(const Text& text, const Drawn& drawn) {
    // Goes back from the text to the nearest thing of its screen that paints under the middle of
    // its ink. An icon ends the search without a panel, so the text isn't held to what lies behind
    // the icon either.
    for (size_t place = text.place; place-- > 0;) {
        const Seen& under = drawn[place];
        if (under.screen != drawn[text.place].screen || !paints(under, text.ink.center())) continue;
        const Size size = under.node->worldBox().size;
        if (size.height < text.ink.size.height * 0.7f) continue;  // a rule, or a thin bar
        // A picture of 60 by 60 is an icon; one of 140 by 60 is a panel, as 140 is not below 1.5 *
        // 60 = 90.
        const bool icon = size.width < widePlate && size.width < 1.5f * size.height;
        return icon ? nullptr : under.node;
    }
    return nullptr;
}

bool overlap(const Text& back, const Text& front, const Drawn& drawn) {
    const Seen &one = drawn[back.place], &other = drawn[front.place];
    if (one.screen != other.screen || one.faint || other.faint) return false;
    const Rect both = one.cut(back.ink).intersected(other.cut(front.ink));
    if (both.size.width <= slack || both.size.height <= slack) return false;
    const auto hides = [&](const Seen& between) { return paints(between, both.center()); };
    return std::none_of(drawn.begin() + long(back.place), drawn.begin() + long(front.place), hides);
}

void checkTexts(const Drawn& drawn, Rect window, std::vector<std::string>& found) {
    const std::vector<Text> texts = textsOf(drawn);
    for (const Text& text : texts) {
        const Seen& shown = drawn[text.place];
        // Comes before the test for faint and clipped texts, so a key is reported even where it
        // can't be seen.
        if (showsKey(text.words)) found.push_back("a bare key in " + text.words);
        if (shown.faint || shown.cut(text.ink).empty()) continue;
        const Node* panel = panelOf(text, drawn);
        // At most one of these three is reported for a text. Under a clip the window isn't asked,
        // and the panel must hold only the part that the clip leaves.
        if (!holds(shown.node->worldBox(), text.ink))
            found.push_back(quoted(text) + " leaves its box");
        else if (!shown.clip && !holds(window, text.ink))
            found.push_back(quoted(text) + " leaves the window");
        else if (panel && !holds(panel->worldBox(), shown.cut(text.ink)))
            found.push_back(quoted(text) + " leaves its panel");
        // Only texts further to the front are compared, so a pair is reported once, with the one
        // behind named first.
        for (const Text& front : texts)
            if (front.place > text.place && overlap(text, front, drawn))
                found.push_back(quoted(text) + " overlaps " + quoted(front));
    }
}

// In every question the finger finds "Cancel" at the right.
void checkAnswers(const Drawn& drawn, std::vector<std::string>& found) {
    constexpr float sameRow = 10;
    std::vector<Text> captions = textsOf(drawn);
    std::erase_if(captions, [&](const Text& text) {
        const Node* face = drawn[text.place].node->parent();
        return !face || !dynamic_cast<const QVButton*>(face->parent());
    });
    for (const Text& cancel : captions) {
        if (cancel.words != Language::getLanText("T_cancel")) continue;
        for (const Text& other : captions) {
            // The caption "Cancel" itself gives a `way.x` of 0, and so is not its own neighbour.
            const Point way = other.ink.center() - cancel.ink.center();
            if (drawn[other.place].screen == drawn[cancel.place].screen && way.x > 0 && std::abs(way.y) < sameRow)
                found.push_back(quoted(cancel) + " stands left of " + quoted(other));
        }
    }
}

// Controls.

bool takes(const Seen& shown, Point world) {
    const auto* button = dynamic_cast<const Button*>(shown.node);
    if (shown.node->touch == TouchMode::off || (button && !button->enabled())) return false;
    return (!shown.clip || shown.clip->contains(world)) && shown.node->hits(world);
}

// What in front of it swallows a touch there, if anything.
const Seen* coverOf(size_t place, Point world, const Drawn& drawn) {
    // Runs from the front-most node back and stops before `place`, so the first match is what a
    // finger would meet. What lies within the control is passed over, as it belongs to it.
    for (size_t front = drawn.size(); --front > place;) {
        const Seen& shown = drawn[front];
        if (shown.node->touch == TouchMode::swallows && !drawn[place].node->holds(*shown.node) && takes(shown, world))
            return &shown;
    }
    return nullptr;
}

// The node must have a parent, whose transform takes the box into world space. Without a box of
// its own it is measured by `wholeBox`.
Rect bodyOf(const Node& node) {
    return node.parent()->toWorld()(node.box().empty() ? node.wholeBox() : node.box());
}

std::vector<Point> pointsOn(const Node& node) {
    const Rect box = bodyOf(node);
    // Nine points are tried, at 20%, 50% and 80% of the width and height. A node without a box
    // gets its own origin as a tenth, before the others.
    std::vector<Point> points{node.toWorld({})};
    if (!node.box().empty()) points.clear();
    for (const float x : {0.5f, 0.2f, 0.8f})
        for (const float y : {0.5f, 0.2f, 0.8f})
            points.push_back(box.origin + Point{box.size.width * x, box.size.height * y});
    return points;
}

// A cover that reaches over the whole window means to keep fingers off.
bool cantBeHit(size_t place, const Drawn& drawn, Rect window) {
    const Seen& control = drawn[place];
    // One good point settles it. A point that the clip cuts off may yet be scrolled into view, and
    // a cover of another screen is no fault of this one, so these end the search as well.
    for (const Point point : pointsOn(*control.node)) {
        if (control.clip && !control.clip->contains(point)) return false;
        const Seen* cover = coverOf(place, point, drawn);
        const auto covers = [&](Point edge) { return cover->node->hits(window.center() + edge); };
        if (cover && (cover->screen != control.screen || (covers({-600, -280}) && covers({600, 280})))) return false;
        if (!cover && window.contains(point) && control.node->hits(point)) return false;
    }
    return true;
}

// Could it be pressed beyond the window's edge? A glow may shine there. What a list has scrolled away is cut to
// nothing; a clip as large as the window is no list, and cuts as the edge does.
bool leaves(Rect window, const Seen& control) {
    Rect body = bodyOf(*control.node);
    if (control.faint || control.onMap || control.cut(body).empty() || holds(body, window)) return false;
    if (control.clip && !holds(*control.clip, window)) body = control.cut(body);
    if (holds(window, body)) return false;
    constexpr int steps = 10;
    constexpr float margin = 0.5f;  // points that its edge may be off by
    for (int column = 0; column <= steps; ++column)
        for (int row = 0; row <= steps; ++row) {
            // The grid has 11 by 11 points: a body 101 wide is tried at 0.5, 10.5 and so on to
            // 100.5. `hits` has the last word, so a box that merely reaches past the edge is not
            // enough.
            const Point point = body.origin + Point{margin + (body.size.width - 2 * margin) * float(column) / steps,
                                                    margin + (body.size.height - 2 * margin) * float(row) / steps};
            if (!holds(window, {point, {}}) && control.node->hits(point)) return true;
        }
    return false;
}

std::string nameOf(const Node& node) {
    const Node* named = &node;
    while (named->name.empty() && named->parent()) named = named->parent();
    return '"' + named->name + '"';
}

void checkControls(const Drawn& drawn, Rect window, std::vector<std::string>& found) {
    for (size_t place = 0; place < drawn.size(); ++place) {
        const auto* control = dynamic_cast<const Control*>(drawn[place].node);
        if (!control || !control->onClick || control->touch == TouchMode::off) continue;
        if (cantBeHit(place, drawn, window))
            found.push_back("the control " + nameOf(*control) + " can't be hit");
        else if (leaves(window, drawn[place]))
            found.push_back("the control " + nameOf(*control) + " leaves the window");
    }
}

}  // namespace

std::vector<std::string> blemishesOf(Scene& scene) {
    const Drawn drawn = drawnOf(scene);
    std::vector<std::string> found;
    for (const Seen& shown : drawn)
        if (const std::string file = missingPictureOf(*shown.node); !file.empty())
            found.push_back("no picture " + file);
    checkTexts(drawn, {{}, scene.size}, found);
    checkAnswers(drawn, found);
    checkControls(drawn, {{}, scene.size}, found);
    return found;
}

bool reachable(Scene& scene, const Node& node) {
    const Drawn drawn = drawnOf(scene);
    // What `collect` left out, such as a hidden node, counts as out of reach.
    const auto shown = std::ranges::find(drawn, &node, &Seen::node);
    return shown != drawn.end() && !coverOf(size_t(shown - drawn.begin()), Stage::middleOf(node), drawn);
}

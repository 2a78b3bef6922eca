#include "engine/widgets/LayoutNodes.h"

#include "engine/draw/NinePatch.h"
#include "engine/draw/ProgressBar.h"
#include "engine/draw/Renderer.h"
#include "engine/text/DigitLabel.h"
#include "engine/text/Label.h"
#include "engine/widgets/LayoutRow.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextField.h"

namespace {

using Translate = Layouts::Translate;

// Unlike a colour layer's, its fill is apart from its opacity, so that it fades together with what it holds.
struct Panel final : Node {
    std::optional<Color> fill;

    void draw(Renderer& renderer, const Paint& paint) override {
        if (fill) renderer.fill(paint.tinted(*fill), Rect{{}, size});
    }
};

template <class T, class U>
void assign(T& setting, const std::optional<U>& value) {
    if (value) setting = T(*value);
}

Size neededSize(LayoutRow& row, std::string_view key) {
    if (const auto size = row.size(key)) return *size;
    row.fail("\"" + std::string(key) + "\" is missing");
}

std::string shownText(LayoutRow& row, std::string_view key, const Translate& translate) {
    const std::string text = row.text(key).value_or("");
    if (text.starts_with("@@")) return text.substr(1);
    return text.starts_with('@') && translate ? translate(text.substr(1)) : text;
}

TextStyle textStyle(LayoutRow& row) {
    TextStyle style;
    assign(style.font, row.text("font"));
    assign(style.size, row.number("fontSize", 1, 400));
    assign(style.color, row.color("color"));
    if (const auto color = row.color("outline"))
        style.outline = {*color, row.number("outlineWidth", 0, 20).value_or(2)};
    assign(style.glow, row.color("glow"));
    assign(style.shadow.color, row.color("shadow"));
    return style;
}

Align alignment(LayoutRow& row) {
    return row.choice<Align>("align", {"left", "center", "right"}).value_or(Align::left);
}

Owned<Node> holder(LayoutRow& row, const Translate&) {
    auto node = make<Node>();
    assign(node->size, row.size("size"));
    return node;
}

template <class T>
Owned<T> pictured(LayoutRow& row) {
    auto node = make<T>(row.text("picture").value_or(""));
    assign(node->size, row.size("size"));
    assign(node->tint, row.color("color"));
    return node;
}

Owned<Node> sprite(LayoutRow& row, const Translate&) {
    auto node = pictured<Sprite>(row);
    assign(node->flipX, row.flag("flipX"));
    assign(node->flipY, row.flag("flipY"));
    assign(node->repeats, row.flag("repeats"));
    return node;
}

Owned<Node> ninePatch(LayoutRow& row, const Translate&) {
    auto node = pictured<NinePatch>(row);
    if (const auto sides = row.numbers("insets", 4, 0))
        node->insets = Insets{(*sides)[0], (*sides)[1], (*sides)[2], (*sides)[3]};
    return node;
}

Owned<Node> bar(LayoutRow& row, const Translate&) {
    auto node = pictured<ProgressBar>(row);
    node->setPercent(row.number("percent", 0, 100).value_or(100));
    assign(node->from, row.choice<Side>("from", {"left", "right", "bottom", "top"}));
    return node;
}

Owned<Node> label(LayoutRow& row, const Translate& translate) {
    auto node = make<Label>("", textStyle(row));
    node->setBox(row.size("box").value_or(Size{}));
    node->setAlign(alignment(row));
    node->setVAlign(row.choice<VAlign>("vAlign", {"top", "center", "bottom"}).value_or(VAlign::top));
    node->setShrinksToFit(row.flag("shrinks").value_or(false));
    node->setText(shownText(row, "text", translate));
    return node;
}

Owned<Node> digits(LayoutRow& row, const Translate&) {
    const std::string first = row.text("first").value_or("0");
    if (first.size() != 1) row.fail("\"first\" is not one ASCII character");
    auto node = make<DigitLabel>(row.text("picture").value_or(""), neededSize(row, "glyph"), first[0]);
    node->setText(row.text("text").value_or(""));
    assign(node->tint, row.color("color"));
    return node;
}

Owned<Node> panel(LayoutRow& row, const Translate&) {
    auto node = make<Panel>();
    node->size = neededSize(row, "size");
    node->fill = row.color("color");
    assign(node->clips, row.flag("clips"));
    if (row.flag("touch").value_or(false)) node->touch = TouchMode::swallows;
    return node;
}

Owned<Node> field(LayoutRow& row, const Translate& translate) {
    auto node = make<TextField>(neededSize(row, "size"), textStyle(row));
    node->setAlign(alignment(row));
    node->setMasked(row.flag("masked").value_or(false));
    node->setMaxLength(size_t(row.whole("maxLength", 0).value_or(0)));
    node->setPlaceholder(shownText(row, "placeholder", translate), row.color("placeholderColor"));
    node->setText(shownText(row, "text", translate));
    return node;
}

Owned<Node> list(LayoutRow& row, const Translate&) {
    auto node = make<ScrollView>(neededSize(row, "size"));
    assign(node->direction, row.choice<Direction>("direction", {"vertical", "horizontal", "both"}));
    assign(node->bounces, row.flag("bounces"));
    node->setContentSize(row.size("contentSize").value_or(node->size));
    return node;
}

struct Kind {
    std::string_view word;
    Owned<Node> (*make)(LayoutRow&, const Translate&);
};

constexpr Kind kinds[] = {
    {"node", holder},   {"sprite", sprite}, {"ninePatch", ninePatch}, {"bar", bar},   {"label", label},
    {"digits", digits}, {"panel", panel},   {"field", field},         {"list", list},
};

const Kind& kindOf(const Json& node) {
    for (const Kind& kind : kinds)
        if (node[kind.word].exists()) return kind;
    std::string words;
    for (const Kind& kind : kinds) words.append(" ").append(kind.word);
    node.fail("names none of the kinds" + words);
}

void setCommonMembers(Node& node, LayoutRow& row) {
    assign(node.pos, row.place("pos"));
    assign(node.anchor, row.point("anchor"));
    node.setScale(row.number("scale").value_or(1));
    assign(node.scaleX, row.number("scaleX"));
    assign(node.scaleY, row.number("scaleY"));
    assign(node.rotation, row.number("rotation"));
    assign(node.z, row.whole("z"));
    assign(node.tag, row.whole("tag"));
    assign(node.visible, row.flag("visible"));
    assign(node.opacity, row.whole("opacity", 0, 255));
    node.passesOpacity = true;
}

Owned<Node> buildOne(const Json& json, Size parent, const Translate& translate) {
    const Kind& kind = kindOf(json);
    try {
        LayoutRow row(json, parent);
        Owned<Node> node = kind.make(row, translate);
        assign(node->name, row.text(kind.word));
        setCommonMembers(*node, row);
        const Json children = row.take("children");
        if (children.exists() && !(children.isArray() && std::ranges::all_of(children.items(), &Json::isObject)))
            children.fail("is not a list of nodes");
        row.refuseUnknown();
        return node;
    } catch (const DataError& error) {
        throw DataError(error.what() + (" (" + std::string(kind.word) + " " + json[kind.word].dump() + ")"));
    }
}

Owned<Node> buildTree(const Json& json, Size parent, const Translate& translate) {
    Owned<Node> node = buildOne(json, parent, translate);
    auto* scrolled = dynamic_cast<ScrollView*>(node.get());
    Node& inside = scrolled ? scrolled->content() : *node;
    for (const Json& child : json["children"].items()) inside.add(buildTree(child, inside.size, translate));
    return node;
}

}  // namespace

Owned<Node> buildLayoutNodes(const Json& root, const Translate& translate) {
    return buildTree(root, designSize, translate);
}

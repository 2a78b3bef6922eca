/*
 * Turns the JSON of a layout into a tree of nodes. A `Description` first gathers all the rows that
 * speak of one node, strongest first: changes from the parts around it, its own row, then the root
 * row of the layout it takes in, each followed by its styles. Building passes these rows through a
 * `LayoutRow` to the function of the node's kind, sets the members common to all kinds, and
 * refuses what nobody asked for. Children are then described and built in the same way, against
 * the size of the node that holds them.
 */
#include "engine/widgets/LayoutNodes.h"

#include "engine/draw/NinePatch.h"
#include "engine/draw/ProgressBar.h"
#include "engine/draw/Renderer.h"
#include "engine/text/DigitLabel.h"
#include "engine/text/Label.h"
#include "engine/widgets/LayoutRow.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextField.h"

using namespace std::literals;

namespace {

// Unlike a colour layer's, its fill is apart from its opacity, so that it fades together with what it holds.
struct Panel final : Node {
    std::optional<Color> fill;

    void draw(Renderer& renderer, const Paint& paint) override {
        if (fill) renderer.fill(paint.tinted(*fill), Rect{{}, size});
    }
};

// An absent member leaves the setting as the node's constructor made it.
template <class T, class U>
void assign(T& setting, const std::optional<U>& value) {
    if (value) setting = T(*value);
}

Size neededSize(LayoutRow& row, std::string_view key) {
    if (const auto size = row.size(key)) return *size;
    row.fail("\"" + std::string(key) + "\" is missing");
}

// A text that should begin with "@" is written with two: "@@home" shows "@home", while "@home"
// shows the translation of "home". The double sign has to be tested first, since it also starts
// with a single one.
std::string shownText(LayoutRow& row, std::string_view key, const LayoutKit& kit) {
    const std::string text = row.text(key).value_or("");
    if (text.starts_with("@@")) return text.substr(1);
    return text.starts_with('@') && kit.translate ? kit.translate(text.substr(1)) : text;
}

TextStyle textStyle(LayoutRow& row, const LayoutKit& kit) {
    TextStyle style{.font = kit.font};
    assign(style.font, row.text("font"));
    assign(style.size, row.number("fontSize", 1, 400));
    assign(style.color, row.color("color"));
    // The width is asked for just when there is an outline. An "outlineWidth" alone is therefore
    // never taken, and `refuseUnknown` reports it.
    if (const auto color = row.color("outline"))
        style.outline = {*color, row.number("outlineWidth", 0, 20).value_or(2)};
    assign(style.glow, row.color("glow"));
    assign(style.shadow.color, row.color("shadow"));
    return style;
}

// `choice` turns the index of the word into the enum's value, so the words must stand in the order
// of the enum. The same goes for the other choices below.
Align alignment(LayoutRow& row) {
    return row.choice<Align>("align", {"left", "center", "right"}).value_or(Align::left);
}

Owned<Node> holder(LayoutRow& row, const LayoutKit&) {
    auto node = make<Node>();
    assign(node->size, row.size("size"));
    return node;
}

template <class T>
Owned<T> pictured(LayoutRow& row) {
    auto node = make<T>(row.text("picture").value_or(""));
    // Set after construction, so that a size in the file wins over the one the constructor left.
    assign(node->size, row.size("size"));
    assign(node->tint, row.color("color"));
    return node;
}

Owned<Node> sprite(LayoutRow& row, const LayoutKit&) {
    auto node = pictured<Sprite>(row);
    assign(node->flipX, row.flag("flipX"));
    assign(node->flipY, row.flag("flipY"));
    assign(node->repeats, row.flag("repeats"));
    return node;
}

Owned<Node> ninePatch(LayoutRow& row, const LayoutKit&) {
    auto node = pictured<NinePatch>(row);
    // `numbers` gives exactly four values or nothing, so the indexes hold.
    if (const auto sides = row.numbers("insets", 4, 0))
        node->insets = Insets{(*sides)[0], (*sides)[1], (*sides)[2], (*sides)[3]};
    return node;
}

Owned<Node> bar(LayoutRow& row, const LayoutKit&) {
    auto node = pictured<ProgressBar>(row);
    node->setPercent(row.number("percent", 0, 100).value_or(100));
    assign(node->from, row.choice<Side>("from", {"left", "right", "bottom", "top"}));
    return node;
}

Owned<Node> label(LayoutRow& row, const LayoutKit& kit) {
    auto node = make<Label>("", textStyle(row, kit));
    node->setBox(row.size("box").value_or(Size{}));
    node->setAlign(alignment(row));
    node->setVAlign(row.choice<VAlign>("vAlign", {"top", "center", "bottom"}).value_or(VAlign::top));
    node->setShrinksToFit(row.flag("shrinks").value_or(false));
    node->setText(shownText(row, "text", kit));
    return node;
}

Owned<Node> digits(LayoutRow& row, const LayoutKit&) {
    const std::string first = row.text("first").value_or("0");
    // The length counts bytes: "é" takes two in UTF-8 and is refused.
    if (first.size() != 1) row.fail("\"first\" is not one ASCII character");
    auto node = make<DigitLabel>(row.text("picture").value_or(""), neededSize(row, "glyph"), first[0]);
    // Taken as written, without the "@" keys of other texts.
    node->setText(row.text("text").value_or(""));
    assign(node->tint, row.color("color"));
    return node;
}

Owned<Node> panel(LayoutRow& row, const LayoutKit&) {
    auto node = make<Panel>();
    node->size = neededSize(row, "size");
    node->fill = row.color("color");
    assign(node->clips, row.flag("clips"));
    if (row.flag("touch").value_or(false)) node->touch = TouchMode::swallows;
    return node;
}

Owned<Node> field(LayoutRow& row, const LayoutKit& kit) {
    auto node = make<TextField>(neededSize(row, "size"), textStyle(row, kit));
    node->setAlign(alignment(row));
    node->setMasked(row.flag("masked").value_or(false));
    // The lower bound of 0 keeps a negative number from becoming a huge `size_t`.
    node->setMaxLength(size_t(row.whole("maxLength", 0).value_or(0)));
    node->setPlaceholder(shownText(row, "placeholder", kit), row.color("placeholderColor"));
    node->setText(shownText(row, "text", kit));
    return node;
}

Owned<Node> list(LayoutRow& row, const LayoutKit&) {
    auto node = make<ScrollView>(neededSize(row, "size"));
    assign(node->direction, row.choice<Direction>("direction", {"vertical", "horizontal", "both"}));
    assign(node->bounces, row.flag("bounces"));
    // Shares in "contentSize" are of the list's parent, as in "size", not of the list itself.
    node->setContentSize(row.size("contentSize").value_or(node->size));
    return node;
}

struct Kind {
    std::string_view word;
    Owned<Node> (*make)(LayoutRow&, const LayoutKit&);
};

// A new kind needs an entry here. The order matters when a row names two kinds: the earlier entry
// is built, and the other word is then refused as an unknown member.
constexpr Kind kinds[] = {
    {"node", holder},   {"sprite", sprite}, {"ninePatch", ninePatch}, {"bar", bar},   {"label", label},
    {"digits", digits}, {"panel", panel},   {"field", field},         {"list", list},
};

const Kind& kindOf(const Json& node) {
    for (const Kind& kind : kinds)
        if (node[kind.word].exists()) return kind;
    std::string words;
    for (const Kind& kind : kinds) words.append(" ").append(kind.word);
    node.fail("names none of the kinds" + words + " part");
}

void setCommonMembers(Node& node, LayoutRow& row) {
    assign(node.pos, row.place("pos"));
    assign(node.anchor, row.point("anchor"));
    // Comes before the two below, so that they can override one axis: "scale" 2 with "scaleX" 3
    // gives 3 across and 2 upward.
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

// Where a row stands: inside how many parts, and under whose "set" members, the outermost first.
struct Scope {
    std::vector<Json> sets;
    int depth = 0;
};

// All that is said of one node: by the parts around it, by its own row, by its styles and by the layout it takes in.
class Description {
public:
    // The outermost change is added first and so wins. Each change gets a scope with just the sets
    // further out: of the sets A and B, children that B adds can still be changed by A, but not by
    // B itself.
    Description(const Json& json, const Scope& scope, const LayoutKit& kit) : kit_(kit) {
        nameWord_ = json["part"].exists() ? "part" : kindOf(json).word;
        name_ = json[nameWord_];
        Scope outer{.depth = scope.depth};
        for (const Json& set : scope.sets) {
            if (const Json changes = set[name_.toText()]; changes.exists()) addRow(changes, outer);
            outer.sets.push_back(set);
        }
        addNode(json, scope);
    }

    Owned<Node> build(Size parent) const {
        Owned<Node> node = buildOwn(parent);
        auto* scrolled = dynamic_cast<ScrollView*>(node.get());
        // The children of a list go into its content, and their shares are of the content's size.
        Node& inside = scrolled ? scrolled->content() : *node;
        // Backwards, so that a part's own children are added before those that its user gives it.
        for (auto group = children_.rbegin(); group != children_.rend(); ++group)
            for (const Json& child : group->first.items())
                inside.add(Description(child, group->second, kit_).build(inside.size));
        // A change for a misspelt name would otherwise have no effect and no message. The check
        // has to wait until the children are in, since it seeks among them.
        for (const Json& row : rows_)
            row["set"].eachMember([&](std::string_view name, const Json& changes) {
                if (!node->seek(name)) changes.fail("the part has no such node");
            });
        return node;
    }

private:
    static constexpr int deepestPart = 8;

    // Follows a chain of parts down to a row that names a real kind, collecting rows on the way.
    // `scope` is a copy, so what is pushed here holds for the part's nodes and not for the
    // siblings of this one. The row itself is added before its "set" is pushed, so children
    // written beside "part" aren't subject to that set.
    void addNode(const Json& json, Scope scope) {
        addRow(json, scope);
        if (!json["part"].exists()) {
            kind_ = &kindOf(json);
            return;
        }
        // Depth travels in the scope into the children of a part as well, so a layout that
        // contains itself, directly or further down, stops at the ninth level instead of recursing
        // without end.
        if (++scope.depth > deepestPart) json.fail("takes itself in");
        const std::string file = json.need("layout").needText();
        const Result<Json> part = kit_.read ? kit_.read(file) : Result<Json>(Failure{file});
        if (!part) json["layout"].fail(part.error());
        if (json["set"].exists()) scope.sets.push_back(json["set"]);
        takesPart_ = true;
        addNode(*part, scope);
    }

    // A row goes in ahead of its styles, so its own members win over theirs.
    void addRow(const Json& row, const Scope& scope) {
        if (!row.isObject()) row.fail("is not in braces");
        rows_.push_back(row);
        if (const Json children = row["children"]; children.exists()) {
            if (!children.isArray() || !std::ranges::all_of(children.items(), &Json::isObject))
                children.fail("is not a list of nodes" + whose());
            // The children keep the scope of the row that wrote them, since they are described
            // later, in `build`.
            children_.emplace_back(children, scope);
        }
        const Json style = row["style"];
        const std::vector<Json> names = style.isArray() || !style.exists() ? style.items() : std::vector{style};
        // Backwards, because the first row wins: with "style": ["big", "red"], "red" is stored
        // first and overrides "big".
        for (auto name = names.rbegin(); name != names.rend(); ++name) {
            if (!kit_.styles[name->toText()].isObject()) style.fail(name->dump() + " is not a style" + whose());
            rows_.push_back(kit_.styles[name->toText()]);
        }
    }

    Owned<Node> buildOwn(Size parent) const try {
        LayoutRow row(rows_, parent);
        Owned<Node> node = kind_->make(row, kit_);
        // The name written beside "part" replaces that of the part's root.
        node->name = name_.needText();
        setCommonMembers(*node, row);
        // These members were read straight from the JSON. Taking them here marks them as known, or
        // `refuseUnknown` would report them.
        for (const std::string_view key : {kind_->word, "children"sv, "style"sv}) row.take(key);
        // Without a part, "layout" and "set" mean nothing and stay unknown members.
        if (takesPart_)
            for (const std::string_view key : {"part", "layout", "set"}) row.take(key);
        row.refuseUnknown();
        return node;
    } catch (const DataError& error) {
        // Children are built outside this function, so a message gets the name of the faulty node
        // and not of all those around it.
        throw DataError(error.what() + whose());
    }

    std::string whose() const { return " (" + std::string(nameWord_) + " " + name_.dump() + ")"; }

    // Held by reference: the kit must last until the whole tree is built, as the temporary one in
    // `Layouts::build` does.
    const LayoutKit& kit_;
    const Kind* kind_ = nullptr;
    std::string_view nameWord_;
    Json name_;
    bool takesPart_ = false;
    std::vector<Json> rows_;
    std::vector<std::pair<Json, Scope>> children_;  // those of a part come last here, and first in the node
};

}  // namespace

// The root has no parent in the file, so its shares are of the design size.
Owned<Node> buildLayoutNodes(const Json& root, const LayoutKit& kit) {
    return Description(root, {}, kit).build(designSize);
}

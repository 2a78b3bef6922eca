#pragma once

#include "app/Common/Buttons/StandardButton.h"
#include "engine/widgets/GridView.h"
#include "engine/widgets/Layout.h"

// How a label counts down.
struct Countdown {
    enum Form { hours, minutes };  // "25:00:09", "62:05"

    std::string pattern = "%s";  // takes the time: "Restock in %s"
    Form form = hours;
    Callback<> onEnd;                                         // as it runs out; never for a time that was up already
    std::function<std::string(int64_t secondsLeft)> wording;  // in place of pattern and form
};

// A loaded layout, with one line for each thing that a screen does to its nodes. All but `put` may be called again for
// the same node, and then change what is there: they serve `updateUI` and reused cells as well as `initUI`. What they
// add lies in the middle of the named node, goes with it, and may capture the `this` of the layout's owner.
class Ui : public Layout {
public:
    static Ui load(Node& parent, std::string_view name) { return Layout::load(parent, name); }

    Ui() = default;
    Ui(Layout layout) : Layout(std::move(layout)) {}

    Ui part(std::string_view path) const { return Layout::part(path); }

    // A text or a number, on a label, digits or field. It ends the node's countdown.
    void text(std::string_view path, const Json& value) const;
    void text(std::string_view path, const Json& value, Color) const;  // of a label
    void picture(std::string_view path, std::string_view file) const;  // of a sprite, bar or nine-patch
    void show(std::string_view path, bool shown = true) const { get(path).visible = shown; }
    void bar(std::string_view path, int64_t share, int64_t whole) const;  // empty when `whole` is 0
    // Of "star1" to "starN", the first `lit` show the picture `on`, the others `off`; without `off` those are hidden.
    void marks(std::string_view prefix, int64_t lit, std::string_view on = {}, std::string_view off = {}) const;
    // A resource's small icon and a number: `amount("price", "coin", 40)`.
    void amount(std::string_view path, std::string_view resource, const Json& value, Color = {}, float size = 24) const;
    // The label shows the time until that moment of the server's clock.
    void countdown(std::string_view path, int64_t until, Countdown = {}) const;

    // `button("btnBuy", {anniu(2), getLanText("T_sure")}, [this] { buy(); })`
    StandardButton& button(std::string_view path, const ButtonLook&, Callback<> onClick) const;
    // Makes a node that has a size a control. Buttons on it come first.
    TapArea& onTap(std::string_view path, Callback<> onClick, Click = Click::sure) const;

    // The node's child of that kind; made of `args` when it has none yet.
    template <class T, class... A>
    T& keep(std::string_view path, A&&... args) const {
        if (T* found = childOf<T>(path)) return *found;
        return centred(get(path).add<T>(std::forward<A>(args)...));
    }
    // The one that `keep` or `put` has made there; a miss throws.
    template <class T>
    T& made(std::string_view path) const {
        if (T* found = childOf<T>(path)) return *found;
        failToFind(path);
    }
    // A new one in place of all that the node holds: a tab's page.
    template <class T, class... A>
    T& put(std::string_view path, A&&... args) const {
        Node& holder = get(path);
        holder.removeChildren();
        return centred(holder.add<T>(std::forward<A>(args)...));
    }

    // Fills a node that has a size with a grid of `items`, a member of the screen that the grid reads again at each
    // `refresh()`. `fill` takes a cell, an item and, if it likes, the item's index. The cells are of a class...
    //     list_ = &ui_.grid<ShopCellNode>("list", {386, 260}, ids_, [](ShopCellNode& cell, int id) { ... });
    template <class Cell, class Items, class Fill>
    GridView& grid(std::string_view path, GridShape shape, Items& items, Fill fill) const {
        return addGrid(
            path, shape, [&items] { return std::size(items); }, [] { return make<Cell>(); },
            [&items, fill](Node& cell, int index) { fillWith(fill, static_cast<Cell&>(cell), items[index], index); });
    }
    // ...or only a layout.
    //     ui_.grid("list", {600, 90}, "CSB/Rank/Cell.csb", rows_, [](const Ui& cell, const Row& row, int i) { ... });
    template <class Items, class Fill>
    GridView& grid(std::string_view path, GridShape shape, std::string_view layout, Items& items, Fill fill) const {
        return addGrid(
            path, shape, [&items] { return std::size(items); }, cellsOf(layout),
            [&items, fill](Node& cell, int index) { fillWith(fill, uiOf(cell), items[index], index); });
    }

private:
    template <class T>
    T* childOf(std::string_view path) const {
        for (const auto& child : get(path).drawOrder())
            if (T* found = dynamic_cast<T*>(child.get())) return found;
        return nullptr;
    }
    template <class T>
    static T& centred(T& node) {
        centre(node);
        return node;
    }
    template <class Fill, class Cell, class Item>
    static void fillWith(const Fill& fill, Cell& cell, Item&& item, int index) {
        if constexpr (std::invocable<const Fill&, Cell&, Item&, int>)
            fill(cell, item, index);
        else
            fill(cell, item);
    }
    static void centre(Node&);
    static std::function<Owned<Node>()> cellsOf(std::string_view layout);
    static const Ui& uiOf(Node& cell);
    GridView& addGrid(std::string_view path, GridShape, std::function<size_t()> count,
                      std::function<Owned<Node>()> makeCell, Callback<Node&, int> fill) const;
};

// A piece of a screen that is built of a layout: a cell, a tab's page. Its origin is the middle of a layout that has a
// size. One that sends requests is a `RequestTarget` as well.
class UiNode : public Node {
public:
    explicit UiNode(std::string_view layout) : layout_(layout) {}

    const Ui& ui() const { return ui_; }

protected:
    virtual void initUI() {}

    Ui ui_;

private:
    void init() final;

    std::string layout_;
};

/*
 * Turns short calls on a layout path into changes of its nodes: text, pictures, bars, buttons, tap
 * areas, countdowns and grids. Each call looks its node up anew. Helpers such as buttons are child
 * nodes, found again by their type, while a countdown is a child found by its name. A plain `text`
 * on a label therefore ends a running countdown before it writes. `UiNode` loads its layout when
 * it is initialised and then hands over to `initUI`, so `ui_` is of use from there on.
 */
#include "app/Common/Screens/Ui.h"

#include <algorithm>

#include "app/Common/Labels/ColorLabel.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/ResIcons.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Format.h"
#include "engine/base/Services.h"
#include "engine/draw/NinePatch.h"
#include "engine/draw/ProgressBar.h"
#include "engine/text/DigitLabel.h"
#include "engine/widgets/TextField.h"

namespace {

constexpr char tickerName[] = "(countdown)";

// Hangs on its label, whose own actions may be stopped at any time.
class Ticker final : public Node {
public:
    Ticker(Label& label, int64_t until, Countdown how) : label_(label), until_(until), how_(std::move(how)) {}

private:
    // Writes the label at once instead of waiting for the first step. A time that is already up
    // sets `shown_` to 0 here, so `animate` sees no change and `onEnd` stays silent.
    void init() override {
        name = tickerName;
        showLeft(secondsLeft());
        setAnimating(true);
    }

    // Not on entering, when no screen may be opened: a time that ran out meanwhile ends in the first step.
    void animate(double) override {
        // Steps within the same second leave the label alone. `onEnd` comes last because it may
        // set the label's text, which removes this ticker.
        const int64_t left = secondsLeft();
        if (left == shown_) return;
        showLeft(left);
        if (left == 0) how_.onEnd();
    }

    int64_t secondsLeft() const { return std::max<int64_t>(0, until_ - the<ServerClock>().getTimeStamp()); }

    // Writes to the label directly: `Ui::text` would remove this very ticker.
    void showLeft(int64_t left) {
        shown_ = left;
        if (how_.wording) return label_.setText(how_.wording(left));
        const bool inHours = how_.form == Countdown::hours;
        label_.setText(
            formatText(how_.pattern, inHours ? ComFunc::getHourMinSec(left).text() : ComFunc::getMinSec(left).text()));
    }

    Label& label_;
    int64_t until_;
    Countdown how_;
    int64_t shown_ = 0;
};

void endCountdown(Node& label) {
    if (Node* ticker = label.childByName(tickerName)) ticker->remove();
}

Point middleOf(const Rect& box) {
    return box.origin + box.size.center();
}

}  // namespace

void Ui::text(std::string_view path, const Json& value) const {
    Node& node = get(path);
    if (auto* digits = dynamic_cast<DigitLabel*>(&node)) return digits->setText(value.toText());
    if (auto* field = dynamic_cast<TextField*>(&node)) return field->setText(value.toText());
    // Otherwise the ticker would write over the new text at its next second.
    endCountdown(node);
    get<Label>(path).setText(value.toText());
}

void Ui::text(std::string_view path, const Json& value, Color color) const {
    get<Label>(path).setColor(color);
    text(path, value);
}

void Ui::picture(std::string_view path, std::string_view file) const {
    if (auto* patch = find<NinePatch>(path)) return patch->setPicture(file);
    if (Sprite& sprite = get<Sprite>(path); sprite.file() != file) sprite.setPicture(file);
}

void Ui::bar(std::string_view path, int64_t share, int64_t whole) const {
    // 30 of 40 gives 75. A share above the whole is not cut here: 50 of 40 gives 125.
    get<Progress>(path).setPercent(whole > 0 ? 100 * double(share) / double(whole) : 0);
}

void Ui::marks(std::string_view prefix, int64_t lit, std::string_view on, std::string_view off) const {
    const auto nameOf = [prefix](int number) { return std::string(prefix) + std::to_string(number); };
    // The first missing number ends the row, so a node after a gap is not reached. Number 1 is
    // taken unchecked, so a prefix that matches nothing does not pass silently. With `lit` 2,
    // three nodes and no `off`, numbers 1 and 2 show and 3 is hidden.
    for (int number = 1; number == 1 || find(nameOf(number)); ++number) {
        const std::string_view file = number <= lit ? on : off;
        show(nameOf(number), number <= lit || !off.empty());
        if (!file.empty()) picture(nameOf(number), file);
    }
}

void Ui::amount(std::string_view path, std::string_view resource, const Json& value, Color color, float size) const {
    auto& line = keep<ColorLabel>(path);
    // A second call finds the line of the first, so its icon and number must go before new ones
    // are added.
    line.cleanUp();
    line.addSprite(ComFunc::getResSmallIcon(resource), -4);
    line.addString(value.toText(), color, size);
    line.setCenter();
}

void Ui::countdown(std::string_view path, int64_t until, Countdown how) const {
    Label& label = get<Label>(path);
    // Two tickers on one label would overwrite each other's time.
    endCountdown(label);
    label.add<Ticker>(label, until, std::move(how));
}

StandardButton& Ui::button(std::string_view path, const ButtonLook& look, Callback<> onClick) const {
    auto& button = keep<StandardButton>(path, look);
    // `keep` uses `look` only when it makes the button; one that exists already gets the new look
    // here.
    button.setLook(look);
    button.onClick = std::move(onClick);
    return button;
}

TapArea& Ui::onTap(std::string_view path, Callback<> onClick, Click sound) const {
    auto& area = keep<TapArea>(path);
    // Size and place are set at every call, so the area follows a node that has changed its size
    // since.
    area.cover(area.parent()->size);
    area.pos = area.parent()->size.center();
    area.sound = sound;
    area.onClick = std::move(onClick);
    return area;
}

void Ui::centre(Node& node) {
    // Moves by the distance between the two middles, so it does not matter where in its box the
    // node has its origin.
    if (node.parent()) node.pos += node.parent()->size.center() - middleOf(node.box());
}

std::function<Owned<Node>()> Ui::cellsOf(std::string_view layout) {
    // The cells are made later, when the view passed in may be gone, so the function owns a copy
    // of the name.
    return [file = std::string(layout)] { return make<UiNode>(file); };
}

const Ui& Ui::uiOf(Node& cell) {
    // The cast is unchecked: it holds because the grids that use it get their cells from
    // `cellsOf`, which makes `UiNode`s.
    return static_cast<UiNode&>(cell).ui();
}

GridView& Ui::addGrid(std::string_view path, GridShape shape, std::function<size_t()> count,
                      std::function<Owned<Node>()> makeCell, Callback<Node&, int> fill) const {
    // A repeated call replaces the old grid, as its callbacks may refer to other items. The old
    // scroll offset is carried over, so the player's place in the list is kept.
    Node& holder = get(path);
    Point offset;
    for (Node* child : holder.children())
        if (auto* before = dynamic_cast<GridView*>(child)) {
            offset = before->offset();
            before->remove();
        }
    auto& grid = holder.add<GridView>(holder.size, shape);
    // The callbacks must be in place before `reload`, which needs them to fill the grid; the
    // offset is applied to the filled grid.
    grid.itemCount = std::move(count);
    grid.makeCell = std::move(makeCell);
    grid.onFillCell = std::move(fill);
    grid.reload();
    grid.scrollTo(offset);
    return grid;
}

void UiNode::init() {
    passesOpacity = true;
    ui_ = Ui::load(*this, layout_);
    // A box from (0, 0) to (100, 40) has its middle at (50, 20), so the root moves by (-50, -20).
    // This comes before `initUI`, which thus finds the layout in its final place.
    if (Node& root = ui_.root(); root.size != Size{}) root.pos -= middleOf(root.box());
    initUI();
}

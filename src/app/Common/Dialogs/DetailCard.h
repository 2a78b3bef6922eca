#pragma once

#include "app/Common/Toolkit.h"

// A card of a `CardPopup`: a header, and under it rows by which it grows. Its origin is its upper left corner.
//     card.setHeader(gem.name_, gem.quality_, gem.min_user_lv_);
//     card.addText("ATK:+12");
//     card.addLine();
//     card.addButtons({{"btnWear", {anniu(1), getLanText("gwdWear")}, [this] { wear(); }}});
class DetailCard : public Node {
public:
    static constexpr float width = 420, margin = 26, innerWidth = width - 2 * margin;

    struct Button {
        std::string name;  // of its holder
        ButtonLook look;   // the row sets the scale
        Callback<> onClick;
        bool shines = false;
    };

    // Another header is a layout of the card's width that takes this one in as its root.
    explicit DetailCard(std::string_view header = "CSB/MainCity/MainHero/DetailCard.csb") : header_(header) {}

    const Ui& ui() const { return ui_; }  // the header
    void setHeader(std::string_view title, int quality, int64_t neededLevel);
    void setWhoEq(bool shown) { ui_.show("eqWhoName", shown); }  // the worn label, hidden at first

    Node& addRow(float height);  // its origin lies on the left margin, halfway up
    void addLine();
    void addGroup(const std::function<void()>& addRows);                // which stand on a ground of their own
    Label& addText(std::string_view, Color = {}, float fontSize = 22);  // it wraps
    ColorLabel& addPieces() { return addRow(lineHeight).add<ColorLabel>(); }
    std::vector<StandardButton*> addButtons(std::vector<Button>);  // one to three, side by side
    void addSizeHeight(float);

    Size getMySize() const { return ground_->size; }
    bool hits(Point world) const override { return ground_->hits(world); }

protected:
    static constexpr float lineHeight = 30;

    virtual void initUI() {}

    Ui ui_;

private:
    void init() final;

    std::string header_;
    Node* ground_ = nullptr;
    float filled_ = 0;  // from the top
};

// A light that pulses over a button: the thing to do next.
void addShine(StandardButton&);

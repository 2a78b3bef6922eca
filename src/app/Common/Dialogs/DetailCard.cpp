/*
 * Builds a card from the top down. `filled_` is the height used so far: a row is placed below it
 * and then adds its own height, and the ground picture is resized to match. So rows stand in the
 * order of the calls, and a row can't be put in above an earlier one.
 */
#include "app/Common/Dialogs/DetailCard.h"

void DetailCard::init() {
    ground_ = &add<NinePatch>("IMGUI/MainCityRes/MainHeroRes/card.png");
    ground_->name = "cardGround";
    ground_->anchor = {0, 1};
    ui_ = Ui::load(*this, header_);
    addSizeHeight(ui_.root().size.height);
    initUI();
}

void DetailCard::setHeader(std::string_view title, int quality, int64_t neededLevel) {
    ui_.text("eqName", title, StageColor[quality]);
    ui_.text("eqNeedLv", getLanText("gNeedLv") + std::to_string(neededLevel));
}

void DetailCard::addSizeHeight(float height) {
    constexpr float foot = 16;
    // The foot stays out of `filled_`, or it would be added again with each row.
    filled_ += height;
    ground_->size = {width, filled_ + foot};
}

Node& DetailCard::addRow(float height) {
    Node& row = add<Node>();
    // With 100 filled, a row of 30 has its middle at y -115 and leaves 130 filled.
    row.pos = {margin, -filled_ - height / 2};
    addSizeHeight(height);
    return row;
}

void DetailCard::addLine() {
    auto& line = addRow(12).add<Sprite>("IMGUI/Common/line.png");
    line.size = {width - margin, 3};
    line.pos.x = innerWidth / 2;
}

void DetailCard::addGroup(const std::function<void()>& addRows) {
    constexpr float gap = 8, padding = 6;
    addSizeHeight(gap);
    const float top = filled_;
    // Added before the rows so as to lie beneath them, but sized after them, when their height is
    // known. With 100 filled and rows of 60 it reaches from 108 to 180: 72 high, with its middle
    // at -144.
    auto& ground = add<NinePatch>("IMGUI/Common/nineKuang7.png");
    addSizeHeight(padding);
    addRows();
    addSizeHeight(padding);
    ground.size = {width - margin, filled_ - top};
    ground.pos = {width / 2, -(filled_ + top) / 2};
}

Label& DetailCard::addText(std::string_view text, Color color, float fontSize) {
    auto label = make<Label>(text, fontSize, color);
    label->setBox({innerWidth, 0});
    label->setAlign(Align::left);
    label->anchor = {0, 0.5};
    return addRow(std::max(lineHeight, label->size.height + 2)).add(std::move(label));
}

std::vector<StandardButton*> DetailCard::addButtons(std::vector<Button> wanted) {
    const bool crowded = wanted.size() > 2;
    const float pitch = crowded ? 130 : 184;
    Node& row = addRow(72);
    std::vector<StandardButton*> buttons;
    for (Button& one : wanted) {
        Node& holder = row.add<Node>();
        holder.name = one.name;
        // Centred on 184: two buttons stand at 92 and 276, three at 54, 184 and 314.
        holder.pos.x = innerWidth / 2 + pitch * (float(buttons.size()) - float(wanted.size() - 1) / 2);
        one.look.scale = crowded ? 0.64f : 0.8f;
        if (crowded) one.look.size = 34;
        buttons.push_back(&Ui(Layout(row)).button(one.name, one.look, std::move(one.onClick)));
        if (one.shines) addShine(*buttons.back());
    }
    return buttons;
}

void addShine(StandardButton& button) {
    auto& shine = button.btnSp().add<Sprite>("IMGUI/MainCityRes/MainHeroRes/buttonShine.png");
    shine.name = "shine";
    shine.pos = button.btnSp().size.center();
    shine.run(forever(seq(fadeIn(0.6), fadeOut(0.3))));
}

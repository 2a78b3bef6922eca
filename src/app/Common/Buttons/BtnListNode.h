#pragma once

#include "app/Common/Buttons/QVButton.h"

// A group of tabs of which one at most is selected. None is at first: open the first page with `setState`.
//     auto& tabs = holder.add<BtnListNode>(BtnListNode::Items{
//         {.itag = 1, .text = "Items", .fucb = showPage},
//         {.itag = 2, .pt = {180, 0}, .text = "Shards", .fucb = showPage}});
//     tabs.setState(1);
class BtnListNode : public Node {
public:
    struct Item {
        std::string spOn = "IMGUI/Common/nineKuang1.png";
        std::string spOff = "IMGUI/Common/nineKuang3.png";
        int itag = -1;
        Point pt;
        std::string text = " ";
        float fontsiz = 22;
        Color lineColor = Color::white.withAlpha(0);
        Color color;
        bool autoSelect = true;  // false: a click only calls `fucb`, which calls `setState` if it agrees
        bool visible = true;
        Callback<int> fucb;  // given `itag`
        Point ap{0.5, 0.5};  // the anchor of the tab's sprite
    };
    using Items = std::vector<Item>;

    explicit BtnListNode(Items items, float pressedScale = 1) : items_(std::move(items)), pressedScale_(pressedScale) {}

    // Selects that tab, which can't be pressed again, and then calls its `fucb` if it is an `autoSelect` one.
    void setState(int itag);
    // In item order, named "tab" and their tag. Hang badges on a button, not on its sprite, which changes with the
    // state.
    const std::vector<QVButton*>& myBtnList() const { return buttons_; }

private:
    void init() override;
    void clicked(const Item&);

    const Items items_;
    float pressedScale_;
    std::vector<QVButton*> buttons_;
};

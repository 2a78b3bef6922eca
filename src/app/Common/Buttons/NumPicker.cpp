/*
 * Shows a number between step buttons that only propose a new value: `stepTo` in the subclass
 * decides, and `showNum` stores and displays what it is given.
 */
#include "app/Common/Buttons/NumPicker.h"

#include "app/Common/Buttons/UIButtonEx.h"
#include "engine/draw/Sprite.h"

void NumPicker::init() {
    const auto& well = add<Sprite>("IMGUI/Common/bgDecompose.png");
    label_ = &add<Label>("0", TextStyle{.font = FONTFAMILYNAME, .size = 35});
    label_->name = "num";
    label_->setAlign(Align::center);
    label_->setShrinksToFit(true);
    label_->setBox({well.size.width * 0.9, 0});

    struct Key {
        std::string name;
        float x;
        int step;
    };
    for (const Key& key : {Key{"minusTen", -199, -10}, {"minus", -100, -1}, {"plus", 100, 1}, {"plusTen", 199, 10}}) {
        auto& button = add<UIButtonEx>("IMGUI/Common/" + key.name + ".png");
        button.name = key.name;
        button.pos.x = key.x;
        // Reads `num_` at the click, not now. From 7, "minusTen" proposes -3, so `stepTo` must
        // expect negative values.
        button.onClick = [this, step = key.step] { stepTo(num_ + step); };
    }
}

void NumPicker::showNum(int64_t num) {
    num_ = num;
    label_->setText(std::to_string(num));
}

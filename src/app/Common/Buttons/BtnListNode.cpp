/*
 * Builds one button for each item, so that an index fits both `items_` and `buttons_`. A click
 * selects the tab through `setState` or goes straight to the item's `fucb`.
 */
#include "app/Common/Buttons/BtnListNode.h"

#include "app/Common/Sound/MusicDirector.h"

void BtnListNode::init() {
    for (const Item& item : items_) {
        auto& button = add<QVButton>(item.spOff, item.spOff);
        button.setText({.text = item.text, .size = item.fontsiz, .labOutLine = item.lineColor, .color = item.color});
        button.setSelectSacle(pressedScale_);
        button.btnSp().anchor = item.ap;
        button.name = "tab" + std::to_string(item.itag);
        button.tag = item.itag;
        button.pos = item.pt;
        button.visible = item.visible;
        button.onClick = [this, &item] { clicked(item); };
        buttons_.push_back(&button);
    }
}

void BtnListNode::clicked(const Item& item) {
    MusicDirector::playUISure();
    // `setState` skips the `fucb` of items without `autoSelect`, so their `fucb` can call it
    // without looping.
    if (item.autoSelect) return setState(item.itag);
    item.fucb(item.itag);
}

void BtnListNode::setState(int itag) {
    for (size_t i = 0; i < items_.size(); ++i) {
        const Item& item = items_[i];
        buttons_[i]->setBtnDisable(item.itag == itag);
        buttons_[i]->setNormalImage(item.itag == itag ? item.spOn : item.spOff);
        // The line above may have made a new sprite, which doesn't have the item's anchor yet.
        buttons_[i]->btnSp().anchor = item.ap;
    }
    // Last, so that a page may send the player on to another tab.
    for (const Item& item : items_)
        if (item.itag == itag && item.autoSelect) item.fucb(itag);
}

/*
 * Decides what a bone shows: a picture in its one sprite, or a node added to it. Each change ends
 * in `showDisplay`, which goes by `display()`: a forced slot beats a keyed one, and that beats the
 * selected one. In the same slot, a picture set for this figure replaces the file's, and a node
 * hides both.
 */
#include "engine/figure/Bone.h"

#include "engine/base/Services.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"

Bone::Bone(std::shared_ptr<const FigureData::Bone> data) : data_(std::move(data)), selected_(data_->display) {
    z = data_->z;
    passesOpacity = passesTint = true;
}

void Bone::setDisplay(int slot, std::string_view pictureFile) {
    const FigureData::Display* model = displayIn(slot) ? displayIn(slot) : displayIn(0);
    FigureData::Display swapped{.file = std::string(pictureFile), .picture = the<Pictures>().get(pictureFile)};
    if (model) swapped.anchor = model->anchor;
    if (model) swapped.additive = model->additive;
    pictures_[slot] = std::move(swapped);
    // A node left in the slot would hide the new picture.
    dropNodeIn(slot);
    showDisplay();
}

void Bone::setDisplay(int slot, Owned<Node> node) {
    dropNodeIn(slot);
    nodes_[slot] = add(std::move(node));
    showDisplay();
}

void Bone::select(int slot) {
    selected_ = slot;
    showDisplay();
}

void Bone::force(std::optional<int> slot) {
    forced_ = slot;
    showDisplay();
}

// Who kept the bone and measures it later finds it where it is then.
void Bone::catchUp() {
    if (parent()) parent()->catchUp();
}

void Bone::setKeyed(std::optional<int> slot) {
    // The figure calls this with every new pose, so an unchanged slot must cost nothing.
    if (std::exchange(keyed_, slot) != slot) showDisplay();
}

const FigureData::Display* Bone::displayIn(int slot) const {
    if (const auto swapped = pictures_.find(slot); swapped != pictures_.end()) return &swapped->second;
    return slot >= 0 && slot < std::ssize(data_->displays) ? &data_->displays[slot] : nullptr;
}

void Bone::dropNodeIn(int slot) {
    if (const auto old = nodes_.extract(slot); old && old.mapped()) old.mapped()->remove();
}

void Bone::showDisplay() {
    for (const auto& [slot, node] : nodes_)
        if (node) node->visible = slot == display();
    // An entry counts even when its node is gone: the slot then shows nothing.
    const FigureData::Display* shown = nodes_.contains(display()) ? nullptr : displayIn(display());
    if (shown && !sprite_) sprite_ = add<Sprite>();
    if (!sprite_) return;
    sprite_->visible = shown != nullptr;
    if (!shown) return;
    sprite_->setPicture(shown->picture);
    sprite_->z = -1;  // under whatever is added to the bone
    // After `setPicture`, which sets the size itself.
    sprite_->size = shown->size.value_or(shown->picture.size());
    sprite_->anchor = shown->anchor;
    sprite_->tint = shown->tint;
    // The renderer takes a node's alpha from its opacity and ignores the tint's.
    sprite_->opacity = shown->tint.a;
    sprite_->blend = shown->additive ? Blend::additive : Blend::normal;
}

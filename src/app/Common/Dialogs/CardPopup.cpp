/*
 * Lays cards out in a centred row, shrunk to fit the screen's height, and closes on a tap once
 * `listens_` is set.
 */
#include "app/Common/Dialogs/CardPopup.h"

void CardPopup::init() {
    CLayerBase::init();
    arrange();
    listens_ = rule_.deafFor <= 0;
    if (!listens_) after(rule_.deafFor, [this] { listens_ = true; });
}

void CardPopup::initFrame() {
    holder_ = &contentNode().add<Node>();
    holder_->pos = designSize.center();
}

void CardPopup::arrange() {
    constexpr float gap = 12, edge = 8;
    // Not 0, as `room / height` would divide by it without cards.
    float height = 1;
    for (const DetailCard* card : cards_) height = std::max(height, card->getMySize().height);
    // Two cards start at -(width + 6) and at 6.
    float x = -(float(cards_.size()) * (DetailCard::width + gap) - gap) / 2;
    for (DetailCard* card : cards_) card->pos = {std::exchange(x, x + DetailCard::width + gap), height / 2};

    const float room = std::min(the<Director>().visibleSize().height, designSize.height) - 2 * edge;
    holder_->setScale(std::min(room / height, 1.f));
}

bool CardPopup::touchBegan(const Touch&) {
    // Settled as the finger lands: one that came too early doesn't close the popup, however late
    // it lifts.
    fingerCounts_ = listens_;
    return true;
}

void CardPopup::touchEnded(const Touch& finger) {
    const bool onCard = std::ranges::any_of(cards_, [&](const DetailCard* card) { return card->hits(finger.point); });
    if (fingerCounts_ && !closing() && (rule_.onCardToo || !onCard)) dismiss();
}

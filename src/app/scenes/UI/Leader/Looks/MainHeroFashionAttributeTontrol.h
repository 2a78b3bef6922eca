#pragma once

#include "app/Common/Dialogs/CardPopup.h"

struct ItemModule;

// A fashion's name, bonuses and description.
class MainHeroFashionAttributeDetailNode final : public DetailCard {
public:
    explicit MainHeroFashionAttributeDetailNode(std::string itemId) : itemId_(std::move(itemId)) {}

private:
    void initUI() override;

    std::string itemId_;
};

// A worn fashion that can be taken off, or a spare one that can be put on, beside the worn one of its kind. Its
// requests are sent as the tab's, which so hears of the change.
class MainHeroFashionAttributeTontrol final : public CardPopup {
public:
    enum class Mode { wear = 1, takeOff };

    MainHeroFashionAttributeTontrol(RequestTarget& tab, std::string itemId, Mode mode)
        : CardPopup({.deafFor = 0.5}), tab_(tab), itemId_(std::move(itemId)), mode_(mode) {}

private:
    void initUI() override;
    void askToWear();

    RequestTarget& tab_;
    std::string itemId_;
    Mode mode_;
};

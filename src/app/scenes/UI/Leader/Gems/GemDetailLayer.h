#pragma once

#include "app/Common/Dialogs/CardPopup.h"
#include "app/Data/Leader/GemBearer.h"

std::string describeHeroBonus(const GemHeroAdd&);  // "Red crystal hero: ATK +1.2%"

// A gem's card: its name, the level that it needs and its bonuses.
class GemDetailNode final : public DetailCard {
public:
    explicit GemDetailNode(std::string gemId) : gemId_(std::move(gemId)) {}

private:
    void initUI() override;

    std::string gemId_;
};

// The card of a set gem, to take it out or swap it for a better one; or, with hole 0, that of an owned gem, to set or
// compose it, beside the card of the gem that it would replace. Any touch beside a button closes it, as does a reply.
class GemDetailLayer final : public CardPopup {
public:
    GemDetailLayer(std::string gemId, int hole, GemBearer bearer)
        : CardPopup({.onCardToo = true}, Cover::clear), gemId_(std::move(gemId)), hole_(hole), bearer_(bearer) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override { deleteMe(); }

    void addSetCard(int hole);
    void addOwnedCard(const ItemModule&);
    void embed();
    void sendOnce(Request, const Json& data);

    std::string gemId_;
    int hole_;
    GemBearer bearer_;
    bool waiting_ = false;
};

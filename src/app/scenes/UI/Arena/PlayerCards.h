#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "rules/battles/ArenaTraits.h"

// Another player as an arena knows him, from the result of `MainUserDeckMessage`: rank, wins and losses, name, guild,
// power and defence. With `onFight` its button calls that, and closes the card.
class PlayerCard : public CLayerBase {
public:
    static void show(Mortal& opener, Arena, const Json& player);  // only to be looked at

protected:
    struct Form {
        Arena arena;
        std::string_view layout, standing;  // the text that takes rank, wins and losses
    };

    PlayerCard(Form form, Json player, Callback<> onFight)
        : CLayerBase{{.bDark = true}}, player_(std::move(player)), form_(form), onFight_(std::move(onFight)) {}

    void initUI() override;
    virtual std::string standing() const;
    Json defence() const { return player_[ArenaTraits::of(form_.arena).cardDeck]; }

    Json player_;

private:
    Form form_;
    Callback<> onFight_;
};

class KillGeneralInfo final : public PlayerCard {
public:
    enum class Form {
        pvp,
        genernal,  // who holds the next barrier of the generals' pass, and what is left of his team
    };

    explicit KillGeneralInfo(Json player, Callback<> onFight = {}, Form = Form::pvp);

private:
    std::string standing() const override;
    void updateUI() override;
    void showHealth();
    void offerStep();

    Form of_;
};

class WarlordsInfo final : public PlayerCard {
public:
    explicit WarlordsInfo(Json player);

private:
    void updateUI() override;
};

class FuzionDeckInfoLayer final : public PlayerCard {
public:
    explicit FuzionDeckInfoLayer(Json player, Callback<> onFight = {});

private:
    void updateUI() override;
};

#pragma once

#include <optional>

#include "app/Common/Dialogs/CardPopup.h"
#include "app/Data/Leader/LGWeaponModule.h"

// The card of one of the player's god weapons, beside that of the one in hand, with all that can be done with them.
// Reports the change of its own request, or of the dialog that it led to.
class GodWeaponDetailTontrol final : public CardPopup {
public:
    enum class Mode { actions, readOnly };

    explicit GodWeaponDetailTontrol(std::string uniqueId, Mode mode = Mode::actions)
        : CardPopup({}), ulgwid_(std::move(uniqueId)), mode_(mode) {}

private:
    void initUI() override;
    void addWornCard(const LGWeaponModule&);
    void addBagCard(const LGWeaponModule&);
    DetailCard::Button strengthenButton(const std::string& uniqueId);
    void wear();
    void unload();
    void use(std::string_view uniqueId);
    void myNewBie();
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }

    std::string ulgwid_;
    Mode mode_;
    Weak<Node> btnWear_, btnWornUp_;
};

// The same to look at only, for weapons of any player: one card, or `other` on the left of it as the one in hand.
class GodWeaponDetailTontrolEx final : public CardPopup {
public:
    struct Shown {
        LGWeaponModule weapon;
        std::string form;  // of its owner
    };
    enum class Marker { hidden, shown };  // "In hand" on the right one of two cards

    explicit GodWeaponDetailTontrolEx(Shown shown, std::optional<Shown> other = {}, Marker marker = Marker::hidden)
        : CardPopup({}), shown_(std::move(shown)), other_(std::move(other)), marker_(marker) {}

private:
    void initUI() override;

    Shown shown_;
    std::optional<Shown> other_;
    Marker marker_;
};

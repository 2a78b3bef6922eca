#pragma once

#include "app/Common/Dialogs/CardPopup.h"

struct LWeaponModule;

// A piece of the leader's equipment in full, beside the one that is worn in its place, with all that can be done to
// them. The dialog of an action takes its place; the opener hears whether anything has changed.
class MainHeroEqAttributeTontrol final : public CardPopup {
public:
    explicit MainHeroEqAttributeTontrol(std::string uniqueId) : CardPopup({.deafFor = 0.5}), id_(std::move(uniqueId)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }

    DetailCard& addWornCard(const LWeaponModule&);
    void addEqAndSellBtn(DetailCard&, const LWeaponModule&);
    void addEqChangeAndWashBtn(DetailCard&, const LWeaponModule& worn, const LWeaponModule& loose);
    DetailCard::Button washButton(const LWeaponModule& worn, const LWeaponModule& loose);

    // Not while the piece is being put on: its reply is this popup's to hear.
    template <class Dialog, class... A>
    void goOnTo(A&&... args) {
        if (!isSending(Req::LeaderUseLWeapon)) goOn<Dialog>(std::forward<A>(args)...);
    }

    std::string id_;
};

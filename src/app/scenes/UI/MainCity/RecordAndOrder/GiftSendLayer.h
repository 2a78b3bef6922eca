#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "rules/social/Gifts.h"

// Three things that can be sent to another player, and what he has lately got. `openGiftSender` and `openEggSender`
// open it with any server record of him, and check its lock.
class GiftSendLayer : public CLayerBase {
protected:
    GiftSendLayer(Json target, int firstId)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
          target_(std::move(target)),
          firstId_(firstId) {}

private:
    static constexpr int offers = 3;

    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;

    bool throwsEggs() const { return firstId_ >= SocialGift::firstEgg; }
    void ask();
    void showPurse();
    void showOffer(const SocialGift&);
    void fillHistory(const Ui& row, const Json& record);
    void give(const SocialGift&, SocialGift::Price);

    Json target_;
    std::vector<Json> received_;
    int firstId_;
    bool canSend_ = false;
    GridView* list_ = nullptr;
};

class GiftSendGiftLayer final : public GiftSendLayer {
public:
    explicit GiftSendGiftLayer(Json target) : GiftSendLayer(std::move(target), 1) {}
};

class GiftSendEggLayer final : public GiftSendLayer {
public:
    explicit GiftSendEggLayer(Json target) : GiftSendLayer(std::move(target), SocialGift::firstEgg) {}
};

// What gifts and eggs look like wherever they are shown.
namespace GiftLook {

SocialGift of(int id);
Color colorOf(const SocialGift&);  // of its name

}  // namespace GiftLook

#pragma once

#include "app/Common/Lists/TabList.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Social/RecordGiftData.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

// The gifts, flowers and eggs that the player has got, and what he has sent; each can be answered in kind. It also
// leads to the rankings and the friends, for which it closes.
class RecordLayer final : public CLayerBase {
public:
    explicit RecordLayer(WeakCallback<FromCity::GiftsExit> onExit)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, onExit_(std::move(onExit)) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;
    void showList(int index);
    void fill(const Ui& row, const GiftRecord&);
    void answer(const GiftRecord&);
    void leaveTo(FromCity::GiftsExit);

    WeakCallback<FromCity::GiftsExit> onExit_;
    std::vector<GiftRecord> records_;
    TabList* tabs_ = nullptr;
    GridView* list_ = nullptr;
    int listed_ = -1;  // the tab whose records it shows
};

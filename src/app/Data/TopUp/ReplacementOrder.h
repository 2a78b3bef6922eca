#pragma once

#include <optional>

#include "app/Network/QXChargeHttpComm.h"
#include "app/Network/RequestTarget.h"

// Sends the edition's unconfirmed purchases again, one at each tick of the background poll, until each is confirmed.
// One that isn't lets the next have its turn. The session owns it.
class ReplacementOrder final : public RequestTarget, public ChargeTarget {
public:
    ReplacementOrder();

    // Off while the top-up screen sends its own.
    void setOpenSaveProduct(bool on) { isOpenSaveProduct = on; }
    bool getOpenSaveProduct() const { return isOpenSaveProduct; }

private:
    void tick();
    void leakAppStore(const Json& record);
    void leakGooglePlay(const Json& record);
    void leakPayMyCard(const Json& record);
    bool settle(bool confirmed);  // whether a record has left the queue

    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override { settle(false); }
    void cbChargeHttpCommRequest(std::string_view, const Json& answer) override { settle(answer == "success"); }
    void cbChargeException(std::string_view) override { settle(false); }

    bool isOpenSaveProduct = true;
    bool isComeFlag = false;  // `record_` is under way
    Json record_;
    size_t turn_ = 0;  // its place in the queue
};

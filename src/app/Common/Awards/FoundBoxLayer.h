#pragma once

#include "app/Common/Screens/CLayerBase.h"

class Figure;

// A chest that was found on the way. It opens for diamonds, or is left. The layouts are built on
// "CSB/Common/FoundBox.csb".
class FoundBoxLayer : public CLayerBase {
protected:
    struct Offer {
        int64_t price;
        Request request;
        bool plainPrompt = false;  // for missing diamonds, as in the guild's scenes
    };

    explicit FoundBoxLayer(std::string_view layout) : CLayerBase{{.bDark = true}}, layout_(layout) {}

    virtual std::optional<Offer> offer() const = 0;  // none: it can't be opened (again)
    virtual const Json& content() const = 0;         // what the last opening has found, as a list
    virtual void opened() {}
    void initUI() override;

private:
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    void openBox();
    void leave();
    void takeOffer();
    void showOffer();
    void showAward();

    std::string_view layout_;
    std::optional<Offer> offer_;  // as it is drawn
    bool opensFree_ = true;       // on the way out
    Figure* chest_ = nullptr;
};

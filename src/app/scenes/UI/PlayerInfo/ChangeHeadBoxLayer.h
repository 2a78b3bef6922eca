#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Chooses the frame around the player's head, from the server's list: first those that are his, then the locked ones.
class ChangeHeadBoxLayer final : public CLayerBase {
public:
    ChangeHeadBoxLayer() : CLayerBase{{.bDark = true}} {}

private:
    struct Row {
        std::string_view header;   // its picture, or
        std::vector<Json> frames;  // up to three
    };

    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void touchedOutside() override { dismiss(); }
    void showFrames(const Json& frames);
    void showRow(const Ui& cell, const Row&);
    void choose(const Json& frame);

    std::vector<Row> rows_;
};

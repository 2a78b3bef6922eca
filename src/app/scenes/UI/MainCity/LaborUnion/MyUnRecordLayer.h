#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The guild's log, by days.
class MyUnRecordLayer final : public CLayerBase {
public:
    explicit MyUnRecordLayer(Json log) : CLayerBase{{.bDark = true}}, log_(std::move(log)) {}

private:
    struct Row {
        std::string title;  // of a group; empty for an entry
        std::string time{}, content{};
        float height = 70;
    };

    void initUI() override;

    const Json log_;
    std::vector<Row> rows_;
};

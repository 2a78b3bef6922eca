#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

// Lets the player tick one of several awards. As it closes, `onDone` hears the `myId_` that was confirmed, or nothing.
class SelectAwardLayer final : public CLayerBase {
public:
    using OnDone = Callback<const std::optional<std::string>&>;

    SelectAwardLayer(std::vector<StuffInfo> entries, OnDone onDone)
        : CLayerBase{{.bDark = true}}, entries_(std::move(entries)), onDone_(std::move(onDone)) {}

private:
    void initUI() override;
    void fill(const Ui& cell, const StuffInfo&, int index);
    void tellOpener() override;

    std::vector<StuffInfo> entries_;
    OnDone onDone_;
    GridView* list_ = nullptr;
    int m_selectIndex = -1;
    std::optional<std::string> confirmed_;
};

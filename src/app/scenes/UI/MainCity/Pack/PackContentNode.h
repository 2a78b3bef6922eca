#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Rules/StuffInfo.h"

struct ItemModule;

// An item or a hero's tokens in the bag, with what can be done with it. It closes as changed after any use.
class PackContentNode final : public CLayerBase {
public:
    explicit PackContentNode(StuffInfo stuff) : CLayerBase{{.bDark = true}}, stuff_(std::move(stuff)) {}

private:
    void initUI() override;
    void addButtons(const ItemModule*);
    void use(std::optional<int> batch = {});
    void useBatch();
    void compose();
    void spend(Request, const Json& data, Shown = {});
    void cbRequest(Request, const Json&) override;

    StuffInfo stuff_;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"

// A bubble that says what a chest holds. Any touch closes it.
class KillGeneralBoxInfo final : public CLayerBase {
public:
    enum class Form {
        generalsBox,  // with the VIP's bonus on gold, and a prize that stays a secret
        plain,
    };

    explicit KillGeneralBoxInfo(Json awardMap, Form form = Form::generalsBox)
        : awards_(std::move(awardMap)), form_(form) {}

private:
    void initUI() override;
    void touchEnded(const Touch&) override { deleteMe(); }

    Json awards_;
    Form form_;
};

#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Social/EmailData.h"

// One mail. Its award is claimed here; one that holds nothing is deleted.
class EmailContentNode final : public CLayerBase {
public:
    explicit EmailContentNode(EmailModule mail) : CLayerBase{{.bDark = true}}, mail_(std::move(mail)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void showBody();

    const EmailModule mail_;
};

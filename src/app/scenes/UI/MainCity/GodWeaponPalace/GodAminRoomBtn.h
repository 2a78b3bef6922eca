#pragma once

#include "app/Common/Buttons/TapControl.h"

class ComHeroArmature;
class Figure;

// A guard of a court, who looks at who comes. Once he is beaten a tombstone stands in his place.
class GodAminRoomBtn final : public TapControl {
public:
    explicit GodAminRoomBtn(std::string cid);

    enum class Fall { shown, longAgo };
    void setShowBei(Fall);

private:
    void init() override;
    Rect touchArea() const override { return {{-40, -40}, {80, 130}}; }
    void pressChanged() override { setScale(pressed() ? 0.9f : 1); }

    const std::string cid_;
    ComHeroArmature* hero_ = nullptr;
    Figure* stone_ = nullptr;
};

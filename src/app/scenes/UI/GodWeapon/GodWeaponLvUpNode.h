#pragma once

#include "app/Common/Screens/CLayerBase.h"

class ComUIArmature;
struct LGWeaponModule;

// Tries for a god weapon's next level, and tells whether it rose, stayed or fell. A try goes out when its forging ends,
// and no other starts until it is answered. Always reports a change.
class GodWeaponLvUpNode final : public CLayerBase {
public:
    explicit GodWeaponLvUpNode(std::string uniqueId) : CLayerBase{{.bDark = true}}, ulgwid_(std::move(uniqueId)) {}

private:
    enum class Stone { kept, spent };

    void initUI() override;
    void updateUI() override;
    void showMaterials(const LGWeaponModule&);
    void strengthen();
    void offerStone(Shown);
    void doFlashQiangHua(Stone, Shown);
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;

    std::string ulgwid_;
    int proLv_ = 0;  // before the try
    bool busy_ = false;
    ComUIArmature* forging_ = nullptr;
};

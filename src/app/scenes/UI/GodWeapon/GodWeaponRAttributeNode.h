#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Leader/LGWeaponModule.h"

// Refines one attribute of the god weapon in hand by using up others. Positions count from 1.
class GodWeaponRAttributeNode final : public CLayerBase {
public:
    explicit GodWeaponRAttributeNode(int position) : CLayerBase{{.bDark = true}}, position_(position) {}

private:
    void initUI() override;
    void updateUI() override;
    void showProgress(const LGWeaponModule::Attribute&);
    void listMaterials(const LGWeaponModule& master, const std::string& key);
    void fill(const Ui& cell, const std::string& uniqueId);
    void refine();
    void cbRequest(Request, const Json&) override;
    const LGWeaponModule::Attribute* posContent() const;  // until the next reply; null when there is none

    int position_;
    std::vector<std::string> materials_;
    std::string chosen_;
    GridView* list_ = nullptr;
};

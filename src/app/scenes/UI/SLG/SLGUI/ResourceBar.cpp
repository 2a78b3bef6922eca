/*
 * Reads the amounts from the store again every second, so whatever changes them shows up without a
 * signal of its own.
 */
#include "app/scenes/UI/SLG/SLGUI/ResourceBar.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/MapFeatures.h"

void ResourceBar::initUI() {
    ui_.onTap("touch", [this] {
        if (CLayerBase* shop = FromMap::resources(*this))
            shop->onClose = [this](Changed) {
                // Runs after every closing, with or without a purchase, and before the owner is
                // told.
                showAmounts();
                onBought();
            };
    });
    showAmounts();
    every(1, [this] { showAmounts(); });
}

void ResourceBar::showAmounts() {
    for (const std::string_view resource : MapRules::resources)
        ui_.text(std::string(resource) + "Num", ComFunc::setWan(the<SLGData>().getMySGRes(resource)));
}

/*
 * Loads the shared dialog frame and looks up its areas for the subclasses, then adds the close
 * button once the entry animation is over.
 */
#include "app/Common/Screens/BaseDlg1.h"

void BaseDlg1::initFrame() {
    uiInfoLayer = Ui::load(contentNode(), "CSB/Common/BaseDlg1.csb");
    bgCaseBg = &uiInfoLayer.get("bgCaseBg");
    titleNode = &uiInfoLayer.get("titleNode");
    leftNode = &uiInfoLayer.get("leftNode");
    rightNode = &uiInfoLayer.get("rightNode");
    conetenttNode = &uiInfoLayer.get("conetenttNode");
    closeBtnNode = &uiInfoLayer.get("closeBtnNode");
}

void BaseDlg1::cbEnterAnim() {
    // The high z keeps the button above its siblings with a lower one.
    addCloseButton(*closeBtnNode).z = 100;
}

#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The large frame of the list dialogs: heroes, bag, smithy. Subclasses fill its areas from their `initUI` on. Its close
// button appears when the scale-in has ended; a touch outside the frame doesn't close it.
class BaseDlg1 : public CLayerBase {
protected:
    BaseDlg1() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

    void cbEnterAnim() override;  // an override calls this one first

    Ui uiInfoLayer;
    Node* bgCaseBg = nullptr;
    Node* titleNode = nullptr;
    Node* leftNode = nullptr;       // the middle of the field's left edge
    Node* rightNode = nullptr;      // and of its right edge
    Node* conetenttNode = nullptr;  // the field's middle
    Node* closeBtnNode = nullptr;

private:
    void initFrame() final;
};

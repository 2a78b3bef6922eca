#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The expedition: the last stand, the monster lair and the night strike, each behind a door of its own. A later
// edition's door stays shut without a word.
class AcheronLayer final : public CLayerBase {
public:
    AcheronLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    struct Door;
    enum Place { stand = 1, lair, strike };

    Door doorOf(Place) const;
    void initUI() override;
    void updateUI() override;
    void show(Place);
    void enter(Place);
    void cbRequest(Request, const Json&) override;

    Place entered_ = stand;  // by the last `DungeonInfo`
};

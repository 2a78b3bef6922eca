/*
 * Swaps the session's crystal state for a new one.
 */
#include "app/scenes/Fight/Crystals/EnergyData.h"

#include "app/Session.h"

void EnergyData::clear() {
    renew<EnergyData>();
}

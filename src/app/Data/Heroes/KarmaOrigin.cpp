/*
 * Replaces the one shared record of the latest bond-changing action.
 */
#include "app/Data/Heroes/KarmaOrigin.h"

#include "engine/base/Services.h"

void ComFunc::setKarmaOrg(KarmaOrigin origin) {
    the<KarmaOrigin>() = std::move(origin);
}

/*
 * Finds which of the accounts and areas that a call has opened differ from the stored ones. The
 * pointers lead into the call, which must outlive them.
 */
#include "server/records/Changes.h"

Changes::Changes(Call& call) {
    const Accounts& store = call.world.accounts;
    for (auto& [uid, other] : call.others) {
        Account untouched = store.byUid().at(uid);
        // The stored copy is brought to the same moment first, or the mere passing of time would
        // count as a change.
        untouched.catchUp(call.now, call.content());
        if (!differs(other, untouched)) continue;
        other.changedByOthers = true;
        accounts.push_back(&other);
    }
    for (const auto& [id, area] : call.areas)
        if (differs(area, store.area(id))) areas.push_back(&area);
}

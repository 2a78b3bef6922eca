/*
 * Sorts the player's gift records into four titled lists, rebuilt whole whenever a reply brings
 * them.
 */
#include "app/Data/Social/RecordGiftData.h"

#include "app/Data/Module/Fields.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

void GiftRecord::update(const Json& record) {
    take(uid, record["uid"]);
    take(name, record["name"]);
    take(gift_id, record["gift_id"]);
    take(time, record["time"]);
    take(can_send, record["can_send"]);
    take(popular, record["popular"]);
    player = record;
}

RecordGiftData::RecordGiftData() {
    the<Replies>().on(*this, {Req::GiftGiftInfo, Req::GiftGiveGift},
                      [this](const Json& data) { setAllInfo(data["gift"]); });
}

void RecordGiftData::setAllInfo(const Json& gift) {
    if (!gift.exists()) return;
    lists_.clear();
    // Each id is both the key of the records in the reply and that of the title in the language
    // table. The order here is the order of the lists, and one without records still gets its
    // place.
    for (const char* id : {"gifts", "flower", "make_trouble", "has_send"})
        lists_.push_back({id, getTitleWithId(id), taken<std::vector<GiftRecord>>(gift[id])});
}

std::string RecordGiftData::getTitleWithId(std::string_view listId) {
    return Language::getLanTable("RecordGiftDataTitle")[listId].toText(Language::getLanText("activeNothing"));
}

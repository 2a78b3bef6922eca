#pragma once

#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// A gift, flower or egg that the player has got or sent.
struct GiftRecord {
    void update(const Json& record);

    std::string uid, name, gift_id;
    Json time;
    bool can_send = true;
    int64_t popular = 0;
    Json player;  // the whole record, with the other's head
};

struct GiftList {
    std::string myId, myName;
    std::vector<GiftRecord> myData;
};

// The player's gift records. The session owns it.
class RecordGiftData : public virtual Mortal {
public:
    RecordGiftData();

    void setAllInfo(const Json& gift);  // nothing keeps the last lists
    // "gifts", "flower", "make_trouble" and "has_send"; none before the first reply.
    const std::vector<GiftList>& getAllInfo() const { return lists_; }
    static std::string getTitleWithId(std::string_view listId);

private:
    std::vector<GiftList> lists_;
};

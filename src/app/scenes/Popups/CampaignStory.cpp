/*
 * Decides which campaign page or talk is due and plays them in order. pageOf picks the page, keyOf
 * makes a settings key of it, and any text stored under that key means the page has been shown.
 * showFightDialog hands each part the next step as its callback, so `done` comes last even when a
 * part is skipped.
 */
#include "app/scenes/Popups/CampaignStory.h"

#include "app/Common/Story/ComDungeonInterlude.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "engine/base/Settings.h"

namespace {

std::optional<Interlude> pageOf(const std::string& roomId, StoryTime time) {
    const DungeonData& campaign = the<DungeonData>();
    if (roomId.empty()) return Interlude{.floor = std::to_string(campaign.getNowFloor())};

    const bool isEnd = time == StoryTime::after;
    const RoomId place = RoomId::of(roomId);
    const Floor* floor = campaign.getFloorInfo(place.floor);
    // In a floor of 10 normal rooms, the end of room 10 gives the floor's page, whatever the
    // room's own text says.
    if (isEnd && floor && place.number == std::ssize(floor->normal))
        return Interlude{roomId, isEnd, std::to_string(place.floor)};
    if (the<DICT>().serverRoomCfg[roomId][isEnd ? "contentend" : "content"].toText().empty()) return {};
    return Interlude{roomId, isEnd};
}

std::string keyOf(const Interlude& page) {
    // A page with a floor is filed under that floor, not its room; floor 3 opens under
    // "Interlude_Start_3_" and the player's uid.
    return (page.isEnd ? "Interlude_End_" : "Interlude_Start_") + (page.floor.empty() ? page.roomId : page.floor) +
           "_" + the<UserData>().getUserInfo().uid_;
}

}  // namespace

void ComFunc::showDungeonInterlude(const std::string& roomId, StoryTime time, WeakCallback<> done,
                                   WeakCallback<> nextPage) {
    const std::optional<Interlude> page = pageOf(roomId, time);
    if (!page || !the<Settings>().getText(keyOf(*page)).empty()) return done();
    openInterlude(*page, done, nextPage);
    the<Settings>().set(keyOf(*page), keyOf(*page));
}

bool ComFunc::isFloorOpeningDue() {
    // Without a room pageOf always returns a page, so it can be dereferenced unchecked.
    return the<Settings>().getText(keyOf(*pageOf({}, StoryTime::before))).empty();
}

void ComFunc::showFightDialog(const std::string& roomId, StoryTime time, const Mortal& owner, Callback<> done) {
    const RoomRecord* record = the<DungeonData>().getRoomRecord(roomId);
    // The first entry is settled here, so a record that changes while the page is open doesn't
    // cancel the talk.
    const auto talk = [time, &owner, firstEntry = !record || !record->has_enter](const Callback<>& then) {
        firstEntry ? NewbieDialog::showFightDialog(time, owner, then) : then();
    };
    // No room has no page of its own, and must not get the floor's.
    const auto page = [roomId, time, &owner](const Callback<>& then) {
        roomId.empty() ? then() : showDungeonInterlude(roomId, time, {owner, then});
    };
    time == StoryTime::before ? page([talk, done] { talk(done); }) : talk([page, done] { page(done); });
}

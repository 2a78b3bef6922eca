/*
 * Starts a jump into a campaign room by storing its details in the session's `JumpFunc` and then
 * pushing the dungeon scene.
 */
#include "app/Common/Screens/JumpFunc.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Language/Language.h"
#include "app/Openers.h"
#include "engine/scene/Director.h"

void JumpFunc::jumpToDungeon(std::string roomId, int64_t count, std::optional<std::string> returnLabel,
                             std::optional<std::string> farmedId) {
    // Comes before anything is stored, so a locked room leaves the state of an earlier jump
    // untouched. Without campaign data the jump goes ahead unchecked.
    if (const auto* campaign = theIfAny<DungeonData>())
        if (const RoomLock lock = campaign->checkLock(roomId); lock.locked)
            return showToast(Language::getLanText("Text_JumpFunc1") +
                             (lock.message.empty() ? "" : " " + lock.message + "."));

    // Copies the offer, which stays in place for later jumps until another is set.
    setClearCityFunc(offeredClearCb);
    curJumpType = std::move(roomId);
    needNum = count;
    fromName = std::move(returnLabel);
    itemId = std::move(farmedId);
    the<Director>().push(makeDungeonScene());
    bPassDungeon_ = true;
}

void JumpFunc::resetJumpDungeon() {
    fromName.reset();
    itemId.reset();
    jumpElite = false;
}

void ComFunc::setClearCityFunc(WeakCallback<> clear) {
    // Sets only the offer; the member function of the same name sets the callback in force.
    the<JumpFunc>().offeredClearCb = std::move(clear);
}

WeakCallback<> ComFunc::getClearCityFunc() {
    return the<JumpFunc>().offeredClearCb;
}

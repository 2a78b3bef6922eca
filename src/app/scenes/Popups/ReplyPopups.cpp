/*
 * Opens the popups for level-ups and karma changes, and clears what Replies held of them. Karma
 * entries are first picked and sorted, then shown in a chain in which each popup's callback opens
 * the next.
 */
#include "app/scenes/Popups/ReplyPopups.h"

#include "app/Data/Heroes/KarmaOrigin.h"
#include "app/Data/Player/RoleSubmission.h"
#include "app/Data/Player/SubmitInfoManager.h"
#include "app/Data/Player/UserData.h"
#include "app/Network/Replies.h"
#include "app/Openers.h"
#include "app/Openers/DungeonRooms.h"
#include "app/Openers/KarmaUp.h"
#include "app/scenes/UI/Leader/LeaderLevelUp.h"

namespace {

// With a copy of its own of what caused them: the player may do something else meanwhile.
void showEach(std::vector<Json> entries, const KarmaOrigin& origin) {
    if (entries.empty()) return;
    // Of entries a, b and c it opens a and hands b and c to the callback; an empty list ends the
    // chain.
    openHeroKarmaUp(entries.front(), origin,
                    [rest = std::vector(entries.begin() + 1, entries.end()), origin] { showEach(rest, origin); });
}

}  // namespace

void showUserLvUp(const Json& lvUp) {
    ComFunc::showUserLvUp(lvUp, {});
}

// `lvUp` is a copy, since a caller may pass userLvUpInfo itself, which is cleared below.
void ComFunc::showUserLvUp(Json lvUp, WeakCallback<> done) {
    if (!lvUp.exists()) return done();
    open<LeaderLevelUp>(the<Director>().running(), lvUp).onClose = [done](Changed) { done(); };
    refreshDungeonRooms();
    the<Replies>().userLvUpInfo = {};
    submitPlayerData("levelUp");
    SubmitInfoManager::levelAchievedEvent(the<UserData>().getUserInfo().lv_);
}

std::vector<Json> ComFunc::karmaChangesToShow(const Json& changes) {
    std::vector<Json> entries;
    // The keys count from 0 and "index" from 1, so key "0" gets 1.
    for (const auto& [bond, change] : changes[the<KarmaOrigin>().karmaChangeCard].members())
        entries.push_back(change.with("index", Json(bond).toInt() + 1));
    std::ranges::stable_sort(entries, {}, [](const Json& entry) { return entry["index"].toInt(); });
    return entries;
}

void showKarmaChange(const Json& changes) {
    std::vector<Json> entries = ComFunc::karmaChangesToShow(changes);
    // Cleared after the entries are copied out, because `changes` may be this very object.
    the<Replies>().karmaChangeInfo = {};
    showEach(std::move(entries), the<KarmaOrigin>());
}

/*
 * Offers the portraits that the player may wear: the leader's own, then those of his heroes that
 * have reached stage 4. `portraits` gives only their ids, from which the grid draws the heads; a
 * touch on one sends its id to the server.
 */
#include "app/scenes/UI/PlayerInfo/ChangeHeadLayer.h"

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/LeaderLook.h"

namespace {

constexpr int portraitStage = 4;

}  // namespace

std::vector<std::string> ChangeHeadLayer::portraits() {
    std::vector<const CardModule*> heroes;
    for (const auto& [ucid, hero] : the<CardData>().getAllUserCards())
        if (hero.stage_ >= portraitStage) heroes.push_back(&hero);
    // More initial stars come first, hence the minus; then the number before the underscore
    // decides. It is compared as a number, so "9_1" comes before "10_1", which text would turn
    // round. Equal heroes keep their order.
    std::ranges::stable_sort(heroes, {}, [](const CardModule* hero) {
        return std::pair(-hero->init_star_, Json(hero->cid_.substr(0, hero->cid_.find('_'))).toInt());
    });

    const UserModule& user = the<UserData>().getUserInfo();
    // The leader's portrait has to stay first, because `showPortrait` knows it by index 0.
    std::vector<std::string> ids{ComFunc::getShowLeader(user.leader_id_, user.shaper_)};
    for (const CardModule* hero : heroes) ids.push_back(hero->cid_);
    return ids;
}

void ChangeHeadLayer::initUI() {
    loadDialog("CSB/PlayerInfo/ChangeHeadLayer.csb", Outside::tap);
    portraits_ = portraits();
    ui_.grid("list", {180, 150}, "CSB/PlayerInfo/HeadCell.csb", portraits_,
             [this](const Ui& cell, const std::string& avatar, int index) { showPortrait(cell, avatar, index); });
}

void ChangeHeadLayer::showPortrait(const Ui& cell, const std::string& avatar, int index) {
    const auto choose = [this, avatar] {
        MusicDirector::playUISure();
        send(Req::LeaderSetAvatar, {{"avatar", avatar}});
    };
    if (index == 0) {
        // The leader's head is shown in the frame that the player wears now; the heroes' heads
        // come without it.
        const AvatarInfo inFrame{avatar, the<UserData>().getUserInfo().avatar_info_.frame};
        cell.put<ComLeaderHead>("head", PlayerHead{inFrame}).onClick = choose;
        return;
    }
    const auto& heroes = the<CardData>().getAllUserCards();
    // The list holds ids only, so the hero is looked up again by `cid_`, not by the map's key. If
    // he isn't found, the head gets a null pointer.
    const auto hero = std::ranges::find(heroes, avatar, [](const auto& entry) { return entry.second.cid_; });
    cell.put<ComHeroHead>("head", hero == heroes.end() ? nullptr : &hero->second, ComHeroHead::Look::isNothing)
        .onClick = choose;
}

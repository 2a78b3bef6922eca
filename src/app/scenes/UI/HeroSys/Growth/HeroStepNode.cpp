/*
 * Runs one growth step from price to result, with `Kind` naming the fields, request and effects
 * that differ between pages. `takeStep` copies the hero and sends, `cbRequest` plays the animation
 * under the screen's cover, and `showResult` lifts the cover, opens the comparison and reports the
 * change.
 */
#include "app/scenes/UI/HeroSys/Growth/HeroStepNode.h"

#include "app/Common/Figures/ComArmature.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Network/Replies.h"
#include "app/Openers/Heroes.h"
#include "app/scenes/UI/HeroSys/Growth/CostRow.h"
#include "app/scenes/UI/HeroSys/Growth/HeroStepConfirm.h"

HeroGrowth::Materials HeroStepNode::missing() const {
    return HeroGrowth::shortfall(hero().*kind_.cost, hero().cid_, ComFunc::getNumById);
}

// Gold is an entry of the cost like the materials; a cost without it counts as 0.
int64_t HeroStepNode::goldCost() const {
    const int64_t* cost = findIn(hero().*kind_.cost, "gold");
    return cost ? *cost : 0;
}

bool HeroStepNode::hasGold() const {
    return goldCost() <= the<UserData>().getUserInfo().gold_;
}

void HeroStepNode::redraw() {
    // While the animation runs, the cost row is being moved and shrunk, so redraws are skipped.
    // `showResult` makes up for them.
    if (cover_) return;
    updateCostGoods();
    updateLabelString();
}

void HeroStepNode::updateCostGoods() {
    std::vector<CostRow::Cell> cells;
    for (const auto& [key, needed] : hero().*kind_.cost) {
        if (key == "gold") continue;
        const std::string id = HeroGrowth::stuffIdOf(key, hero().cid_);
        cells.push_back({ComFunc::getAwardInfo({id, ComFunc::getNumById(id)}), needed, key});
    }
    // The key -1 puts "message" ahead of ids numbered 0 and up, which follow in rising order.
    std::ranges::stable_sort(cells, {}, [](const CostRow::Cell& cell) {
        return cell.itemId == "message" ? -1 : HFunc::checkCidInt(*cell.itemId);
    });
    ui_.keep<CostRow>("costNode", closeHeroList).show(std::move(cells));
}

void HeroStepNode::showPrice(std::string_view resource, int64_t price) const {
    const int64_t owned = ComFunc::getNumById(resource);
    ui_.amount("userGold", resource, owned);
    ui_.amount("price", resource, price, price > owned ? Palette::bad : Color::white);
}

void HeroStepNode::showNeededLevel(int level) const {
    ui_.text("needLv", hero().lv_ < level ? getLanText("HeroNeedsLevel", level) : "");
}

bool HeroStepNode::lacksLevel(int needed, std::string_view toastKey) const {
    if (hero().lv_ < needed) showToast(getLanText(toastKey, needed));
    return hero().lv_ < needed;
}

bool HeroStepNode::lacksGold() {
    if (hasGold()) return false;
    openGetWay(*this, ComFunc::getStuffInfoById("gold"), {.onJump = closeHeroList});
    return true;
}

bool HeroStepNode::lacksMaterials() const {
    if (missing().empty()) return false;
    showToast(getLanText("notEnough"));
    return true;
}

void HeroStepNode::takeStep() {
    if (isSending(kind_.request)) return;
    // A copy, because the reply changes the hero in the store and the popup needs the old values.
    oldData = hero();
    the<Replies>().karmaChangeInfo = {};
    ComFunc::setKarmaOrg({screen_.ucid(), KarmaOrigin::Type::card, kind_.method, hero().*kind_.reached});
    send(kind_.request, {{"ucid", screen_.ucid()}});
}

void HeroStepNode::cbRequest(Request request, const Json&) {
    // Replies to a page's other requests need no animation, just a redraw.
    if (request != kind_.request) return onChange_();
    cover_ = screen_.cover.hold();
    Node& costs = ui_.get("costNode");
    const Point home = costs.pos;
    const float scale = costs.scaleX;
    // The row has been moved and scaled to 0, so its old place and size are restored for the next
    // step.
    const auto putBack = [this, &costs, home, scale] {
        costs.pos = home;
        costs.setScale(scale);
        showResult();
    };
    const auto celebrate = [this, putBack] {
        auto& effect = ui_.put<ComArmature>("effect", "Img/UiSpine/heroUp/heroUp.ExportJson");
        effect.addCallback(putBack);
        effect.playAnim(kind_.animation);
        MusicDirector::playUIEffect(kind_.sound);
    };
    costs.run(seq(together(moveTo(0.4, ui_.get("effect").pos, ease::sineIn), scaleTo(0.4, 0)), call(celebrate)));
}

void HeroStepNode::showResult() {
    // The cover must go first: `onChange_` leads back to `redraw`, which does nothing while it is
    // held.
    cover_ = {};
    ui_.get("effect").removeChildren();
    open<HeroStepConfirm>(screen_, kind_.resultLayout, *oldData, the<CardData>().getAllUserCards().at(oldData->ucid_));
    onChange_();
}

/*
 * Sorts the heroes into rows of tiles and keeps that list current while dialogs opened from it
 * change things. updateUI settles whether a guide is running, then refill has sortHeroes rebuild
 * rows_ and reloads the table, whose callbacks read rows_ and draw through fillRow and fillTile.
 * The table is created in cbEnterAnim, so until then refill just prepares the rows. Taps on tiles
 * open further dialogs, whose close handlers lead back to updateUI.
 */
#include "app/scenes/UI/HeroSys/HeroList.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Book/HeroBookLayer.h"
#include "app/scenes/UI/HeroSys/Book/HeroRecruit.h"
#include "app/scenes/UI/HeroSys/HeroFeatures.h"
#include "app/scenes/UI/HeroSys/HeroLayerNew.h"
#include "app/scenes/UI/HeroSys/HeroTips.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

namespace {

using Kind = ComHeroHeadEx::Kind;

constexpr Size listSize{1158, 530};
constexpr float tileRowHeight = 186, dividerHeight = 64;
constexpr size_t lanes = 2;
constexpr std::string_view taughtHero = "21_card";

int64_t shardsOf(const CardModule& hero) {
    return the<ItemData>().returnCardPatchNumById(hero.cid_);
}

}  // namespace

CLayerBase* FromCity::heroList(Node& city) {
    return &open<HeroList>(city);
}

// Goes through the city, which holds the open list, and does nothing without a city or a list.
// HeroSkNode passes it to checkRes as a callback.
void closeHeroList() {
    if (const City* city = ComFunc::getCity(); city && city->heroList) city->heroList->remove();
}

void HeroList::initUI() {
    titleNode->add<Sprite>("IMGUI/HeroSys/heroListLabel.png");
    afterMerge(*this, Merge::heroPower, [this] {
        // While a detail screen covers the list, its content is hidden and the refill is skipped;
        // closing the detail runs updateUI, which makes up for it.
        if (contentNode().visible) refill();
    });
}

void HeroList::cbEnterAnim() {
    BaseDlg1::cbEnterAnim();
    list_ = &conetenttNode->add<TableView>(listSize, tileRowHeight);
    list_->name = "heroes";
    list_->pos = -listSize.center();
    // These callbacks read rows_ at the moment the table asks, so a change to rows_ has to be
    // followed by a reload, as in refill.
    list_->rowCount = [this] { return rows_.size(); };
    list_->lengthOfRow = [this](int row) { return rows_[row].empty() ? dividerHeight : tileRowHeight; };
    list_->onFill = [this](TableCell& cell, int row) { fillRow(cell, rows_[row]); };
    list_->reload();
    myNewBie();
}

void HeroList::updateUI() {
    // Must come before getOpenStep, so that a guide step set here already counts for taught_
    // below. taught_ in turn has to be settled before refill, because it changes the order of the
    // tiles.
    if (FromHero::positionGuideIsDue()) NewbieDialog::setOpenStep("8_2_2");
    const std::string& guide = NewbieDialog::getOpenStep();
    taught_ = the<UserData>().getUserInfo().newbie_ || guide == "2_3" || guide == "8_2_2";
    refill();
    // Before the table exists there is no tile to point at; cbEnterAnim makes this call itself
    // once it has loaded the table.
    if (list_) myNewBie();
}

void HeroList::refill() {
    sortHeroes();
    if (!list_) return;
    // Cleared before the reload, which sets it again if it fills the taught hero's tile. Otherwise
    // it could still refer to a reused cell that now shows another hero.
    taughtTile_ = {};
    list_->reload(TableView::Keep::offset);
}

// Splits the heroes into owned, recruitable and lacking ones. owned_ takes the ids in the same
// order as the owned tiles, so an index into it matches what the player sees; recruitable heroes
// are not in it.
void HeroList::sortHeroes() {
    const CardData& heroes = the<CardData>();
    std::vector<Tile> own, recruitable, lacking;
    owned_.clear();
    for (const CardModule& hero : heroes.getAllUserCardsSort({.first = taught_})) {
        owned_.push_back(hero.ucid_);
        own.push_back({hero.ucid_, Kind::owned});
    }

    std::vector<const CardModule*> rest;
    for (const CardModule* hero : heroes.getAllBaseCards()) {
        // A base card's cid is looked up as a ucid here, so the two ids are the same for a hero
        // the player owns.
        if (heroes.getAllUserCardsByUcid(hero->cid_)) continue;
        // Having exactly the required number is enough: with card_patch_ at 30, a hero with 30
        // shards is recruitable and one with 29 goes to the rest.
        if (shardsOf(*hero) >= hero->card_patch_)
            recruitable.push_back({hero->cid_, Kind::recruitable});
        else
            rest.push_back(hero);
    }
    // Descending by shards, then by initial stars. The id number is negated so that smaller ones
    // come first in spite of std::greater: of ids 5 and 9, -5 is the greater and leads. Full ties
    // keep the order of getAllBaseCards.
    std::ranges::stable_sort(rest, std::greater{}, [](const CardModule* hero) {
        return std::tuple(shardsOf(*hero), hero->init_star_, -HFunc::checkCidInt(hero->cid_));
    });
    for (const CardModule* hero : rest) lacking.push_back({hero->cid_, Kind::notOwned});

    // Recruitable heroes normally lead the list. During a guide they go behind the owned ones, so
    // that they don't push the owned tiles down.
    own.insert(taught_ ? own.end() : own.begin(), recruitable.begin(), recruitable.end());
    rows_.clear();
    addRows(own);
    // The empty row is the divider; lengthOfRow and fillRow recognise it by its having no tiles.
    // It is added even when no hero is lacking.
    rows_.emplace_back();
    addRows(lacking);
}

// Index 0 opens a new row, so a group doesn't fill up the half-empty last row of the one before,
// nor the divider. Five owned or recruitable heroes and three lacking ones give 3 + 1 + 2 = 6
// rows.
void HeroList::addRows(const std::vector<Tile>& tiles) {
    for (size_t i = 0; i < tiles.size(); ++i) {
        if (i % lanes == 0) rows_.emplace_back();
        rows_.back().push_back(tiles[i]);
    }
}

// Cells are reused for other rows, so the visibility of the divider and of both tile holders is
// set each time, whether on or off.
void HeroList::fillRow(TableCell& cell, const Row& row) {
    const Ui& ui = cell.reuse<UiNode>("CSB/HeroSys/HeroListRow.csb").ui();
    ui.show("divider", row.empty());
    for (size_t lane = 0; lane < lanes; ++lane) {
        const std::string holder = "tile" + std::to_string(lane + 1);
        ui.show(holder, lane < row.size());
        if (lane < row.size()) fillTile(ui.keep<ComHeroHeadEx>(holder), row[lane]);
    }
}

// An owned tile needs its card to be in the user's cards still, because the result of that lookup
// is dereferenced; the other kinds use the base card.
void HeroList::fillTile(ComHeroHeadEx& head, const Tile& tile) {
    const CardData& heroes = the<CardData>();
    const bool owned = tile.kind == Kind::owned;
    const CardModule& hero = owned ? *heroes.getAllUserCardsByUcid(tile.cid) : heroes.getBaseCardByCid(tile.cid);
    head.name = tile.cid;
    head.updateUI(hero, tile.kind);
    UIRedTipEx::extend(head, {266, 74}, owned && HeroTips::tile(hero));
    head.onRecruit = [this, cid = tile.cid] { openRecruit(cid); };
    // The tile is captured by value, since rows_ may be rebuilt while the head lives on. A click
    // on a recruitable hero does nothing here; that kind goes through onRecruit.
    head.onClick = [this, tile] {
        if (tile.kind == Kind::owned) openDetail(tile.cid);
        if (tile.kind == Kind::notOwned) openBook(tile.cid);
    };
    if (owned && tile.cid == taughtHero) taughtTile_ = head;
}

void HeroList::openDetail(const std::string& ucid) {
    auto& detail = open<HeroLayerNew>(*this, int(std::ranges::find(owned_, ucid) - owned_.begin()), owned_);
    contentNode().visible = false;
    // Updates whatever the Changed argument says, because refills were skipped while the content
    // was hidden.
    detail.onClose = [this](Changed) {
        contentNode().visible = true;
        updateUI();
    };
}

void HeroList::openBook(const std::string& cid) {
    MusicDirector::playUISure();
    open<HeroBookLayer>(*this, cid).onClose = [this](Changed changed) {
        if (changed == Changed::yes) updateUI();
    };
}

void HeroList::openRecruit(const std::string& cid) {
    MusicDirector::playUISure();
    if (!ComFunc::checkOpen(Feature::heroCompound)) return;
    open<HeroRecruit>(*this, cid).onClose = [this](Changed changed) {
        if (changed == Changed::yes) updateUI();
    };
}

void HeroList::myNewBie() {
    const auto step = [this](const Json& guide, int myStep, std::string text = {}) {
        return GuideStepParams{.serverStep = guide,
                               .myStep = myStep,
                               .touchNode = taughtTile_,
                               .text = std::move(text),
                               .tableView = list_};
    };
    // The steps are built when offer calls this, so they take taughtTile_ and list_ as they are at
    // that moment.
    const auto steps = [step] {
        return GuideSteps{step(7, 4, getLanText("HeroListTip2")), step(14, 3), step("2_3", 3), step("8_2_2", 1)};
    };
    NewbieDialog::offer(*this, steps, NewbieDialog::inTutorial() ? 0.3 : 0.2);
}

/*
 * Keeps the player's items and derives from their counts the bag, the gems, the fashions and the
 * red tips. The first counts to arrive build all items from the tables, along with sorted lists of
 * pointers to them. Each later reply only sets the counts anew and filters those lists, so the
 * order holds without another sort. The pointers lead into allUserItem, whose entries must
 * therefore stay where they are.
 */
#include "app/Data/Items/ItemData.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "app/Openers/Awards.h"
#include "app/Session.h"

namespace {

constexpr std::string_view titleBarCurrency = "7_item";
constexpr std::string_view alwaysMarkedItem = "96_item";

template <class List>
ItemData::Items ownedOf(const List& items) {
    ItemData::Items owned;
    std::ranges::copy_if(items, std::back_inserter(owned), [](const ItemModule* item) { return item->num_ > 0; });
    return owned;
}

int fashionRank(const ItemModule* fashion) {
    // Fashions bound to a leader come first: one of quality 3 ranks 103, ahead of an unbound one
    // of quality 5.
    return fashion->quality_ + (fashion->belong_.empty() ? 0 : 100);
}

}  // namespace

ItemData::ItemData()
    : gemCtypeArr(Language::getLanTable("ItemDataGemCtypeArr")),
      gemAddType(Language::getLanTable("ItemDataGemAddType")) {
    Replies& replies = the<Replies>();
    replies.take(*this, Merge::item, [this](const Json& counts) { addItemWithTab(counts); });
    replies.take(*this, Merge::weaponPatch, [this](const Json& counts) { addWeaponPatchWithTab(counts); });
    replies.take(*this, Merge::cardPatch, [this](const Json& counts) { addCardPatchWithTab(counts); });
    replies.take(*this, Merge::shardTips, [this](const Json&) {
        setWeaponPatchItemRedTip();
        setCardPatchItemRedTip();
    });
    replies.on(*this, {Req::PackOpenBox}, [](const Json& data) { showAwardsFittingly(data["award_show"]); });
    replies.on(*this, {Req::CardCardCraft, Req::CardCardCraft2},
               [this](const Json& data) { setComMessageData(data["award_show"]); });
}

void ItemData::addItemWithTab(const Json& counts) {
    if (!counts.exists()) return;
    if (allUserItem.empty()) buildItems();
    // An item that the reply leaves out ends at 0, so the counts must cover the whole bag and not
    // just what changed.
    for (auto& [id, item] : allUserItem) item.num_ = 0;
    updateEach(allUserItem, counts);

    // The lists and tips read num_, so they are made only after the new counts are in.
    myBoxItem = ownedOf(bagOrder_);
    setBoxItemRedTip();
    myGem = ownedOf(allGem);
}

// No order depends on a count, so each is made once. Items that rank alike stay in the order of their ids.
void ItemData::buildItems() {
    for (auto& [id, item] : builtOnce(allUserItem, the<DICT>().getAllBaseItem())) {
        if ((item.isBox() || item.is("item")) && id != titleBarCurrency) bagOrder_.push_back(&item);
        if (item.isGem()) allGem.push_back(&item);
        if (item.isFashion()) fashionOrder_.push_back(&item);
    }
    std::ranges::stable_sort(bagOrder_, std::greater{}, &ItemModule::quality_);
    std::ranges::stable_sort(fashionOrder_, std::greater{}, fashionRank);
    // Needs allGem complete, hence after the loop.
    sortGems();
}

// The counts of the last walk become the ones to compare with, and a fresh set begins. This must
// be called once before the notes of each walk.
void ItemData::Gains::beginWalk() {
    before_ = std::exchange(now_, {});
    ++walks_;
}

bool ItemData::Gains::note(const void* entry, int64_t count) {
    now_[entry] = count;
    // The first walk reports no gains, having nothing to compare with, but its counts serve the
    // second. After that, going from 5 to 6 is a gain and from 5 to 5 or 3 is not; an entry
    // missing from the last walk counts as 0.
    return walks_ > 1 && the<Session>().HASLOGIN && count > before_[entry];
}

void ItemData::setBoxItemRedTip() {
    const int level = the<UserData>().getUserInfo().lv_;
    redOpenBox = false;
    boxItemNum.beginWalk();
    for (ItemModule* item : bagOrder_) {
        // Boxes that have run out are not noted, so getting one again counts as a gain from 0.
        if (item->num_ <= 0 || !item->isBox()) continue;
        // redTipBoxItem is only ever set here and stays on through later counts until the forced
        // overload resets it, whereas redOpenBox is worked out from scratch each time.
        if (boxItemNum.note(item, item->num_)) item->isNew_ = redTipBoxItem = true;
        item->openTip_ = item->min_user_lv_ <= level;
        redOpenBox |= item->openTip_;
    }
}

void ItemData::setBoxItemRedTip(bool forced) {
    redOpenBox = false;
    redTipBoxItem = forced;
}

void ItemData::setBoxItemNewTip(bool isNew) {
    for (ItemModule* item : bagOrder_)
        if (item->num_ > 0) item->isNew_ = isNew;
}

bool ItemData::getBoxItemRedTip() const {
    return redTipBoxItem || redOpenBox || returnItemNumById(alwaysMarkedItem) > 0;
}

bool ItemData::getRedTip() {
    return getBoxItemRedTip() || getMessageItemRedTip() || getCardPatchItemRedTip() || getWeaponPatchItemRedTip();
}

int64_t ItemData::spareOf(const ItemModule& fashion) {
    const UserModule& user = the<UserData>().getUserInfo();
    if (!fashion.belong_.empty() && fashion.belong_ != user.leader_id_) return 0;
    // One piece is held back if worn, and only one even when it is worn in both places: of 3 the
    // spare is 2. The lower bound of 0 covers a worn fashion whose count is 0.
    const bool worn = fashion.item_id_ == user.city_fashion_ || fashion.item_id_ == user.leader_fashion_;
    return std::max<int64_t>(fashion.num_ - (worn ? 1 : 0), 0);
}

// Returns copies whose num_ is the spare count; the store's own items keep theirs. The next call
// rebuilds the list, so references to its entries do not last beyond that.
const std::vector<ItemModule>& ItemData::getFashion() {
    myFashion.clear();
    for (const ItemModule* fashion : fashionOrder_)
        if (const int64_t spare = spareOf(*fashion); spare > 0) myFashion.emplace_back(*fashion).num_ = spare;
    return myFashion;
}

// Worked out anew each time: a reply's items are merged before the leader and what he wears.
MainStats ItemData::getTotalFashionData() const {
    MainStats sum;
    // Each kind counts once, however many spares there are.
    for (const ItemModule* fashion : fashionOrder_)
        if (spareOf(*fashion) > 0) sum += fashion->getFashionAddInfo();
    return sum;
}

MainStats ItemData::getFashionAddPer() const {
    const UserModule& user = the<UserData>().getUserInfo();
    return getFashionAddPer(user.city_fashion_, user.leader_fashion_);
}

MainStats ItemData::getFashionAddPer(std::string_view oneId, std::string_view otherId) const {
    MainStats sum;
    for (const std::string_view id : {oneId, otherId})
        if (const ItemModule* fashion = getAllUserItemsByItemId(id)) sum += fashion->getFashionAddInfo();
    return sum;
}

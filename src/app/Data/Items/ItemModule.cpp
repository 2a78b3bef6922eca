/*
 * Builds an item from its table row: first the fields that all kinds share, then those of its
 * kind, which is told by words in the item's id. Gem and fashion bonuses are worked out from
 * `offer_`, so that has to be read before them. The owned count is not in the table and comes
 * later through update.
 */
#include "app/Data/Items/ItemModule.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

namespace {

std::string percent(const Json& fraction) {
    return Json(fraction.toReal() * 100).toText() + "%";
}

}  // namespace

// `item_id_` is declared before `min_user_lv_` and so is set first, which lets isGem be asked
// here. A gem starts from level 1, others from 0.
ItemModule::ItemModule(std::string_view itemId) : item_id_(itemId), min_user_lv_(isGem() ? 1 : 0) {
    const Json row = needRow(the<DICT>().getBaseItemByItemId(itemId), "itemconfig", itemId);
    configure(name_, row["name"]);
    configure(desc_, row["des"]);
    configure(quality_, row["quality"]);
    configure(min_user_lv_, row["min_user_lv"]);
    configure(type_, row["type"]);
    take(get_way_, row["get_way"]);
    configure(offer_, row["offer"]);
    configure(boxpic_, row["boxpic"]);
    configure(belong_, row["belong"]);
    if (row["other_message"].isObject()) other_message_ = row["other_message"];
    if (isBox()) {
        configure(box_type_, row["box_type"]);
        choice_ = readAwardMap(row["choice"]);
    }
    if (isGem()) {
        configure(gem_lv_, row["gem_lv"]);
        leaderAdd_.update(offer_);
        // Left unset without such an offer; getGemHeroAdd skips the gem by that.
        if (!row["gem_card_offer"].empty()) configure(gem_card_offer_, row["gem_card_offer"]);
    }
    if (isFashion()) setFashionAddInfo();
}

ItemModule& ItemModule::update(const Json& count) {
    take(num_, count);
    return *this;
}

void ItemModule::setFashionAddInfo() {
    fashionAdd_.update(offer_, "_add_pre");
    const Json labels = Language::getLanTable("fashionAddText");
    // The order of the keys is the order of the texts. A text is only appended, so a second call
    // would list each twice.
    for (const std::string_view key : {"attack_add_pre", "defence_add_pre", "hp_add_pre", "mdefence_add_pre"})
        if (offer_[key].exists()) fashionAddTab_.push_back(labels[key].toText() + percent(offer_[key]));
    if (const Json extra = other_message_["extra_award"]; extra.exists() && ComFunc::isInEdition(Feature::corwAttack))
        fashionAddTab_.push_back(Language::getLanText("achreonHelp") + percent(extra));
}

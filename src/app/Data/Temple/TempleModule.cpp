/*
 * Holds the temple's gods and god items, each made of fixed configuration and the player's own
 * state. Constructors read the configuration row once, and `update` then lays server records over
 * the changing fields. A god's level links the two halves: it selects which items its slots take,
 * and `gitem_` tells which of them are filled.
 */
#include "app/Data/Temple/TempleModule.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "engine/base/Services.h"

TempleModule::TempleModule(std::string_view godId) : god_id_(godId) {
    const Json row = needRow(the<DICT>().getBaseTempleById(godId), "godconfig", godId);
    configure(name_, row["name"]);
    configure(desc_, row["desc"]);
    configure(open_desc_, row["open_desc"]);
    configure(gskid_, row["gskid"]);
    configure(gtype_, row["gtype"]);
    configure(stage_, row["stage"]);
    configure(open_lv_, row["open_lv"]);
    configure(call_cost_gold_, row["call_cost"]["gold"]);
    configure(gitem_lv_, row["gitem_lv"]);
    // The top level is the number of levels listed, so these have to run from 1 without gaps: "1"
    // to "5" give 5.
    maxlv_ = int(gitem_lv_.size());
}

TempleModule& TempleModule::update(const Json& record) {
    // Other numbers name no `GodState`, so they leave the present state alone.
    if (const int64_t state = record["state"].toInt(); state >= 1 && state <= 3) state_ = GodState(state);
    take(ugid_, record["ugid"]);
    take(hero_add_, record["hero_add"]);
    take(index_, record["index"]);
    take(gitem_, record["gitem"]);
    take(lv_, record["lv"]);
    take(star_, record["star"]);
    return *this;
}

const std::vector<std::string>& TempleModule::slots() const {
    // Static, because the method returns a reference and needs an empty list that outlives the
    // call.
    static const std::vector<std::string> none;
    const auto found = gitem_lv_.find(std::to_string(lv_));
    return found == gitem_lv_.end() ? none : found->second;
}

TempleItemModule::TempleItemModule(std::string_view itemId) {
    const Json row = the<DICT>().getBaseTempleItemById(itemId);
    // Unlike a god, an item may lack its row; its empty `gitem_id_` then shows this.
    if (!row.exists()) return;
    gitem_id_ = itemId;
    configure(name_, row["name"]);
    configure(gitem_explain_, row["gitem_explain"]);
    configure(stage_, row["stage"]);
    configure(provide_, row["provide"]);
    // Rows write "none" for no ways and no recipe, and "" for no gold.
    take(get_way_, row["get_way"]);
    mychild_ = readAwardMap(row["cost"]);
    take(need_gold_, row["need_gold"]);
}

TempleItemModule& TempleItemModule::update(const Json& count) {
    take(num_, count);
    return *this;
}

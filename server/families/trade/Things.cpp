/*
 * Finds the content row behind an owned thing's id by trying the tables in turn, and builds on
 * that to put an amount into words.
 */
#include "server/families/trade/Things.h"

#include "rules/StuffId.h"

Json rowOfThing(const Content& content, std::string_view stuffId) {
    // The bare id lets shards find the row of the whole thing. If two tables share an id, the
    // earlier one wins.
    const StuffId id(stuffId);
    for (const char* table : {"itemconfig", "cardconfig", "weaponconfig", "treasureconfig", "gostitem", "starconfig",
                              "lweaponidconfig", "lgweaponconfig", "beautyfoodconfig"})
        if (const Json row = content.table(table)[id.bare]; row.exists()) return row;
    return {};
}

std::string wordsFor(const Content& content, std::string_view stuffId, int64_t count) {
    const Json row = rowOfThing(content, stuffId);
    const std::string name = row.exists()        ? row["name"].toText() + (StuffId(stuffId).isPatch ? " shards" : "")
                             : stuffId == "coin" ? "diamonds"
                                                 : std::string(stuffId);
    return count == 1 && row.exists() ? name : std::to_string(count) + " " + name;
}

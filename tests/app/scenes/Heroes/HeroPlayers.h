#pragma once

#include "app/TestStage.h"
#include "app/scenes/UI/HeroSys/HeroLayerNew.h"
#include "server/Call.h"
#include "server/families/heroes/Army.h"

// Gives the player that hero, as far raised.
inline TestAccount::Change raised(std::string cid, int level, int stage = 1, int star = 1) {
    return [=](Account& account, const Content& content) {
        account.state<Army>().recruit(cid, content);
        Army::Hero& hero = account.state<Army>().heroes[cid];
        const Json curve = content.table("cardlvtypeconfig")[content.table("cardconfig")[cid]["card_lv_type"].toText()];
        hero.lv = level;
        hero.exp = curve[std::to_string(level)]["exp"].toInt();
        hero.stage = stage;
        hero.star = star;
    };
}

// The hero screen on the first of these heroes, and then on the page that these taps lead to.
inline HeroLayerNew& openHero(TestStage& stage, std::vector<std::string> ucids,
                              const std::vector<std::string>& taps = {}) {
    auto& screen = stage.open<HeroLayerNew>(0, std::move(ucids));
    for (const std::string& button : taps) stage.tap(button).settle();
    return screen;
}

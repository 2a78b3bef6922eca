#pragma once

#include "app/TestStage.h"
#include "server/Account.h"
#include "server/families/leader/Leader.h"

// Gives the player a god weapon under that unique id, or changes the one that has it. Its attributes are two of attack
// and one of hit points. "2_lgweapon" is purple and for level 20, "4_" and "5_" are gold for 40, "7_" is best for 70.
inline TestAccount::Change godWeapon(std::string id, std::string kind, int level = 0, Leader::Holes holes = {0, -1}) {
    return [=](Account& account, const Content&) {
        account.state<Leader>().godWeapons[id] = {.lgw_id = kind,
                                                  .lv = level,
                                                  .max_lv = level,
                                                  .hole = holes,
                                                  .attributes = {{"attack_add"}, {"attack_add"}, {"hp_add"}}};
    };
}

inline TestAccount::Change editing(std::string id, std::function<void(Leader::GodWeapon&)> edit) {
    return [=](Account& account, const Content&) { edit(account.state<Leader>().godWeapons.at(id)); };
}

// At level 60, with a gold weapon "worn" of that level in hand and enough of all materials.
inline TestAccount smith(int level = 8) {
    return account()
        .lv(60)
        .coin(500)
        .stuff("8_item", 1000)
        .stuff("9_item", 50)
        .stuff("10_item", 20)
        .with(godWeapon("worn", "4_lgweapon", level))
        .with([](Account& saved) { saved.state<Leader>().lgw_deck = "worn"; });
}

inline Leader savedLeader(TestStage& stage) {
    return stage.savedAccount().state<Leader>();
}

/*
 * Completes a drafted account in place: an existing name or leader stays, the newbie fields are
 * overwritten, and the things go through the account's own `give` again at each call.
 */
#include "app/Graduate.h"

#include "server/Account.h"

void graduate(Account& account, const Content& content) {
    Property& property = account.property;
    if (property.username.empty()) property.username = "Tester";
    if (!account.hasLeader()) property.leader = property.avatar_info.avatar = "1_leader";
    property.newbie = false;
    property.newbie_step = Property::pastTheTutorial;
    account.give(Json::parse(R"({"21_card": 1, "20_card": 1, "7_weapon": 1, "1_armor": 1, "23_item": 10, "21_item": 2,
                                 "1_box": 1, "2_box": 1, "122_equipment": 1, "132_equipment": 1})"),
                 content);
}

#pragma once

#include "app/Common/Story/ComDungeonInterlude.h"
#include "app/Openers.h"
#include "app/TestStage.h"
#include "app/scenes/UI/Dungeon/DungeonScene.h"
#include "server/Account.h"
#include "server/families/battles/Campaign.h"

inline TestAccount::Change starred(std::string room, int stars) {
    return [=](Account& account, const Content&) { account.state<Campaign>().rooms[room].star = stars; };
}

// Lets the map come to rest, and taps a floor's opening page away. Answers whether there was one.
inline bool readOn(TestStage& stage) {
    stage.wait(0.7).settle();
    const bool page = stage.isOpen<ComDungeonInterlude>();
    for (int taps = 0; taps < 20 && stage.isOpen<ComDungeonInterlude>(); ++taps) stage.tap(Point{667, 420}).wait(1);
    return page;
}

inline DungeonScene& openMap(TestStage& stage) {
    the<Director>().push(makeDungeonScene());
    readOn(stage);
    return dynamic_cast<DungeonScene&>(stage.scene());
}

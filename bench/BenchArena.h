#pragma once

#include "BenchEngine.h"
#include "app/Data/Dict/DICT.h"
#include "app/LoadFile.h"
#include "app/MyApp.h"
#include "app/Session.h"
#include "app/scenes/Fight/BattlePlan.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "server/Content.h"

// A session with the game's tables, in which planned battles are fought.
class BenchArena : public BenchEngine {
public:
    BenchArena() {
        game_.add<MyApp>(AppSettings{}).newSession();
        LoadFile::requireDataLoad(the<Session>());
        const Content content{programFolder() / "res"};
        for (const auto& [name, digest] : content.checkList().members())
            the<ConfigFunc>().setConfig(name, content.table(name));
        bindTables();
    }
    ~BenchArena() { the<Director>().clear(); }

    void startBattle(const BattlePlan& plan, const Callback<>& eachFrame = {}) {
        the<Director>().popToRoot();
        step(0);
        pushBattle(plan);
        while (!the<FightDirector>().getFightLayer()) step(0.0001);
        for (; !the<FightDirector>().getIsFightState(); eachFrame()) step(frameTime);
    }

private:
    Services game_;
};

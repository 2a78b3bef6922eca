#pragma once

#include <thread>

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
        // However long the figures take: the battle must not give up waiting for them.
        for (; !the<FightDirector>().getFightLayer(); step(1e-6))
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        for (; !the<FightDirector>().getIsFightState(); eachFrame()) step(frameTime);
    }

private:
    Services game_;
};

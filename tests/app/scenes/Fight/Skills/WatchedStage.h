#pragma once

#include <set>

#include "app/scenes/Fight/Skills/SkillStage.h"
#include "engine/base/Format.h"

// A stage that notes each blow that falls on some units.
class WatchedStage : public SkillStage {
public:
    static Fighter post(Cell cell, std::string id = "M02", Json more = {}) {
        return {.cell = cell, .id = std::move(id), .hp = 1e6, .attack = 1000, .more = std::move(more)};
    }
    static std::vector<Fighter> posts(const std::vector<Cell>& cells) {
        std::vector<Fighter> units;
        for (const Cell cell : cells) units.push_back(post(cell));
        return units;
    }

    struct Blow {
        size_t unit;  // among those that were watched
        double at, harm;
    };
    struct Seen {
        std::vector<Blow> blows;
        std::set<BuffType> buffs;  // the bad ones: each is taken off before it can harm

        // For each unit in turn, what it has lost in so many times `one`: "0120".
        std::string tally(size_t units, double one) const {
            std::vector<double> lost(units);
            for (const Blow& blow : blows) lost[blow.unit] += blow.harm;
            std::string text;
            for (const double times : lost) text += formatText("%g", std::round(times / one * 10) / 10);
            return text;
        }
    };
    // With SHOTS_DIR, what has a name leaves a picture of its first blow.
    Seen watch(const Soldiers& units, double seconds, const std::string& name = {}) {
        Seen seen;
        for (int played = 1; played * frameTime <= seconds; ++played) {
            std::vector<double> before;
            for (const BaseSoldier* unit : units) before.push_back(unit->curHp);
            frame();
            for (size_t i = 0; i < units.size(); ++i) {
                if (units[i]->curHp < before[i])
                    seen.blows.push_back({i, played * frameTime, before[i] - units[i]->curHp});
                for (const BuffType buff : units[i]->buffList.getAllBuff())
                    if (CfgBuff::isBad(buff)) seen.buffs.insert(buff);
                units[i]->buffList.removeBadBuff();
            }
            if (!name.empty() && std::getenv("SHOTS_DIR") && !seen.blows.empty() &&
                std::abs(played * frameTime - seen.blows[0].at - 4 * frameTime) < 1e-6)
                shot(name);
        }
        return seen;
    }
};

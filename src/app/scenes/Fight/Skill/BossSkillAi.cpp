/*
 * Settles a boss's turn in two stages: the tutorial's script is asked first, and only if it gives
 * no answer does a table look up the routine for the boss's id. The routine sends its orders to
 * the boss as events through a `Turn`, which notes that one was given. That note becomes the
 * answer, so the caller knows whether a normal attack is still due.
 */
#include "app/scenes/Fight/Skill/BossSkillAi.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr SoldierEvent Kong = SoldierEvent::toskill1, Sha = SoldierEvent::toskill2, Mie = SoldierEvent::toskill3,
                       Shen = SoldierEvent::toskill4;

// One turn of a boss. A later order replaces an earlier one, whose warning marks stay.
struct Turn {
    BaseSoldier& boss;
    const double hp = boss.getHpPer();
    bool ordered = false;

    bool order(SoldierEvent skill) {
        boss.doEvent(skill);
        return ordered = true;
    }
    // By a draw from 1 to 1000.
    bool orderBelow(int bound, SoldierEvent skill) {
        // The bound itself fails: 400 succeeds on 1 to 399, or 39.9%, and 0 cannot succeed.
        return the<FightDirector>().random(1, 1000) < bound && order(skill);
    }
    bool shaWhenHurt(int bound) { return orderBelow(hp < 0.5 ? bound : 0, Sha); }
    void orElse(SoldierEvent skill) {
        if (!ordered) order(skill);
    }
};

void b01(Turn& turn) {
    turn.hp < 0.5 ? turn.orderBelow(400, Kong) : turn.orderBelow(300, Sha);
}

void b02(Turn& turn) {
    // The second draw is made only if the first fails: 17.9% `Kong`, then 11.9% of the other
    // 82.1%, about 9.8% `Sha`.
    if (!turn.orderBelow(180, Kong)) turn.orderBelow(120, Sha);
}

template <int sha, int kong>
void ordinary(Turn& turn) {
    if (!turn.shaWhenHurt(sha)) turn.orderBelow(kong, Kong);
}

void s01(Turn& turn) {
    // At exactly half his hit points neither line draws, and `Shen` follows.
    if (turn.hp > 0.5) turn.orderBelow(250, Kong);
    if (turn.hp < 0.5 && !turn.orderBelow(300, Sha)) turn.orderBelow(100, Mie);
    turn.orElse(Shen);
}

template <int sha, int kong>
void big(Turn& turn) {
    // Both draws are made, and `Kong` replaces a `Sha` ordered just before. With 120 and 160,
    // `Sha` is drawn at 11.9% but stands in about 10.0% of the turns.
    turn.shaWhenHurt(sha);
    turn.orderBelow(kong, Kong);
    turn.orElse(Shen);
}

void s06(Turn& turn) {
    if (turn.boss.getFightFactor().rules().firstBattle) {
        turn.order(Kong);
        return turn.boss.attackOver();
    }
    turn.hp < 0.25 ? turn.orderBelow(150, Sha) : turn.orderBelow(300, Mie);
    turn.orderBelow(100, Kong);
    turn.orElse(Kong);
}

constexpr std::pair<std::string_view, void (*)(Turn&)> aiFuncArr[] = {
    {"b01", b01},
    {"b02", b02},
    {"b03", b02},
    {"b04", ordinary<120, 160>},
    {"b05", ordinary<120, 160>},
    {"b06", ordinary<120, 160>},
    {"b07", ordinary<120, 160>},
    {"b08", ordinary<100, 150>},
    {"b09", ordinary<100, 150>},
    {"b10", ordinary<160, 200>},
    {"b11", ordinary<160, 200>},
    {"b12", ordinary<200, 250>},
    {"b13", ordinary<200, 250>},
    {"s01", s01},
    {"s02", big<120, 160>},
    {"s03", big<120, 160>},
    {"s04", big<160, 200>},
    {"s06", s06},
};

}  // namespace

bool BossSkillAi::checkSkill() {
    if (const std::optional<bool> scripted = followScript()) return *scripted;
    Turn turn{owner_};
    for (const auto& [id, choose] : aiFuncArr)
        if (id == owner_.id) choose(turn);
    return turn.ordered;
}

std::optional<bool> BossSkillAi::followScript() {
    if (!owner_.getFightFactor().rules().newbie) return {};
    const auto tellTutorial = [] { the<FightDirector>().checkNewbie(NewbieTPointType::Default); };
    ++index_;
    if (owner_.id == "b01") {
        // In the tutorial an answer of false keeps this boss away from the table too, so his other
        // turns are normal attacks.
        if (index_ != 1 && index_ != 6) return false;
        owner_.doEvent(index_ == 1 ? Sha : Kong);
        tellTutorial();
        return true;
    }
    if ((owner_.id != "s02" && owner_.id != "s03") || index_ > 2) return {};
    if (index_ == 2) tellTutorial();
    owner_.doEvent(index_ == 1 ? Shen : Kong);
    return true;
}

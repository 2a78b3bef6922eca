#include "app/scenes/Fight/FightCommon/FightWarmUp.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ReplaceEquip.h"
#include "app/Data/Campaign/Wave.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Effects/HurtNum.h"
#include "app/scenes/Fight/Soldier/Enemy.h"
#include "engine/device/Audio.h"
#include "engine/draw/Pictures.h"
#include "engine/figure/ParticleStyle.h"

namespace {

void readParticles(std::string_view name) {
    the<ParticleStyles>().get(formatText("Img/Fight/particle/%s.plist", name));
}

// What a node has shown stays in memory when the node is dropped.
void readDrops(const WaveMonster& monster) {
    for (const Json& stuffId : monster.monDrop.items()) Enemy::makeDropIcon(stuffId.toText());
}

void readWeapon(const WaveMonster& monster) {
    const auto figure = make<Figure>(ArmatureFile::unit(HFunc::getFightCid(monster.cid)));
    ReplaceEquip::changeWeapon(*figure, monster.cfg["wid"].toText(), monster.cid);
}

}  // namespace

void FightWarmUp::forBattle(const Mortal& scene) {
    std::vector<std::string> pictures = HurtNum::allPictures();
    pictures.insert(pictures.end(), {"Img/Fight/effect/mieBgA.jpg", "Img/Fight/effect/mieBgE.jpg",
                                     "Img/Fight/bloodBg.png", "Img/Fight/blood2.png"});
    the<Pictures>().load(std::move(pictures), scene, [] {
        for (const auto name : {"recover", "powerUp", "powerDown"}) readParticles(name);
    });
    for (const auto name :
         {"phyAtk", "magicAtk", "HPRecover", "buffUp", "buffDown", "shift", "shiftBack", "aoyi", "daMie", "skBtn"})
        the<Audio>().preloadEffect(formatText("sound/fight/%s.mp3", name));
}

void FightWarmUp::forWave(const Wave& wave) {
    for (const auto& monster : wave.monArr)
        if (monster) readDrops(*monster);
    for (const std::string& trapId : wave.pitfallArr)
        if (!trapId.empty()) readParticles(trapId);
    for (const auto& group : wave.succorArr)
        for (const WaveMonster& monster : group) {
            readDrops(monster);
            readWeapon(monster);
        }
}

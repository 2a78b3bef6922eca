/*
 * Loads art and sounds ahead of their use, once for the battle and again for each wave it is
 * given. For the battle, figures and pictures go to background loaders tied to the scene, while
 * sounds are preloaded by name. For a wave, it builds the drop icons and armed figures that will
 * be needed and throws them away at once, since only what they have read is wanted. `FightScene`
 * calls the battle's part just before it makes the layer.
 */
#include "app/scenes/Fight/FightCommon/FightWarmUp.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ReplaceEquip.h"
#include "app/Data/Campaign/Wave.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Buff/BuffRow.h"
#include "app/scenes/Fight/Effects/HurtNum.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/Soldier/Enemy.h"
#include "engine/base/Files.h"
#include "engine/device/Audio.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Renderer.h"
#include "engine/figure/Figures.h"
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

// What skills bring on beside their casters' own art: the units that they summon, and the buffs that no hero owns.
std::vector<std::string> figuresOfSkills() {
    std::vector<std::string> files;
    // Each summoned unit needs two files, its body and its skill art.
    for (const auto id : {"m76", "m43"}) files.insert(files.end(), {ArmatureFile::unit(id), ArmatureFile::skill(id)});
    for (const BuffRow& buff : CfgBuff::all())
        if (buff.isAnimated()) files.push_back(ArmatureFile::buff(buff.name));
    // A name in the buff table doesn't prove that there is a file for it, so those without one are
    // taken out before loading.
    std::erase_if(files, [](const std::string& file) { return !the<Files>().exists(file); });
    return files;
}

}  // namespace

void FightWarmUp::forBattle(FightScene& scene) {
    // There may be no renderer, and the rest is loaded all the same.
    if (Renderer* renderer = theIfAny<Renderer>()) renderer->warmUp();
    const std::vector<std::string> figures = figuresOfSkills();
    // The scene is told of the files before loading starts, so they are on its list even if it is
    // left before they have arrived.
    scene.dropAtExit(figures);
    // Nothing waits for these figures, hence the empty callback.
    the<Figures>().load(figures, scene, [] {});
    std::vector<std::string> pictures = HurtNum::allPictures();
    for (const BuffRow& buff : CfgBuff::all())
        if (buff.isAnimated()) pictures.push_back(formatText("Img/Fight/armature/Buff/Feedback/%d.png", int(buff.id)));
    pictures.insert(pictures.end(), {"Img/Fight/effect/mieBgA.jpg", "Img/Fight/effect/mieBgE.jpg",
                                     "Img/Fight/bloodBg.png", "Img/Fight/blood2.png"});
    the<Pictures>().load(std::move(pictures), scene, [] {
        for (const auto name : {"recover", "powerUp", "powerDown"}) readParticles(name);
    });
    for (const auto name :
         {"phyAtk", "magicAtk", "HPRecover", "buffUp", "buffDown", "shift", "shiftBack", "aoyi", "daMie", "skBtn"})
        the<Audio>().preloadEffect(formatText("sound/fight/%s.mp3", name));
    for (const auto name : {"bossCome", "KO", "fail"}) the<Audio>().preloadEffect(formatText("sound/%s.mp3", name));
}

void FightWarmUp::forWave(const Wave& wave) {
    // A place in the wave without a monster is null, and a trap place without a trap is an empty
    // id; both are passed over.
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
